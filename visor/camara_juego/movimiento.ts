// How the camera moves from tick to tick: after the player, into his eyes and out again, and from one camera
// to the next.
import { randS, randU } from '../comun/azar'
import { RUIDO } from '../comun/ruidos'
import { ducto } from '../ducto'
import type { CamaraJuego } from './camara_juego'
import {
  and12,
  clamp,
  copiar,
  makeCamera,
  makeRotate,
  makeTarget,
  nearExp2,
  nearExp4,
  nearRange,
  poner,
  timeN,
  type Vec,
  vec,
  vecExp2,
  vecExp2P,
  vecExp4,
  vecExp4P,
  vecTime,
  vecTimeP,
} from './enteros'
import type { VistaOrvek } from './orvek'
import { FLAG, type Limites } from './registros'

/** How far the player moves before the camera follows. */
const HOLGURA = { llano: 500, alto: 150 } as const
/** Eye in a duct, over its floor. */
const OJO_DUCTO = { alto: 320, min: 150, max: 250 } as const
/** The way into the player's eyes and out: last tick, and where each changes its manner. */
const PASO = { fin: 12, dentro: 6, fuera: 2, rapido: 4 } as const
const LARGO_OJO = 1000
const LARGO_MAX = 10000
/** Ticks from the change of view to the hidden body. */
const CUERPO = 6

const deDucto = (c: CamaraJuego, sn: VistaOrvek): void => {
  const p = c.S.pos
  poner(
    p,
    nearExp4(p.x, sn.mov.x),
    clamp(nearExp4(p.y, sn.mov.y + OJO_DUCTO.alto), sn.piso + OJO_DUCTO.min, sn.piso + OJO_DUCTO.max),
    nearExp4(p.z, sn.mov.z),
  )
}

const ojo: [number, number, number] = [0, 0, 0]

/** Where the player's eye is in this tick. */
export function ubicarOjo(c: CamaraJuego, sn: VistaOrvek): void {
  const p = c.S.pos
  // In a duct the eye glides; in the first tick it has no place yet to glide from.
  if (!sn.ducto || c.primero) copiar(p, sn.cab)
  if (sn.ducto) deDucto(c, sn)
  if (sn.fp) poner(p, p.x + sn.asomar.x, p.y + sn.asomar.y, p.z + sn.asomar.z)
  ojo[0] = p.x
  ojo[1] = p.y
  ojo[2] = p.z
  const rejilla = ducto.ojoJuego(ojo, sn.ducto)
  if (rejilla) poner(p, rejilla[0], rejilla[1], rejilla[2])
}

/** What the camera has to know of him before it steps. */
export function helper3(c: CamaraJuego, sn: VistaOrvek): void {
  const { S, W } = c
  poner(S.rot2, sn.fp && !sn.ducto ? sn.mirar : 0, sn.dir, 0)
  if (!c.primero) return
  c.primero = false
  copiar(S.trg, S.pos)
  // A view that begins in his eyes comes from above him, not from the stage's origin.
  copiar(W.trg, S.trg)
  makeCamera(W.pos, S.trg, S.rot, S.track)
}

/** A third-person target: it rests while the eye stays near. */
export function seguirObjetivo({ G, S, sinDibujo }: CamaraJuego): void {
  const { pos, trg } = S
  if (sinDibujo > 0) copiar(trg, pos)
  else {
    trg.x = nearExp4(trg.x, nearRange(trg.x, pos.x, HOLGURA.llano))
    trg.y = nearExp4(trg.y, nearRange(trg.y, pos.y, HOLGURA.alto))
    trg.z = nearExp4(trg.z, nearRange(trg.z, pos.z, HOLGURA.llano))
  }
  encerrar(trg, G.limit, G.flag & FLAG.sigue ? 1 : 0)
}

function encerrar(v: Vec, [max, min]: Limites, e: 0 | 1): void {
  poner(v, clamp(v.x, min[e].x, max[e].x), clamp(v.y, min[e].y, max[e].y), clamp(v.z, min[e].z, max[e].z))
}

function seguir(c: CamaraJuego): void {
  const { G, S } = c
  copiar(G.trg, S.trg)
  copiar(G.rot, S.rot)
  G.track = S.track
  G.type = 2
  c.padOrg = 0
}

function ponerFija(c: CamaraJuego, trg: Vec): void {
  const { G, U } = c
  copiar(G.pos, U.pos)
  copiar(G.trg, trg)
  G.type = 0
}

