// The two portraits: who they show, their mouths and eyes, and how they open and close.
import { hex4 } from '../comun/hash'
import { registrarError } from '../comun/registro'
import { CARA, type Retrato } from './dibujo'
import type { Cara, ImagenesCara } from './llamada'
import { ruido } from './ruido'
import { SE } from './sonidos'
import { PANEL, polilinea } from './trazo'
import type { Vocast } from './vocast'

const ANIM = { nada: 0, simple: 1, completa: 2, estatica: 3, cierra: 4 } as const

export interface Lado {
  /** One of `ANIM`. */
  anim: number
  /** Whose lips move it. */
  chara: number
  /** 0 closed to 10 open, and its change in each drawn tick. */
  abre: number
  vel: number
  cara: Cara | null
  imagenes: ImagenesCara | null
  /** Ticks of cross-fade, left and in all. */
  fundido: number
  fundidoTot: number
  /** Simple: phase of the blink, 0 to 6. Complete: ticks left on this picture. */
  ojos: number
  /** Simple: mouth frame, 0 to 3. Complete: repetitions left. */
  boca: number
  /** Complete: the step that shows. Simple: the mouth and eyes that show, as one number. */
  cuadro: number
}
export type Lados = readonly [izq: Lado, der: Lado]

export interface Pedido {
  activo: boolean
  chara: number
  /** 0: static. */
  code: number
  /** Ticks of cross-fade. */
  frames: number
  despertar: boolean
}
export type Pedidos = readonly [izq: Pedido, der: Pedido]

const ladoNuevo = (): Lado => ({
  anim: ANIM.nada,
  chara: 0,
  abre: 0,
  vel: 0,
  cara: null,
  imagenes: null,
  fundido: 0,
  fundidoTot: 0,
  ojos: 0,
  boca: 0,
  cuadro: 0,
})
export const ladosNuevos = (): Lados => [ladoNuevo(), ladoNuevo()]

const pedidoNuevo = (): Pedido => ({ activo: false, chara: 0, code: 0, frames: 0, despertar: false })
export const pedidosNuevos = (): Pedidos => [pedidoNuevo(), pedidoNuevo()]

/** Left edge of each portrait, and their top. */
const XS = [31, 237] as const
const Y = 30
/** Stage of the opening at which a picture shows, and rows for each further one. */
const SE_VE = 5
const POR_ETAPA = 15
/** The line that runs down both portraits. */
const BARRIDO = 0x6d
const PARA_SIEMPRE = 0x7000

export function pedirCara(
  v: Vocast,
  lado: 0 | 1,
  chara: number,
  code: number,
  frames: number,
  despertar: boolean,
): void {
  Object.assign(v.pedidos[lado], { activo: true, chara, code, frames, despertar })
}

export function caras(v: Vocast, x: CanvasRenderingContext2D): void {
  const { llamada, lados, listas } = v.cs
  if (!llamada) for (const l of lados) l.anim = ANIM.nada
  v.barrido = v.barrido < BARRIDO ? v.barrido + 1 : 0
  for (const n of [0, 1] as const) {
    const l = lados[n]
    const r = v.pantalla?.retratos[n]
    if (!r) continue
    if (llamada?.datos) aplicarPedido(v, n, r)
    if (listas && l.anim !== ANIM.nada) {
      mover(v, n, r)
      dibujarCara(v, x, n, r)
    }
    corchete(x, n, l.abre)
  }
}

/** The request has been carried out: whoever waits for it goes on. */
function despertar(v: Vocast, lado: 0 | 1): void {
  const p = v.pedidos[lado]
  if (p.activo || !p.despertar) return
  p.despertar = false
  v.despertarTarea()
}

function limpiar(x: CanvasRenderingContext2D): void {
  x.clearRect(0, 0, CARA.w, CARA.h)
}

/** What shows now is what the next picture fades from. */
function guardarVieja({ ahora, antes }: Retrato): void {
  limpiar(antes)
  antes.drawImage(ahora.canvas, 0, 0)
}

