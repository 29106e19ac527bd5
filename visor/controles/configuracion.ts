// The player's keys and pad buttons: one live record, stored whole after every change, and the two tables
// that are made from it: physical key to factory key, and logical button to physical button.
import { guardar } from '../comun/preferencias'
import { ACCION, ACCIONES, ASIGNABLES } from './acciones'
import { avisarCambio } from './cambios'
import { TIPOS_MANDO, type TipoMando } from './familias'
import { leerRegistro, registro } from './guardado'

const CLAVE = 'hw_controles'
/** Buttons of the standard layout. */
export const BOTONES = 17

export interface Configuracion {
  /** At most two codes for each action; null is an emptied place. */
  teclas: Record<string, (string | null)[]>
  /** Physical button of each action that has one. */
  mando: Record<string, number>
  /** Family whose button names are shown. */
  tipo: TipoMando | 'auto'
}

const conBoton = ACCIONES.filter(a => a.boton !== undefined) as readonly { id: string; boton: number }[]
const teclasFabrica = () => Object.fromEntries(ACCIONES.map(a => [a.id, [...a.teclas] as (string | null)[]]))
const mandoFabrica = () => Object.fromEntries(conBoton.map(a => [a.id, a.boton]))

export const config: Configuracion = { teclas: teclasFabrica(), mando: mandoFabrica(), tipo: 'auto' }

/** What doesn't stand here passes as it is; null swallows the key. */
export let traduccion: ReadonlyMap<string, string | null> = new Map()
/** Entry i is the physical button that logical button i reads; null when each reads its own. */
export let permutacion: readonly number[] | null = null

const esTipo = (v: unknown): v is TipoMando | 'auto' => v === 'auto' || TIPOS_MANDO.some(t => t === v)

function cargar(): void {
  const guardado = leerRegistro(CLAVE)
  const teclas = registro(guardado.teclas)
  const mando = registro(guardado.mando)
  for (const { id } of ACCIONES) {
    const lista = teclas[id]
    if (!Array.isArray(lista)) continue
    config.teclas[id] = lista
      .filter((c): c is string | null => c === null || typeof c === 'string')
      .slice(0, 2)
  }
  for (const { id } of conBoton) {
    const boton = mando[id]
    if (typeof boton === 'number' && Number.isInteger(boton)) config.mando[id] = boton
  }
  if (esTipo(guardado.tipo)) config.tipo = guardado.tipo
}

function traducir(): ReadonlyMap<string, string | null> {
  const mapa = new Map<string, string | null>()
  const usadas = new Set<string>()
  for (const { id, teclas } of ACCIONES) {
    config.teclas[id]!.forEach((codigo, i) => {
      if (codigo === null) return
      usadas.add(codigo)
      const logica = teclas[i] ?? teclas[0]
      if (logica !== undefined && logica !== codigo) mapa.set(codigo, logica)
    })
  }
  for (const codigo of ACCIONES.flatMap(a => a.teclas)) {
    if (!usadas.has(codigo) && !mapa.has(codigo)) mapa.set(codigo, null)
  }
  return mapa
}

function permutar(): readonly number[] | null {
  if (conBoton.every(a => config.mando[a.id] === a.boton)) return null
  const lista = Array.from({ length: BOTONES }, (_, i) => i)
  for (const { id, boton } of conBoton) lista[boton] = config.mando[id]!
  return lista
}

function rehacer(): void {
  traduccion = traducir()
  permutacion = permutar()
}

function grabar(): void {
  guardar(CLAVE, JSON.stringify(config))
  rehacer()
  avisarCambio()
}

/** Keys that stay with the browser and the system; Escape cancels a choice. */
export const tecla_reservada = (codigo: string): boolean =>
  /^(Escape$|F\d+$|Meta|OS|ContextMenu)/.test(codigo)

/** Gives a key to an action. Whoever had it as main key takes the old one; other places are emptied. */
export function asignarTecla(id: string, codigo: string, lugar: 0 | 1 = 0): boolean {
  // Some keyboards on screens send keys without a code.
  if (!ACCION.has(id) || codigo === '' || tecla_reservada(codigo)) return false
  const propia = config.teclas[id]!
  const anterior = propia[lugar] ?? null
  for (const lista of Object.values(config.teclas)) {
    lista.forEach((c, i) => {
      if (c !== codigo || (lista === propia && i === lugar)) return
      lista[i] = lista !== propia && i === 0 ? anterior : null
    })
  }
  while (propia.length < lugar) propia.push(null)
  propia[lugar] = codigo
  grabar()
  return true
}

/** Gives a physical pad button to an action; an action that had it takes the old one. */
export function asignarBoton(id: string, fisico: number): boolean {
  const anterior = Object.hasOwn(config.mando, id) ? config.mando[id] : undefined
  if (anterior === undefined || !ASIGNABLES.includes(fisico)) return false
  for (const otra of Object.keys(config.mando)) {
    if (otra !== id && config.mando[otra] === fisico) config.mando[otra] = anterior
  }
  config.mando[id] = fisico
  grabar()
  return true
}

export function ponerTipoMando(tipo: string): boolean {
  if (!esTipo(tipo)) return false
  config.tipo = tipo
  grabar()
  return true
}

export function restaurarTeclado(): void {
  config.teclas = teclasFabrica()
  grabar()
}

export function restaurarMando(): void {
  config.mando = mandoFabrica()
  config.tipo = 'auto'
  grabar()
}

export function restaurar(): void {
  config.teclas = teclasFabrica()
  restaurarMando()
}

/** Keys of an action, empty places left out. */
export const teclasDe = (id: string): string[] =>
  ACCION.has(id) ? config.teclas[id]!.filter(c => c !== null) : []

/** Physical pad button of an action; none for actions without one. */
export const botonDe = (id: string): number | undefined => (ACCION.has(id) ? config.mando[id] : undefined)

cargar()
rehacer()
