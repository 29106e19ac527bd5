// Voices outside any call: the script's, the game-over screen's. They bring their own subtitles.
import type { LineaVoz } from '../audio_consola'
import { sonido } from '../sonido'
import { alPie, type Subtitulo, subsTexto } from '../subtitulos'
import { RelojAudio } from './reloj_audio'
import type { Vocast } from './vocast'
import type { Voz } from './voces'

export interface OpcionesVozSuelta {
  /** Seconds until it begins. */
  retraso?: number
  subtitulos?: boolean
}

/** A loose voice's lines, and the second that it has reached. */
export interface Subtitulado {
  src: AudioBufferSourceNode
  lineas: readonly LineaVoz[]
  hora(): number
}

/** It lets others finish, but no longer than this; ms. */
const TURNO = { cada: 50, veces: 160 } as const

let capa: HTMLElement | null = null

export async function reproducirVoz(
  v: Vocast,
  id: number,
  { retraso = 0, subtitulos = true }: OpcionesVozSuelta,
): Promise<boolean> {
  const { callada } = v
  const voz = await v.voces.cargar(id, 'en')
  const ctx = v.voces.ctx()
  if (!voz || !ctx) return false
  if (ctx.state !== 'running') await ctx.resume().catch(() => {})
  for (let n = 0; v.op.otroHabla?.() && callada === v.callada && n < TURNO.veces; n++)
    await new Promise(si => setTimeout(si, TURNO.cada))
  // Stopped before it began.
  if (callada !== v.callada) return true
  const src = ctx.createBufferSource()
  src.buffer = voz.buffer
  v.vozJuego = src
  const t0 = ctx.currentTime + retraso
  if (subtitulos && voz.datos.sub?.length) void subtitular(v, src, ctx, t0, id, voz)
  return new Promise(listo => {
    const alTerminar = () => {
      if (v.vozJuego === src) v.vozJuego = null
      listo(true)
    }
    sonido.hablar(src, v.voces.salida ?? ctx.destination, alTerminar, t0, voz.offset)
  })
}

export function pararVozJuego(v: Vocast): void {
  v.callada++
  sonido.cortarVoz(v.vozJuego)
  v.vozJuego = null
  if (capa) ver(capa, false)
}

async function subtitular(
  v: Vocast,
  src: AudioBufferSourceNode,
  ctx: AudioContext,
  t0: number,
  id: number,
  voz: Voz,
): Promise<void> {
  const lineas = await subsTexto(voz.datos, lengua => v.voces.subtitulosEn(id, lengua))
  if (v.vozJuego !== src || typeof document === 'undefined') return
  v.subtitulado = { src, lineas, hora: relojDe(ctx, t0) }
  mostrar(v, v.subtitulado)
}

/** The loose voice's line at this moment. Asked for in every frame, also where the page's own frames stand still. */
export function subtituloVoz(v: Vocast): Subtitulo {
  const { subtitulado: s, subtitulo } = v
  if (s && v.vozJuego === s.src) subtitulo.mostrar(s.lineas, s.hora())
  else subtitulo.callar()
  return subtitulo
}

/** Seconds into the voice; by the wall clock while the audio has stopped. */
function relojDe(ctx: AudioContext, t0: number): () => number {
  const reloj = new RelojAudio()
  return () => ctx.currentTime + reloj.parado(ctx.currentTime) - t0
}

/** Buttons on the screen may ask for another place. */
const ESTILO = `position:fixed;left:var(--voz-lado,6%);right:var(--voz-lado,6%);
bottom:calc(var(--voz-pie,7%) + env(safe-area-inset-bottom));z-index:8;
pointer-events:none;text-align:center;white-space:pre-line;color:#e8e8e8;line-height:1.25;
font-family:"Trebuchet MS",Verdana,Arial,sans-serif;font-size:clamp(13px,2.4vmin + 4px,26px);
text-shadow:-1px -1px #000,1px -1px #000,-1px 1px #000,1px 1px #000,-1px 0 #000,1px 0 #000,0 -1px #000,0 1px #000`

function crearCapa(): HTMLElement {
  const c = document.createElement('div')
  c.className = 'vocast-voz-sub'
  c.style.cssText = ESTILO
  c.hidden = true
  const donde = document.getElementById('hud')?.parentElement ?? document.body
  donde.append(c)
  return c
}

/** Follows the voice frame by frame until another one takes its place or it ends. */
function mostrar(v: Vocast, s: Subtitulado): void {
  capa ??= crearCapa()
  const c = capa
  let visto = -1
  const cuadro = () => {
    if (v.vozJuego !== s.src) {
      if (v.subtitulado === s || !v.vozJuego) ver(c, false)
      return
    }
    const sub = v.subtituloVoz()
    if (sub.version !== visto) {
      visto = sub.version
      escribir(c, sub)
    }
    requestAnimationFrame(cuadro)
  }
  cuadro()
}

function escribir(c: HTMLElement, { linea, lienzo, falla, texto }: Subtitulo): void {
  const dice = lienzo ?? (falla && linea ? linea[2] : texto)
  if (lienzo) {
    const letra = Number.parseFloat(getComputedStyle(c).fontSize) || 16
    const escala = Math.max(1, Math.round((letra / 12) * 10) / 10)
    lienzo.style.cssText = `width:${lienzo.width * escala}px;image-rendering:pixelated`
  }
  c.replaceChildren(dice)
  ver(c, dice !== '')
}

/** Whoever else speaks writes above it. */
function ver(c: HTMLElement, si: boolean): void {
  c.hidden = !si
  // In a page that is hidden it has no height.
  const { top, height } = c.getBoundingClientRect()
  alPie.arriba = height ? top : Number.POSITIVE_INFINITY
}
