// Directional mines that the player lays: they fade from view, and fire at whoever steps before them.
import { BoxGeometry, Mesh, Vector3 } from 'three'
import { randS } from '../comun/azar'
import { NOMBRE_ARMA, WP } from '../comun/equipo'
import { DURA_EXPLOSION, RUIDO } from '../comun/ruidos'
import { ANG, MM } from '../comun/unidades'
import { type Guardia, MODO } from '../juego'
import type { Armas } from './armas'
import { ALTURA, BLAST, SE_ARMA } from './constantes'
import { hacer } from './gatillo'
import { delante, llano } from './lugar'
import { asentar, color, propio } from './modelos'
import type { Mina, Resultado } from './tipos'

/**
 * Counts only the player's own mines that haven't fired; those laid by others take no place.
 */
const MAX = 8
/** Steps for which the hand stays empty. */
const MANO_VACIA = 13
/** How far ahead it is laid, and how near one has to crawl to take it; m. */
const PONE = 0.6
/**
 * Greater than PONE, so a mine laid while prone lies within reach at once; `nueva` keeps it from
 * being taken straight back.
 */
const LEVANTA = 0.8
/** Steps for which it can be seen. */
const VISIBLE = 64
const ALTO_GUARDIA = 1.8
const TIERRA = 2
/** The zone before it: its middle, half its side, and its band of heights; m. */
const ZONA = { lejos: 0.6, medio: 0.5, sube: 0.45, baja: 0.25, pies: 0.2 } as const

/**
 * `asentar` is run on loaded models only, so this fallback box is raised by half its height, 0.06,
 * to stand on the floor by itself.
 */
const forma = new BoxGeometry(0.22, 0.12, 0.05).translate(0, 0.06, 0)
/**
 * Shared by the functions below: the way the mine faces, which `esquirla` reads after
 * `dispararMina` has set it.
 */
const f = new Vector3()
/**
 * Overwritten by each `pieDe`, so its result holds only until the next call.
 */
const v = new Vector3()

export function ponerMina(armas: Armas, _o: Vector3, d: Vector3): Resultado | null {
  const { inv } = armas
  const puestas = armas.minas.filter(m => m.propia && !m.disparada).length
  if (inv.armas[WP.FENNICK] <= 0 || puestas >= MAX) return null
  llano(d, f)
  const p = armas.posOrvek().clone()
  // A wall 0.4 m ahead leaves 0.3 m, and one right before him leaves 0, so the mine never ends up
  // behind it.
  p.addScaledVector(f, delante(armas, f, PONE, 0.1))
  // Asked after the step forward, since the floor there may differ from the one under his feet.
  p.y = armas.piso(p)
  // An aim along +x gives a quarter turn; `dispararMina` gets the direction back with sine and
  // cosine.
  const mina = armas.crearMina(p, Math.atan2(f.x, f.z), true)
  mina.nueva = true
  inv.armas[WP.FENNICK]--
  armas.se(SE_ARMA.PLAXET_PONER, armas.posOrvek())
  hacer(armas, 'pone', WP.FENNICK)
  armas.tManoVacia = MANO_VACIA
  return { mina }
}

export function crearMina(armas: Armas, p: Vector3, rot: number, propia: boolean): Mina {
  const obj = armas.modelo('FENNICK', () => propio(new Mesh(forma, color(0x4a5a3a))), asentar)
  obj.position.copy(p)
  obj.rotation.y = rot
  const mina: Mina = {
    pos: p.clone(),
    rot,
    propia,
    nueva: false,
    t: 0,
    disparada: false,
    obj,
    full: false,
    levantada: false,
    borrar: false,
  }
  armas.minas.push(mina)
  return mina
}

/**
 * Turns the point into the mine's own frame. With `rot` 0 and the mine at the origin, the zone
 * runs from z 0.1 to 1.1 and x -0.5 to 0.5. In height the body from `q.y` to `q.y + alto` has to
 * touch the band, so feet up to 0.65 above the mine still count.
 */
