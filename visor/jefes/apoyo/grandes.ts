// Targets larger than a guard: the homing launcher locks on to parts of an encounter, and its missile hits them.
// The weapons know guards only, so each target has a record that passes for one, with an anchor at which they aim.
import { Box3, type Camera, Object3D, Ray, Vector3 } from 'three'
import { animador } from '../../anim'
import { type Armas, BLAST, SE_ARMA } from '../../armas'
import { WP } from '../../comun/equipo'
import { MM } from '../../comun/unidades'
import { crearGuardia, type Guardia } from '../../juego'
import type { Apoyo, XYZ } from './apoyo'

/** A cube; mm. */
export interface Caja {
  /** Its middle: the same object as long as it is the same part, or the sights never show it as locked. */
  c: Vector3
  /** Half its side. */
  s: number
  /** The launcher may lock on to it. */
  fijable: boolean
}

export interface Grande {
  nombre?: string
  jefe: unknown
  /** It can be locked on to and hit now. */
  activo(): boolean
  blancos(): readonly Caja[]
  /** Box `i` was hit at `punto` (mm). */
  alPegar(i: number, punto: Vector3, arma: number): void
}

/** A target as the support keeps it. */
export type GrandePuesto = Grande & { ancla: Object3D; pseudo: Guardia & { __grande: Grande } }

/** The weapons aim so far above a guard's feet; mm. */
const CENTRO = 900
/** Nearer than this nothing is locked; without a guard in the sights boxes count up to the second; mm. */
const CERCA = 2401
const LEJOS = 60000
/** Marks in the sights are at least so high, and 3/5 of the box; mm. */
const MARCA = 500
/** The test runs on a screen of 320 × 224. */
const PANTALLA = { x: 160, y: 112, alto: 225 } as const

const altoMarca = ({ s }: Caja): number => Math.max(MARCA, (s * 3) / 5)
const SIN_MOVIMIENTOS = { huesos: 1, clips: {} }

export function agregarGrande(a: Apoyo, b: Grande): GrandePuesto {
  const ancla = new Object3D()
  ancla.name = `ancla_${b.nombre ?? 'jefe'}`
  const g = crearGuardia({
    o: ancla,
    an: animador(ancla, SIN_MOVIMIENTOS),
    pts: [],
    puntosCmd: [],
    nombre: 0,
  })
  g.accion = 'jefe'
  g.think.t1 = 1
  g.vital = 1
  const puesto = Object.assign(b, { ancla, pseudo: Object.assign(g, { __grande: b }) })
  a.grandes.push(puesto)
  return puesto
}

const anclar = ({ ancla }: GrandePuesto, { x, y, z }: XYZ): void => {
  ancla.position.set(x, y - CENTRO, z).multiplyScalar(MM)
}

// ---------------------------------------------------------------- the lock

const v = new Vector3()
const w = new Vector3()

/** The middle of the picture lies in the box. */
function enLaMira({ holguraFijado }: Armas, b: Caja, cam: Camera): boolean {
  v.copy(b.c).multiplyScalar(MM)
  w.copy(v).y += altoMarca(b) * MM
  v.project(cam)
  w.project(cam)
  if (v.z < -1 || v.z > 1) return false
  const medio = (w.y - v.y) * PANTALLA.y
  if (medio <= 0 || medio >= PANTALLA.alto) return false
  const cerca = medio * (holguraFijado || 1)
  return Math.abs(v.x * PANTALLA.x) < cerca && Math.abs(v.y * PANTALLA.y) < cerca
}

/** Prefers a box that is nearer than the guard whom the weapons chose. */
function elegir(a: Apoyo, armas: Armas, cam: Camera | null, guardia: Guardia | null): Guardia | null {
  a.cFijado = null
  if (armas.inv.arma !== WP.HARPOOL || !cam) {
    a.fijado = null
    return guardia
  }
  const pies = armas.posOrvek()
  let mejor = guardia ? guardia.o.position.distanceTo(pies) / MM : LEJOS
  let quien: GrandePuesto | null = null
  for (const b of a.grandes) {
    if (!b.activo()) continue
    for (const caja of b.blancos()) {
      if (!caja.fijable) continue
      const lejos = v.copy(pies).divideScalar(MM).distanceTo(caja.c)
      if (lejos < CERCA || lejos >= mejor || !enLaMira(armas, caja, cam)) continue
      mejor = lejos
      quien = b
      a.cFijado = caja.c
    }
  }
  if (!quien || !a.cFijado) {
    if (a.fijado && armas.fijado !== a.fijado) a.fijado = null
    return guardia
  }
  anclar(quien, a.cFijado)
  armas.fijado = a.fijado = quien.pseudo
  return quien.pseudo
}

// ---------------------------------------------------------------- the missile

const cubo = new Box3()
const rayo = new Ray()
const punto = new Vector3()
/** Rounding may put a crossing a hair beyond the step's end; m. */
const HOLGURA = 1e-6

/** Where the step from `desde` to `p` meets the box, in `punto`; metres. */
function cruza({ c, s }: Caja, desde: Vector3, p: Vector3): boolean {
  cubo.min.copy(c).subScalar(s).multiplyScalar(MM)
  cubo.max.copy(c).addScalar(s).multiplyScalar(MM)
  if (cubo.containsPoint(p)) {
    punto.copy(p)
    return true
  }
  const largo = rayo.direction.copy(p).sub(desde).length()
  if (largo === 0) return false
  rayo.origin.copy(desde)
  rayo.direction.divideScalar(largo)
  return rayo.intersectBox(cubo, punto) !== null && punto.distanceTo(desde) <= largo + HOLGURA
}

