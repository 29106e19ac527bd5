// Script messages to characters. The character system of the moment is asked before everybody else; what the entry
// of a stage sends to somebody who doesn't exist yet is kept for him.
import { mensajeDe, registrarError } from '../comun/registro'
import type { ValoresMensaje } from '../comun/tipos_nivel'
import type { GuionVivo, InfoMensaje } from '../guion_vivo'
import { randS } from '../jefes'
import { TIPOS_DELEGADOS } from './tablas'

/** Who hears of the script: the character system of the present stage. */
export interface OyenteGuion {
  readonly vivo: boolean
  mensaje(destino: number, v: ValoresMensaje, info: Partial<InfoMensaje>): boolean
  trasMain(guion: GuionVivo, reinicio: boolean): void
}

interface Pendiente {
  /** Name hash of the destination, what it was told, and in which stage. */
  d: number
  v: number[]
  st: string
}

const MAX_PENDIENTES = 300
/** Oldest first. */
const pendientes: Pendiente[] = []

/** Kept messages at this moment. */
export const cuantosPendientes = (): number => pendientes.length
/** Another entry begins, or the stage has gone: what this one told nobody mustn't reach the next one's people. */
export function olvidarPendientes(): void {
  pendientes.length = 0
}

/** Script interpreters that are wrapped already. */
const enganchados = new WeakSet<object>()

/** Wraps the interpreter once, for the life of the page. `quien` names the system of the moment. */
export function engancharGuion(guion: GuionVivo | undefined, quien: () => OyenteGuion | null): boolean {
  if (!guion) return false
  const { op } = guion
  if (enganchados.has(op)) return true
  enganchados.add(op)
  const oyente = () => {
    const sis = quien()
    return sis?.vivo ? sis : null
  }

  const mensaje = op.mensaje
  op.mensaje = (d, v, info) => {
    if (oyente()?.mensaje(d, v, info)) return true
    if (info.entrada) guardar(d, v, guion.st)
    return mensaje?.call(op, d, v, info) ?? false
  }

  const prepararNivel = guion.prepararNivel
  guion.prepararNivel = (...args) => {
    olvidarPendientes()
    prepararNivel.apply(guion, args)
    cuidar('delegados', () => delegar(guion))
  }

  const despuesDelMain = guion.despuesDelMain
  guion.despuesDelMain = (...args) => {
    despuesDelMain.apply(guion, args)
    cuidar('trasMain', () => oyente()?.trasMain(guion, Boolean(args[0])))
  }
  return true
}

/** The script goes on, whatever happens to the characters. */
function cuidar(que: string, f: () => void): void {
  try {
    f()
  } catch (e) {
    registrarError('personajes', `${que}: ${mensajeDe(e)}`)
  }
}

function guardar(d: number, v: ValoresMensaje, st: string): void {
  pendientes.push({ d, v: [...v], st })
  if (pendientes.length > MAX_PENDIENTES) pendientes.shift()
}

/** Statements whose characters the entry may create, because the level record has nobody for them. */
function delegar({ nodos, presupuestoBase, delegados }: GuionVivo): void {
  for (const [k, { tipo }] of nodos)
    if (tipo !== undefined && TIPOS_DELEGADOS.has(tipo) && !presupuestoBase.get(k)) delegados.add(k)
}

/** Takes out what was kept for a name, oldest first. */
export function tomarPendientes(nombre: number, st?: string): number[][] {
  const suyos: number[][] = []
  let quedan = 0
  for (const p of pendientes) {
    if (p.d === nombre && (st === undefined || p.st === st)) suyos.push(p.v)
    else pendientes[quedan++] = p
  }
  pendientes.length = quedan
  return suyos
}

/** Nod and tilt of a head that speaks, 4096ths. */
const CABEZA = { cae: 8, abierta: { paso: 32, hasta: 128 }, media: { paso: 16, hasta: 64 } } as const

/** Moves the aim triple of the bone that nods. `boca`: 1 open, 2 half open. */
export function asentir(vec: [x: number, y: number, z: number] | undefined, boca: number): void {
  if (!vec) return
  const { abierta, media, cae } = CABEZA
  if (boca === 1) {
    vec[0] += abierta.paso
    if (vec[0] >= abierta.hasta) {
      vec[0] = abierta.hasta
      vec[2] ||= randS(abierta.paso)
    }
  } else if (boca === 2) {
    const sube = vec[0] < media.hasta
    vec[0] += sube ? media.paso : -media.paso
    if (sube ? vec[0] >= media.hasta : vec[0] <= media.hasta) {
      vec[0] = media.hasta
      vec[2] ||= randS(media.paso)
    }
  } else if (vec[0] > 0) vec[0] = Math.max(0, vec[0] - cae)
  vec[2] = vec[2] > 0 ? Math.max(0, vec[2] - cae) : Math.min(0, vec[2] + cae)
}
