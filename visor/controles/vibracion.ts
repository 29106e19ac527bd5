// Every rumble of the engine: the pads' two motors, the headset controllers and the phone. All running
// patterns add up per motor at 30 Hz. Motor 1, the small one, is on or off; motor 2 runs at 0..255.
import { guardar, leer } from '../comun/preferencias'
import { pulsar } from '../comun/pulso'
import { FPS, limitar } from '../comun/unidades'
import { avisarCambio } from './cambios'
import { mandosCrudos } from './mandos'
import { type Lado, vibraQuest } from './quest'

/** Milliseconds of a tick. */
const MS = 1000 / FPS
const CLAVE = 'hw_vibra'

/** Flat pairs of intensity and ticks; (0, 0) ends a list early, intensity 0 is a pause. */
export interface Patron {
  m1?: readonly number[] | null
  m2?: readonly number[] | null
}

export const PATRONES: Record<string, Patron> = {
  harpool: { m1: [0, 2, 127, 4], m2: [145, 4, 75, 10] },
  leve: { m1: [127, 4], m2: [225, 1, 255, 2] },
  derribo: { m1: [127, 6], m2: [225, 1, 255, 4, 225, 2, 75, 8] },
  muerte: { m1: [127, 1], m2: [155, 3] },
  cuello: { m1: [0, 2, 127, 2], m2: [60, 2, 200, 4, 40, 2] },
  latido: { m2: [196, 4] },
  latidoCalmo: { m2: [148, 4] },
  tervik: { m1: [127, 1], m2: [150, 2] },
  tervikSil: { m2: [90, 2] },
  brannoc: { m1: [127, 1], m2: [110, 1] },
  ostrid: { m1: [127, 2], m2: [200, 2, 90, 4] },
  wendrel: { m1: [0, 2, 127, 2], m2: [120, 3, 60, 6] },
  lanzar: { m2: [70, 2] },
  boton: { m1: [127, 1] },
  explosion: { m1: [127, 4], m2: [255, 4, 160, 6, 60, 8] },
  chaff: { m2: [90, 4] },
}

/** Weapon sound effects that are felt, too. */
const SE_VIB: ReadonlyMap<number, string> = new Map([
  [1, 'tervik'],
  [82, 'tervikSil'],
  [48, 'brannoc'],
  [27, 'ostrid'],
  [44, 'lanzar'],
  [49, 'lanzar'],
  [50, 'boton'],
  [4, 'boton'],
  [41, 'explosion'],
  [66, 'chaff'],
  [76, 'wendrel'],
])
const SE_MISIL = 76
const ARMA_HARPOOL = 4
/** Metres at which an explosion is no longer felt. */
const ALCANCE = 25

export interface OpcionesVibrar {
  /** 0..1 */
  fuerza?: number
  /** One headset controller; both without it. */
  mano?: Lado
  /** False leaves out the pads, the headset or the phone. */
  mando?: boolean
  xr?: boolean
  celular?: boolean
}

interface Corrida {
  motor: 1 | 2
  pares: readonly number[]
  /** Place of the next pair. */
  i: number
  ticks: number
  v: number
  mano: Lado | undefined
  mando: boolean
  xr: boolean
}

/** What the engine needs of a headset session. */
export interface SesionVibra {
  readonly inputSources: Iterable<{
    readonly handedness: string
    readonly gamepad?: { readonly index: number; readonly hapticActuators?: readonly unknown[] } | null
  }>
}

export interface ContextoVibracion {
  /** The live headset session, or null. */
  sesion?: () => SesionVibra | null
  /** The hand that holds the weapon. */
  manoArma?: () => Lado
}

const contexto: Required<ContextoVibracion> = { sesion: () => null, manoArma: () => 'right' }
const corriendo: Corrida[] = []
let reloj: ReturnType<typeof setInterval> | null = null
/** Last output to the pads. */
let salida1 = 0
let salida2 = 0
/** When the phone's motor stops by itself. */
let finCelular = 0
let nativa: ((patron: VibratePattern) => boolean) | null = null
/** The option, while storage refuses to keep it. */
let sinGuardar: boolean | null = null

