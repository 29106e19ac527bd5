// Reads ahead the records of the stages that the exits lead to, while the machine has nothing better to do.
// Only records: with the pack on the device the time goes into parsing, and models would cost memory.

import { leerArchivo } from '../../comun/archivo'
import { alOcio } from '../../comun/ocio'
import { E } from '../estado'
import { ponerComponente } from '../orden'
import { adelantados } from './cargador'
import { leerNivel } from './leer_nivel'

const ESPERA = 3000 // ms after a stage stands
const VECINOS = 3

let reloj = 0

async function adelantar(ruta: string): Promise<unknown> {
  const hay = adelantados.get(ruta)
  if (hay) return hay
  const leido = leerArchivo(ruta)
  adelantados.set(ruta, leido)
  // What failed now may come when the stage asks for it.
  if ((await leido) === null && adelantados.get(ruta) === leido) adelantados.delete(ruta)
  return leido
}

/** Reads the records of a stage; nothing of it is built. */
export async function adelantarEscenario(st: string): Promise<void> {
  const { nivel } = E
  const otro = leerNivel(await adelantar(`niveles/${st}/nivel.json`), st)
  for (const m of otro?.mapas ?? [])
    for (const z of m.zqc_json) {
      // A new load has begun: what is there serves it, the rest would only be in its way.
      if (E.nivel !== nivel || E.cargaNivel) return
      await adelantar(z)
    }
}

async function leerVecinos(): Promise<void> {
  const { nivel } = E
  const destinos = [...new Set(nivel?.salidas.map(s => s.destino))].slice(0, VECINOS)
  for (const st of destinos) if (E.nivel === nivel && !E.cargaNivel) await adelantarEscenario(st)
}

ponerComponente('precarga', {
  entrar(): void {
    // What was read ahead for this stage has served.
    adelantados.clear()
    reloj = window.setTimeout(() => alOcio(() => void leerVecinos()), ESPERA)
  },
  soltar(): void {
    clearTimeout(reloj)
  },
})
