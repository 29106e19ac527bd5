// Records what the page shows as a video file with sound. Each frame is put together on a canvas of its own right
// after it was drawn; the sound is taken beside the way to the speakers.
import type { Demo } from '../demo'
import type { Movie } from '../paddemo'
import type { Sonido } from '../sonido'

/** The first that the browser can write. */
const TIPOS = [
  'video/mp4;codecs=avc1.640028,mp4a.40.2',
  'video/webm;codecs=vp9,opus',
  'video/webm;codecs=vp8,opus',
  'video/webm',
]
const CUADROS = 30
const BITS = { video: 12_000_000, audio: 192_000 } as const
const TROZO = 1000 // ms
const ALTO = 1080

type Capturable = HTMLMediaElement & { captureStream?(): MediaStream; mozCaptureStream?(): MediaStream }

/** Voices of one media element, as they go into the recording. */
interface Voces {
  st: MediaStream
  id: string | null
  n: MediaStreamAudioSourceNode | null
}

export interface OpcionesGrabador {
  /** What the renderer draws on. */
  lienzo: HTMLCanvasElement
  sonido: Pick<Sonido, 'ctx' | 'nodo' | 'panners'>
  demo: Pick<Demo, '_audio' | '_ui'>
  movie: Pick<Movie, 'activo' | 'media' | 'lienzoVR'>
  /** Largest height, pixels. */
  alto?: number
}

const par = (v: number) => Math.max(2, Math.round(v) & ~1)

const seVe = (e: Element | null | undefined): e is HTMLElement => {
  if (!(e instanceof HTMLElement) || !e.isConnected) return false
  const { display, visibility } = getComputedStyle(e)
  return display !== 'none' && visibility !== 'hidden'
}

export class Grabador {
  activo = false
  rec: MediaRecorder | null = null
  cv: HTMLCanvasElement | null = null
  x: CanvasRenderingContext2D | null = null
  /** Where the recorded sound comes together. */
  dest: MediaStreamAudioDestinationNode | null = null
  _els = new Map<HTMLMediaElement, Voces>()
  tipo = ''
  trozos: Blob[] = []

  constructor(readonly op: OpcionesGrabador) {}

  get soportado(): boolean {
    return (
      typeof MediaRecorder !== 'undefined' &&
      typeof HTMLCanvasElement !== 'undefined' &&
      'captureStream' in HTMLCanvasElement.prototype
    )
  }

  get extension(): 'mp4' | 'webm' {
    return this.tipo.includes('mp4') ? 'mp4' : 'webm'
  }

  /** True when a recording started. */
  empezar(): boolean {
    if (this.activo || !this.soportado) return false
    const { lienzo, alto = ALTO } = this.op
    const k = Math.min(1, alto / Math.max(1, lienzo.height))
    const cv = document.createElement('canvas')
    cv.width = par(lienzo.width * k)
    cv.height = par(lienzo.height * k)
    const x = cv.getContext('2d')
    if (!x) return false
    x.fillRect(0, 0, cv.width, cv.height)
    this.cv = cv
    this.x = x
    const pistas = [...cv.captureStream(CUADROS).getVideoTracks(), ...this.pistasSonido()]
    this.tipo = TIPOS.find(t => MediaRecorder.isTypeSupported(t)) ?? ''
    const trozos: Blob[] = []
    const rec = this.crearRec(new MediaStream(pistas))
    if (!rec) {
      this.apartar()()
      return false
    }
    rec.addEventListener('dataavailable', e => {
      if (e.data.size) trozos.push(e.data)
    })
    this.trozos = trozos
    this.rec = rec
    this.activo = true
    return true
  }

  /** A browser may refuse a type that it claims to write: then it takes its own. */
  private crearRec(st: MediaStream): MediaRecorder | null {
    const bits = { videoBitsPerSecond: BITS.video, audioBitsPerSecond: BITS.audio }
    for (const tipo of new Set([this.tipo, '']))
      try {
        const rec = new MediaRecorder(st, tipo ? { ...bits, mimeType: tipo } : bits)
        rec.start(TROZO)
        this.tipo = tipo || rec.mimeType
        return rec
      } catch (e) {
        console.warn(`grabador ${tipo}:`, e)
      }
    return null
  }

  private pistasSonido(): MediaStreamTrack[] {
    const { ctx, nodo, panners } = this.op.sonido
    if (!ctx || !nodo) return []
    const dest = ctx.createMediaStreamDestination()
    this.dest = dest
    for (const n of [nodo, ...panners])
      try {
        n.connect(dest, 0)
      } catch {
        // One channel less.
      }
    return dest.stream.getAudioTracks()
  }

