// The player's side of the rules: damage and its reactions, the cold, and what happens to him in each step.
import { Vector3 } from 'three'
import { IT, VIDA_LLENA } from '../comun/equipo'
import { RUIDO } from '../comun/ruidos'
import { FPS, MM } from '../comun/unidades'
import { cuadroAgarre, cuadroTirados } from './combate'
import { ANIM_AGARRE, ANIM_DAÑO, DAÑO_DE_ARMA, DUR_DAÑO, LEVE, MODO, VIB } from './constantes'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { ClipOrvek, EstadoOrvek, ReaccionOrvek } from './tipos'

export const nuevoOrvek = (): EstadoOrvek => ({
  inv: 0,
  reac: null,
  parpadeo: false,
  boton: false,
  cuadrado: false,
  tSuelto: 0,
  tSin: 0,
  combo: null,
  estornudo: 0,
  mov: false,
  vel: 0,
  prev: null,
  pasos: 1,
  accion: null,
  enAgua: false,
  causa: null,
})

/**
 * juego.vida is a share from 0 to 1; this is the number of points that makes up the whole.
 */
export const vidaMax = ({ ctx }: Juego): number => ctx.inventario?.vidaMax ?? VIDA_LLENA

export const enPrimera = ({ ctx }: Juego): boolean =>
  ctx.inventario?.primeraPersona?.() ?? ctx.primeraPersona?.() ?? false

/** Invulnerable steps after a hit, and after getting up. */
const INV_GOLPE = 32
const INV_LEVANTA = 24
/** Height of a wound by stance, m. */
const HERIDA = [1.2, 0.6, 0.2] as const
const SE = { leve: 24, derribo: 25, piso: 51, estornudo: 19 } as const

// ---------------------------------------------------------------- damage

export function dañable(juego: Juego): boolean {
  // While he flinches, falls or gets up nothing can hit him; lying on the floor he can be hit
  // again once inv has run out.
  const { inv, reac } = juego.ov
  return !juego.muerto && !juego.ctx.vuelo() && inv === 0 && (!reac || reac.tipo === 'piso')
}

const herida = new Vector3()

/**
 * cuanto is in points, and only bullets go through dañoBala(). If that halves 64 to 32 and the
 * maximum is 128, a full life of 1 drops by 0.25 to 0.75. A refused hit returns false and changes
 * nothing.
 */
export function dañoOrvek(
  juego: Juego,
  cuanto: number,
  modo: number,
  fuerza?: { x: number; z: number } | null,
  punto?: Vector3 | null,
): boolean {
  if (!juego.dañable()) return false
  const { ctx, ov } = juego
  const { inventario } = ctx
  const puntos = modo === MODO.bala && inventario ? inventario.dañoBala(cuanto) : cuanto
  juego.vida = Math.max(0, juego.vida - puntos / vidaMax(juego))
  ov.causa = modo === MODO.bala ? 'bala' : 'golpe'
  ctx.daño?.()

  const leve = LEVE.includes(modo)
  sonido(leve ? SE.leve : SE.derribo)
  juego.vibrar(leve ? VIB.leve : VIB.derribo)
  if (punto) herida.copy(punto)
  else herida.copy(ctx.rig.position).y += HERIDA[juego.postura()] ?? HERIDA[0]
  juego.sangre(herida, modo)
  juego.alDañoOrvek?.(modo)
  juego.soltar()
  ov.combo = null

  // dañable() lets through no reaction but piso, so a hit on the floor keeps him lying with his
  // count running on. There, and for a light hit in first person, inv protects him at once;
  // otherwise the reaction itself does, and it sets inv later.
  if (ov.reac || (leve && enPrimera(juego))) ov.inv = INV_GOLPE
  else ov.reac = leve ? sacudon(juego) : derribo(juego, fuerza)
  return true
}

function sacudon(juego: Juego): ReaccionOrvek {
  const tierra = juego.postura() === 2
  return {
    tipo: 'sacudon',
    t: 0,
    dur: tierra ? DUR_DAÑO.sacudonTierra : DUR_DAÑO.sacudon,
    k: tierra ? 8 : juego.gvTime & 1 ? 0 : 1,
    lado: 1,
    empuje: { x: 0, z: 0 },
  }
}

