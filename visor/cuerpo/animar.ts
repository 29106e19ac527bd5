// Chooses, in every frame, what the player's body shows: the motion of the whole body, or one of the torso
// over running legs.

import type { Vector3 } from 'three'
import { type ConjuntoAnim, cargarAnims } from '../anim'
import { WP } from '../comun/equipo'
import { FPS, limitar } from '../comun/unidades'
import { ocultarCuerpo } from '../cuerpo_cerca'
import type { Cuerpo } from './cuerpo'
import {
  ANDA,
  ATACA,
  AVANCE,
  CON_GESTO,
  MOV,
  type NombreAtaque,
  type Pack,
  packOrvek,
  QUIETO,
  sirve,
} from './tablas'
import { actualizarTorso, fundido } from './torso'

/** What a weapon does besides being held; `t` is seconds since it began. */
export interface GestoArma {
  tipo?: string
  t?: number
}

/** The player's situation in this frame. The page keeps one record and fills it anew. */
export interface Situacion {
  /** Feet, metres. */
  pos: Vector3
  /** Heading; the body looks along it. */
  yaw: number
  /** Horizontal speed, m/s. */
  vel: number
  dt: number
  /** Seen from outside. */
  visible: boolean
  /** Metres that the body stands behind `pos`. */
  detras?: number
  agachado?: boolean
  /** 0 standing, 1 crouching, 2 prone; without it `agachado` decides. */
  postura?: number
  /** Weapon in hand, −1 for none; without it `arma` says whether it is the pistol. */
  armaId?: number | null
  arma?: boolean
  /** Guards hunt the player. */
  alerta?: boolean
  /** Back against a wall; `lado` −1 moves left along it, 1 right, 0 stands. */
  pared?: { lado: number } | null
  /** Knocks on the wall with this hand. */
  golpePared?: 'd' | 'i' | null
  muerte?: boolean
  /** Crawls backwards. */
  atras?: boolean
  /** Walks backwards: the motion runs in reverse. */
  reversa?: boolean
  /** Clip that the level script plays on him. */
  forzado?: string | null
  apunta?: boolean
  disparo?: boolean
  recargando?: boolean
  golpe?: boolean
  /** Number of a motion that the hands of another body make. */
  propio?: number | null
  /** Damage or a grab. */
  reaccion?: { clip: string; unaVez: boolean } | null
  /** Just hit: he can't be hurt and blinks. */
  parpadeo?: boolean
  /** Inside the cardboard box. */
  caja?: boolean
  /** Null without a weapons system; an empty record when the weapon does nothing special. */
  armaAnim?: GestoArma | null
}

const DETRAS = 0.08
/** Slower than this counts as standing, m/s. */
const QUIETO_VEL = 0.15
/** A shot is seen for so many frames at least. */
const MIN_DISPARO = 7
const RITMO = [0.3, 1.6] as const
/**
 * At the top of a ladder the feet jump up to where the motion has brought the hip: a blend with its last pose
 * would throw the body into the air. Metres in one frame.
 */
const SALTO = 0.5

/** Blends, in frames less one: between postures, into a shot, into a punch or a throw. */
const INTERP = { comun: 4, disparo: 2, brusco: 1 } as const

interface Gesto {
  n: number
  una: boolean
  interp: number
}
const gesto: Gesto = { n: 0, una: true, interp: 0 }

type Fila = readonly number[]

const nombres: string[] = []
const nombreDe = (n: number): string => (nombres[n] ??= `anim ${n}`)

/** Motions of the body at hand. */
let clips: ConjuntoAnim['clips'] | undefined
/** Frames of a motion, 0 when the set lacks it. */
const cuadros = (n: number): number => clips?.[nombreDe(n)]?.cuadros ?? 0

const elegir = (n: number, una: boolean, interp: number): Gesto => {
  gesto.n = n
  gesto.una = una
  gesto.interp = interp
  return gesto
}

