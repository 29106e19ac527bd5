// The telemetry probe of the page. The debug log feeds it; on any page that no developer serves locally
// it asks nothing and sends nothing.
import type { WebGLRenderer } from 'three'
import { mensajeDe, registrar } from '../comun/registro'
import { dispositivo } from './aparato'
import { Mandos } from './mandos'
import type { Puesto } from './puesto'
import { type EstadoSonda, esLocal, Sonda } from './sonda'
import type { Vista } from './vistazo'

export { describirAparato } from './aparato'
export type { Evento, Observadores } from './sonda'

declare global {
  interface Window {
    __tele?: {
      estado(): { estado: string; sid: string; cola: number; marcas: number; pasadas: number }
      enviar(): void
      cadaPeriodo(): void
      marcar(motivo: string, extra?: Record<string, unknown>): void
      vista(ancho?: number): Omit<Vista, 'px'> | null
    }
  }
}

const RUTA = '/__tele'
const PERIODO = 5000
const TIPO = 'application/json'
/** Pages without play draw no frames that count; the pads are read all the same after so long. */
const SIN_CUADRO = 200 // ms
const ANCHO = 64

export const local = typeof location !== 'undefined' && esLocal(location)
/** Eight characters that name one visit. */
export const nuevaSesion = () =>
  Array.from({ length: 8 }, () => Math.floor(Math.random() * 36).toString(36)).join('')
export const sid = nuevaSesion()

const publicar = (body: string, keepalive: boolean) =>
  fetch(RUTA, { method: 'POST', headers: { 'Content-Type': TIPO }, body, keepalive })

const mandos = new Mandos()
const sonda = new Sonda(
  {
    local,
    ahora: () => performance.now(),
    async preguntar() {
      const r = await fetch(RUTA, { cache: 'no-store' })
      return r.status === 204 && r.headers.get('X-QVR-Tele') === '1'
    },
    publicar,
    baliza(cuerpo) {
      if (!navigator.sendBeacon) return false
      navigator.sendBeacon(RUTA, new Blob([cuerpo], { type: TIPO }))
      return true
    },
  },
  sid,
)

let R: WebGLRenderer | null = null
let puesto: Puesto | null = null
let ultimoCuadro = 0
/** What the log said before anybody could read it. */
const dichos: [tipo: string, msg: string][] = []
const DICHOS_MAX = 100

export const prendida = () => sonda.estado === 'prendida'

/** Queues a record of the debug log. */
export function evento(tipo: string, msg: unknown, x?: unknown): void {
  sonda.evento(tipo, msg, x)
}

const leerMandos = () => mandos.leer(R?.xr.isPresenting ? R.xr.getSession()?.inputSources : undefined)

/** One drawn frame of `dt` real seconds. */
export function cuadro(dt: number): void {
  if (!sonda.cuadro(dt)) return
  ultimoCuadro = performance.now()
  leerMandos()
}

/** The renderer exists: from now on there is a state to report. */
export function iniciar(opc: { renderer: WebGLRenderer; estado?: () => EstadoSonda }): void {
  R = opc.renderer
  const estado = opc.estado ?? ((): EstadoSonda => ({}))
  sonda.iniciar(() => {
    const e = estado()
    // Its live script knows the stage that is played; the page knows the one chosen.
    return { ...e, esc: window.__qvr?.guion?.st ?? e.esc }
  })
}

const periodo = () => sonda.cadaPeriodo(mandos.tomar(R?.xr.isPresenting === true))

async function montar(dibujante: WebGLRenderer): Promise<void> {
  const m = await import('./puesto')
  puesto = m.montar(
    sonda,
    dibujante,
    (e, foto) => void publicar(sonda.carta([e], foto), false).catch(() => {}),
    () => {
      if (performance.now() - ultimoCuadro > SIN_CUADRO) leerMandos()
    },
  )
  mandos.alGesto = puesto.marcar
  for (const [tipo, msg] of dichos.splice(0)) sonda.observadores.leer?.(tipo, msg)
}

sonda.observadores.leer = (tipo, msg) => void (dichos.length < DICHOS_MAX && dichos.push([tipo, msg]))
sonda.observadores.aparato = () => R && dispositivo(R)

sonda.alArrancar = () => {
  const pasivo = { capture: true, passive: true }
  if (R) montar(R).catch((e: unknown) => registrar('aviso', `la sonda no mira el juego: ${mensajeDe(e)}`))
  setInterval(periodo, PERIODO)
  addEventListener('keydown', e => !e.repeat && e.code && mandos.tecla(e.code), pasivo)
  addEventListener('pointerdown', () => mandos.clic(), pasivo)
  addEventListener('gamepadconnected', e => {
    mandos.conectado()
    sonda.poner({ tipo: 'mandos', conectado: e.gamepad.id.slice(0, 80) })
  })
  addEventListener('pagehide', () => {
    sonda.poner({ tipo: 'fin', motivo: 'pagehide' })
    void sonda.enviar(true)
  })
  document.addEventListener('visibilitychange', () => {
    sonda.poner({ tipo: 'visible', v: !document.hidden })
    if (!document.hidden) return
    sonda.ocultar()
    void sonda.enviar(true)
  })
}

if (typeof window !== 'undefined')
  window.__tele = {
    estado: () => ({
      estado: sonda.estado,
      sid,
      cola: sonda.cola.length,
      marcas: puesto?.marcas.n ?? 0,
      pasadas: puesto?.pasadas.lista.length ?? 0,
    }),
    enviar: () => void sonda.enviar(),
    cadaPeriodo: periodo,
    marcar: (motivo, extra) => puesto?.marcas.marcar(motivo, extra),
    vista(ancho = ANCHO) {
      const v = puesto?.marcas.vista(ancho)
      return v ? { w: v.w, h: v.h, luz: v.luz, max: v.max } : null
    },
  }
