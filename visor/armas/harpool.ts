// The homing launcher: which guard it locks on, the missile's flight towards him, and what the screen shows.
import { type Camera, CylinderGeometry, Mesh, Vector3 } from 'three'
import { WP } from '../comun/equipo'
import { RUIDO } from '../comun/ruidos'
import { ANG } from '../comun/unidades'
import type { DibujoExtra } from '../inventario'
import type { Guardia } from '../juego'
import type { Armas } from './armas'
import { BLAST, RETROCESO, SE_ARMA } from './constantes'
import { alcance, tendido } from './fuego'
import { hacer } from './gatillo'
import { color, propio } from './modelos'
import type { MisilHarpool, Resultado } from './tipos'
import { combustible } from './wendrel'

// ---------------------------------------------------------------- the lock

/** Nearest and farthest target, m. */
const CERCA = 2.401
const LEJOS = 60
/** The test runs in a screen of 320 × 224. */
const PANTALLA = { x: 160, y: 112, alto: 225 } as const
/** Above a guard's middle: 3/5 of the target's height. */
const CAJA = 0.54

const v = new Vector3()
const w = new Vector3()

export function actualizarFijado(armas: Armas, cam: Camera | null): Guardia | null {
  let quien: Guardia | null = null
  if (cam && armas.inv.arma === WP.HARPOOL) {
    let mejor = LEJOS
    for (const g of armas.guardias()) {
      if (tendido(g)) continue
      const lejos = armas.centroGuardia(g, v).distanceTo(armas.posOrvek())
      if (lejos < CERCA || lejos >= mejor || !enLaMira(armas, g, cam)) continue
      mejor = lejos
      quien = g
    }
  }
  if (quien !== armas.fijado) {
    armas.fijado = quien
    armas.tFijado = 0
    if (quien) armas.se(SE_ARMA.FIJADO)
  }
  return quien
}

/** The middle of the picture lies in the box of the guard whose middle is `v`. */
function enLaMira({ holguraFijado }: Armas, g: Guardia, cam: Camera): boolean {
  const e = g.escala || 1
  w.copy(v).y += CAJA * e
  v.project(cam)
  w.project(cam)
  if (v.z < -1 || v.z > 1) return false
  const x = v.x * PANTALLA.x
  const y = -v.y * PANTALLA.y
  const medio = y + w.y * PANTALLA.y
  if (medio <= 0 || (medio >= PANTALLA.alto && e <= 1)) return false
  return Math.abs(x) < medio * holguraFijado && Math.abs(y) < medio * holguraFijado
}

// ---------------------------------------------------------------- the missile

/** Steps to the next launch. */
const ESPERA = 30
/** Steps at which the booster ends, and the motor starts; of climbing after that; of the whole flight. */
const T = { cae: 5, motor: 14, sube: 11, fin: 90 } as const
/** m a step. */
const VEL = { sale: 0.35, cae: 0.1, vuela: 0.8, baja: 0.07, sube: 0.011 } as const

/** One shape for all shots. */
const forma = new CylinderGeometry(0.035, 0.035, 0.6, 6).rotateX(Math.PI / 2)

export function lanzarHarpool(armas: Armas, o: Vector3, d: Vector3): Resultado | null {
  const { inv, misilHarpool, fijado } = armas
  if (armas.recargaHarpool > 0 || misilHarpool.length) return null
  if (inv.armas[WP.HARPOOL] <= 0) {
    armas.se(SE_ARMA.VACIO, armas.posOrvek())
    return null
  }
  armas.recargaHarpool = armas.patadaHarpool = ESPERA
  const obj = propio(new Mesh(forma, color(0x8a8a70)))
  armas.escena.add(obj)
  const m: MisilHarpool = { p: o.clone(), d: d.clone(), t: 0, blanco: fijado, obj, despegue: T.sube }
  ubicar(m)
  misilHarpool.push(m)
  inv.armas[WP.HARPOOL]--
  armas.se(SE_ARMA.MISIL, o)
  armas.ruido(RUIDO.DISPARO, 2, o)
  hacer(armas, 'lanza', WP.HARPOOL)
  return { harpool: true, fijado, retroceso: RETROCESO[WP.HARPOOL] }
}