/** The motion of a weapon's gesture, before anybody asks whether the set has it. */
function movimientoGesto(
  tipo: string,
  f: number,
  attack: Fila,
  still: Fila,
  ataque: NombreAtaque,
  dura: typeof cuadros,
): Gesto | null {
  const { comun, brusco } = INTERP
  switch (tipo) {
    case 'mantiene':
      // The arm goes back once; then he waits with it in his hand.
      if (ataque !== 'granada') return null
      return f < dura(attack[ATACA.apunta])
        ? elegir(attack[ATACA.apunta], true, comun)
        : elegir(still[QUIETO.parado], false, brusco)
    case 'tira':
      return ataque === 'granada' ? elegir(attack[ATACA.dispara], true, brusco) : null
    case 'pone':
      if (ataque === 'plaxet') return elegir(MOV.poneCarga, true, brusco)
      return ataque === 'fennick' ? elegir(attack[ATACA.dispara], true, brusco) : null
    case 'poneGuardia':
      return ataque === 'plaxet' ? elegir(MOV.pegaCarga, true, comun) : null
    case 'lanza':
      return ataque === 'wendrel' || ataque === 'harpool' ? elegir(attack[ATACA.dispara], true, comun) : null
    case 'rafaga':
      return ataque === 'brannoc' ? elegir(attack[ATACA.dispara], false, INTERP.disparo) : null
    default:
      return null
  }
}

/**
 * The clip that shows gesture `G` of weapon `w`, given its attack and still rows and the frames of a motion;
 * null when there is none, or it is over. The answer is reused.
 */
export function gestoArma(G: GestoArma, at: Fila, st: Fila, w: number, dura: typeof cuadros): Gesto | null {
  if (!G.tipo) return null
  const f = (G.t ?? 0) * FPS
  const g = movimientoGesto(G.tipo, f, at, st, packOrvek(w).ataque, dura)
  if (!g || !sirve(g.n) || dura(g.n) === 0) return null
  if (g.una && G.tipo !== 'mantiene' && f >= dura(g.n)) return null
  return g
}

// What the frame has chosen so far; reused.
const base = { n: 0, una: false, interp: INTERP.comun as number }
const cuerpoEntero = { clip: '', una: false }
const deTorso = { clip: null as string | null, una: false }

function colocar(C: Cuerpo, s: Situacion): void {
  const { obj } = C
  const detras = s.detras ?? DETRAS
  obj.position.set(s.pos.x + Math.sin(s.yaw) * detras, s.pos.y, s.pos.z + Math.cos(s.yaw) * detras)
  obj.rotation.set(0, s.yaw + Math.PI, 0)
  if (C.oculto === s.visible) ocultarCuerpo(C, !s.visible)
  obj.visible = !(s.visible && (s.parpadeo || s.caja))
}

function pedirDatos(C: Cuerpo): void {
  if (C.datos || C.pidioDatos) return
  C.pidioDatos = true
  cargarAnims('orvek').then(
    datos => {
      C.datos = datos
    },
    // The loader has told of it; the last pose stays.
    () => {},
  )
}

function empezar(C: Cuerpo, n: number, arranque: boolean): void {
  const dura = cuadros(n) / FPS
  C.trans = dura > 0 ? { n, hasta: C.reloj + dura, arranque } : null
}

/** Lying down, getting up, starting to run: motions that play between two lasting ones. */
function transitar(C: Cuerpo, s: Situacion, post: number, quieto: boolean, arranque: number): void {
  if (C.postPrev !== null && C.postPrev !== post) {
    if (post === 2) empezar(C, MOV.alSuelo, false)
    else if (C.postPrev === 2 && post === 0) empezar(C, MOV.levantarse, false)
    else C.trans = null
  } else if (post === 0 && !s.pared && !quieto && C.quietoPrev && !C.trans) empezar(C, arranque, true)
  const t = C.trans
  if (t && (C.reloj >= t.hasta || s.pared || s.muerte || (t.arranque && (quieto || post !== 0))))
    C.trans = null
  C.postPrev = post
  C.quietoPrev = quieto
}

const poner = (n: number, una = false): void => {
  base.n = n
  base.una = una
}

/** The lasting motion of the whole body, by what he does and how he stands. */
function elegirBase(C: Cuerpo, s: Situacion, post: number, quieto: boolean, { still, move }: Pack): void {
  if (s.muerte) poner(post === 2 ? MOV.muereTierra : MOV.muere, true)
  else if (s.golpePared) poner(still[s.golpePared === 'i' ? QUIETO.tocaI : QUIETO.tocaD], true)
  else if (s.pared) {
    if (quieto) poner(still[post === 1 ? QUIETO.paredAgachado : QUIETO.pared])
    else poner(move[s.pared.lado < 0 ? ANDA.paredI : ANDA.paredD])
  } else if (C.trans) poner(C.trans.n, !C.trans.arranque)
  else if (post === 2) poner(quieto ? still[QUIETO.tierra] : move[s.atras ? ANDA.reptarAtras : ANDA.reptar])
  else if (post === 1) poner(quieto ? still[QUIETO.agachado] : move[ANDA.agachado])
  else if (quieto) poner(still[s.alerta ? QUIETO.alerta : QUIETO.parado])
  else poner(move[s.alerta ? ANDA.alerta : ANDA.correr])
}

