// Hazards that a stage places: air, water, breath in the cold, the truck ride; and their messages.
import { type Sprite, SpriteMaterial, Vector3 } from 'three'
import { CODIGO } from '../comun/codigos_sonido'
import { CAJAS, IT } from '../comun/equipo'
import { PALABRA } from '../comun/palabras'
import { mensajeDe, registrar, registrarError } from '../comun/registro'
import { RUIDO } from '../comun/ruidos'
import type { Actor, Opciones, ValoresMensaje } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { O2_MAX } from './constantes'
import { pintar } from './dibujos'
import type { Juego } from './juego'
import { numero, numeros } from './leer_opciones'
import { dibujo } from './marcas'
import { enPrimera, vidaMax } from './orvek'
import { sonido } from './sonido'

/** Runs a procedure of the stage script; may throw. */
export type CorrerProc = (id: number, args?: number[]) => unknown

/**
 * An area's settings beside the state that `respirar` changes each step. The carried fractions
 * stay below 4096, so slow drains and burns add up exactly instead of being rounded away.
 */
export interface AreaO2 {
  nombre: number
  /** Damage and air in 4096ths a step. */
  gasto: number
  dañoSinAire: number
  h: number
  /**
   * Divides `gasto` while the gas mask is the chosen item. Both `areaO2` and the MASCARA message
   * turn 0 into 1, so the division can't fail.
   */
  m: number
  r: number
  proc: number
  on: boolean
  dañoOn: boolean
  /** Fractions carried over: drain, damage, recovery; and the warning's counter. */
  restoGasto: number
  restoDaño: number
  restoR: number
  avisos: number
}

export interface AreaAgua {
  nombre: number
  /** Smaller corner, then larger; mm. */
  b: number[]
  proc: number
  /**
   * `cuerpo`, `cabeza` and `ojo` hold the answer of the last step. They start false, so a player
   * who begins inside an area counts as entering it.
   */
  cuerpo: boolean
  cabeza: boolean
  ojo: boolean
  dos: boolean
  sinRuido: boolean
  /**
   * Armed by a message and used up by the next entry of the body.
   */
  salpica: boolean
}

/**
 * `t` is the number of steps between puffs, tested as a remainder of the game's counter. Zero
 * would give no puffs, since a remainder by 0 is NaN.
 */
export interface Aliento {
  nombre: number
  t: number
  visible: boolean
}

export interface CamionCaja {
  nombre: number
  t: number
  procs: number[]
  adentro: boolean
  /**
   * The box being counted for, or -1 when there is none.
   */
  item: number
  cuenta: number
  pos: Vector3 | null
}

export interface Vaho {
  s: Sprite
  edad: number
}

// ---------------------------------------------------------------- actors

/** The script procedures of an option's entries; 0 none. */
const procs = (opts: Opciones): number[] =>
  (opts.e ?? []).map(v => (v !== null && typeof v === 'object' && 'proc' in v ? v.proc : 0))

const areaO2 = ({ nombre, opts }: Actor): AreaO2 => {
  const o = numeros(opts, 'o')
  const i = numeros(opts, 'i')
  return {
    nombre,
    gasto: o?.[0] ?? 0,
    dañoSinAire: o?.[1] ?? 0,
    h: numero(opts, 'h', 0),
    m: numero(opts, 'm', 1) || 1,
    r: numero(opts, 'r', 0),
    proc: procs(opts)[0] ?? 0,
    on: !!i?.[0],
    dañoOn: !!i?.[1],
    restoGasto: 0,
    restoDaño: 0,
    restoR: 0,
    avisos: 0,
  }
}

/**
 * Fewer than six numbers make no box to test against; the null is then passed over by `guardar`.
 */
const areaAgua = ({ tipo, nombre, opts }: Actor): AreaAgua | null => {
  const b = numeros(opts, 'b')
  if (!b || b.length < 6) return null
  return {
    nombre,
    b,
    proc: procs(opts)[0] ?? 0,
    cuerpo: false,
    cabeza: false,
    ojo: false,
    dos: tipo === 'WT_AREA2',
    sinRuido: numero(opts, 's', 0) !== 0,
    salpica: false,
  }
}

const aliento = ({ nombre, opts }: Actor): Aliento => ({ nombre, t: numero(opts, 't', 64), visible: true })

