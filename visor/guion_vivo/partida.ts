// The script's save point and what a stored game keeps of the script.
import { esRegistro, numeros } from '../comun/leer'
import { type Contacto, type ImagenVars, leerContactos, leerImagen } from '../vocast_zsl'
import type { GuionVivo } from './guion_vivo'

/** Link bytes that a continue puts back; those above keep their live values. */
const ENLACE_GUARDADO = 0x9c

export interface PartidaGuion {
  version: 1
  st: string
  vars: ImagenVars
  /** The save point. */
  guardadas: ImagenVars
  /** Hashes of the last stages, newest first. */
  historial: number[]
  mapa: number | null
  canciones: [normal: number, alerta: number]
  memoria: Contacto[]
}

export function guardarPunto(g: GuionVivo): void {
  g.sv.g.set(g.vars.g)
  g.sv.l.set(g.vars.l)
}

export function restaurarPunto(g: GuionVivo): void {
  g.vars.g.set(g.sv.g)
  g.vars.l.set(g.sv.l.subarray(0, ENLACE_GUARDADO))
}

export const exportarPartida = (g: GuionVivo): PartidaGuion => ({
  version: 1,
  st: g.st,
  vars: g.vars.exportar(),
  guardadas: g.sv.exportar(),
  historial: [...g.historial],
  mapa: g.mapa,
  canciones: [...g.canciones],
  memoria: g.memoria.lista.map(c => ({ ...c })),
})

export function importarPartida(g: GuionVivo, x: unknown): boolean {
  if (!esRegistro(x)) return false
  const r: Partial<Record<keyof PartidaGuion, unknown>> = x
  const vars = leerImagen(r.vars)
  g.vars.cargar(vars)
  g.sv.cargar(r.guardadas ? leerImagen(r.guardadas) : vars)
  if (Array.isArray(r.historial)) g.historial = numeros(r.historial).slice(0, 8)
  const lista = leerContactos(r.memoria)
  if (lista) {
    g.memoria.lista = lista
    g.memoria.guardar()
  }
  return true
}

export function resumen(g: GuionVivo) {
  const eventos: Record<string, number> = {}
  for (const { que } of g.traza) eventos[que] = (eventos[que] ?? 0) + 1
  return {
    st: g.st,
    t: g.t,
    creados: g.creados.length,
    binds: g.binds.length,
    cola: g.cola.length,
    eventos,
    sinSoporte: { ...g.sinSoporte },
  }
}