function aplicarPedido(v: Vocast, lado: 0 | 1, r: Retrato): void {
  const p = v.pedidos[lado]
  if (!p.activo) return
  p.activo = false
  const l = v.cs.lados[lado]
  // Nothing is left of the last call's face.
  if (l.anim === ANIM.nada) limpiar(r.ahora)
  if (!p.code) {
    Object.assign(l, { anim: ANIM.estatica, chara: p.chara, cara: null, imagenes: null, fundido: 0 })
    despertar(v, lado)
    return
  }
  const clave = hex4(p.code)
  const datos = v.cs.llamada?.datos
  const cara = datos?.caras.get(clave)
  const imagenes = datos?.imagenes.get(clave)
  if (!cara || !imagenes) {
    registrarError('vocast', `NO_FACE_DATA ${clave}`)
    despertar(v, lado)
    return
  }
  Object.assign(l, { cara, imagenes, chara: p.chara, boca: 0, ojos: 0, cuadro: 0 })
  if (cara.tipo === 'completa') {
    l.anim = ANIM.completa
    l.fundido = 0
    if (!mostrarCuadro(v, lado, r, 0)) terminar(v, lado)
    return
  }
  guardarVieja(r)
  l.anim = ANIM.simple
  l.fundido = l.fundidoTot = p.frames
  componer(l, r, 0, -1)
}

/** Mouth frame 0 is the closed one of the base picture; eye frame −1 its open eyes. */
function componer({ cara, imagenes }: Lado, { ahora: x }: Retrato, boca: number, ojo: number): void {
  limpiar(x)
  if (cara?.tipo !== 'simple' || !imagenes) return
  if (imagenes.base) x.drawImage(imagenes.base, 0, 0)
  parche(x, cara.boca[boca - 1], imagenes.boca[boca - 1])
  parche(x, cara.ojos[ojo], imagenes.ojos[ojo])
}

/** Takes the place of what lies below. */
function parche(
  x: CanvasRenderingContext2D,
  donde: readonly [number, number, number, number] | null | undefined,
  img: HTMLImageElement | null | undefined,
): void {
  if (!donde) return
  x.clearRect(...donde)
  if (img) x.drawImage(img, donde[0], donde[1])
}

// ---- Complete portraits: a row of whole pictures with commands between them

/** Goes on from step `n` to the next picture; false when the row has ended. */
function mostrarCuadro(v: Vocast, lado: 0 | 1, r: Retrato, n: number): boolean {
  const l = v.cs.lados[lado]
  const { cara, imagenes } = l
  if (cara?.tipo !== 'completa') return false
  let vueltas = 0
  for (let i = n; i < cara.cuadros.length; ) {
    const c = cara.cuadros[i]
    if (!c) return false
    if (c.img !== undefined) {
      if (c.fundido > 0) guardarVieja(r)
      limpiar(r.ahora)
      const img = imagenes?.cuadros[i]
      if (img) r.ahora.drawImage(img, 0, 0)
      Object.assign(l, { cuadro: i, ojos: c.espera, fundido: c.fundido, fundidoTot: c.fundido })
      return true
    }
    i++
    if (c.comando === 'sonido_se') v.se(c.arg)
    if (c.comando !== 'repetir') continue
    l.boca ||= c.arg
    // It never ends: after the first round nobody waits for it any more.
    if (l.boca === 0 || l.boca >= 255) despertar(v, lado)
    else if (l.boca === 1) return false
    else l.boca--
    // A row without pictures would go round for ever.
    if (++vueltas > 1) return false
    i = 0
  }
  return false
}

/** The last picture stays. */
function terminar(v: Vocast, lado: 0 | 1): void {
  v.cs.lados[lado].ojos = PARA_SIEMPRE
  despertar(v, lado)
}

// ---- Each tick

function mover(v: Vocast, lado: 0 | 1, r: Retrato): void {
  const l = v.cs.lados[lado]
  if (l.anim === ANIM.estatica) ruido(r.ahora)
  else if (l.anim !== ANIM.simple && l.anim !== ANIM.completa) return
  else if (l.fundido > 0) l.fundido--
  else if (l.anim === ANIM.simple) hablar(v, lado, r)
  else if (l.ojos >= 1) l.ojos--
  else if (!mostrarCuadro(v, lado, r, l.cuadro + 1)) terminar(v, lado)
}

function hablar(v: Vocast, lado: 0 | 1, r: Retrato): void {
  const l = v.cs.lados[lado]
  despertar(v, lado)
  const labios = v.paku(l.chara)
  l.boca = labios.boca
  if (labios.ojo && l.ojos === 0) l.ojos = 1
  // Each frame of a blink shows for two ticks.
  const ojo = ((l.ojos + 1) >> 1) - 1
  const pose = l.boca * 4 + ojo + 1
  if (pose !== l.cuadro) componer(l, r, l.boca, ojo)
  l.cuadro = pose
  if (l.ojos) l.ojos = l.ojos < 6 ? l.ojos + 1 : 0
}