/** The running entries, for diagnostics. */
export const vibraciones: readonly Readonly<Corrida>[] = corriendo

export function configurarVibracion(o: ContextoVibracion): void {
  Object.assign(contexto, o)
}

/** Read from storage each time: the title's options write it, too. */
export const vibraActiva = (): boolean => sinGuardar ?? leer(CLAVE) !== '0'

export function ponerVibra(si: boolean): void {
  sinGuardar = guardar(CLAVE, si ? '1' : '0') ? null : si
  if (!si) {
    callar(true)
    llamarNativa(0)
    finCelular = 0
  }
  avisarCambio()
}

/** Starts a pattern by name or as it is; false when nothing vibrates. */
export function vibrar(patron: string | Patron, op: OpcionesVibrar = {}): boolean {
  const { fuerza = 1, mano, mando = true, xr = true, celular = true } = op
  const p = typeof patron !== 'string' ? patron : Object.hasOwn(PATRONES, patron) ? PATRONES[patron] : null
  if (!p || !(fuerza > 0.02) || !vibraActiva()) return false
  const listas = [p.m1, p.m2].map(l => (l && fuerza !== 1 ? escalar(l, fuerza) : (l ?? [])))
  listas.forEach((pares, m) => {
    if (pares.length) corriendo.push({ motor: m ? 2 : 1, pares, i: 0, ticks: 0, v: 0, mano, mando, xr })
  })
  if (celular) vibrarCelular(Math.round(Math.max(...listas.map(ticksActivos)) * MS))
  if (corriendo.length) reloj ??= setInterval(tick, MS)
  return true
}

const escalar = (pares: readonly number[], k: number) => pares.map((v, i) => (i % 2 ? v : Math.round(v * k)))

/** Ticks until the last pair that is felt has ended. */
function ticksActivos(pares: readonly number[]): number {
  let suma = 0
  let activos = 0
  for (let i = 0; i < pares.length; i += 2) {
    const v = pares[i]!
    const n = pares[i + 1] ?? 0
    if (v === 0 && n === 0) break
    suma += n
    if (v) activos = suma
  }
  return activos
}

function vibrarCelular(ms: number): void {
  const fin = performance.now() + ms
  if (ms <= 0 || !nativa || fin <= finCelular + 20) return
  if (matchMedia('(pointer: coarse)').matches && llamarNativa(ms)) finCelular = fin
}

function llamarNativa(patron: VibratePattern): boolean {
  // Before the first touch the browser refuses, and complains in the console.
  if (navigator.userActivation?.hasBeenActive === false) return false
  try {
    return nativa?.(patron) ?? false
  } catch {
    return false
  }
}

/** Motor 2 at `v` for one tick's value; two ticks overlap, so that no gap opens. */
export const vibrarCuadro = (v: number, op?: OpcionesVibrar): boolean =>
  vibrar({ m2: [limitar(Math.trunc(v), 0, 255), 2] }, op)

/** A plain buzz of `n` ticks. */
export const vibrarCuadros = (n: number, op?: OpcionesVibrar): boolean =>
  vibrar({ m2: [200, Math.max(1, Math.round(n))] }, op)

/** What is felt of a weapon's sound effect `dist` metres away. */
export function vibrarSE(id: number, arma?: number, dist = 0): boolean {
  const nombre = SE_VIB.get(id)
  if (!nombre) return false
  if (nombre === 'explosion' || nombre === 'chaff') {
    const k = Math.max(0, 1 - dist / ALCANCE)
    return k > 0.08 && vibrar(nombre, { fuerza: k })
  }
  return vibrarDisparo(id === SE_MISIL && arma === ARMA_HARPOOL ? 'harpool' : nombre)
}