/** The first box that the step hits. */
function golpeado(a: Apoyo, desde: Vector3, p: Vector3): { b: Grande; i: number } | null {
  for (const b of a.grandes) {
    if (!b.activo()) continue
    const i = b.blancos().findIndex(caja => cruza(caja, desde, p))
    if (i >= 0) return { b, i }
  }
  return null
}

type Misil = Armas['misilHarpool'][number]

function quitarMisil({ misilHarpool }: Armas, m: Misil): void {
  misilHarpool.splice(misilHarpool.indexOf(m), 1)
  m.obj.removeFromParent()
}

function volar(a: Apoyo, armas: Armas, paso: () => void): void {
  const antes = armas.misilHarpool.map(m => ({ m, desde: m.p.clone() }))
  paso()
  for (const b of a.grandes) {
    const caja = b.activo() ? b.blancos()[0] : undefined
    if (caja) anclar(b, caja.c)
  }
  for (const { m, desde } of antes) {
    if (!armas.misilHarpool.includes(m)) continue
    const golpe = golpeado(a, desde, m.p)
    if (!golpe) continue
    const p = punto.clone()
    quitarMisil(armas, m)
    a.apuntar('harpool', { jefe: golpe.b.nombre, caja: golpe.i })
    golpe.b.alPegar(golpe.i, p.clone().divideScalar(MM), WP.HARPOOL)
    armas.explosion(p, BLAST.normal, WP.HARPOOL)
  }
}

// ---------------------------------------------------------------- the player's missiles

export function wendrel({ ctx: { armas } }: Apoyo): { p: Vector3 } | null {
  const m = armas?.misil
  return m && !m.perdido ? { p: m.p.clone().divideScalar(MM) } : null
}

export function harpool({ ctx: { armas } }: Apoyo): { p: Vector3 } | null {
  const m = armas?.misilHarpool[0]
  return m ? { p: m.p.clone().divideScalar(MM) } : null
}

export function derribarWendrel(a: Apoyo): void {
  const { armas } = a.ctx
  if (!armas?.misil) return
  a.apuntar('derribado', { misil: 'wendrel' })
  armas.terminarWendrel(true)
}

export function derribarHarpool(a: Apoyo): void {
  const { armas } = a.ctx
  const m = armas?.misilHarpool[0]
  if (!armas || !m) return
  quitarMisil(armas, m)
  a.apuntar('derribado', { misil: 'harpool' })
  armas.explosion(m.p, BLAST.normal, WP.HARPOOL)
}

// ---------------------------------------------------------------- hooks

/** What the sights show of a box; middle in mm, height in m. */
export interface MarcaGrande {
  c: Vector3
  alto: number
  fijado: boolean
}

const marcas: MarcaGrande[] = []

/** Boxes that can be locked on to. The answer is reused. */
export function blancosGrandes(a: Apoyo | null): readonly MarcaGrande[] {
  let n = 0
  for (const b of a?.grandes ?? []) {
    if (!b.activo()) continue
    for (const caja of b.blancos()) {
      if (!caja.fijable) continue
      const m = (marcas[n++] ??= { c: caja.c, alto: 0, fijado: false })
      m.c = caja.c
      m.alto = altoMarca(caja) * MM
      m.fijado = caja.c === a?.cFijado
    }
  }
  marcas.length = n
  return marcas
}

const enganchadas = new WeakSet<Armas>()

/** Once for each weapons object; `actual` answers whose targets count now. */
export function engancharArmas(armas: Armas, actual: () => Apoyo | null): void {
  if (enganchadas.has(armas)) return
  enganchadas.add(armas)
  Object.assign(armas, { blancosGrandes: () => blancosGrandes(actual()) })

  const fijar = armas.actualizarFijado.bind(armas)
  const se = armas.se.bind(armas)
  let eligiendo = false
  // The weapons forget a large target before it is found again: only what comes out in the end is heard.
  armas.se = (id, pos) => {
    if (!eligiendo || id !== SE_ARMA.FIJADO) se(id, pos)
  }
  armas.actualizarFijado = cam => {
    const a = actual()
    if (!a) return fijar(cam)
    const { fijado, tFijado } = armas
    let quien: Guardia | null = null
    eligiendo = true
    try {
      quien = elegir(a, armas, cam, fijar(cam))
    } finally {
      eligiendo = false
    }
    armas.tFijado = armas.fijado === fijado ? tFijado : 0
    if (armas.fijado && armas.fijado !== fijado) armas.se(SE_ARMA.FIJADO)
    return quien
  }

  const paso = armas.cuadroHarpool.bind(armas)
  armas.cuadroHarpool = () => {
    const a = actual()
    if (a && armas.misilHarpool.length) volar(a, armas, paso)
    else paso()
  }

  const disparar = armas.dispararMina.bind(armas)
  armas.dispararMina = m => {
    const mgr = actual()?.mgr
    if (!mgr) return disparar(m)
    const antes = mgr.explosionActual
    mgr.explosionActual = m.pos
    try {
      disparar(m)
    } finally {
      mgr.explosionActual = antes
    }
  }
}