/**
 * Odd and even frames fall to different sides. k is 2 or 3 here; reaccionOrvek() works out the
 * later clips from lado: 4 or 5 for lying, 6 or 7 for getting up. The push is halved, so 200
 * becomes 100 mm in a step.
 */
function derribo({ frame }: Juego, fuerza?: { x: number; z: number } | null): ReaccionOrvek {
  const lado = frame & 1 ? 1 : 2
  return {
    tipo: 'derribo',
    t: 0,
    dur: DUR_DAÑO.derribo,
    k: lado + 1,
    lado,
    empuje: { x: (fuerza?.x ?? 0) / 2, z: (fuerza?.z ?? 0) / 2 },
  }
}

// ---------------------------------------------------------------- what his body plays

const respuesta: ClipOrvek = { clip: '', unaVez: true, tipo: '' }

function tocar(clip: number, unaVez: boolean, tipo: string): ClipOrvek {
  respuesta.clip = `anim ${clip}`
  respuesta.unaVez = unaVez
  respuesta.tipo = tipo
  return respuesta
}

/** The answer is reused: read it at once. */
export function reaccionOrvek({ ov, agarrado, ctx }: Juego): ClipOrvek | null {
  const { reac, accion } = ov
  if (reac) {
    const fila = ANIM_DAÑO[DAÑO_DE_ARMA[ctx.inventario?.arma ?? -1] ?? 'ninguna']
    const k = reac.tipo === 'piso' ? 3 + reac.lado : reac.tipo === 'levanta' ? 5 + reac.lado : reac.k
    return tocar(fila[k], reac.tipo !== 'piso', reac.tipo)
  }
  if (accion) return tocar(accion.clip, true, 'agarre')
  if (!agarrado) return null
  if (ov.cuadrado && ov.mov) return tocar(ANIM_AGARRE.arrastre, false, 'arrastre')
  return tocar(ANIM_AGARRE.apretar, true, 'agarre')
}

export function orvekBloqueado({ padVR, ov, com }: Juego): boolean {
  return !!padVR || ov.reac !== null || com.danbowl?.accion === 'patea' || ov.accion?.dur !== undefined
}

// ---------------------------------------------------------------- one step

/** Steps of a grab's clip that tells no length. */
const DUR_AGARRE = 12
const MUEVE = 0.3 // m/s
/** Further than this in a step he was put there, m. */
const SALTO = 1

/**
 * The order matters: medirPaso() comes first so that the cold reads this step's mov, and inv
 * counts down before reaccionar(), so protection granted there keeps its full length. boton is
 * cleared after that, so a press lasts for one step.
 */
export function cuadroOrvek(juego: Juego, espectador: boolean): void {
  const { ov } = juego
  medirPaso(juego)
  if (ov.inv > 0) ov.inv--
  ov.parpadeo = ov.inv > 0 && ov.inv % 4 === 0
  if (ov.reac) reaccionar(juego, ov.reac)
  ov.boton = false
  if (ov.accion && ++ov.accion.t >= (ov.accion.dur ?? DUR_AGARRE)) ov.accion = null
  juego.cuadroCombo()
  cuadroAgarre(juego)
  cuadroTirados(juego)
  juego.cuadroSangre()
  if (espectador) return
  juego.cuadroResfrio()
  juego.cuadroHuellas()
  juego.cuadroAgua()
  juego.cuadroO2()
  juego.cuadroCamion()
  juego.cuadroCigarrillos()
  juego.cuadroAliento()
}

/**
 * Only the level distance counts. A move above SALTO gives speed 0, and when pasos is 0 the old
 * speed stays. prev has to be a copy: rig.position changes in place and would otherwise be
 * compared with itself.
 */
function medirPaso({ ov, ctx }: Juego): void {
  const p = ctx.rig.position
  if (ov.prev && ov.pasos > 0) {
    const paso = Math.hypot(p.x - ov.prev.x, p.z - ov.prev.z)
    ov.vel = paso > SALTO ? 0 : (paso / ov.pasos) * FPS
  }
  ov.prev = (ov.prev ?? new Vector3()).copy(p)
  ov.mov = ov.vel > MUEVE
}

