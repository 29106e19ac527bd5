// Small services: sight cones for the radar, the pistol of stages without weapons, blood, vibration.
import { BufferAttribute, BufferGeometry, Points, PointsMaterial, Vector3 } from 'three'
import { muestra } from '../comun/muestras'
import { RUIDO } from '../comun/ruidos'
import { PARED } from '../comun/tipos_nivel'
import { ANG, FPS, MM } from '../comun/unidades'
import { animo } from './acciones'
import { ALT_CONTROL, MODO, type Patron } from './constantes'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Accion, Guardia } from './tipos'

// ---------------------------------------------------------------- radar

export interface ConoRadar {
  /**
   * The guard's own position vector, not a copy: it moves along with him between calls, so readers
   * must not write to it.
   */
  p: Vector3
  /** Radians. */
  r: number
  /** Length in metres; 0 draws no cone. */
  dis: number
  /** Half the opening, radians. */
  mitad: number
  estado: 'normal' | 'sospecha' | 'alerta' | 'evasion'
  color: 'celeste' | 'rojo'
  alerta: boolean
  /** Above the player, metres. */
  alto: number
  enAltura: boolean
  guardia: Guardia
}

/**
 * Keeps one record for each guard and reuses it, so a radar drawn often makes only a new list. The
 * weak keys let a record go together with its guard.
 */
const conos = new WeakMap<Guardia, ConoRadar>()

function cono(g: Guardia): ConoRadar {
  let c = conos.get(g)
  if (!c) {
    const { position: p } = g.o
    c = {
      p,
      r: 0,
      dis: 0,
      mitad: 0,
      estado: 'normal',
      color: 'celeste',
      alerta: false,
      alto: 0,
      enAltura: true,
      guardia: g,
    }
    conos.set(g, c)
  }
  return c
}

/** A new list of records that are written anew in each call. */
export function conosRadar(juego: Juego): ConoRadar[] {
  const lista: ConoRadar[] = []
  // Heights are compared with the player's control height in his present posture; a posture
  // without an entry falls back to the first one.
  const yo = juego.ctx.rig.position.y + (ALT_CONTROL[juego.postura()] ?? ALT_CONTROL[0])
  const { guardias } = juego.ctx
  for (let i = 0; i < guardias.length; i++) {
    const g = guardias[i]
    if (g.inactivo || g.faseout || g.borrado || !g.listo || !g.o.visible) continue
    if (g.accion === 'muerto' || g.accion === 'cuelloRoto') continue
    const c = cono(g)
    const animoG = animo(g)
    c.r = g.facedir * ANG
    c.dis = g.vision.len * MM
    c.mitad = g.vision.angle * ANG
    c.estado = animoG === 'patrulla' ? 'normal' : animoG
    c.alerta = c.estado !== 'normal'
    c.color = c.alerta ? 'rojo' : 'celeste'
    c.alto = g.o.position.y + 1 - yo
    // The band includes -2 and excludes 2. With a control height of 1 m, a guard on the same floor
    // gives 0 + 1 - 1 = 0 and is level; one 3 m higher gives 3 and is not.
    c.enAltura = c.alto >= -2 && c.alto < 2
    lista.push(c)
  }
  return lista
}

// ---------------------------------------------------------------- pistol

export interface Disparo {
  impacto: Vector3
  guardia: Guardia | null
}

const PASOS_RECARGA = 36
const ALCANCE = 60
const DAÑO = 64
/** A guard as a cylinder: radius, height standing and lying; m. */
const CUERPO = { radio: 0.33, alto: 1.85, tendido: 0.5 } as const
const TENDIDO: ReadonlySet<Accion> = new Set(['piso', 'cae', 'soltado'])

const dir = new Vector3()

/**
 * Null means that no round was fired, because a reload is running or the magazine is empty.
 * Otherwise a round is spent and the result holds the end of the shot, with the guard it met or
 * null.
 */
