// The physical side of a guard: turning, walking, walls, floors and falls, the sound of his steps, and the
// tilt of head and arms that makes his aim point at the player.
import { Quaternion, Vector3 } from 'three'
import { ESCALON } from '../comun/suelos'
import { PARED } from '../comun/tipos_nivel'
import { ANG, FPS, GRAVEDAD, limitar, MM } from '../comun/unidades'
import { CORRER } from './acciones'
import { difSigno, direccionDe, pasoOctavos } from './angulos'
import { A } from './codigos'
import { BIT_GUARDIAS } from './colisiones'
import { hueso } from './huesos'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Accion, Guardia } from './tipos'

/** Actions that turn the body towards `turn`. */
const ROTAN: ReadonlySet<Accion> = new Set([
  'quieto',
  'camina',
  'apunta',
  'sorpresa',
  'agachadoRuido',
  'culatazo',
  'patea',
  'granada',
])

const RADIO = 0.25
const RADIO_ANCHO = 0.45
/** Reach of the feeler along a wall, and its height; m. */
const TANTEO = 0.6
const CADERA = 0.75
/** Nearer to head-on than this (78.75°) a guard turns along the wall. */
const A_LO_LARGO = 896
/** A fall, m: where it begins, and the height that kills. */
const BORDE = 0.3
const MORTAL = 3

/** A quarter of what is missing, each step. */
export function girar(g: Guardia): void {
  if (!ROTAN.has(g.accion)) return
  const d = difSigno(g.turn, g.rot)
  g.rot = Math.abs(d) < 4 ? g.turn : (g.rot + Math.round(d / 4)) & 4095
  g.o.rotation.y = g.rot * ANG
}

export function mover(juego: Juego, g: Guardia): void {
  const p = g.o.position
  girar(g)
  const { x, z } = p
  if (g.vel > 0) {
    const dx = Math.sin(g.rot * ANG) * g.vel
    const dz = Math.cos(g.rot * ANG) * g.vel
    // An edge that his way doesn't lead down is followed like a wall.
    const ambos = !alVacio(juego, g, p.x + dx, p.z + dz)
    if (ambos || !alVacio(juego, g, p.x + dx, p.z)) p.x += dx
    if (ambos || !alVacio(juego, g, p.x, p.z + dz)) p.z += dz
    juego.pasosGuardia(g)
  }
  if (!atraviesa(g)) {
    juego.apartar(g)
    juego.chocar(p, g.rSphere > 0 ? RADIO_ANCHO : RADIO, juego.reglasVR ? PARED.guardias : BIT_GUARDIAS)
  }
  if (g.vel > 0 && g.clipAct) g.clipAct.timeScale = zancada(g, Math.hypot(p.x - x, p.z - z))
  const piso = juego.alturaPiso(p.x, p.z, p.y)
  if (piso === null) return
  const h = piso + g.altCtrl
  if (juego.reglasVR?.caida && g.accion !== 'agarrado') juego.caerVR(g, h)
  else p.y = acercar(p.y, h)
}

/** There he would step down further than he can climb, and that isn't where he is going. */
function alVacio(juego: Juego, g: Guardia, x: number, z: number): boolean {
  if (juego.reglasVR?.caida) return false
  const { think } = g
  const y = g.o.position.y - g.altCtrl
  const piso = juego.alturaPiso(x, z, y)
  if (piso === null || piso > y - ESCALON) return false
  return think.objetivo.y > y - ESCALON && !(think.pasoZona && think.pasoZona.p.y < y - ESCALON)
}

/** His legs move no faster than he gets on. */
const zancada = (g: Guardia, avance: number): number =>
  limitar(avance / (g.clipIdx === A.CORRER ? CORRER : g.pasoCaminar), 0.4, 1)

/** Half of the way; the last hair at once, or halving would never end. */
const acercar = (y: number, h: number) => (Math.abs(h - y) < 1e-5 ? h : (y + h) / 2)

/** Held, thrown, or falling dead: walls don't push him. */
const atraviesa = (g: Guardia): boolean =>
  g.accion === 'agarrado' ||
  (g.tiroVR !== null && g.tAcc < 22) ||
  (g.empujeVR !== null && g.tAcc < 20) ||
  (g.vital <= 0 && g.yCae !== null)

/** A wall in the way turns a walking guard along it. */
export function deslizarPared({ muros, segs }: Juego, g: Guardia, dir: number): void {
  const p = g.o.position
  g.turn = dir
  const sen = Math.sin(dir * ANG)
  const cos = Math.cos(dir * ANG)
  if (muros.rayo(p.x, p.y + CADERA, p.z, sen, 0, cos, TANTEO, PARED.guardias) === Infinity) return
  const { a, b } = segs[muros.tocado]
  const c = direccionDe(a.z - b.z, b.x - a.x)
  const d = difSigno(dir, c)
  if (Math.abs(d) < A_LO_LARGO) g.turn = (c + (d >= 0 ? 1024 : 3072)) & 4095
}

const YA_CAE: ReadonlySet<Accion> = new Set(['cae', 'muerto', 'cuelloRoto'])

