// Footsteps: when a foot comes down, and how it sounds on this floor.
import { Vector3 } from 'three'
import { strcode } from '../../comun/hash'
import { RUIDO } from '../../comun/ruidos'
import type { Actor, Caja, ValorOpcion } from '../../comun/tipos_nivel'
import { FPS, MM } from '../../comun/unidades'
import { ducto } from '../../ducto'
import { rig } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { type ClaseMovimiento, velocidad } from './velocidad'

type Par = [number, number]

/** Sounds of a stage's steps: pairs of effects, left and right foot. */
interface Asioto {
  zonas: Caja[][]
  /** By zone. */
  se: Par[]
  ruido: boolean[]
  /** By floor material. */
  se2: Par[]
  ducto: Par[]
}

/** Frames of the walk and crawl cycles, and those in which a foot comes down. */
const CAMINATA = { largo: 17, pies: [8, 16] } as const
const ARRASTRE = { largo: 27, pies: [12, 24] } as const
const RUIDO_PASO = { prioridad: RUIDO.LLAMA, cuadros: 4 }

const numeros = (v: ValorOpcion[] | undefined): number[] => (v ?? []).filter(n => typeof n === 'number')

function pares(v: ValorOpcion[] | undefined, falta: Par[] = []): Par[] {
  if (!v) return falta
  const n = numeros(v)
  return Array.from({ length: Math.floor(n.length / 2) }, (_, i) => [n[i * 2], n[i * 2 + 1]])
}

/** The trap boxes that an entry of the actor's zone list means: a name hash, or a record with id and name. */
function cajasDe(zona: ValorOpcion): Caja[] {
  const id =
    typeof zona === 'number' ? zona : typeof zona === 'object' && zona && 'id' in zona ? zona.id : null
  const nombre = typeof zona === 'object' && zona && 'n' in zona ? String(zona.n) : null
  return E.trampasZqc.filter(t => t.nombre === nombre || strcode(t.nombre) === id).map(t => t.caja)
}

let actorDe: Actor | null = null
let leidos: Asioto | null = null

/** What the stage's footstep actor says, read once; null: silent steps. */
function sonidos(): Asioto | null {
  const a = E.asioto
  if (a === actorDe) return leidos
  actorDe = a
  leidos = a && {
    zonas: (a.opts.t ?? []).map(cajasDe),
    se: pares(a.opts.s),
    ruido: (a.opts.n ?? []).map(Boolean),
    se2: pares(a.opts.f, [[169, 168]]),
    ducto: pares(a.opts.i, [[5, 6]]),
  }
  return leidos
}

const p = new Vector3()

function enCaja([min, max]: Caja): boolean {
  const x = p.x / MM
  const y = p.y / MM
  const z = p.z / MM
  return x >= min[0] && x <= max[0] && y >= min[1] && y <= max[1] && z >= min[2] && z <= max[2]
}

const tocar = (par: Par | undefined, pie: number, pos: Vector3 | null) => {
  if (par?.[pie]) ganchos.seEn?.(par[pie], pos)
}

/** A foot comes down: 0 or 1. */
export function pasoOrvek(pie: number): void {
  const s = sonidos()
  if (!s) return
  p.copy(rig.position).y += 0.3
  const zona = s.zonas.findIndex(cajas => cajas.some(enCaja))
  tocar(zona < 0 ? s.se2[E.atrPiso & 3] : s.se[zona], pie, rig.position)
  if (s.ruido[zona] && enJuegoReal())
    E.juego?.setRuido(RUIDO_PASO.prioridad, RUIDO_PASO.cuadros, rig.position)
}

/** Which foot came down while a cycle went from `antes` to `ahora`, perhaps through its end; −1 for none. */
function pisada(antes: number, ahora: number, pies: readonly number[]): number {
  for (let i = 0; i < pies.length; i++) {
    const k = pies[i]
    if (ahora >= antes ? antes < k && k <= ahora : k > antes || k <= ahora) return i
  }
  return -1
}

/** Frames of a cycle that a way of `avance` metres is worth. */
const cuadros = (avance: number, clase: ClaseMovimiento) => (avance / velocidad(clase)) * FPS

/** `avance`: metres that the player really moved in `dt` seconds. */
export function contarPasos(avance: number, dt: number): void {
  if (avance <= 1e-5 || dt <= 0) return
  const s = E.pasos
  if (E.enSuelo && !E.reptando && !E.pared) {
    const antes = s.fase
    s.fase = (antes + cuadros(avance, E.agachado ? 'agachado' : 'correr')) % CAMINATA.largo
    const pie = pisada(antes, s.fase, CAMINATA.pies)
    if (pie >= 0) pasoOrvek(pie)
  } else if (ducto.activo && E.reptando) {
    const antes = s.faseD
    s.faseD = (antes + cuadros(avance, 'reptar')) % ARRASTRE.largo
    const pie = pisada(antes, s.faseD, ARRASTRE.pies)
    if (pie >= 0) tocar(sonidos()?.ducto[E.atrPiso & 3], pie, null)
  }
}
