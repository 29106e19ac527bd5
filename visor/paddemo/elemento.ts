// The one element on which videos and the song of the credits play: by then no touch may be near.
import { alGesto, estrenar } from '../comun/estreno'

let video: HTMLVideoElement | null = null
/** Whoever plays on it. */
let alTocar: (() => void) | null = null
let estrenado = false

function elemento(): HTMLVideoElement {
  if (!video) {
    video = document.createElement('video')
    video.playsInline = true
    video.preload = 'auto'
  }
  return video
}

/** An empty element; `toque` is called from within every touch, until it is let go. */
export function tomarVideo(toque: () => void): HTMLVideoElement {
  soltarVideo()
  alTocar = toque
  return elemento()
}

/** Gives the decoder back. */
export function soltarVideo(): void {
  alTocar = null
  video?.pause()
  video?.removeAttribute('src')
  video?.load()
}

alGesto(() => {
  if (alTocar) alTocar()
  else if (!estrenado) {
    estrenado = true
    void estrenar(elemento(), true, () => alTocar !== null).then(si => {
      estrenado = si
    })
  }
})