function dibujarCara(v: Vocast, x: CanvasRenderingContext2D, lado: 0 | 1, r: Retrato): void {
  const l = v.cs.lados[lado]
  const alto = abrir(v, l, lado)
  if (!alto) return
  const X = XS[lado]
  const arriba = Y + Math.floor((CARA.h - alto) / 2)
  x.globalCompositeOperation = 'lighter'
  marco(v, x, X, arriba, CARA.w, alto)
  if (v.barrido < alto) {
    x.fillStyle = v.tiempo & 1 ? 'rgb(4 4 4)' : 'rgb(16 16 16)'
    x.fillRect(X, arriba + v.barrido, CARA.w + 1, 1)
  }
  if (l.fundido > 0 && l.fundidoTot > 0) {
    const k = Math.floor((l.fundido * 128) / l.fundidoTot) / 128
    x.globalAlpha = k
    x.drawImage(r.antes.canvas, X, arriba, CARA.w, alto)
    x.globalAlpha = 1 - k
  }
  x.drawImage(r.ahora.canvas, X, arriba, CARA.w, alto)
  x.globalAlpha = 1
  x.globalCompositeOperation = 'source-over'
}

/** The height at which a portrait shows in this tick, 0 for not at all. */
function abrir(v: Vocast, l: Lado, lado: 0 | 1): number {
  if (l.vel === 0) return CARA.h
  if (lado === 0 && l.vel === 1 && l.abre === 0) v.se(SE.CONNECT)
  l.abre += l.vel
  if (l.abre <= 0) l.abre = l.vel = 0
  if (l.abre < SE_VE) return 0
  const alto = (l.abre - SE_VE + 1) * POR_ETAPA
  if (alto <= CARA.h) return alto
  // Opening ends here; closing has only begun.
  if (l.vel > 0) l.vel = 0
  return CARA.h
}

/** A frame in nine parts around a rectangle. */
function marco(
  { img }: Vocast,
  x: CanvasRenderingContext2D,
  X: number,
  Y: number,
  w: number,
  h: number,
): void {
  const m = img?.marco
  const [x0, y0, w0, h0] = [X + 3, Y + 3, w - 7, h - 7]
  if (!m || w0 < 0 || h0 < 0) return
  const [x1, y1] = [x0 + w0, y0 + h0]
  for (const [sx, dx] of [
    [0, x0 - 9],
    [10, x1],
  ] as const) {
    x.drawImage(m, sx, 0, 9, 9, dx, y0 - 9, 9, 9)
    x.drawImage(m, sx, 10, 9, 9, dx, y1, 9, 9)
    if (h0) x.drawImage(m, sx, 9, 9, 1, dx, y0, 9, h0)
  }
  if (!w0) return
  x.drawImage(m, 9, 0, 1, 9, x0, y0 - 9, w0, 9)
  x.drawImage(m, 9, 10, 1, 9, x0, y1, w0, 9)
}

/** The brackets rest beside the dial and move out as the portraits open. */
function corchete(x: CanvasRenderingContext2D, lado: 0 | 1, abre: number): void {
  const c = abre < SE_VE ? abre * 14 : 54
  const [borde, punta] = lado === 0 ? [78 - c, 83 - c] : [241 + c, 236 + c]
  x.fillStyle = PANEL
  polilinea(x, [punta, Y, borde, Y, borde, Y + CARA.h - 1, punta, Y + CARA.h - 1])
}

// ---- Opening and closing

export function abrirCaras({ cs }: Vocast, vel: number): void {
  cs.listas = true
  for (const l of cs.lados) l.vel = vel
}

/** `anim`: they fold up; else they are gone at once. */
export function cerrarCaras(v: Vocast, anim: boolean): void {
  for (const l of v.cs.lados) {
    if (l.anim === ANIM.nada) continue
    if (anim && l.anim !== ANIM.cierra) v.se(SE.DISCONNECT)
    l.anim = ANIM.cierra
    if (anim) l.vel = -1
    else l.abre = l.vel = 0
  }
}

export function carasCerradas(v: Vocast): boolean {
  let cerradas = true
  for (const l of v.cs.lados) {
    if (l.abre > 0) cerradas = false
    else l.anim = ANIM.nada
  }
  return cerradas
}