export function dentroZona({ pos, rot }: Mina, q: Vector3, alto: number): boolean {
  const s = Math.sin(rot)
  const c = Math.cos(rot)
  const x = q.x - pos.x - s * ZONA.lejos
  const z = q.z - pos.z - c * ZONA.lejos
  if (Math.abs(x * c - z * s) > ZONA.medio || Math.abs(x * s + z * c) > ZONA.medio) return false
  return q.y - ZONA.pies <= pos.y + ZONA.sube && q.y + alto >= pos.y - ZONA.baja
}

const alturaDe = (armas: Armas): number => ALTURA[armas.postura()] ?? ALTURA[0]

/** Who crawls isn't seen by it. */
const pisaOrvek = (armas: Armas, m: Mina): boolean =>
  armas.postura() !== TIERRA && armas.dentroZona(m, armas.posOrvek(), alturaDe(armas))

export function cuadroMinas(armas: Armas): void {
  const { minas, inv } = armas
  if (!minas.length) return
  const guardias = armas.guardias()
  const pies = armas.posOrvek()
  const aTierra = armas.postura() === TIERRA
  for (const m of minas) {
    if (m.disparada) continue
    // Counts on even while the thermal filter shows it, so it is hidden as soon as the filter
    // goes.
    m.obj.visible = ++m.t < VISIBLE || inv.filtro === 'termica'
    const alcanza = aTierra && pies.distanceTo(m.pos) <= LEVANTA
    // Comes before the zone test: a mine within a prone player's reach doesn't fire in this step,
    // even when he can't carry it.
    if (alcanza && !m.nueva) {
      levantar(armas, m)
      continue
    }
    // Once he rises or moves away, the mine can be taken up and the full notice can be given
    // again.
    if (!alcanza) m.nueva = m.full = false
    const orvek = !armas.juego?.ctx.vuelo() && pisaOrvek(armas, m)
    if (orvek || guardias.some(g => armas.dentroZona(m, pieDe(armas, g), ALTO_GUARDIA))) armas.dispararMina(m)
  }
  // Backwards, because a splice shifts the entries after it; and after the loop above, which must
  // not lose its place.
  for (let i = minas.length - 1; i >= 0; i--) if (minas[i].borrar) minas.splice(i, 1)
}

const pieDe = (armas: Armas, g: Guardia): Vector3 => v.copy(g.o.position).setY(armas.pies(g))

function levantar(armas: Armas, m: Mina): void {
  const { inv, ctx } = armas
  if (inv.armas[WP.FENNICK] >= inv.armasMax[WP.FENNICK]) {
    if (m.full) return
    m.full = true
    armas.se(SE_ARMA.LLENO, m.pos)
    ctx.aviso?.('FULL')
    return
  }
  // The count may be negative for a weapon he doesn't have: -1 becomes 1, not 0.
  inv.armas[WP.FENNICK] = Math.max(0, inv.armas[WP.FENNICK]) + 1
  armas.se(SE_ARMA.TOMAR, m.pos)
  ctx.aviso?.(NOMBRE_ARMA[WP.FENNICK] ?? '')
  m.disparada = m.levantada = m.borrar = true
  m.obj.removeFromParent()
}

// ---------------------------------------------------------------- firing

const ESQUIRLAS = { n: 16, alcance: 10, daño: 256, radio: 0.35, empuje: 1500 / 32 } as const
/** Height of the player by stance for a fragment, and his half width; m. */
const BLANCO = { alto: [1.6, 0.9, 0.35], medio: 0.3 } as const
/** What a guard loses of his `faint`: without any he passes out. */
const DESMAYO = 3
/** Steps from the blast until the mine itself is gone. */
const SE_VA = 6

const o = new Vector3()
const d = new Vector3()
const desde = new Vector3()
const ARRIBA = new Vector3(0, 1, 0)