const camion = ({ nombre, opts }: Actor): CamionCaja => ({
  nombre,
  t: numero(opts, 't', 90),
  procs: procs(opts),
  adentro: false,
  item: -1,
  cuenta: 0,
  pos: null,
})

/** Keeps an actor once, however often it is handed over. */
function guardar<T extends { nombre: number }>(lista: T[], nuevo: T | null): void {
  // The first one stays, with its running state; a later actor of the same name is dropped, even
  // if its options differ. Names are compared within one list only.
  if (nuevo && !lista.some(v => v.nombre === nuevo.nombre)) lista.push(nuevo)
}

const TIPOS: Record<string, ((juego: Juego, a: Actor) => void) | undefined> = {
  FEWDAMAGE: (juego, a) => guardar(juego.o2s, areaO2(a)),
  WT_AREA: (juego, a) => guardar(juego.aguas, areaAgua(a)),
  WT_AREA2: (juego, a) => guardar(juego.aguas, areaAgua(a)),
  ORVBREATH: (juego, a) => guardar(juego.alientos, aliento(a)),
  TRUCKTRAP: (juego, a) => guardar(juego.camionesCaja, camion(a)),
}

export function actoresJuego(
  juego: Juego,
  actores: readonly Actor[],
  { proc }: { proc?: CorrerProc | null },
): void {
  // A call without a procedure runner leaves the earlier one in place.
  if (proc) juego.proc = proc
  // The own-property test keeps a type named like an inherited member, such as "constructor", from
  // being called as a maker. Unknown types are passed over.
  for (const a of actores) if (Object.hasOwn(TIPOS, a.tipo)) TIPOS[a.tipo]?.(juego, a)
}

/** A procedure that fails is told of; the step goes on. */
function correr(juego: Juego, id: number, ...args: number[]): void {
  if (!id) return
  try {
    juego.proc?.(id, args)
  } catch (e) {
    registrarError('juego', `proc ${id}: ${mensajeDe(e)}`)
  }
}

// ---------------------------------------------------------------- messages

const ENTRA = PALABRA.ENTRAR
const SALE = PALABRA.SALIR

/** A table of message codes: each changes its actor. */
type Codigos<T> = Record<number, ((actor: T, v: ValoresMensaje, juego: Juego) => void) | undefined>

const entero = (v: number | undefined) => Math.trunc(v ?? 0)

const AGUA: Codigos<AreaAgua> = {
  [PALABRA.SALPICA]: a => void (a.salpica = true),
  [PALABRA.NO_SALPICA]: a => void (a.salpica = false),
}
const CAMION: Codigos<CamionCaja> = {
  // Starts with no box noted, so `cuadroCamion` sees a change of item on its next step and takes
  // his place anew.
  [ENTRA]: (c, _, juego) => {
    c.adentro = true
    contarDeNuevo(juego, c, -1)
  },
  [SALE]: c => void (c.adentro = false),
}
const O2: Codigos<AreaO2> = {
  [PALABRA.AHOGA]: a => void (a.on = true),
  [PALABRA.DEJA_RESPIRAR]: a => void (a.on = false),
  [PALABRA.QUEMA]: a => void (a.dañoOn = true),
  [PALABRA.NO_QUEMA]: a => void (a.dañoOn = false),
  // Both values are replaced together: a message without the second one sets the damage to 0.
  [PALABRA.GASTO]: (a, v) => {
    a.gasto = entero(v[1])
    a.dañoSinAire = entero(v[2])
  },
  [PALABRA.ARDOR]: (a, v) => void (a.h = entero(v[1])),
  [PALABRA.MASCARA]: (a, v) => void (a.m = entero(v[1]) || 1),
}

function atender<T>(juego: Juego, codigos: Codigos<T>, actor: T, v: ValoresMensaje): boolean {
  const hacer = codigos[v[0]]
  hacer?.(actor, v, juego)
  return hacer !== undefined
}