/** Where "forward" leads under a fixed camera. */
function padFijo(c: CamaraJuego, mide: boolean): void {
  const { G, U } = c
  const tipo = U.pad & 3
  if (tipo === 0) c.padOrg = 0
  else if (tipo === 1) {
    if (mide) makeRotate(G.pos, G.trg, U)
    c.padOrg = and12(U.rot.y + 2048)
  } else if (tipo === 2) c.padOrg = U.pad >> 2
}

/** Places the logical camera; answers which bounds hold it: 0 none, 1 normal, 2 event. */
export function logica(c: CamaraJuego): number {
  const { G, S, U } = c
  c.seguirObjetivo()
  if (G.flag & FLAG.sigue) {
    seguir(c)
    return 2
  }
  if (G.flag & FLAG.fija) {
    ponerFija(c, U.trg)
    padFijo(c, false)
    return 0
  }
  if (G.flag & FLAG.corre) {
    U.trg.z = S.trg.z
    ponerFija(c, U.trg)
    c.padOrg = 0
    return 0
  }
  if (G.flag & FLAG.apunta) {
    ponerFija(c, S.trg)
    padFijo(c, true)
    return 0
  }
  if (G.flag & FLAG.ajena) return 0
  seguir(c)
  return 1
}

// ---------------------------------------------------------------- first person

export function cambioPrimeraPersona(c: CamaraJuego): void {
  const { G, S, visto } = c
  if (G.fp !== visto.fp) {
    S.interp = 0
    G.interpMode = 0
    G.flag |= G.fp ? FLAG.entra : FLAG.sale
    c.syncDesdeVista()
    if (G.fp && !(G.flag & FLAG.sale)) c.sobreescribir()
  }
  // Any change of flags begins the way anew, another camera included.
  if (G.flag !== visto.flag) S.interp = 0
  visto.fp = G.fp
  visto.flag = G.flag
}

export function primeraPersonaCuadro(c: CamaraJuego): void {
  const { G, S } = c
  if (G.flag & FLAG.entra) {
    if (S.interp >= PASO.fin) G.flag &= ~(FLAG.entra | FLAG.sale)
    interpDentro(c, S.interp)
  } else {
    copiar(G.pos, S.pos)
    copiar(G.rot, S.rot2)
    G.track = LARGO_OJO
    G.type = 1
    c.padOrg = and12(S.rot2.y + 2048)
  }
  S.interp++
}

/** First the look swings onto the player's own, then the camera goes into his eye. */
function interpDentro(c: CamaraJuego, i: number): void {
  const { G, S } = c
  if (i < PASO.dentro) {
    vecExp4(G.trg, S.pos)
    vecExp4P(G.rot, S.rot2)
    G.track = nearExp4(G.track, LARGO_OJO)
    makeCamera(G.pos, G.trg, G.rot, G.track)
  } else {
    const n = PASO.fin - i
    vecTime(G.pos, S.pos, n)
    vecTimeP(G.rot, S.rot2, n)
    G.track = timeN(G.track, LARGO_OJO, n)
    makeTarget(G.pos, G.trg, G.rot, G.track)
  }
  G.type = 0
  c.padOrg = 0
}

export function terceraPersonaCuadro(c: CamaraJuego): number {
  const { G, S } = c
  if (!(G.flag & FLAG.sale)) return c.logica()
  if (S.interp >= PASO.fin) {
    G.flag &= ~(FLAG.entra | FLAG.sale)
    G.interpMode = 0
    G.interp = -1
  }
  return interpFuera(c, S.interp++)
}

const desdeTrg = vec()
const desdeRot = vec()

function interpFuera(c: CamaraJuego, i: number): number {
  const { G, S } = c
  if (i < PASO.fuera) {
    const n = PASO.fuera - i
    vecTime(G.trg, S.pos, n)
    vecTimeP(G.rot, S.rot2, n)
    G.track = timeN(G.track, LARGO_OJO, n)
    G.type = 2
    c.padOrg = 0
    return 0
  }
  copiar(desdeTrg, G.trg)
  copiar(desdeRot, G.rot)
  const largo = G.track
  const limite = c.logica()
  if (G.type === 0) makeRotate(G.pos, G.trg, G)
  else if (G.type === 1) makeTarget(G.pos, G.trg, G.rot, G.track)
  const lento = i < PASO.rapido
  ;(lento ? vecExp4 : vecExp2)(desdeTrg, G.trg)
  ;(lento ? vecExp4P : vecExp2P)(desdeRot, G.rot)
  copiar(G.trg, desdeTrg)
  copiar(G.rot, desdeRot)
  G.track = (lento ? nearExp4 : nearExp2)(largo, G.track)
  G.type = 2
  return limite
}

// ---------------------------------------------------------------- one tick