export function disparar(juego: Juego, o: Vector3, d: Vector3): Disparo | null {
  const { arma } = juego
  if (arma.recargando > 0) return null
  if (arma.balas <= 0) {
    sonido('vacio')
    juego.setRuido(RUIDO.LEVE, 2, o)
    if (arma.reserva > 0) juego.recargar()
    else juego.ctx.aviso?.('SIN BALAS', 'NO AMMO')
    return null
  }
  arma.balas--
  sonido('tervik')
  juego.setRuido(RUIDO.DISPARO, 2, o)
  // Made one unit long, so that the distances along it below are metres; the caller's vector stays
  // unchanged.
  dir.copy(d).normalize()
  let lejos = Math.min(ALCANCE, juego.muros.rayo(o.x, o.y, o.z, dir.x, dir.y, dir.z, ALCANCE, PARED.vista))
  let guardia: Guardia | null = null
  for (const g of juego.activos()) {
    if (g.accion === 'muerto') continue
    const t = cruce(o, dir, g)
    // The limit starts at the wall or the full range and shrinks to each nearer guard, so the
    // nearest one is left at the end. A miss is Infinity and drops out here too.
    if (t >= lejos) continue
    lejos = t
    guardia = g
  }
  const impacto = o.clone().addScaledVector(dir, lejos)
  if (guardia) juego.dañar(guardia, DAÑO, MODO.bala)
  return { impacto, guardia }
}

/** Way along the line to where it passes through a guard; Infinity when it misses him. */
function cruce(o: Vector3, d: Vector3, { o: { position: p }, accion }: Guardia): number {
  // Squared length of the direction seen from above. A line that is almost vertical has no usable
  // value here, and the division below would blow up.
  const plano = d.x * d.x + d.z * d.z
  if (plano < 1e-12) return Infinity
  // The point where the line comes closest to his axis, not where it enters the cylinder. From (0,
  // 1.5, 0) along +z, a guard at (0.2, 0, 5) gives t = 5, passed at 0.2 m and a height of 1.5: a
  // hit if he stands, a miss if he lies.
  const t = ((p.x - o.x) * d.x + (p.z - o.z) * d.z) / plano
  if (t <= 0 || Math.hypot(o.x + d.x * t - p.x, o.z + d.z * t - p.z) > CUERPO.radio) return Infinity
  const alto = o.y + d.y * t - p.y
  return alto >= 0 && alto <= (TENDIDO.has(accion) ? CUERPO.tendido : CUERPO.alto) ? t : Infinity
}

export function recargar(juego: Juego): void {
  const { arma } = juego
  if (arma.recargando > 0 || arma.balas >= arma.cargador || arma.reserva <= 0) return
  // The rounds move over only when this count runs out; until then it blocks both shots and a
  // second reload.
  arma.recargando = PASOS_RECARGA
  sonido('recarga')
  juego.ctx.aviso?.('RECARGANDO', 'RELOADING')
}

/** One step of a reload. */
export function cuadroRecarga({ arma }: Juego): void {
  // The count falls before it is tested, so a reload of 36 is finished by the 36th call.
  if (arma.recargando <= 0 || --arma.recargando > 0) return
  // With 5 of 12 rounds loaded and 4 in reserve, min(7, 4) = 4 move over, leaving 9 and 0.
  const n = Math.min(arma.cargador - arma.balas, arma.reserva)
  arma.balas += n
  arma.reserva -= n
}

// ---------------------------------------------------------------- blood

export interface Sangre {
  puntos: Points<BufferGeometry, PointsMaterial>
  /** x, y, z of each particle, m a step. */
  vel: Float32Array
  edad: number
}

const GOTAS = 16
const VIDA = 16
const CAIDA = 0.011

/** Drops fade through their own colour's opacity, so that all bursts share two materials. */
const tinta = (size: number) =>
  new PointsMaterial({
    color: 0x8a0000,
    size,
    sizeAttenuation: false,
    transparent: true,
    depthWrite: false,
    vertexColors: true,
  })
const NIEBLA = tinta(2)
const CHORRO = tinta(3)

/**
 * The attribute works on the array it is given, so each burst needs its own. Colours have four
 * components because the fourth carries the opacity of a single drop.
 */