/** True when one of these actors took the message. */
export function mensaje(juego: Juego, destino: number, valores: ValoresMensaje): boolean {
  if (!Array.isArray(valores)) return false
  // The lists are searched in a fixed order and the first actor of that name decides. If its table
  // lacks the code the answer is false, and the later lists aren't tried.
  const es = (v: { nombre: number }) => v.nombre === destino
  const vaho = juego.alientos.find(es)
  if (vaho) {
    // Any code other than ENTRAR hides the breath, and the message still counts as taken.
    vaho.visible = valores[0] === ENTRA
    return true
  }
  const agua = juego.aguas.find(es)
  if (agua) return atender(juego, AGUA, agua, valores)
  const caja = juego.camionesCaja.find(es)
  if (caja) return atender(juego, CAMION, caja, valores)
  const aire = juego.o2s.find(es)
  return aire !== undefined && atender(juego, O2, aire, valores)
}

// ---------------------------------------------------------------- water

const SE_AGUA = { chapuzon: 176, agua: 177, sumerge: 178, burbujas: 179 } as const
/** What the script is told. */
const PROC_AGUA = {
  cabeza: [PALABRA.CABEZA_SALE, PALABRA.CABEZA_ENTRA],
  ojo: [PALABRA.OJO_SALE, PALABRA.OJO_ENTRA],
} as const
/** By stance, mm: the head above the feet, and the body's height where the page doesn't tell it. */
const CABEZA = [1550, 900, 456] as const
const CUERPO = [1700, 1100, 450] as const

/**
 * The faces count as inside. The corners must be in order, smaller first, or nothing is ever
 * inside.
 */
const dentro = (b: number[], x: number, y: number, z: number) =>
  x >= b[0] && x <= b[3] && y >= b[1] && y <= b[4] && z >= b[2] && z <= b[5]

/**
 * Scratch vectors, overwritten on each call; whoever keeps a position must copy it.
 */
const control = new Vector3()
const ojo = new Vector3()
const lugar = new Vector3()

export function cuadroAgua(juego: Juego): void {
  const { aguas, ctx, ov } = juego
  if (!aguas.length) return
  const k = juego.postura()
  const { x, y, z } = juego.movOrvek(control)
  // The rig stands in metres and the areas in mm: crouching (stance 1) with the feet at 0.2 m
  // gives 200 + 900 = 1100.
  const cabeza = ctx.rig.position.y / MM + (CABEZA[k] ?? CABEZA[0])
  const medio = (ctx.altoCuerpo?.() ?? CUERPO[k] ?? CUERPO[0]) / 2
  // The eye is asked for only if some WT_AREA2 exists. Without an eye position `ojo` keeps its
  // last state.
  const mira = aguas.some(a => a.dos) ? ctx.ojo?.() : null
  if (mira) ojo.copy(mira).divideScalar(MM)
  let cambia = false
  for (const a of aguas) {
    // Sounds and noise come from the top face of the area, straight above or below him.
    lugar.set(x, a.b[4], z).multiplyScalar(MM)
    const cuerpo = dentro(a.b, x, a.dos ? y - medio : y, z)
    if (cuerpo !== a.cuerpo) {
      a.cuerpo = cuerpo
      cambia = true
      mojar(juego, a)
    }
    if (a.dos && mira && dentro(a.b, ojo.x, ojo.y, ojo.z) !== a.ojo) {
      a.ojo = !a.ojo
      if (a.ojo) sonido(SE_AGUA.sumerge)
      else ctx.cortarSonido?.(CODIGO.cortaBucles)
      correr(juego, a.proc, PROC_AGUA.ojo[a.ojo ? 1 : 0])
    }
    if (dentro(a.b, x, cabeza, z) !== a.cabeza) {
      a.cabeza = !a.cabeza
      if (!a.cabeza) sonido(SE_AGUA.burbujas, lugar)
      correr(juego, a.proc, PROC_AGUA.cabeza[a.cabeza ? 1 : 0])
    }
  }
  // From one area into the next he stays in the water, whichever of them comes first.
  if (cambia) ov.enAgua = aguas.some(a => a.cuerpo && !a.dos)
}

/** The body has gone into the water or come out of it, at `lugar`. */
function mojar(juego: Juego, a: AreaAgua): void {
  // A WT_AREA2 splashes on every entry, a WT_AREA only when a message has armed it. Leaving never
  // splashes.
  const salpica = a.cuerpo && (a.dos || a.salpica)
  if (salpica) a.salpica = false
  if (salpica) sonido(SE_AGUA.chapuzon, lugar)
  else if (!a.dos) sonido(SE_AGUA.agua, lugar)
  // Quietly entering a WT_AREA is the one change that guards don't hear; coming out of it is
  // heard.
  const ruido = a.dos || salpica || !a.cuerpo
  if (ruido && !a.sinRuido) juego.setRuido(RUIDO.LLAMA, 2, lugar)
}

