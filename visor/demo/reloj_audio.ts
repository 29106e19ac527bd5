// The scene's clock. Its sound is the master: the picture follows it. Wherever the sound is missing, refused, cut or
// stuck, the page's own time takes over, so that a scene never stands still for good.
import { urlAudio } from '../audio_consola'
import { mensajeDe } from '../comun/registro'
import { limitar } from '../comun/unidades'
import { sonido } from '../sonido'
import type { Demo } from './demo'
import { esDueno, ponerBlob, soltar, tomar } from './elemento'
import { mapearTiempo } from './tiempo'

/** Milliseconds until a file that hasn't answered counts as playable: phones load nothing before a touch. */
const PLAZO = 3000
/** Seconds: waiting for data, and standing still while playing, before the sound is given up. */
const ESPERA = 6
const QUIETO = 4
/** A wait shorter than this isn't worth a word on the screen. */
const PACIENCIA = 0.2
/** Seconds that the clock jumps rather than catching up, and how much of a smaller gap a frame makes up. */
const SALTO = 0.2
const TIRON = 0.2
/** Until here a sound that reports 0 hasn't really started. */
const ARRANQUE = 0.5
/** Nobody seeks to the very end. */
const COLA = 0.05

// The states of a media element that count here.
const CON_DATOS = 3

const QUIETA = 'demo: el audio no avanza; sigue sin sonido'

/** A second of the sound on the picture's clock. */
export const tAudio = (demo: Demo, s: number) => mapearTiempo(demo._mapaAudio, s)
const tAnimAudio = (demo: Demo, s: number) => mapearTiempo(demo._mapaAudio, s, true)

/** Loads the sound from `carpeta`; completes when it is ready or given up, and never fails. */
export async function prepararAudio(demo: Demo, carpeta: string): Promise<void> {
  demo._audioOk = false
  const { info, sector, _pedido: pedido } = demo
  if (!info?.audio.archivo) return
  const a = tomar(demo)
  demo._audio = a
  try {
    const { url, esBlob } = await urlAudio(carpeta, info.audio)
    if (!esDueno(demo) || pedido !== demo._pedido) {
      if (esBlob) URL.revokeObjectURL(url)
      return
    }
    ponerBlob(esBlob ? url : null)
    const bien = await cargarAudio(demo, a, url)
    if (pedido !== demo._pedido || !esDueno(demo)) return
    demo._audioOk = bien
    if (!bien) console.warn(`demo ${sector}: el audio no carga`)
  } catch (e) {
    console.warn(`demo ${sector}: el audio no carga`, mensajeDe(e))
  }
}

