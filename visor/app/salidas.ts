// Leaving a stage: exits, loads that the script asks for, going on after a game over.
import { registrar } from '../comun/registro'
import type { Entrada } from '../comun/tipos_nivel'
import { telon } from './avisos'
import { rig } from './escena_base'
import { type CajaMetros, E, postura, type SalidaPagina } from './estado'
import { ganchos } from './ganchos'
import { ALTO_CONTROL } from './jugador/control'
import { cargarEscenario, nadaMas } from './nivel/cargador'
import { leerIndice } from './nivel/indice'

/** Exits sleep this long, so that arriving in one doesn't send the player straight back. */
const ESPERA_SALIDA = 1.5 // s
/** So often it is asked whether the exit's trap still has something to run, and how many times at most. */
const ESPERA_GUION = { cada: 33, veces: 180 } as const // ms

const dentro = ({ min, max }: CajaMetros, x: number, y: number, z: number) =>
  x >= min.x && x <= max.x && y >= min.y && y <= max.y && z >= min.z && z <= max.z

/** What the script adds to an exit. */
export const guionSalidas = {
  /** The player leaves by this exit. It reaches further than the script's zone, which may not know of him yet. */
  entrar: null as ((zona: number) => void) | null,
  /** True while entries that the exit's trap queued haven't run. */
  pendiente: null as ((zona: number) => boolean) | null,
  /** The script's own load for this exit, which then holds. */
  destino: null as ((zona: number) => { st: string; entrada: Entrada } | null) | null,
  /** Plays the scenes that lie on the way out, and tells the arrival through which stage it led. */
  escenas: null as ((zona: number, entrada: Entrada) => Promise<void>) | null,
  /** He goes on after his death, and no session takes care of that. Answers where, if the script has said so. */
  continuar: null as (() => Entrada | null) | null,
}

async function salirPor(s: SalidaPagina): Promise<void> {
  E.cambiando = true
  E.esperaSalida = true
  const sigue = nadaMas()
  guionSalidas.entrar?.(s.zona)
  let { veces } = ESPERA_GUION
  // A call that it makes lasts as long as he reads.
  while (E.vocast?.abierto || (guionSalidas.pendiente?.(s.zona) && veces-- > 0))
    await new Promise(si => setTimeout(si, ESPERA_GUION.cada))
  E.esperaSalida = false
  // The headset's menu leads elsewhere at any time.
  if (!sigue()) return
  const delGuion = guionSalidas.destino?.(s.zona)
  const llegada = delGuion?.entrada ?? { p: s.p, rot: s.rot, m: s.m }
  const entrada = { ...llegada, desde: E.nivel?.id }
  await irA(delGuion?.st ?? s.destino, entrada, () => guionSalidas.escenas?.(s.zona, entrada))
}

/** Closes the curtain, then loads; `antes` is done behind it. The pack's end of the game leads to the title. */
export async function irA(
  st: string,
  entrada: Entrada,
  antes?: () => Promise<void> | undefined,
): Promise<void> {
  E.cambiando = true
  const sigue = nadaMas()
  // Behind scenes or results it would take all keys.
  E.vocast?.cortar()
  telon(1)
  await new Promise(si => setTimeout(si, 400))
  await antes?.()
  if (!sigue()) return
  if (ganchos.irAlTitulo && st === (await leerIndice()).final) {
    await ganchos.rango?.()
    ganchos.irAlTitulo()
    return
  }
  await cargarEscenario(st, entrada)
}

export function revisarSalidas(): void {
  if (E.cambiando || E.cargaNivel || !E.juego || E.vuelo || E.tNivel < ESPERA_SALIDA) return
  const { x, y, z } = rig.position
  const alto = y + ALTO_CONTROL[postura()]
  const s = E.salidas.find(s => s.cajas.some(c => dentro(c, x, alto, z)))
  if (s) void salirPor(s)
}

/** Goes on after a game over: from the session's save point, else from where this stage was entered. */
export async function continuar(): Promise<void> {
  const guardada = E.partida?.continuar()
  const st = guardada?.st ?? E.nivel?.id
  if (!st) return
  registrar('juego', `continúa en ${st}`)
  const entrada = guardada ? guardada.entrada : guionSalidas.continuar?.()
  await irA(st, entrada ?? { ...E.entradaActual, desde: undefined })
}