function ubicar({ obj, p, d }: MisilHarpool): void {
  obj.position.copy(p)
  obj.lookAt(v.copy(p).add(d))
}

export function cuadroHarpool(armas: Armas): void {
  if (armas.recargaHarpool > 0) armas.recargaHarpool--
  if (armas.patadaHarpool > 0) armas.patadaHarpool--
  const { misilHarpool: lista } = armas
  for (let i = 0; i < lista.length; ) {
    const m = lista[i]
    if (vuela(armas, m)) i++
    else {
      lista.splice(i, 1)
      m.obj.removeFromParent()
      armas.explosion(m.p, BLAST.normal, WP.HARPOOL)
    }
  }
}

/** One step; false when it ends. */
function vuela(armas: Armas, m: MisilHarpool): boolean {
  m.t++
  let vel: number = VEL.vuela
  let sube = 0
  if (m.t < T.cae) vel = VEL.sale
  else if (m.t < T.motor) {
    vel = VEL.cae
    sube = -VEL.baja
  } else {
    if (m.despegue-- > 0) sube = VEL.sube
    perseguir(armas, m)
  }
  const libre = vel + 0.1
  const choca = alcance(armas, m.p, m.d, libre) < libre || armas.guardiaEn(m.p, m.d, vel + 0.3, 0.45)
  m.p.addScaledVector(m.d, vel).y += sube
  ubicar(m)
  return !choca && m.p.y >= armas.piso(m.p) && m.t <= T.fin
}

const acotar = (a: number, b: number, max: number): number => {
  const falta = Math.atan2(Math.sin(a - b), Math.cos(a - b))
  return b + Math.min(max, Math.max(-max, falta))
}

/** Turns towards its target, ever less; what lies behind it is lost. */
function perseguir(armas: Armas, { t, p, d, blanco: g }: MisilHarpool): void {
  if (!g || g.inactivo || g.faseout || g.accion === 'muerto') return
  armas.centroGuardia(g, v).sub(p)
  if (v.x * d.x + v.z * d.z < 0) return
  const max = Math.max(0, 30 - Math.floor(t / 3)) * ANG
  const yaw = acotar(Math.atan2(v.x, v.z), Math.atan2(d.x, d.z), max)
  const alza = Math.asin(Math.min(1, Math.max(-1, d.y)))
  const pitch = acotar(Math.atan2(v.y, Math.hypot(v.x, v.z)), alza, max)
  d.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch))
}

// ---------------------------------------------------------------- on the screen

/** The fuel of the guided missile stands beside its launcher's box, from whose place this is counted. */
const BARRA = { x: -8, y: 21, w: 6, h: 10 } as const

export function dibujarHud(armas: Armas, x: CanvasRenderingContext2D, W: number): void {
  // Eight steps on, eight off.
  if (armas.fijado && !(armas.tFijado & 8))
    armas.inv.letra(x, 180 + Math.trunc((W - 320) / 2), 16, 'LOCK_ON', 'cian')
  if (!armas.misil) return
  const queda = combustible(armas.misil.t)
  const alto = Math.round(BARRA.h * queda)
  const [bx, by] = armas.inv.base[1]
  const [izq, pie] = [bx + BARRA.x, by + BARRA.y + BARRA.h]
  x.fillStyle = 'rgb(93,135,90)'
  x.fillRect(izq, pie - BARRA.h, BARRA.w, BARRA.h)
  x.fillStyle = queda < 0.1 ? 'rgb(212,78,78)' : 'rgb(158,184,138)'
  x.fillRect(izq, pie - alto, BARRA.w, alto)
}

/** Draws on the inventory's canvas as long as there is something to tell; answers how to leave it. */
export function conectarHud(armas: Armas): () => void {
  const dibujar: DibujoExtra = (x, W, H) => armas.dibujarHud(x, W, H)
  dibujar.activo = () => armas.fijado !== null || armas.misil !== null
  armas.inv.extras.push(dibujar)
  return () => {
    const i = armas.inv.extras.indexOf(dibujar)
    if (i >= 0) armas.inv.extras.splice(i, 1)
  }
}