// ---------------------------------------------------------------- air

const SE_AIRE = 106
/** Warnings sound and flash on every 16th. */
const CADA_AVISO = 16
const PROC_AIRE = { tierra: PALABRA.MUERE_TENDIDO, otra: PALABRA.MUERE } as const

export function cuadroO2(juego: Juego): void {
  for (const a of juego.o2s) {
    // Tested before each area, because the one before may have ended the game for him.
    if (juego.muerto) return
    respirar(juego, a)
  }
}

function respirar(juego: Juego, a: AreaO2): void {
  let daño = 0
  let avisa = false
  if (a.on) {
    const divisor = juego.ctx.inventario?.item === IT.GASMASK ? a.m : 1
    // Fixed point: the low 12 bits are carried and the rest is whole units. With `gasto` 6000, `m`
    // 4 and 3000 carried, 3000 + 1500 = 4500 takes 1 unit and leaves 404.
    const suma = a.restoGasto + Math.trunc(a.gasto / divisor)
    a.restoGasto = suma & 4095
    juego.o2 -= suma >> 12
    // Reaching exactly 0 doesn't hurt yet. At 0, damage falls in the steps that take a whole unit:
    // with an undivided `gasto` of 1024, one step in four.
    if (juego.o2 < 0) {
      juego.o2 = 0
      daño = a.dañoSinAire
      avisa = true
    }
  } else {
    // Every area that is off gives back its own `r`, even while another drains the same air.
    const suma = a.restoR + a.r
    a.restoR = suma & 4095
    juego.o2 = Math.min(O2_MAX, juego.o2 + (suma >> 12))
  }
  if (a.dañoOn) {
    avisa = true
    daño += a.h
  }
  // Already dead: no more damage or warnings, and the death procedure isn't run a second time.
  if (juego.vida <= 0) return
  const suma = a.restoDaño + daño
  a.restoDaño = suma & 4095
  const puntos = suma >> 12
  // Counts only steps with a warning, and isn't set back when the danger ends, so the next one may
  // sound sooner than after 16.
  if (avisa && ++a.avisos % CADA_AVISO === 0) {
    sonido(SE_AIRE)
    juego.ctx.daño?.()
  }
  if (puntos <= 0) return
  // Life is a fraction of the maximum, so points are divided first: a sum of 9000 is 2 points with
  // 808 carried.
  juego.vida = Math.max(0, juego.vida - puntos / vidaMax(juego))
  juego.ov.causa = 'aire'
  if (juego.vida <= 0 && !tieneRacion(juego))
    correr(juego, a.proc, juego.postura() === 2 ? PROC_AIRE.tierra : PROC_AIRE.otra)
}

/** An equipped ration will save him. */
function tieneRacion({ ctx: { inventario: i } }: Juego): boolean {
  return i?.item === IT.RATION && i.items[IT.RATION] > 0 && !i.congeladas
}

/** Air 0..1 while it isn't full, else null. */
export const o2Hud = ({ o2 }: Juego): number | null => (o2 < O2_MAX ? o2 / O2_MAX : null)

// ---------------------------------------------------------------- the truck ride

const QUIETO = 0.1 * MM

/**
 * The position is copied because the rig's own vector changes as he moves; the stored vector is
 * reused.
 */
function contarDeNuevo(juego: Juego, c: CamionCaja, item: number): void {
  c.item = item
  c.cuenta = 0
  c.pos = (c.pos ?? new Vector3()).copy(juego.ctx.rig.position)
}

