// Plays the guards' motions: whole-body clips by their position in the set, and overlays that move the
// torso alone while the legs go on.
import { AnimationClip, LoopOnce, LoopRepeat } from 'three'
import { type ConjuntoAnim, clip } from '../anim'
import { FPS } from '../comun/unidades'
import { A, PIDE } from './codigos'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Guardia, OpcionesClip } from './tipos'

/** Steps of 1/30 s in which clips and overlays blend. */
const FUNDIDO = 4 / 30
/** An overlay that fades out is stopped after this many steps. */
const SALIDA = 6
/** Weight by which an overlay outdoes the base clip. */
const PESO = 50

interface Superpuesta {
  clip: number
  /** Ends by itself; the others loop until the brain stops asking. */
  fin?: boolean
  /** Plays once and is held. */
  unaVez?: boolean
  /** How far the guard sees meanwhile: 0 nothing, `CORTA` a little, else as ever. */
  vista?: number
  voz?: { paso: number; clave: string }
}

const CORTA = 3000

/** By request bit; when several are asked for, the first of the list starts. */
export const SUPERPUESTAS: ReadonlyMap<number, Superpuesta> = new Map([
  [PIDE.mirarD, { clip: A.MIRAR_D }],
  [PIDE.mirarI, { clip: A.MIRAR_I }],
  [PIDE.mirarAbajo, { clip: A.MIRAR_ABAJO, vista: CORTA }],
  [PIDE.mirarArriba, { clip: A.MIRAR_ARRIBA, vista: CORTA }],
  [PIDE.estornudo, { clip: A.ESTORNUDO, fin: true, vista: 0, voz: { paso: 1, clave: 'v_estornudo' } }],
  [PIDE.radio, { clip: A.RADIO, fin: true, vista: 0, voz: { paso: 60, clave: 'v_bosteza' } }],
  [PIDE.cuello, { clip: A.CUELLO, fin: true }],
  [PIDE.estirarse, { clip: A.ESTIRARSE, fin: true, vista: 0, voz: { paso: 90, clave: 'v_bosteza' } }],
  [PIDE.dormir, { clip: A.ESTIRARSE, unaVez: true, vista: 0 }],
  [PIDE.poseI, { clip: A.POSE_I, fin: true, vista: CORTA }],
  [PIDE.poseI2, { clip: A.POSE_I2, fin: true, vista: CORTA }],
  [PIDE.granada, { clip: A.GRANADA, fin: true }],
] as [number, Superpuesta][])

/** What the pad may start, in its order. */
const PEDIBLES = [...SUPERPUESTAS.keys()].filter(b => b !== PIDE.granada)

/** The overlay that the request bits ask for first; 0 none. */
export function pedida(press: number, sin = 0): number {
  for (let i = 0; i < PEDIBLES.length; i++) if (press & PEDIBLES[i] & ~sin) return PEDIBLES[i]
  return 0
}

// ---------------------------------------------------------------- the set

const claves = new WeakMap<ConjuntoAnim, string[]>()

/** Name of the clip at a position. Others may add clips to the end while the stage runs. */
export function nombreClip(datos: ConjuntoAnim | null, idx: number): string | null {
  if (!datos) return null
  let lista = claves.get(datos)
  if (!lista || idx >= lista.length) {
    lista = Object.keys(datos.clips)
    claves.set(datos, lista)
  }
  return lista[idx] ?? null
}

export function cuadrosClip({ ctx }: Juego, idx: number): number {
  const nombre = nombreClip(ctx.anims, idx)
  return nombre === null ? 0 : (ctx.anims?.clips[nombre].cuadros ?? 0)
}

/** Where in a looping motion of so many seconds a guard begins: no two of them move as one. */
const fase = (g: Guardia, dura: number): number => ((g.num * 0.618) % 1) * dura

export function ponerClip(juego: Juego, g: Guardia, idx: number, op: OpcionesClip = {}) {
  const nombre = nombreClip(juego.ctx.anims, idx)
  g.clipIdx = idx
  g.cuadroPaso = -1
  const loop = op.loop ?? true
  const offset = op.offset ?? (loop ? fase(g, juego.cuadrosClip(idx) / FPS) : 0)
  g.clipAct = nombre === null ? null : g.an.tocar(nombre, { fundido: op.fundido ?? FUNDIDO, loop, offset })
  return g.clipAct
}

/** The clip shows its last frame, or there is none to wait for. */
export const terminado = ({ clipAct }: Guardia): boolean =>
  !clipAct || clipAct.time >= clipAct.getClip().duration - 1 / 30

// ---------------------------------------------------------------- overlays

const torsos = new WeakMap<ConjuntoAnim, Map<number, AnimationClip | null>>()

/** The rotations of bones 1 to 9 of a clip; shared by all guards. */
function torso(datos: ConjuntoAnim, idx: number): AnimationClip | null {
  let hechos = torsos.get(datos)
  if (!hechos) torsos.set(datos, (hechos = new Map()))
  let t = hechos.get(idx)
  if (t === undefined) {
    const nombre = nombreClip(datos, idx)
    const entero = nombre === null ? null : clip(datos, nombre)
    t = entero
      ? new AnimationClip(
          `${nombre} torso`,
          entero.duration,
          entero.tracks.filter(p => /hueso_[1-9]\.quaternion$/.test(p.name)),
        )
      : null
    hechos.set(idx, t)
  }
  return t
}

export function superponer(juego: Juego, g: Guardia, bit: number): void {
  const s = SUPERPUESTAS.get(bit)
  if (!s || g.sup === bit) return
  if (g.sup) juego.quitarSuperpuesta(g)
  g.sup = bit
  g.tSup = 0
  g.supFin = false
  g.supDur = 0
  const datos = juego.ctx.anims
  const t = datos && torso(datos, s.clip)
  if (!t) return
  g.supDur = t.duration
  const a = g.an.mx.clipAction(t)
  if (g.supSale === a) g.supSale = null
  const unaVez = s.fin || s.unaVez
  a.reset()
    .setLoop(unaVez ? LoopOnce : LoopRepeat, Number.POSITIVE_INFINITY)
    .setEffectiveWeight(PESO)
    .fadeIn(FUNDIDO)
  a.clampWhenFinished = unaVez === true
  if (!unaVez) a.time = fase(g, t.duration)
  a.play()
  g.supAct = a
}

export function quitarSuperpuesta(g: Guardia): void {
  if (g.supAct) {
    if (g.supSale !== g.supAct) g.supSale?.stop()
    g.supSale = g.supAct.fadeOut(FUNDIDO)
    g.tSale = SALIDA
  }
  g.sup = 0
  g.supAct = null
  g.supFin = false
}

/** One step of the overlay: its voice, and its end. */
export function cuadroSuperpuesta(g: Guardia): void {
  if (g.supSale && --g.tSale <= 0) {
    g.supSale.stop()
    g.supSale = null
  }
  const s = SUPERPUESTAS.get(g.sup)
  if (!s) return
  g.tSup++
  if (s.voz?.paso === g.tSup) sonido(s.voz.clave, g.o.position)
  if (!s.fin || g.supFin || g.tSup / 30 < g.supDur) return
  g.supFin = true
  if (g.pad.tmp === g.sup) g.pad.time = 0
}
