// What the buttons of the connected pad are called.
import { ACCION } from './acciones'
import { botonDe, config } from './configuracion'
import { centralesPs, detectarTipo, NOMBRES_MANDO, TIPOS_MANDO, type TipoMando } from './familias'
import { mandoConectado } from './mandos'

type ConId = { readonly id: string } | null

/** The family shown: the one that the player chose, else that of the pad. */
export function tipoMando(g: ConId = mandoConectado()): TipoMando {
  if (config.tipo !== 'auto') return config.tipo
  return g ? detectarTipo(g.id) : 'ps'
}

export function nombresMando(tipo: string = tipoMando(), g: ConId = mandoConectado()): string[] {
  const familia = TIPOS_MANDO.find(t => t === tipo) ?? 'ps'
  const nombres = [...NOMBRES_MANDO[familia]]
  if (tipo === 'ps' && g) [nombres[8], nombres[9]] = centralesPs(g.id)
  return nombres
}

export function nombreBotonMando(i: number | null | undefined, tipo?: string): string {
  if (i == null || i < 0) return '—'
  return nombresMando(tipo)[i] ?? `Botón ${i}`
}

/** Name of the button that performs an action. */
export const nombreAccionMando = (id: string, tipo?: string): string =>
  ACCION.has(id) ? nombreBotonMando(botonDe(id), tipo) : '—'