/** Aiming, firing and reloading; null when the weapon rests. */
function accionArma(C: Cuerpo, s: Situacion, disparando: boolean, { attack }: Pack): number | null {
  const fuego = attack[ATACA.dispara]
  if (disparando && !C.disparoPrev && sirve(fuego))
    C.ataque = { n: fuego, hasta: C.reloj + Math.max(MIN_DISPARO, cuadros(fuego)) / FPS }
  if (C.ataque && C.reloj >= C.ataque.hasta) C.ataque = null
  if (s.recargando && sirve(attack[ATACA.recarga])) return attack[ATACA.recarga]
  if ((disparando || C.ataque) && sirve(fuego)) return fuego
  return s.apunta && sirve(attack[ATACA.apunta]) ? attack[ATACA.apunta] : null
}

/** What hands and weapon do: on the whole body when he stands, on the torso alone when he runs. */
function usarManos(C: Cuerpo, s: Situacion, post: number, quieto: boolean, w: number, p: Pack): void {
  if (s.propio) {
    mostrar(quieto && post === 0, s.propio, true, INTERP.brusco)
    return
  }
  if (s.golpe && sirve(p.attack[ATACA.golpe])) {
    cuerpoEntero.clip = nombreDe(p.attack[ATACA.golpe])
    cuerpoEntero.una = true
    base.interp = INTERP.brusco
    return
  }
  if (w < 0 || post !== 0) return
  const g = s.armaAnim ? gestoArma(s.armaAnim, p.attack, p.still, w, cuadros) : null
  if (g) {
    mostrar(quieto, g.n, g.una, g.interp)
    return
  }
  const t = accionArma(C, s, dispara(s, p), p)
  if (t === null) return
  const interp = t === p.attack[ATACA.dispara] ? INTERP.disparo : INTERP.comun
  mostrar(quieto, t, t !== p.attack[ATACA.apunta], interp)
}

function mostrar(quieto: boolean, n: number, una: boolean, interp: number): void {
  base.interp = interp
  const donde = quieto ? cuerpoEntero : deTorso
  donde.clip = nombreDe(n)
  donde.una = una
}

/** Where the weapons show gestures of their own, their fire button is no shot. */
const dispara = (s: Situacion, { ataque }: Pack): boolean =>
  !!s.disparo && !(s.armaAnim && CON_GESTO.has(ataque))

/** Once in every frame that moves. */
export function animarCuerpo(C: Cuerpo, s: Situacion): void {
  const salta = Math.abs(s.pos.y - C.obj.position.y) > SALTO
  colocar(C, s)
  pedirDatos(C)
  const post = s.postura ?? (s.agachado ? 1 : 0)
  const quieto = s.vel < QUIETO_VEL
  C.reloj += s.dt
  const w = s.armaId ?? (s.arma === false ? WP.NINGUNA : WP.TERVIK)
  const pack = packOrvek(w)
  clips = C.datos?.clips

  transitar(C, s, post, quieto, pack.move[ANDA.arrancar])
  base.interp = INTERP.comun
  elegirBase(C, s, post, quieto, pack)
  const deBase = nombreDe(base.n)
  cuerpoEntero.clip = deBase
  cuerpoEntero.una = base.una
  deTorso.clip = null
  deTorso.una = false
  if (!s.muerte) {
    if (s.forzado) {
      cuerpoEntero.clip = s.forzado
      cuerpoEntero.una = true
    } else if (s.reaccion) {
      cuerpoEntero.clip = s.reaccion.clip
      cuerpoEntero.una = s.reaccion.unaVez
    } else if (s.propio || (!s.golpePared && !s.pared && !C.trans)) usarManos(C, s, post, quieto, w, pack)
  }
  C.disparoPrev = dispara(s, pack)

  const accion = C.an.tocar(cuerpoEntero.clip, {
    fundido: salta ? 0 : fundido(base.interp),
    loop: !cuerpoEntero.una,
  })
  if (accion) {
    const avance = AVANCE[base.n]
    const anda = !cuerpoEntero.una && !quieto
    let ritmo = 1
    if (anda && cuerpoEntero.clip === deBase && avance) ritmo = limitar(s.vel / avance, RITMO[0], RITMO[1])
    accion.setEffectiveTimeScale(s.reversa && anda && post !== 2 ? -ritmo : ritmo)
  }
  actualizarTorso(C, deTorso.clip, deTorso.una, base.interp, s.dt)
  C.clip = cuerpoEntero.clip
  C.accion = accion
}