/** Falls off ledges, in rooms with that rule. */
export function caerVR(juego: Juego, g: Guardia, piso: number): void {
  const p = g.o.position
  if (p.y > piso + BORDE) {
    g.yCae ??= p.y
    g.vyCae += GRAVEDAD
    p.y = Math.max(piso, p.y - g.vyCae)
    if (p.y > piso) return
  } else p.y = acercar(p.y, piso)
  if (g.yCae === null) return
  const caida = g.yCae - piso
  g.yCae = null
  g.vyCae = 0
  // A hair more than 3 m, so that rounding doesn't kill.
  if (caida <= MORTAL + 1e-6) return
  g.vital = 0
  sonido('cae', p)
  if (!YA_CAE.has(g.accion)) juego.morir(g)
}

/** The later clip frame of each pair comes first: when both are crossed at once, it is heard. */
const PASOS: Record<number, readonly [segundo: number, primero: number]> = {
  [A.CAMINAR]: [22, 11],
  [A.CORRER]: [16, 8],
}
const SONIDO_PASO = 0xa0
/** Flag bit of suspects who leave the room's footprints. */
const DEJA_HUELLAS = 1

/** The foot that his clip has just put down: 1 the first of a pair, 2 the second, 0 none. */
export function pisada(g: Guardia): 0 | 1 | 2 {
  const cuadros = PASOS[g.clipIdx]
  if (!g.clipAct || !cuadros) return 0
  const f = Math.floor(g.clipAct.time * FPS + 0.0001)
  const antes = g.cuadroPaso
  if (f === antes) return 0
  g.cuadroPaso = f
  return cruza(antes, f, cuadros[0]) ? 2 : cruza(antes, f, cuadros[1]) ? 1 : 0
}

/** What it sounds like: everybody has a pair of soles of his own. */
export const sonidoPaso = (quien: number, pie: 1 | 2): number => SONIDO_PASO + 2 * (quien % 4) + pie - 1

export function pasosGuardia(juego: Juego, g: Guardia): void {
  if (juego.com.pasosOff) return
  const pie = pisada(g)
  if (!pie) return
  sonido(sonidoPaso(g.num, pie), g.o.position)
  if ((g.myst?.k ?? 0) & DEJA_HUELLAS) juego.pisadaMystery?.(g, pie)
}

/** The clip went past frame `k`, also by wrapping round. */
function cruza(antes: number, f: number, k: number): boolean {
  if (antes < 0) return f === k
  return antes < f ? antes < k && k <= f : k > antes || k <= f
}

// ---------------------------------------------------------------- aim

const cabeza = new Vector3()

export function apuntarBrazo(juego: Juego, g: Guardia): void {
  const aj = g.adjust
  aj.activo = true
  const h6 = hueso(g, 6)
  const alto = h6 ? h6.getWorldPosition(cabeza).y : g.o.position.y + 1.6
  const sobre = Math.round((juego.alturasOrvek().cabeza - alto) / MM)
  // 1024 is level; less when the player stands higher.
  const trans = Math.round(Math.atan2(g.ovDis, sobre) / ANG) & 4095
  const a = pasoOctavos(aj.a2, trans - 1024)
  aj.a2 = aj.a6 = a
  aj.a7 = a < 0 ? 3 * a : Math.trunc((3 * a) / 2)
  juego.ajusteMezclador(g)
}

/** From now on the tilt follows each update of the guard's animation. */
export function ajusteMezclador(juego: Juego, g: Guardia): void {
  if (g.mezcladorAj) return
  g.mezcladorAj = true
  const { mx } = g.an
  const avanzar = mx.update.bind(mx)
  mx.update = dt => {
    const r = avanzar(dt)
    juego.ajustarHuesos(g)
    return r
  }
}

const EJE_X = new Vector3(1, 0, 0)
const marco = new Quaternion()
const giro = new Quaternion()

export function ajustarHuesos(g: Guardia): void {
  const aj = g.adjust
  if (!aj.activo || g.inactivo) return
  ajustarHueso(g, 0, 2, aj.a2)
  ajustarHueso(g, 1, 6, aj.a6)
  ajustarHueso(g, 2, 7, aj.a7)
}

/** Turns a bone about the guard's own X axis, on top of its animation. */
function ajustarHueso(g: Guardia, i: number, n: number, angulo: number): void {
  const h = hueso(g, n)
  if (!h?.parent) return
  const q = h.quaternion
  // The mixer writes a bone only when its value changes: what we wrote last time is no base.
  const puesto = (g.qPuesto[i] ??= new Quaternion(0, 0, 0, 0))
  let base = g.qBase[i]
  if (!base) base = g.qBase[i] = q.clone()
  else if (!q.equals(puesto)) base.copy(q)
  if (angulo === 0) q.copy(base)
  else {
    marco.identity()
    for (let o = h.parent; o && o !== g.o; o = o.parent!) marco.premultiply(o.quaternion)
    giro.setFromAxisAngle(EJE_X, angulo * ANG).multiply(marco)
    q.copy(marco.invert().multiply(giro).multiply(base))
  }
  puesto.copy(q)
}
