// The player's unarmed attacks: punches and a kick, the grab, the throw.
import { Vector3 } from 'three'
import { avanceClip, cargarAnims } from '../anim'
import { RUIDO } from '../comun/ruidos'
import { PARED } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { nombreDe } from '../controles'
import { decir, type Frase } from '../idioma'
import { direccionDe } from './angulos'
import { nombreClip } from './clips'
import { A } from './codigos'
import { ANIM_AGARRE, MODO, VIB } from './constantes'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Accion, Guardia } from './tipos'

/** Nobody hits or grabs who is in one of these. */
export const ABAJO: ReadonlySet<Accion> = new Set([
  'muerto',
  'cuelloRoto',
  'piso',
  'cae',
  'soltado',
  'levanta',
])
/** Height at which a wall between two people counts, m. */
const PECHO = 1

const a = new Vector3()
const b = new Vector3()

const alcanzable = (juego: Juego, desde: Vector3, hasta: Vector3): boolean => {
  a.copy(desde).y += PECHO
  b.copy(hasta).y += PECHO
  return juego.libre(a, b)
}

/** Loads the player's motions to learn how fast he drags somebody. */
export function medirArrastre(juego: Juego): void {
  if (typeof document === 'undefined') return
  cargarAnims('orvek').then(
    anims => {
      juego.velArrastre = avanceClip(anims, `anim ${ANIM_AGARRE.arrastre}`) ?? 0
    },
    // The loader has told of it; dragging stands still.
    () => {},
  )
}

// ---------------------------------------------------------------- punch, punch, kick

/** Steps of the combo: its blows, where it ends unless it was extended, and its end. */
const COMBO = { puño1: 4, fin1: 6, puño2: 11, fin2: 13, patada: 22, fin: 34 } as const
/** The box before the player in which a blow lands, m. */
const GOLPE = { cerca: 0, lejos: 1.1, lado: 0.75 } as const
/** A guard this near turns the player towards him. */
const GIRA = 2
/** A wall this near is knocked on instead, when there is nobody to hit. */
const TOC = 1.2
/** Push of a kick, m a step, where guards are pushed. */
const EMPUJE = 0.1

/** False when nobody is in reach and a wall is: the caller knocks on it. */
export function golpear(juego: Juego, pos: Vector3, hacia: Vector3): boolean {
  const { ov } = juego
  if (juego.agarrado) {
    juego.apretar()
    return true
  }
  if (ov.reac || juego.muerto) return true
  const c = ov.combo
  if (c) {
    if (c.nivel === 1 && c.t < COMBO.fin1) c.nivel = 2
    else if (c.nivel === 2 && c.t >= COMBO.fin1 && c.t < COMBO.fin2) c.nivel = 3
    return true
  }
  const frente = hacia.clone().setY(0).normalize()
  girarHacia(juego, pos, frente)
  if (!juego.guardiaGolpe(pos, frente, GOLPE.cerca, GOLPE.lejos, GOLPE.lado)) {
    const { x, y, z } = pos
    if (juego.muros.rayo(x, y + PECHO, z, frente.x, 0, frente.z, TOC, PARED.vista) !== Infinity) return false
  }
  ov.combo = { t: 0, nivel: 1, frente }
  return true
}

/** The nearest guard ahead draws the blows to himself. */
function girarHacia(juego: Juego, pos: Vector3, frente: Vector3): void {
  let cerca = GIRA
  let quien: Guardia | null = null
  for (const g of juego.activos()) {
    if (ABAJO.has(g.accion)) continue
    const dx = g.o.position.x - pos.x
    const dz = g.o.position.z - pos.z
    const lejos = Math.hypot(dx, dz)
    if (lejos >= cerca || lejos <= MM || dx * frente.x + dz * frente.z <= 0) continue
    cerca = lejos
    quien = g
  }
  if (!quien) return
  frente.subVectors(quien.o.position, pos).setY(0).normalize()
  juego.giroGolpe = Math.atan2(-frente.x, -frente.z)
}

/** The nearest guard in a box ahead; `salvo` is left out. */
export function guardiaGolpe(
  juego: Juego,
  o: Vector3,
  f: Vector3,
  cerca: number,
  lejos: number,
  lado: number,
  salvo?: Guardia | null,
): Guardia | null {
  let quien: Guardia | null = null
  let mejor = Infinity
  for (const g of juego.activos()) {
    if (g === salvo || ABAJO.has(g.accion) || g.accion === 'agarrado') continue
    const { position: p } = g.o
    const dx = p.x - o.x
    const dz = p.z - o.z
    const frente = dx * f.x + dz * f.z
    if (Math.abs(p.y - o.y) > 1 || frente < cerca || frente > lejos || frente >= mejor) continue
    if (Math.abs(dx * f.z - dz * f.x) > lado || !alcanzable(juego, o, p)) continue
    mejor = frente
    quien = g
  }
  return quien
}

