// Puts the probe's watchers and marks to work in the running game. Loaded once a receiver wants them.
import type { WebGLRenderer } from 'three'
import { NOMBRE_ARMA, NOMBRE_ITEM } from '../inventario'
import { A_MANO, CADA_NEGRO, Marcas } from './marcas'
import { Pasadas } from './pasadas'
import { alEmpezarXR } from './presentacion'
import type { Sonda } from './sonda'
import { CADA, Vigias } from './vigias'
import { dos, type Mirador, type PaginaVista, trabasActivas } from './vista'

/**
 * A negative index gives '-', and a missing or empty entry falls back to the kind and number:
 * index 7 without a name becomes 'arma7'.
 */
const nombre = (tabla: readonly string[], que: string) => (i: number) =>
  i < 0 ? '-' : tabla[i] || `${que}${i}`

export interface Puesto {
  marcas: Marcas
  pasadas: Pasadas
  marcar(): void
  /** One look at the game. */
  sondear(): void
}

/**
 * Read anew at each call, since the page object may appear or change after the watchers are
 * mounted.
 */
const pagina = (): PaginaVista | null => window.__qvr ?? null

/**
 * The first match wins: being in a duct hides crawling, and crawling hides crouching.
 */
const postura = (p: { ducto?: unknown; reptando?: unknown; agachado?: unknown }): string =>
  p.ducto ? 'ducto' : p.reptando ? 'cuerpo a tierra' : p.agachado ? 'agachado' : 'parado'

/** What the summary of the last frames tells beside their times. */
function situacion(m: Mirador): Record<string, unknown> {
  const p = m.pagina()
  if (!p) return {}
  const trabas = trabasActivas(m)
  // Outside the headset this is null, so the eye fields are left out altogether and the posture
  // comes from p.trabas instead.
  const ojos = m.xr() ? p.ojosVR?.() : null
  return {
    trabas: trabas.length ? trabas : undefined,
    titulo: p.titulo?.visible || undefined,
    cine: p.demo?.estado === 'reproduciendo' ? p.demo.sector : undefined,
    vocast: p.vocast?.abierto || undefined,
    ...(ojos && {
      ojos: dos(ojos.ojos),
      camY: dos(ojos.camY),
      vista: dos(ojos.vista),
      alturaReal: dos(ojos.alturaReal),
      sentado: ojos.sentado,
    }),
    postura: postura(ojos ?? p.trabas),
  }
}

/** `leerMandos` counts buttons where no frame does. */
export function montar(
  sonda: Sonda,
  R: WebGLRenderer,
  mandar: Marcas['p']['mandar'],
  leerMandos: () => void,
): Puesto {
  // Building this replaces R.render and starts a frame counter that keeps running, so mounting
  // twice on one renderer would wrap the drawing twice.
  const pasadas = new Pasadas(R)
  const mirador: Mirador = {
    pagina,
    poner: e => sonda.poner(e),
    esc: () => sonda.escenario(),
    modo: () => sonda.leerEstado().modo,
    xr: () => R.xr.isPresenting,
    ahora: () => performance.now(),
    ultimoError: () => sonda.ultimoError?.msg,
    nombreArma: nombre(NOMBRE_ARMA, 'arma'),
    nombreItem: nombre(NOMBRE_ITEM, 'item'),
    // marcas is declared further down and itself needs the mirador. These arrow functions read it
    // only when called, so nothing may call them before marcas is built.
    marcar: (motivo, extra) => marcas.urgente(motivo, extra),
    marcarUnaVez: (clave, motivo, demora) => marcas.marcarUnaVez(clave, motivo, demora),
    vigilar: () => marcas.vigilar(),
  }
  const marcas = new Marcas({ mirador, pasadas, mandar, prendida: () => sonda.estado === 'prendida' })
  const vigias = new Vigias(mirador)
  const marcar = () => marcas.marcar(A_MANO)
  // Fills the probe's own observadores object in place. Until then its optional calls to these
  // observers do nothing, and aparato is not set here.
  Object.assign(sonda.observadores, {
    leer: (tipo: string, msg: string) => vigias.leer(tipo, msg),
    resumir: () => vigias.resumir(),
    marcar: (motivo: string, extra?: Record<string, unknown>) => marcas.marcar(motivo, extra),
    situacion: () => situacion(mirador),
  })

  // Runs at each session start, so each presentation gets its own start time and its own end
  // record.
  R.xr.addEventListener('sessionstart', () => {
    marcas.vigilar()
    alEmpezarXR({ mirador, R, ponerHz: hz => void (sonda.hz = hz), enviar: () => void sonda.enviar() })
  })
  setInterval(() => marcas.mirarNegro(), CADA_NEGRO)
  setInterval(() => {
    // Buttons are read on this timer too, so presses can still be counted while no frame is drawn.
    leerMandos()
    vigias.sondear()
  }, CADA)
  addEventListener(
    'keydown',
    e => {
      // A held key repeats its event; only the first press takes a mark.
      if (e.code !== 'F8' || e.repeat) return
      e.preventDefault()
      marcar()
    },
    { capture: true },
  )
  // Before the probe says goodbye.
  addEventListener('pagehide', () => vigias.cerrar(), { capture: true })
  // Where navigator.xr is missing, the optional chain skips the then and catch as well. A rejected
  // query leaves no record.
  void navigator.xr
    ?.isSessionSupported('immersive-vr')
    .then(vr => sonda.poner({ tipo: 'xr', fase: 'soporte', vr }))
    .catch(() => {})
  return { marcas, pasadas, marcar, sondear: () => vigias.sondear() }
}