/** Step of the knockdown from which the push fades; and those at which he hits the floor, by side. */
const FRENA = 16
const CAE = { 1: 12, 2: 20 } as const
/** He lies at least this long, and at most. */
const PISO = { min: 2, max: 150 } as const

/**
 * A knockdown passes through derribo, piso and levanta in one object, with t starting from 0 at
 * each; lado is kept, so the later clips match the side he fell to.
 */
function reaccionar(juego: Juego, r: ReaccionOrvek): void {
  const { ov } = juego
  r.t++
  if (r.tipo === 'sacudon') {
    if (r.t < r.dur) return
    ov.reac = null
    ov.inv = INV_GOLPE
  } else if (r.tipo === 'derribo') {
    empujar(juego, r)
    if (r.t === CAE[r.lado]) sonido(SE.piso, juego.ctx.rig.position)
    if (r.t < r.dur) return
    r.tipo = 'piso'
    r.t = 0
    ov.inv = INV_GOLPE
    ov.boton = false
    // Who holds a button by now hasn't pressed it to get up.
    juego.botonMando()
  } else if (r.tipo === 'piso') {
    // Asked in every step on the floor so that the memory of the pads stays current. A pad press
    // raises him at once, boton only from the third step, and at t = 151 he rises by himself.
    const mando = juego.botonMando()
    if (!mando && !(ov.boton && r.t > PISO.min) && r.t <= PISO.max) return
    r.tipo = 'levanta'
    r.t = 0
  } else if (r.t >= DUR_DAÑO.levanta) {
    ov.reac = null
    ov.inv = INV_LEVANTA
  }
}

/**
 * For 16 steps the push is even, then it loses an eighth per step and ends at 1 mm. From 100 mm
 * that makes 1.6 m and about 0.7 m more.
 */
function empujar(juego: Juego, { t, empuje: e }: ReaccionOrvek): void {
  if (t > FRENA) {
    e.x *= 7 / 8
    e.z *= 7 / 8
  }
  if (e.x * e.x + e.z * e.z <= 1) return
  const p = juego.ctx.rig.position
  p.x += e.x * MM
  p.z += e.z * MM
  juego.chocar(p, 0.3)
}

/** Buttons of each pad, as they were when last asked. */
const antes: boolean[][] = []

/** A button of any game pad has gone down since the last call. */
export function botonMando(_juego: Juego): boolean {
  // The memory is shared by all callers, so a press is reported once, to whoever asks first. A
  // button already down at the very first call counts as new.
  const mandos = typeof navigator === 'undefined' ? null : navigator.getGamepads?.()
  let nuevo = false
  mandos?.forEach((m, i) => {
    const eran = (antes[i] ??= [])
    m?.buttons.forEach(({ pressed }, k) => {
      if (pressed && !eran[k]) nuevo = true
      eran[k] = pressed
    })
  })
  return nuevo
}

// ---------------------------------------------------------------- the cold, the cigarettes

const RESFRIO = 900

export function cuadroResfrio(juego: Juego): void {
  const { ov, ctx, com } = juego
  if (!ctx.inventario?.resfriado) {
    ov.estornudo = 0
    return
  }
  if (com.modo !== 0 || ov.reac || juego.agarrado) return
  // The count goes on while he walks, so after 900 steps the sneeze waits for the first step in
  // which he stands. During a reaction or a grab it halts but isn't lost.
  if (++ov.estornudo < RESFRIO || ov.mov) return
  ov.estornudo = 0
  herida.copy(ctx.rig.position).y += 1.5
  sonido(SE.estornudo, herida)
  juego.setRuido(RUIDO.LLAMA, 16, herida)
  juego.vibrar(VIB.estornudo)
  ctx.aviso?.('¡ACHÚ!', 'ACHOO!')
}

export function cuadroCigarrillos({ ctx, gvTime }: Juego): void {
  const inv = ctx.inventario
  // One point goes at each multiple of 64 of gvTime while the item is selected, but the last point
  // is left to him.
  if (inv?.item !== IT.CIGS || gvTime % 64 !== 0 || inv.getVida() < 2) return
  inv.setVida(inv.getVida() - 1)
  ctx.daño?.()
}