function gotas(pos: Float32Array, material: PointsMaterial): Sangre['puntos'] {
  const forma = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(pos, 3))
    .setAttribute('color', new BufferAttribute(new Float32Array(GOTAS * 4).fill(1), 4))
  return new Points(forma, material)
}
muestra(() => gotas(new Float32Array(GOTAS * 3), NIEBLA))

export function sangre(juego: Juego, p: Vector3, modo: number): void {
  const chorros = modo === MODO.derribo ? 2 : modo === MODO.puño ? 0 : 1
  const giro = Math.random() * 2 * Math.PI
  const dx = Math.sin(giro)
  const dz = Math.cos(giro)
  const pos = new Float32Array(GOTAS * 3)
  const vel = new Float32Array(GOTAS * 3)
  for (let i = 0; i < GOTAS; i++) {
    const [a, b, c, u] = [Math.random(), Math.random(), Math.random(), Math.random()]
    if (!chorros) vel.set([(a - 0.5) * 0.03, b * 0.018, (c - 0.5) * 0.03], i * 3)
    else {
      // With one jet the remainder is 0 for each drop and all fly the same way; with two, the odd
      // drops fly in the opposite direction.
      const v = (0.03 + 0.04 * u) * (i % chorros ? -1 : 1)
      vel.set([dx * v + 0.02 * (a - 0.5), 0.02 + 0.04 * b, dz * v + 0.02 * (c - 0.5)], i * 3)
    }
    pos.set([p.x, p.y, p.z], i * 3)
  }
  const puntos = gotas(pos, chorros ? CHORRO : NIEBLA)
  // Culling would rely on bounds worked out once, while the drops fly away from the single point
  // where they start.
  puntos.frustumCulled = false
  puntos.userData.propio = true
  puntos.userData.sinColision = true
  puntos.raycast = () => {}
  juego.ctx.mundo.add(puntos)
  juego.sangres.push({ puntos, vel, edad: 0 })
}

export function cuadroSangre(juego: Juego): void {
  const { sangres } = juego
  // Runs backwards, so that taking out a finished burst doesn't make the loop skip its neighbour.
  for (let i = sangres.length - 1; i >= 0; i--) {
    const s = sangres[i]
    if (++s.edad >= VIDA) {
      secar(s)
      sangres.splice(i, 1)
      continue
    }
    const { position: pos, color } = s.puntos.geometry.attributes
    for (let k = 0; k < GOTAS; k++) {
      // Gravity acts before the move: a drop that starts upwards at 0.02 rises 0.009 in its first
      // step and sinks 0.002 in its second.
      s.vel[k * 3 + 1] -= CAIDA
      pos.setXYZ(
        k,
        pos.getX(k) + s.vel[k * 3],
        pos.getY(k) + s.vel[k * 3 + 1],
        pos.getZ(k) + s.vel[k * 3 + 2],
      )
      color.setW(k, 1 - s.edad / VIDA)
    }
    pos.needsUpdate = true
    color.needsUpdate = true
  }
}

/**
 * Frees only the geometry, which belongs to this burst; the material is shared with others and
 * must stay.
 */
function secar({ puntos }: Sangre): void {
  puntos.removeFromParent()
  puntos.geometry.dispose()
}

export function quitarSangre(juego: Juego): void {
  juego.sangres.forEach(secar)
  juego.sangres.length = 0
}

// ---------------------------------------------------------------- vibration

export function vibrar({ ctx }: Juego, patron: Patron | null | undefined): void {
  // Only an explicit false switches vibration off; a context without this question counts as
  // switched on.
  if (!patron || ctx.vibraActiva?.() === false) return
  ctx.vibrarMando?.(patron.flat())
  const pasos = patron.reduce((suma, [, n]) => suma + n, 0)
  // Turns steps into units of 33 ms, at least one. At 30 steps a second, 15 steps are 500 ms,
  // which is 15.15 and rounds to 15.
  ctx.vibrar?.(Math.max(1, Math.round((pasos * 1000) / FPS / 33)))
}