export function dispararMina(armas: Armas, m: Mina): void {
  const { juego } = armas
  // Set first, so that `cuadroMinas` skips it while it still stands in the list.
  m.disparada = true
  m.obj.visible = true
  f.set(Math.sin(m.rot), 0, Math.cos(m.rot))
  o.copy(m.pos).y += 0.25
  armas.se(SE_ARMA.EXPLOSION, o)
  armas.ruido(RUIDO.EXPLOSION, DURA_EXPLOSION, o)
  armas.visualExplosion(d.copy(o).addScaledVector(f, 0.3), 0.7)

  // A set, because one guard may take the blast and several fragments but is to be listed once.
  const dados = new Set<Guardia>()
  for (const g of armas.guardias()) {
    if (!armas.dentroZona(m, pieDe(armas, g), ALTO_GUARDIA)) continue
    juego?.dañar(g, BLAST.normal, MODO.bala)
    // Only for those who outlive the blast.
    if (g.vital > 0) juego?.dañar(g, DESMAYO, MODO.patada)
    dados.add(g)
  }
  // Gathered here and dealt in one call below. Prone he escapes the blast itself, yet fragments
  // can still add 256 each.
  let orvek = pisaOrvek(armas, m) ? BLAST.normal : 0
  let empuje: { x: number; z: number } | null = null
  for (let i = 0; i < ESQUIRLAS.n; i++) {
    esquirla()
    const en = blanco(armas)
    if (en === 'orvek') {
      orvek += ESQUIRLAS.daño
      // The first fragment to hit him gives the push; the blast alone gives none.
      empuje ??= { x: d.x * ESQUIRLAS.empuje, z: d.z * ESQUIRLAS.empuje }
    } else if (en) {
      juego?.dañar(en, ESQUIRLAS.daño, MODO.bala)
      dados.add(en)
    }
  }
  if (orvek > 0 && juego?.dañoOrvek(orvek, MODO.derribo, empuje)) juego.ov.causa = 'explosion'
  armas.ultimaMina = [...dados]
  armas.fx.push({
    t: 0,
    dur: SE_VA,
    fin() {
      m.obj.removeFromParent()
      m.borrar = true
    },
  })
}

/** Start and direction of one fragment: up to an eighth of a turn off the front. */
function esquirla(): void {
  // Sideways along the mine's width: a front of +z gives an offset along x.
  desde.set(f.z, 0, -f.x).multiplyScalar(randS(256) * MM)
  desde.y = randS(128) * MM
  desde.add(o)
  const alza = randS(512) * ANG
  // Turned first, then shortened by the cosine and raised by the sine, which keeps the length at
  // 1.
  d.copy(f)
    .applyAxisAngle(ARRIBA, randS(512) * ANG)
    .multiplyScalar(Math.cos(alza))
    .setY(Math.sin(alza))
    .normalize()
}

/** Whom the fragment meets first. */
function blanco(armas: Armas): Guardia | 'orvek' | null {
  // The nearest wall bounds both searches, so nobody behind it is hit.
  const lejos = armas.pared(desde, d, ESQUIRLAS.alcance)?.distance ?? ESQUIRLAS.alcance
  const dado = armas.guardiaEn(desde, d, lejos, ESQUIRLAS.radio)
  const t = hastaOrvek(armas, lejos)
  // A player who is missed counts as infinitely far, so any guard found wins; at equal distance
  // the guard takes it.
  if (dado && dado.dist <= t) return dado.g
  return t < Infinity ? 'orvek' : null
}

function hastaOrvek(armas: Armas, lejos: number): number {
  const p = armas.posOrvek()
  const t = (p.x - desde.x) * d.x + (p.z - desde.z) * d.z
  if (t <= 0 || t >= lejos) return Infinity
  if (Math.hypot(desde.x + t * d.x - p.x, desde.z + t * d.z - p.z) >= BLANCO.medio) return Infinity
  const y = desde.y + (d.y * t) / Math.hypot(d.x, d.z) - p.y
  // At 0.5 m above his feet a fragment hits him crouched (0.9) but passes over him prone (0.35).
  return y >= 0 && y <= (BLANCO.alto[armas.postura()] ?? BLANCO.alto[0]) ? t : Infinity
}
