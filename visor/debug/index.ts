// The debug log of the page. It is the first module that the page loads: from then on it records what
// goes wrong, wherever it happens. `iniciar` adds what only exists later: renderer, state, panel.
import type { WebGLRenderer } from 'three'
import { interruptores } from '../comun/preferencias'
import { mensajeDe, ponerRegistrador } from '../comun/registro'
import * as telemetria from '../telemetria'
import { Bitacora, type EstadoPagina, TIC } from './bitacora'
import { capturar, consola } from './captura'
import { Panel } from './panel'
import type { MensajeVigia, Volvio } from './vigia'

export type { Dibujante, EstadoPagina } from './bitacora'

declare global {
  interface Performance {
    readonly memory?: { readonly usedJSHeapSize: number }
  }
  interface Navigator {
    readonly deviceMemory?: number
  }
  interface Window {
    debugLog?: typeof log
  }
}

/** Where batches and freeze reports go, beside the player page. */
const RECEPTOR = 'log.php'
/** Names this site to the receiver; set when the site is built. */
const CLAVE: string = import.meta.env?.VITE_CLAVE_REGISTRO ?? 'qx-zt'
const JSON_TIPO = 'application/json'

const b = new Bitacora({
  sonda: telemetria,
  clave: CLAVE,
  sid: telemetria.nuevaSesion(),
  ahora: () => performance.now(),
  oculta: () => document.hidden,
  memoria: () => performance.memory?.usedJSHeapSize,
  correo: {
    baliza(cuerpo) {
      if (!navigator.sendBeacon) return false
      navigator.sendBeacon(RECEPTOR, new Blob([cuerpo], { type: JSON_TIPO }))
      return true
    },
    publicar: (body, keepalive) =>
      fetch(RECEPTOR, { method: 'POST', headers: { 'Content-Type': JSON_TIPO }, body, keepalive }),
  },
})

/** Writes one record. `extra` is any value that converts to JSON. */
export function log(tipo: string, msg: unknown, extra?: unknown): void {
  b.log(tipo, msg, extra)
}

/** One drawn frame of `dt` real seconds, not capped. */
export function cuadro(dt: number): void {
  b.cuadro(dt)
}

let panel: Panel | null = null

/** Shows or hides the panel. */
export function alternar(): void {
  panel ??= new Panel(b)
  panel.alternar()
}

let vigia: Worker | null = null

function avisarVigia(m: MensajeVigia): void {
  try {
    vigia?.postMessage(m)
  } catch {
    // A lost heartbeat only makes the silence longer.
  }
}

function construirVigia(): void {
  try {
    vigia = new Worker(new URL('./vigia_hilo.ts', import.meta.url), { type: 'module' })
  } catch (e) {
    log('aviso', `sin vigilante: ${mensajeDe(e)}`)
    return
  }
  vigia.addEventListener('error', e => {
    vigia = null
    log('aviso', `sin vigilante: ${e.message ?? 'no cargó'}`)
  })
  vigia.addEventListener('message', (e: MessageEvent<Volvio>) => {
    if (b.visibleHace(2000))
      log('trabon', `la página volvió tras ${e.data.s.toFixed(1)} s congelada`, b.foto())
  })
  avisarVigia({ sid: b.sid, receptor: new URL(RECEPTOR, location.href).href, clave: CLAVE })
}

function ponerAtajos(): void {
  addEventListener('keydown', e => {
    if (!e.ctrlKey || !e.shiftKey || e.code !== 'KeyD') return
    e.preventDefault()
    alternar()
  })
  let toques: number[] = []
  addEventListener(
    'pointerdown',
    e => {
      if (e.clientX > 90 || e.clientY > 90) return
      const ahora = performance.now()
      toques = toques.filter(t => ahora - t < 1500)
      toques.push(ahora)
      if (toques.length < 5) return
      toques = []
      alternar()
    },
    { capture: true, passive: true },
  )
  if (interruptores.has('debug')) alternar()
}

/** Called once, as soon as the renderer exists. */
export function iniciar(opc: { renderer: WebGLRenderer; estado?: () => EstadoPagina }): void {
  b.dibujante = opc.renderer
  if (opc.estado) b.estado = opc.estado
  telemetria.iniciar({ renderer: opc.renderer, estado: () => b.foto() })
  const ficha = telemetria.describirAparato(opc.renderer)
  log('info', 'inicio', ficha)
  b.agregar('inicio', 'sesión nueva', ficha)
  void b.enviar()
  ponerAtajos()
  const lienzo = opc.renderer.domElement
  lienzo.addEventListener('webglcontextlost', () =>
    log('error', 'se perdió el contexto WebGL (memoria de video)', b.foto()),
  )
  lienzo.addEventListener('webglcontextrestored', () => log('aviso', 'contexto WebGL recuperado'))
}

function arrancar(): void {
  window.debugLog = log
  capturar(log)
  ponerRegistrador((etiqueta, texto, error) => {
    if (!error) return log(etiqueta, texto)
    consola.warn(`[${etiqueta}] ${texto}`)
    log('error', `[${etiqueta}] ${texto}`)
  })
  setInterval(() => b.tic(), TIC)
  setInterval(() => vigia && avisarVigia({ tipo: 'ping', estado: b.foto() }), 1000)
  setInterval(() => b.fotografiar(), 15_000)
  setInterval(() => void b.enviar(), 30_000)
  addEventListener('pagehide', () => {
    log('info', 'salida de la página')
    b.agregar('fin', 'pagehide')
    void b.enviar(true)
  })
  document.addEventListener('visibilitychange', () => {
    avisarVigia({ tipo: 'visible', v: !document.hidden })
    if (!document.hidden) return b.aparecer()
    b.agregar('oculta', '')
    void b.enviar(true)
  })
  construirVigia()
}

if (typeof window !== 'undefined') arrancar()