export function cuadroCamion(juego: Juego): void {
  const { camionesCaja, ctx, com } = juego
  const inv = ctx.inventario
  if (!inv) return
  for (const c of camionesCaja) {
    if (!c.adentro) continue
    // Its procedures stand in the order of the boxes.
    const k = CAJAS.indexOf(inv.item)
    // Another box, no box or crouching begins again and skips this step's count. With no box -1 is
    // stored, so taking one up begins again too.
    if (k < 0 || inv.item !== c.item || inv.agachado) {
      contarDeNuevo(juego, c, k < 0 ? -1 : inv.item)
      continue
    }
    // Measured from where the count last began, so a slow drift adds up until it passes the limit.
    const movio = !c.pos || c.pos.distanceTo(ctx.rig.position) > QUIETO
    if (movio || inv.abierto || com.modo !== 0 || juego.orvekBloqueado()) contarDeNuevo(juego, c, inv.item)
    // With `t` 90 the count must reach 91, and the step after that runs the procedure.
    if (c.cuenta > c.t) {
      // If the box has no procedure the count simply starts over.
      c.cuenta = 0
      const proc = c.procs[k] ?? 0
      if (proc) {
        // Cleared before the call, so the ride starts once per ENTRAR message, and a procedure
        // that sends a new one isn't overruled afterwards.
        c.adentro = false
        registrar('juego', `camión: caja ${'ABC'[k]}, proc ${proc}`)
        correr(juego, proc)
        continue
      }
    }
    c.cuenta++
  }
}

// ---------------------------------------------------------------- breath in the cold

const VIDA_VAHO = 24
/** Height above the feet by stance, and way ahead; m. */
const BOCA = { alto: [1.55, 0.92, 0.35], delante: 0.18 } as const
const PASO_VAHO = 0.006

/**
 * Made with the first puff and shared by all of them.
 */
let nube: ReturnType<typeof pintar> | null = null
const texturaNube = () =>
  (nube ??= pintar(32, (x, y) => [255, 255, 255, Math.max(0, 204 * (1 - Math.hypot(x, y) / 16))]))

/** A puff that has gone is kept hidden for the next one. */
function exhalar(juego: Juego): void {
  // With `t` 64 and a life of 24 steps one sprite is enough; another is made only while all are
  // still in the air.
  let v = juego.vahos.find(v => v.edad >= VIDA_VAHO)
  if (!v) {
    // Each puff needs its own material, since its opacity fades by its own age.
    const material = new SpriteMaterial({ map: texturaNube(), transparent: true, depthWrite: false })
    v = { s: dibujo(material, 0, 0, 0), edad: 0 }
    juego.vahos.push(v)
    juego.ctx.mundo.add(v.s)
  }
  v.edad = 0
  v.s.visible = true
  const yaw = juego.ctx.yawOrvek?.() ?? 0
  const { x, y, z } = juego.ctx.rig.position
  v.s.position.set(
    x - Math.sin(yaw) * BOCA.delante,
    y + (BOCA.alto[juego.postura()] ?? BOCA.alto[0]),
    z - Math.cos(yaw) * BOCA.delante,
  )
}

export function cuadroAliento(juego: Juego): void {
  const { alientos, vahos, ov, com, ctx } = juego
  // The first visible actor alone sets the rhythm; others are ignored until it is hidden.
  const a = alientos.find(a => a.visible)
  // `exhalar` comes before the ageing loop, so a reused sprite gets its new size and opacity in
  // the same step. Puffs already out go on ageing when these conditions fail.
  if (a && juego.gvTime % a.t === 0 && com.modo !== 1 && !ov.mov && !ov.reac && !enPrimera(juego))
    exhalar(juego)
  if (!vahos.length) return
  const yaw = ctx.yawOrvek?.() ?? 0
  for (const v of vahos) {
    if (v.edad >= VIDA_VAHO) continue
    if (++v.edad >= VIDA_VAHO) {
      v.s.visible = false
      continue
    }
    // Uses the present heading, so puffs in the air turn with him.
    v.s.position.x -= Math.sin(yaw) * PASO_VAHO
    v.s.position.y += 0.3 * PASO_VAHO
    v.s.position.z -= Math.cos(yaw) * PASO_VAHO
    // Grows from 0.092 at age 1 to 0.356 at age 23, while the opacity falls from about 0.48 to
    // 0.02.
    v.s.scale.setScalar(0.08 + v.edad * 0.012)
    v.s.material.opacity = 0.5 * (1 - v.edad / VIDA_VAHO)
  }
}

export function quitarAlientos(juego: Juego): void {
  for (const { s } of juego.vahos) {
    s.removeFromParent()
    // Frees the material but not its map: the shared texture stays in `nube` for later puffs.
    s.material.dispose()
  }
  juego.vahos.length = 0
}