export function cuadroCombo(juego: Juego): void {
  const { ov } = juego
  const c = ov.combo
  if (!c) return
  c.t++
  if (c.t === COMBO.puño1) pegar(juego, c.frente, false)
  else if (c.t === COMBO.puño2 && c.nivel >= 2) pegar(juego, c.frente, false)
  else if (c.t === COMBO.patada) pegar(juego, c.frente, true)
  const fin = c.nivel === 1 ? COMBO.fin1 : c.nivel === 2 ? COMBO.fin2 : COMBO.fin
  if (c.t >= fin) ov.combo = null
}

/** Sound numbers: the swing through air and water, the hit. */
const SE = { puño: [56, 52], patada: [57, 53], agua: 182 } as const

function pegar(juego: Juego, frente: Vector3, patada: boolean): void {
  const pos = juego.ctx.rig.position
  const modo = patada ? MODO.patada : MODO.puño
  const [aire, golpe] = patada ? SE.patada : SE.puño
  sonido(juego.ov.enAgua ? SE.agua : aire, pos)
  juego.setRuido(RUIDO.GOLPE, 2, pos)
  const g = juego.guardiaGolpe(pos, frente, GOLPE.cerca, GOLPE.lejos, GOLPE.lado)
  juego.golpeObjeto?.(pos, frente, modo)
  if (!g) return
  juego.dañar(g, patada ? 3 : 1, modo)
  sonido(golpe, g.o.position)
  b.copy(g.o.position).y += 1.3
  juego.sangre(b, MODO.puño)
  if (patada && g.accion === 'cae' && empujable(juego, g)) g.empujeVR = frente.clone().setLength(EMPUJE)
}

/** Where thrown and kicked guards travel. */
const empujable = ({ reglasVR }: Juego, g: Guardia): boolean => g.empuje14 || reglasVR?.tiro === true

// ---------------------------------------------------------------- the grab

/** Reach of the grab on each axis, and in height; m. A hair more than told, for rounding. */
const MANO = 0.8 + 1e-6
const MANO_ALTO = 0.9
const CUELLO = 10
/** Steps without a squeeze, and with the button up, until the guard is free. */
const SIN_APRETAR = 90
const BOTON_SUELTO = 9
/** The same button goes on with it, again and again: one press lets him go. */
function tenerlo(): Frase {
  const b = nombreDe('cuadrado')
  return {
    en: `GRABBED: ${b} AGAIN AND AGAIN CHOKES HIM (10 BREAK HIS NECK); HOLD AND MOVE TO DRAG HIM`,
    es: `AGARRADO: ${b} VARIAS VECES LO AHORCA (10 LE ROMPEN EL CUELLO); MANTENÉ Y MOVETE PARA ARRASTRARLO`,
  }
}

/** He stands, and has his hands free. */
const puedeAgarrar = (juego: Juego): boolean =>
  !juego.ov.reac && !juego.muerto && !juego.ov.combo && juego.postura() === 0

export function botonAgarre(juego: Juego, apretado: boolean): void {
  const { ov } = juego
  ov.cuadrado = apretado
  if (!apretado) return
  if (juego.agarrado) juego.apretar()
  else if (!puedeAgarrar(juego)) return
  else if (ov.mov) juego.tirarGuardia()
  else juego.agarrar()
}

/** Whom that button would grab or throw if it went down now; or, ahead of him, after so many metres more. */
export function aMano(juego: Juego, paso = 0): Guardia | null {
  if (juego.agarrado || !puedeAgarrar(juego)) return null
  const ya = juego.ov.mov ? delante(juego) : alLado(juego)
  return ya || !paso ? ya : delante(juego, MANO + paso)
}

/** The nearest guard within reach of his hands, on any side. */
function alLado(juego: Juego): Guardia | null {
  const p = juego.ctx.rig.position
  let g: Guardia | null = null
  let cerca = MANO
  for (const otro of juego.activos()) {
    if (ABAJO.has(otro.accion) || otro.accion === 'agarrado') continue
    const q = otro.o.position
    const lejos = Math.max(Math.abs(q.x - p.x), Math.abs(q.z - p.z))
    if (lejos > cerca || Math.abs(q.y - p.y) > MANO_ALTO || !alcanzable(juego, p, q)) continue
    cerca = lejos
    g = otro
  }
  return g
}

export function agarrar(juego: Juego): boolean {
  const g = alLado(juego)
  if (!g) return false
  const { ov } = juego
  g.golpes = 0
  g.faint--
  g.capturado = true
  g.dañoFrame = juego.frame
  g.durmiendo = false
  juego.quitarSuperpuesta(g)
  juego.cambiar(g, 'agarrado', A.AGARRADO, { fundido: 0.1 })
  juego.agarrado = g
  ov.tSin = ov.tSuelto = 0
  ov.accion = { clip: ANIM_AGARRE.apretar, t: 0 }
  sonido('golpe')
  sonido('v_agarrado', g.o.position)
  juego.ctx.aviso?.(decir(tenerlo()))
  return true
}

