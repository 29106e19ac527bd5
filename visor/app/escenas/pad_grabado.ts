// Applies a recorded pad to the player, frame by frame, and gives him back as he was.
import { IT } from '../../comun/equipo'
import type { Actor } from '../../comun/tipos_nivel'
import { ANG, FPS, limitar, normalizarAngulo } from '../../comun/unidades'
import { BOTON, DemoCancel, PadDemo } from '../../paddemo'
import { guion } from '../enlaces/guion_vivo'
import { binocularesListos } from '../enlaces/miras'
import { enVR } from '../escena_base'
import { E, enJuegoReal, type Vista } from '../estado'
import { ponerVista } from '../jugador/vistas'

/** Who takes the pad from the player. */
export const padDemo = new PadDemo()
export const demoCancel = new DemoCancel()

const A_INVENTARIO =
  BOTON.L1 |
  BOTON.L2 |
  BOTON.R1 |
  BOTON.R2 |
  BOTON.ARRIBA |
  BOTON.ABAJO |
  BOTON.IZQ |
  BOTON.DER |
  BOTON.CIR |
  BOTON.CRU
const ZOOM = { cerca: 320, lejos: 3200 } as const
/** The further the glass reaches, the finer it turns: 4096ths a frame. */
const giroBinoculares = (zoom: number) => (zoom < 1024 ? 16 : zoom < 2048 ? 4 : 1)
const PITCH_BINOCULARES = 512
const OJOS = { giro: 32, alza: 16, abajo: -400, arriba: 320 } as const
/** Part of the way to a heading that is left after one frame. */
const RESTA = 0.75

const mira = () => E.inventario?.item === IT.SCOPE
/** The recording looks through the player's eyes now. */
export const enPrimeraGrabada = () => padDemo.activo && (mira() || (padDemo.bits & BOTON.TRI) !== 0)

const eje = (mas: number, menos: number) =>
  Number((padDemo.bits & mas) !== 0) - Number((padDemo.bits & menos) !== 0)

const soltarInventario = () => {
  if (E.inventario && E.inventario.padExterno !== null) E.inventario.padExterno = null
}

/** `arg`: 0 played, 1 cut by the player; the actor's own end procedure is told. */
export function finPadDemo(actor: Actor | null = null, arg: number | null = null): void {
  soltarInventario()
  E.pdMov.f = E.pdMov.s = 0
  const antes = E.pdVista
  E.pdVista = E.pdRumbo = null
  if (antes && antes !== E.vista && !enVR()) {
    // The eyes come back as they were turned last.
    const { yaw } = E
    ponerVista(antes)
    E.yaw = yaw
    if (antes !== 'primera') E.rumbo = yaw
  }
  if (E.armas) E.armas.zoomPedido = ZOOM.cerca
  if (arg === 1) E.vocast?.pararVozJuego()
  if (actor && arg !== null) guion.eventoActor(actor, 'f', [arg])
}

/** Stops it without a word to the script. */
export function cortarPadDemo(): void {
  if (!padDemo.activo && E.pdVista === null) return
  padDemo.cortar()
  finPadDemo()
}

/** A recording begins to look where the player was heading, whatever view he came from. */
function verPor(v: Vista): void {
  if (v === E.vista) return
  const { rumbo } = E
  const deFuera = E.vista !== 'primera'
  ponerVista(v)
  if (v !== 'primera' || !deFuera) return
  E.yaw = rumbo
  E.pitch = 0
}

function mirarLejos(n: number, df: number, ds: number): void {
  const { armas } = E
  E.pdRumbo = null
  if (n === 0 || !armas || !binocularesListos()) return
  const paso = giroBinoculares(armas.zoomItem) * ANG * n
  E.yaw -= ds * paso
  E.pitch = limitar(E.pitch + df * paso, -PITCH_BINOCULARES * ANG, PITCH_BINOCULARES * ANG)
  const { bits } = padDemo
  armas.zoomPedido = bits & BOTON.CIR ? ZOOM.lejos : bits & BOTON.CRU ? ZOOM.cerca : armas.zoomItem
}

function mirar(n: number, df: number, ds: number): void {
  E.pdRumbo = null
  if (n === 0) return
  E.yaw -= ds * OJOS.giro * n * ANG
  E.pitch = limitar(E.pitch + df * OJOS.alza * n * ANG, OJOS.abajo * ANG, OJOS.arriba * ANG)
}

function caminar(dt: number, df: number, ds: number): void {
  E.pdMov.f = df
  E.pdMov.s = ds
  if (df || ds) E.pdRumbo = (E.camJuego?.resultado().rumboPad ?? 0) + Math.atan2(-ds, df)
  else if (E.pdRumbo !== null && E.vista === 'arriba' && dt > 0)
    E.rumbo += normalizarAngulo(E.pdRumbo - E.rumbo) * (1 - RESTA ** (dt * FPS))
}

/** `dt`: real seconds, 0 while the game is paused or the radio open. */
export function actualizarPadDemo(dt: number): void {
  if (!padDemo.activo) {
    soltarInventario()
    return
  }
  if (!enJuegoReal() || E.nivel?.id !== padDemo.st) {
    cortarPadDemo()
    return
  }
  if (padDemo.cancelable && (E.teclas.KeyC || E.botonesCineVR & BOTON.CRU)) {
    E.teclas.KeyC = false
    E.botonesCineVR &= ~BOTON.CRU
    padDemo.cancelar()
    return
  }
  if (E.pdVista === null) {
    E.pdVista = E.vista
    E.pdRumbo = null
    // It was recorded by somebody who looked straight ahead.
    if (!enVR()) E.pitch = 0
  }
  const n = E.cargaNivel || E.cambiando ? 0 : padDemo.avanzar(dt)
  if (!padDemo.activo) return
  // This one ended, gave his view back, and its script has begun the next.
  if (E.pdVista === null) {
    actualizarPadDemo(0)
    return
  }
  if (E.inventario) E.inventario.padExterno = padDemo.bits & A_INVENTARIO
  // Until its voice speaks he sees what he saw.
  if (!enVR() && !padDemo.esperando) verPor(enPrimeraGrabada() ? 'primera' : 'arriba')
  E.pdMov.f = E.pdMov.s = 0
  // The arrows belong to the menu.
  if (E.inventario?.abierto) return
  const df = eje(BOTON.ARRIBA, BOTON.ABAJO)
  const ds = eje(BOTON.DER, BOTON.IZQ)
  if (mira()) mirarLejos(n, df, ds)
  else if (padDemo.bits & BOTON.TRI) mirar(n, df, ds)
  else caminar(dt, df, ds)
}
