// Every weapon that is held, thrown or laid down, and every thing that lies about to be taken.
import type { Paquete } from '../paquete'
import { cosas } from './cosas'
import { chispa, fogonazo } from './destellos'
import { caja, granada, mina, plastico, tarro } from './explosivos'
import { fusil, largavista, pistola, silenciador } from './fuego'
import { buscador, corredor, teledirigido } from './lanzadores'
import { modelo, type Pieza } from './taller'

const MODELOS: Record<string, () => Pieza[]> = {
  tervik: pistola,
  tervik2: () => [...pistola(), ...silenciador()],
  brannoc: fusil,
  rifle: largavista,
  grenade: granada,
  can_gren: tarro,
  plaxet_bomb: plastico,
  fennick: mina,
  wendrel: teledirigido,
  wendrel_mis: corredor,
  harpool: buscador,
}

export function armas(p: Pick<Paquete, 'escribir'>): void {
  for (const [n, hacer] of Object.entries(MODELOS)) p.escribir(`armas/${n}.glb`, modelo(n, hacer()))
  p.escribir('armas/tervik_f.png', fogonazo())
  p.escribir('armas/spark_fl.png', chispa())
  // It stands upright as it is.
  p.escribir('armas/cb_box.glb', modelo('cb_box', caja(), 1, 0.8))
  for (const [ruta, datos] of cosas()) p.escribir(ruta, datos)
}