/** A shot, felt in the hand that holds the weapon. */
export const vibrarDisparo = (nombre = 'tervik'): boolean => vibrar(nombre, { mano: contexto.manoArma() })

/** Sums of one tick: motors 1 and 2 of the pads, of the left and of the right hand. */
const sumas = { mando: [0, 0], left: [0, 0], right: [0, 0] }

function tick(): void {
  sumas.mando.fill(0)
  sumas.left.fill(0)
  sumas.right.fill(0)
  for (let k = corriendo.length - 1; k >= 0; k--) {
    const c = corriendo[k]!
    if (c.ticks <= 0 && !siguientePar(c)) {
      corriendo.splice(k, 1)
      continue
    }
    c.ticks--
    const m = c.motor - 1
    if (c.mando) sumas.mando[m]! += c.v
    if (c.xr && c.mano !== 'right') sumas.left[m]! += c.v
    if (c.xr && c.mano !== 'left') sumas.right[m]! += c.v
  }
  sacarMandos(sumas.mando[0] ? 1 : 0, Math.min(255, sumas.mando[1]!) / 255)
  sacarCasco()
  if (!corriendo.length) callar()
}

function siguientePar(c: Corrida): boolean {
  if (c.i >= c.pares.length) return false
  c.v = c.pares[c.i]!
  c.ticks = c.pares[c.i + 1] ?? 0
  c.i += 2
  return c.v !== 0 || c.ticks !== 0
}

function sacarMandos(m1: number, m2: number, siempre = false): void {
  if (!m1 && !m2 && !salida1 && !salida2 && !siempre) return
  salida1 = m1
  salida2 = m2
  for (const g of mandosCrudos()) {
    const motor = g?.vibrationActuator
    if (!motor) continue
    try {
      const hecho =
        !m1 && !m2 && motor.reset
          ? motor.reset()
          : motor.playEffect('dual-rumble', {
              startDelay: 0,
              duration: m1 || m2 ? Math.round(2 * MS) : 0,
              weakMagnitude: m1 * 0.8,
              strongMagnitude: m2,
            })
      hecho?.catch(() => {})
    } catch {
      // The other pads and outputs go on.
    }
  }
}

function sacarCasco(): void {
  const k = vibraQuest()
  const sesion = k > 0 ? contexto.sesion() : null
  if (!sesion) return
  for (const { handedness, gamepad } of sesion.inputSources) {
    const suma = handedness === 'left' || handedness === 'right' ? sumas[handedness] : null
    const fuerza = suma ? Math.max(Math.min(255, suma[1]!) / 255, suma[0] ? 0.35 : 0) * k : 0
    if (fuerza > 0) pulsar(gamepad?.hapticActuators?.[0], fuerza, Math.round(MS + 8))
  }
}

function callar(siempre = false): void {
  corriendo.length = 0
  if (reloj !== null) clearInterval(reloj)
  reloj = null
  sacarMandos(0, 0, siempre)
}

/** The page's own vibration call: whoever makes the phone vibrate reaches the pads and the headset, too. */
function vibrarPagina(patron: VibratePattern): boolean {
  if (!vibraActiva()) return true
  const ms = typeof patron === 'number' ? patron : [...patron].reduce((s, v, i) => (i % 2 ? s : s + v), 0)
  if (ms > 0) vibrar({ m2: [180, Math.max(1, Math.round(ms / MS))] }, { celular: false })
  return llamarNativa(patron)
}

export function instalarVibracion(): void {
  if (typeof window === 'undefined') return
  const original = navigator.vibrate
  if (typeof original === 'function') nativa = patron => Reflect.apply(original, navigator, [patron])
  try {
    Object.defineProperty(navigator, 'vibrate', { configurable: true, writable: true, value: vibrarPagina })
  } catch {
    // The platform's own call stays.
  }
}
