// Some stages have maps that stand in the same place and replace one another. Their script says which one
// counts, and makes every actor itself. Which stages these are, the pack's index tells.

import { strcode } from '../../comun/hash'
import { mensajeDe, registrarError } from '../../comun/registro'
import type { Actor, MapaNivel, Zqc } from '../../comun/tipos_nivel'
import type { Zonas } from '../../vocast_zsl'
import { mundo } from '../escena_base'
import { E } from '../estado'
import { ponerComponente } from '../orden'
import { type Carga, ganchosCarga, noCargo, ponerPieza, zqc } from './cargador'
import { construirColisiones, quitarPared, recalcular } from './colisiones'
import { leerIndice } from './indice'
import { unirZqc } from './leer_nivel'
import { juntarMapas } from './mapa_junto'
import { exigirModelos, olvidarPerdidas } from './modelos'

/** The player is held at most this long for what the script makes after a change of map. */
const ESPERA_ACTORES = 10_000 // ms

/** What such a stage builds from its record all the same; the script makes the rest. */
const DEL_REGISTRO = new Set(['ORVEK', 'WT_AREA', 'WT_AREA2', 'WT_VIEW', 'FURNACE', 'SPHERE', 'SPHERE2'])

const exclusivos = new Set<string>()
void leerIndice().then(i => {
  for (const e of i.escenarios) if (e.exclusivos) exclusivos.add(e.id)
})

export const entradaTotal = (st: string): boolean => exclusivos.has(st)

/** The actors of the record that the loader builds itself. */
export const delRegistro = (st: string, actores: Actor[]): Actor[] =>
  entradaTotal(st) ? actores.filter(a => DEL_REGISTRO.has(a.tipo)) : actores

ganchosCarga.filtrar = delRegistro

let aLaVista = new Set<number>()
export const mapaVisible = (id: number): boolean => aLaVista.has(id)

/** Actors of the script that are still being built. */
const enObra = new Set<Promise<unknown>>()
export function contarObra(p: Promise<unknown>): void {
  enObra.add(p)
  void p.finally(() => enObra.delete(p))
}

/** Trap boxes of these maps, as the script's own table holds them. */
function zonasDe(hz: NonNullable<typeof E.hz>): Zonas {
  const zonas: Zonas = {}
  for (const g of hz.grupos) for (const t of g.triggers) (zonas[strcode(t.nombre)] ??= []).push(t.caja)
  return zonas
}

const cambio = { pedido: 0 }

/** Shows only these maps: pieces, walls, floors, zones. `ponerZonas` gives the zones to the script. */
export async function recargaMapas(ids: number[], ponerZonas: (z: Zonas) => void): Promise<void> {
  const nivel = E.nivel
  if (!nivel || !entradaTotal(nivel.id)) return
  const mio = ++cambio.pedido
  const vigente = () => mio === cambio.pedido && E.nivel === nivel
  aLaVista = new Set(ids)
  const espera = {}
  E.esperaRecarga = espera
  const mapas = nivel.mapas.filter(m => aLaVista.has(m.id))
  // A load that is under way still asks for its own.
  if (!E.cargaNivel) olvidarPerdidas()
  let archivos: Zqc[]
  try {
    archivos = await traerMapas(mapas, vigente)
  } catch (e) {
    if (!vigente()) return
    registrarError('carga', `${nivel.id}: ${mensajeDe(e)}`)
    // He stands still until the stage has been loaded anew.
    E.partida?.alFallarCarga(nivel.id)
    void noCargo(nivel.id, E.entradaActual ?? {})
    return
  }
  if (!vigente()) return
  for (const o of mundo.children)
    if (typeof o.userData.mapa === 'number') o.visible = aLaVista.has(o.userData.mapa)

  quitarColisionesDeArchivos()
  construirColisiones(archivos)
  recalcular()
  E.hz = unirZqc(archivos)
  ponerZonas(zonasDe(E.hz))
  if (E.juego) {
    E.juego.ctx.hz = E.hz
    E.juego.preparar()
  }
  const limite = new Promise(si => setTimeout(si, ESPERA_ACTORES))
  await Promise.race([limite, Promise.allSettled([...enObra])])
  if (E.esperaRecarga === espera) E.esperaRecarga = null
}

/** Pieces and collision of these maps. */
async function traerMapas(mapas: readonly MapaNivel[], vigente: () => boolean): Promise<Zqc[]> {
  await Promise.all(mapas.map(m => traerPiezas(m, vigente)))
  const archivos = await Promise.all(mapas.flatMap(m => m.zqc_json.map(zqc)))
  exigirModelos()
  return archivos.filter(z => z !== null)
}

async function traerPiezas(m: MapaNivel, vigente: () => boolean): Promise<void> {
  if (mundo.children.some(o => o.userData.mapa === m.id)) return
  juntarMapas(await Promise.all(m.piezas.map((url, i) => ponerPieza(url, m.id, m.modelos[i], vigente))))
}

function quitarColisionesDeArchivos(): void {
  for (const o of mundo.children.filter(o => o.userData.deArchivo)) {
    o.removeFromParent()
    quitarPared(o)
  }
}

/** A restart of the script: all that came from the record goes, so that the script makes it again. */
export function reinicioTotal(quitar: (a: Actor) => void): boolean {
  const nivel = E.nivel
  if (!nivel || !entradaTotal(nivel.id)) return false
  for (const a of nivel.actores) if (!DEL_REGISTRO.has(a.tipo)) quitar(a)
  recalcular()
  return true
}

ponerComponente('mapas', {
  preparar({ nivel }: Carga): void {
    aLaVista = new Set(nivel.visibles)
  },
  soltar(): void {
    cambio.pedido++
    E.esperaRecarga = null
    aLaVista = new Set()
  },
})