  /** Adds the voices of the element that plays; it may have gone on to another file since. */
  private voces(el: Capturable | null | undefined): void {
    const { dest, op } = this
    if (!el || !dest || !op.sonido.ctx) return
    let v = this._els.get(el)
    if (!v) {
      let st: MediaStream | undefined
      try {
        st = el.captureStream?.() ?? el.mozCaptureStream?.()
      } catch {
        // Not ready yet: the next frame asks again.
      }
      if (!st) return
      v = { st, id: null, n: null }
      this._els.set(el, v)
    }
    const pista = v.st
      .getAudioTracks()
      .filter(p => p.readyState === 'live')
      .at(-1)
    if (!pista || pista.id === v.id) return
    v.n?.disconnect()
    const fuente = op.sonido.ctx.createMediaStreamSource(new MediaStream([pista]))
    fuente.connect(dest)
    v.n = fuente
    v.id = pista.id
  }

  /** Right after a frame was drawn, while the renderer's canvas still holds it. */
  cuadro(): void {
    const { cv, x, op } = this
    if (!this.activo || !cv || !x) return
    if (op.movie.activo) {
      this.voces(op.movie.media)
      x.fillStyle = '#000'
      x.fillRect(0, 0, cv.width, cv.height)
      const f = op.movie.lienzoVR(2)
      if (!f) return
      const k = Math.min(cv.width / f.width, cv.height / f.height)
      x.imageSmoothingEnabled = true
      x.drawImage(f, (cv.width - f.width * k) / 2, (cv.height - f.height * k) / 2, f.width * k, f.height * k)
      return
    }
    x.imageSmoothingEnabled = true
    x.drawImage(op.lienzo, 0, 0, cv.width, cv.height)
    this.voces(op.demo._audio)
    this.capa(cv, x)
  }

  /** What lies over a scene's picture. */
  private capa(cv: HTMLCanvasElement, x: CanvasRenderingContext2D): void {
    const ui = this.op.demo._ui
    if (!ui || ui.raiz.style.visibility === 'hidden') return
    const kx = cv.width / innerWidth
    const ky = cv.height / innerHeight
    const lugar = (e: Element) => {
      const r = e.getBoundingClientRect()
      return [r.left * kx, r.top * ky, r.width * kx, r.height * ky] as const
    }
    for (const e of [ui.arriba, ui.abajo]) {
      if (!seVe(e)) continue
      const r = lugar(e)
      if (r[3] <= 0.5) continue
      const color = getComputedStyle(e).backgroundColor
      x.fillStyle = color === 'rgba(0, 0, 0, 0)' ? '#000' : color
      x.fillRect(...r)
    }
    for (const e of [ui.lienzoM, ui.lienzoT]) if (seVe(e) && e.width) x.drawImage(e, ...lugar(e))
    if (seVe(ui.sub)) this.subtitulo(ui.sub, x, lugar, ky)
  }

  private subtitulo(
    sub: HTMLElement,
    x: CanvasRenderingContext2D,
    lugar: (e: Element) => readonly [number, number, number, number],
    ky: number,
  ): void {
    const letra = sub.querySelector('canvas')
    if (letra?.width) {
      x.imageSmoothingEnabled = false
      x.drawImage(letra, ...lugar(letra))
      return
    }
    if (!sub.textContent) return
    const { fontSize, lineHeight, fontFamily, color } = getComputedStyle(sub)
    const alto = Number.parseFloat(fontSize) * ky
    const paso = (Number.parseFloat(lineHeight) || 1.2 * Number.parseFloat(fontSize)) * ky
    const [izq, arriba, ancho] = lugar(sub)
    x.font = `${alto}px ${fontFamily}`
    x.textAlign = 'center'
    x.textBaseline = 'top'
    x.lineJoin = 'round'
    x.lineWidth = Math.max(2, alto / 7)
    x.strokeStyle = '#000'
    x.fillStyle = color || '#e8e8e8'
    sub.textContent.split('\n').forEach((linea, i) => {
      x.strokeText(linea, izq + ancho / 2, arriba + i * paso)
      x.fillText(linea, izq + ancho / 2, arriba + i * paso)
    })
  }

  /** The file, or nothing when nothing was recorded. */
  async terminar(): Promise<Blob | null> {
    const { rec, trozos } = this
    if (!this.activo || !rec) return null
    const tipo = this.tipo.split(';')[0] || 'video/webm'
    const soltar = this.apartar()
    try {
      await new Promise<void>((si, no) => {
        rec.addEventListener('stop', () => si())
        rec.addEventListener('error', () => no(new Error('recorder')))
        rec.stop()
      })
    } catch (e) {
      console.warn('grabador:', e)
      trozos.length = 0
    }
    soltar()
    return trozos.length ? new Blob(trozos, { type: tipo }) : null
  }

  /** The next recording may begin while this one still writes its end. Answers what lets go of the rest of it. */
  private apartar(): () => void {
    const { dest, rec, op, _els } = this
    this.activo = false
    this._els = new Map()
    this.dest = this.cv = this.x = this.rec = null
    this.trozos = []
    return () => {
      for (const { n } of _els.values()) n?.disconnect()
      for (const pista of rec?.stream.getTracks() ?? []) pista.stop()
      if (!dest) return
      for (const n of [op.sonido.nodo, ...op.sonido.panners])
        try {
          n?.disconnect(dest)
        } catch {
          // It wasn't connected.
        }
    }
  }
}
