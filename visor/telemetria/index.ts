// The telemetry probe of the page. The debug log feeds it; on any page that no developer serves locally
// it asks nothing and sends nothing.
import { Mandos } from './mandos'
import { type EstadoSonda, esLocal, Sonda } from './sonda'

export type { Evento, Observadores } from './sonda'

declare global {
  interface Window {
    __tele?: {
      estado(): { estado: string; sid: string; cola: number }
      enviar(): void
      cadaPeriodo(): void
    }
  }
}

const RUTA = '/__tele'
const PERIODO = 5000
const TIPO = 'application/json'

export const local = typeof location !== 'undefined' && esLocal(location)
/** Eight characters that name one visit. */
export const nuevaSesion = () =>
  Array.from({ length: 8 }, () => Math.floor(Math.random() * 36).toString(36)).join('')
export const sid = nuevaSesion()

const mandos = new Mandos()
const sonda = new Sonda(
  {
    local,
    ahora: () => performance.now(),
    async preguntar() {
      const r = await fetch(RUTA, { cache: 'no-store' })
      return r.status === 204 && r.headers.get('X-QVR-Tele') === '1'
    },
    publicar: (body, keepalive) =>
      fetch(RUTA, { method: 'POST', headers: { 'Content-Type': TIPO }, body, keepalive }),
    baliza(cuerpo) {
      if (!navigator.sendBeacon) return false
      navigator.sendBeacon(RUTA, new Blob([cuerpo], { type: TIPO }))
      return true
    },
  },
  sid,
)

export const prendida = () => sonda.estado === 'prendida'
/** Filled in by modules that watch the game or take snapshots. */
export const observadores = sonda.observadores

/** Queues a record of the debug log. */
export function evento(tipo: string, msg: unknown, x?: unknown): void {
  sonda.evento(tipo, msg, x)
}

/** One drawn frame of `dt` real seconds. */
export function cuadro(dt: number): void {
  if (sonda.cuadro(dt)) mandos.leer()
}

/** The renderer exists: from now on there is a state to report. */
export function iniciar(opc: { renderer: unknown; estado?: () => EstadoSonda }): void {
  sonda.iniciar(opc.estado ?? (() => ({})))
}

const periodo = () => sonda.cadaPeriodo(mandos.tomar(sonda.leerEstado().xr === true))

sonda.alArrancar = () => {
  const pasivo = { capture: true, passive: true }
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
    estado: () => ({ estado: sonda.estado, sid, cola: sonda.cola.length }),
    enviar: () => void sonda.enviar(),
    cadaPeriodo: periodo,
  }