export function cuadro(c: CamaraJuego, sn: VistaOrvek): void {
  const { G } = c
  c.cuadros++
  c.correrAgenda()
  c.trampas(sn)
  c.detrasCuadro(sn)

  ubicarOjo(c, sn)
  c.helper3(sn)
  if (sn.fp !== G.fp) c.cuentaCuerpo = sn.fp ? -CUERPO : CUERPO
  G.fp = sn.fp
  c.enDucto = sn.ducto
  cuadroSacudones(c, sn.mov)

  c.checkMessage()
  const cambio = c.checkEvents()
  c.cambioPrimeraPersona()
  let limite = 0
  if (G.fp) c.primeraPersonaCuadro()
  else limite = c.terceraPersonaCuadro()
  if (G.type === 1) makeTarget(G.pos, G.trg, G.rot, G.track)
  else if (G.type === 2) makeCamera(G.pos, G.trg, G.rot, G.track)
  if (limite > 0) encerrar(G.pos, G.bound, limite === 1 ? 0 : 1)
  if (cambio) copiar(c.prevPos, G.pos)
  vista(c)

  if (c.cuentaCuerpo < 0 && G.fp && ++c.cuentaCuerpo === 0) c.cuerpoOculto = true
  else if (c.cuentaCuerpo > 0 && !G.fp && --c.cuentaCuerpo === 0) c.cuerpoOculto = false
  if (c.sinDibujo > 0) c.sinDibujo--

  c.corteVisible = c.corteActivo
  if (c.corteActivo && --c.corteActivo.cuadros < 0) c.corteActivo = null
  for (const m of c.mensajes) c.buzon.push(m)
  c.mensajes.length = 0
}

/** The camera as seen follows the logical one, through the transition of the last switch. */
function vista(c: CamaraJuego): void {
  const { G, W, prevPos } = c
  W.track = G.track
  W.zoom = G.zoom
  if (G.interpMode === 0) {
    copiar(W.pos, G.pos)
    copiar(W.rot, G.rot)
    copiar(W.trg, G.trg)
  } else {
    makeRotate(G.pos, G.trg, G)
    const { x, y, z } = W.pos
    poner(W.pos, x + G.pos.x - prevPos.x, y + G.pos.y - prevPos.y, z + G.pos.z - prevPos.z)
    copiar(prevPos, G.pos)
    if (G.interpMode === 3) {
      vecTime(W.pos, G.pos, G.interp)
      vecTimeP(W.rot, G.rot, G.interp)
    } else {
      ;(G.interpMode === 1 ? vecExp2 : vecExp4)(W.pos, G.pos)
      ;(G.interpMode === 1 ? vecExp2P : vecExp4P)(W.rot, G.rot)
    }
    W.track = Math.min(W.track, LARGO_MAX)
    makeTarget(W.pos, W.trg, W.rot, W.track)
    if (--G.interp < 0) G.interpMode = 0
  }
  temblar(c)
}

function temblar(c: CamaraJuego): void {
  const fp = c.G.fp === 1
  const ruido = c.op.ruido?.()
  c.temblor = fp ? Math.trunc(c.sacudon / 4) : c.sacudon
  c.sacudon = 0
  if (ruido && ruido.p >= RUIDO.EXPLOSION) c.temblor += Math.trunc((randS(512) * ruido.len) / (fp ? 128 : 32))
}

// ---------------------------------------------------------------- shake and picture

/** A place that shakes: mm, and ticks in all and left. */
export interface Sacudon {
  p: Vec
  r: number
  s: number
  t: number
  c: number
}

export function cuadroSacudones(c: CamaraJuego, punto: Vec): void {
  for (let i = c.sacudones.length - 1; i >= 0; i--) {
    const q = c.sacudones[i]
    if (--q.c < 0) {
      c.sacudones.splice(i, 1)
      continue
    }
    const x = (punto.x - q.p.x) >> 2
    const y = (punto.y - q.p.y) >> 2
    const z = (punto.z - q.p.z) >> 2
    const lejos = Math.floor(Math.sqrt(x * x + y * y + z * z)) * 4
    if (lejos > q.r) continue
    const a = Math.trunc(((q.r - lejos) * Math.trunc((q.c * q.s) / q.t)) / q.r)
    c.sacudon += randU(a)
  }
}

/** Vertical field of view for a screen: the console's frame always fits in whole. */
export function campo(zoom: number, aspecto: number): number {
  const alto = 112 / ((zoom * 58) / 64)
  const ancho = 160 / zoom
  return (2 * Math.atan(Math.max(alto, ancho / Math.max(0.2, aspecto))) * 180) / Math.PI
}