/** Asks for the element's file once more, from its beginning. */
function recargar(a: HTMLAudioElement, url = a.src): void {
  a.removeAttribute('src')
  a.load()
  a.src = url.replace(/#.*/, '')
  a.load()
}

function cargarAudio(demo: Demo, a: HTMLAudioElement, url: string): Promise<boolean> {
  const fin = new AbortController()
  const { signal } = fin
  demo._cargaAudio = fin
  return new Promise<boolean>(listo => {
    let errores = 0
    const plazo = setTimeout(() => listo(true), PLAZO)
    // Also when the element passes to another scene, whose events are none of ours.
    signal.addEventListener('abort', () => {
      clearTimeout(plazo)
      listo(false)
    })
    a.addEventListener('canplay', () => listo(true), { signal })
    a.addEventListener(
      'error',
      () => {
        // A download that breaks off is asked for again, once.
        if (errores++) listo(false)
        else recargar(a, url)
      },
      { signal },
    )
    a.src = url
    a.volume = limitar(demo.volumen, 0, 1)
    // Phones leave the volume to their own buttons.
    a.muted = !(demo.volumen > 0)
    a.load()
    sonido.monoElemento(a)
    if (a.readyState >= CON_DATOS) listo(true)
  }).finally(() => fin.abort())
}

/** The page's clock runs from here. */
function sinReloj(demo: Demo): void {
  demo._conAudio = false
  demo._sonando = false
}

/** The sound leads again. */
function conReloj(demo: Demo): void {
  demo._conAudio = true
  demo._relojAudio = true
  demo._ultimaTa = -1
  demo._sinAvance = 0
}

/** Starts the sound of a playback, or the page's clock in its place. */
export function empezarAudio(demo: Demo, sinAudio: boolean): void {
  const a = demo._audio
  demo._relojAudio = false
  demo._audioPendiente = false
  demo._esperando = false
  demo._esperaAudio = 0
  demo._ultimaTa = -1
  demo._sinAvance = 0
  demo._reintento = false
  demo._conAudio = !sinAudio && a !== null && demo._audioOk
  if (!demo._conAudio || !a) return
  // A needless seek makes some servers send the whole file again.
  if (a.currentTime > 0) a.currentTime = 0
  demo._sonando = true
  const { _funcion: funcion } = demo
  const promesa: Promise<void> | undefined = a.play()
  if (!promesa) {
    demo._relojAudio = true
    return
  }
  promesa.then(
    () => {
      if (funcion === demo._funcion) demo._relojAudio = true
    },
    (e: unknown) => {
      // Whoever pauses it meanwhile ends the start, too.
      if (funcion !== demo._funcion || !demo._sonando) return
      const nombre = e instanceof Error ? e.name : 'Error'
      console.warn(`demo: el audio no arrancó (${nombre}); sigue sin sonido hasta el próximo toque`)
      sinReloj(demo)
      demo._audioPendiente = nombre === 'NotAllowedError'
      if (!demo._audioPendiente) reintentar(demo, a)
    },
  )
}

/** Joins the picture where it is now. */
async function sumarse(demo: Demo, a: HTMLAudioElement): Promise<void> {
  const { _funcion: funcion } = demo
  const largo = Number.isFinite(a.duration) ? a.duration : 1e9
  a.currentTime = Math.max(0, Math.min(tAnimAudio(demo, demo.tiempo), Math.max(0, largo - COLA)))
  demo._sonando = true
  try {
    await a.play()
    if (funcion !== demo._funcion || !demo._sonando) return
    conReloj(demo)
  } catch {
    if (funcion === demo._funcion) demo._sonando = false
  }
}

/** From within a touch. */
export function reenganchar(demo: Demo): void {
  const a = demo._audio
  if (!a || !esDueno(demo)) return
  demo._audioPendiente = false
  void sumarse(demo, a)
}

function reintentar(demo: Demo, a: HTMLAudioElement): void {
  if (demo._reintento || !esDueno(demo) || !demo.activa) return
  demo._reintento = true
  const { _funcion: funcion } = demo
  a.addEventListener(
    'canplay',
    () => {
      if (funcion === demo._funcion && demo.activa && !demo._salida && esDueno(demo)) void sumarse(demo, a)
    },
    { once: true },
  )
  recargar(a)
}

function rendirse(demo: Demo, a: HTMLAudioElement): void {
  console.warn(QUIETA)
  sinReloj(demo)
  a.pause()
}

/** Plays on after a pause. */
export async function seguirAudio(demo: Demo): Promise<void> {
  const a = demo._audio
  const { _funcion: funcion } = demo
  if (!a || !esDueno(demo)) return
  demo._sonando = true
  try {
    await a.play()
    if (funcion === demo._funcion) demo._relojAudio = true
  } catch {
    // The clock waits for it, then goes on without.
  }
}

/** Waits for the start and for data; true once the sound flows. */
function fluye(demo: Demo, a: HTMLAudioElement, dt: number): boolean {
  if (demo._relojAudio && !a.paused && a.readyState >= CON_DATOS) {
    if (demo._esperando) demo._mostrarCarga(false)
    demo._esperando = false
    demo._esperaAudio = 0
    return true
  }
  if (a.paused && !demo.oculta) void seguirAudio(demo)
  demo._esperaAudio += dt
  if (!demo._esperando && demo._esperaAudio > PACIENCIA) {
    demo._esperando = true
    demo._mostrarCarga(true)
  }
  if (demo._esperaAudio > ESPERA) {
    rendirse(demo, a)
    demo._esperando = false
    demo._mostrarCarga(false)
  }
  return false
}

/** Moves `tiempo` on by a display frame. */
export function avanzarReloj(demo: Demo, dt: number): void {
  const a = demo._audio
  if (!demo._conAudio || !a) {
    demo.tiempo += dt
    return
  }
  if (a.ended) {
    sinReloj(demo)
    demo.tiempo = Math.max(demo.tiempo, tAudio(demo, a.duration)) + dt
    return
  }
  if (!fluye(demo, a, dt)) return
  const ta = tAudio(demo, a.currentTime)
  if (ta === demo._ultimaTa) demo._sinAvance += dt
  else {
    demo._sinAvance = 0
    demo._ultimaTa = ta
  }
  if (demo._sinAvance > QUIETO) {
    rendirse(demo, a)
    demo.tiempo += dt
    return
  }
  if (ta <= 0 && demo.tiempo < ARRANQUE) return
  // Some machines move the sound's time in steps: the picture follows it smoothly, and never back.
  let t = demo.tiempo + dt
  const falta = ta - t
  t = Math.abs(falta) > SALTO ? ta : t + TIRON * falta
  demo.tiempo = Math.max(demo.tiempo, t)
}

export function pausarAudio(demo: Demo): void {
  demo._sonando = false
  if (esDueno(demo)) demo._audio?.pause()
}

export function soltarAudio(demo: Demo): void {
  demo._cargaAudio?.abort()
  demo._cargaAudio = null
  soltar(demo)
  demo._audio = null
  demo._audioOk = false
}