export function apretar(juego: Juego): void {
  const g = juego.agarrado
  if (!g) return
  const { ov } = juego
  g.golpes++
  g.faint--
  ov.tSin = 0
  ov.accion = { clip: ANIM_AGARRE.apretar, t: 0 }
  sonido('v_agarrado', g.o.position)
  if (g.golpes < CUELLO) return
  juego.agarrado = null
  g.vital = 0
  g.capturado = false
  juego.cambiar(g, 'cuelloRoto', A.CUELLO_ROTO, { loop: false })
  sonido('cuello')
  sonido('v_cuello', g.o.position)
  juego.vibrar(VIB.cuello)
  ov.accion = { clip: ANIM_AGARRE.cuello, t: 0, dur: 56 }
}

export function soltar(juego: Juego): void {
  const g = juego.agarrado
  if (!g) return
  juego.agarrado = null
  g.capturado = false
  juego.cambiar(g, 'soltado', A.SOLTADO, { loop: false })
}

/** One step of the hold. */
export function cuadroAgarre(juego: Juego): void {
  // The script may take away whom he holds.
  if (juego.agarrado?.inactivo) juego.agarrado = null
  if (!juego.agarrado) return
  const { ov } = juego
  ov.tSin++
  ov.tSuelto = ov.cuadrado ? 0 : ov.tSuelto + 1
  if (ov.tSin > SIN_APRETAR || ov.tSuelto >= BOTON_SUELTO) juego.soltar()
}

/** m/s while somebody is held, else null. */
export function velAgarre({ agarrado, ov, velArrastre }: Juego): number | null {
  if (!agarrado) return null
  return ov.cuadrado ? velArrastre : 0
}

// ---------------------------------------------------------------- the throw

/** Steps of his fall in which a thrown guard knocks others down, and how near they must be; m. */
const ARROLLA = { desde: 8, hasta: 19, radio: 0.9 } as const
/** Root-motion throw: steps of the impact and of the end, and the deepest fall that is survived. */
const TIRO = { gira: 24, impacto: 22, fin: 32, mortal: 3 } as const

const f = new Vector3()

/** The guard into whom he runs. */
function delante(juego: Juego, lejos = 1): Guardia | null {
  const yaw = juego.ctx.yawOrvek?.() ?? 0
  f.set(-Math.sin(yaw), 0, -Math.cos(yaw))
  return juego.guardiaGolpe(juego.ctx.rig.position, f, 0.2, lejos, 0.8)
}

export function tirarGuardia(juego: Juego): boolean {
  const pos = juego.ctx.rig.position
  const g = delante(juego)
  if (!g) return false
  const lado = (g.o.position.x - pos.x) * f.z - (g.o.position.z - pos.z) * f.x
  juego.ov.accion = { clip: lado > 0 ? ANIM_AGARRE.tiroDer : ANIM_AGARRE.tiroIzq, t: 0, dur: 22 }
  juego.dañar(g, 5, MODO.patada)
  sonido('v_tirado', g.o.position)
  g.tirado = { t: 0 }
  if (g.accion === 'cae' && empujable(juego, g)) {
    g.tiroVR = { rot: (direccionDe(f.x, f.z) + 2048) & 4095 }
    g.caidaImpacto = TIRO.impacto
    g.caidaDur = TIRO.fin
    juego.ponerClip(g, A.TIRADO, { loop: false })
  }
  return true
}

/** One step of all thrown guards: whom they hit falls, too. */
export function cuadroTirados(juego: Juego): void {
  for (const g of juego.ctx.guardias) {
    if (!g.tirado) continue
    const t = ++g.tirado.t
    if (t > ARROLLA.hasta || g.accion !== 'cae') g.tirado = null
    else if (t >= ARROLLA.desde) arrollar(juego, g)
  }
}

function arrollar(juego: Juego, g: Guardia): void {
  for (const otro of juego.activos()) {
    if (otro === g || otro.tirado || ABAJO.has(otro.accion) || otro.accion === 'agarrado') continue
    if (otro.o.position.distanceTo(g.o.position) < ARROLLA.radio) juego.dañar(otro, 3, MODO.patada)
  }
}

export function cuadroTiroVR(juego: Juego, g: Guardia): void {
  if (!g.tiroVR) return
  const p = g.o.position
  if (g.tAcc < TIRO.gira) {
    g.rot = g.turn = g.tiroVR.rot
    g.o.rotation.y = g.rot * ANG
  }
  const { anims } = juego.ctx
  const nombre = nombreClip(anims, A.TIRADO)
  const paso = nombre === null ? undefined : anims?.clips[nombre].paso
  const k = (g.tAcc - 1) * 2
  const x = (paso?.[k] ?? 0) * MM
  const z = (paso?.[k + 1] ?? 0) * MM
  const sen = Math.sin(g.rot * ANG)
  const cos = Math.cos(g.rot * ANG)
  p.x += x * cos + z * sen
  p.z += z * cos - x * sen
  if (g.tAcc !== TIRO.impacto || g.empuje14) return
  const piso = juego.alturaPiso(p.x, p.z, p.y)
  if (piso === null || piso < p.y - TIRO.mortal) g.vital = 0
}
