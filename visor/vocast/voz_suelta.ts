// Voices outside any call: the script's, the game-over screen's. They bring their own subtitles.
import type { LineaFuente, LineaVoz } from '../audio_consola'
import { caption } from '../caption'
import { limitar } from '../comun/unidades'
import { idioma } from '../idioma'
import { lienzoTexto } from './lienzo'
import type { Vocast } from './vocast'
import type { Voz } from './voces'
import { callar, PARADO } from './voz_llamada'

export interface OpcionesVozSuelta {
  /** Seconds until it begins. */
  retraso?: number
  subtitulos?: boolean
}

/** What is shown below the loose voice `src`. */
interface Subtitulado {
  src: AudioBufferSourceNode
  texto(): string
  linea(): LineaVoz | null
}

/** Drawn once and kept: null while a line is on its way, or can't be drawn. */
const lienzos = new WeakMap<LineaFuente, { lienzo: HTMLCanvasElement | null }>()
let actual: Subtitulado | null = null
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
  // Stopped before it began.
  if (callada !== v.callada) return true
  const src = ctx.createBufferSource()
  src.buffer = voz.buffer
  src.connect(v.voces.salida ?? ctx.destination)
  v.vozJuego = src
  const t0 = ctx.currentTime + retraso
  src.start(t0, voz.offset)
  if (subtitulos && voz.datos.sub?.length) void subtitular(v, src, ctx, t0, id, voz)
  return new Promise(listo => {
    src.onended = () => {
      if (v.vozJuego === src) v.vozJuego = null
      listo(true)
    }
  })
}

export function pararVozJuego(v: Vocast): void {
  v.callada++
  callar(v.vozJuego)
  v.vozJuego = null
  if (capa) capa.hidden = true
}

const finDe = (lineas: readonly LineaVoz[]): number => lineas.at(-1)?.[1] ?? 0

/** The voice's lines in the player's language, in the voice's own time. */
async function lineasDe(v: Vocast, id: number, voz: Voz): Promise<readonly LineaVoz[]> {
  const propias = voz.datos.sub ?? []
  if (idioma.texto === voz.idioma && propias.some(l => l[2] !== '' || l[3])) return propias
  const otras = await v.voces.subtitulosEn(id, idioma.texto)
  const fin = finDe(otras ?? [])
  if (!otras || !(fin > 0)) return propias
  const k = limitar(finDe(propias) / fin, 0.6, 1.5)
  return otras.map(([a, b, ...resto]): LineaVoz => [a * k, b * k, ...resto])
}

async function subtitular(
  v: Vocast,
  src: AudioBufferSourceNode,
  ctx: AudioContext,
  t0: number,
  id: number,
  voz: Voz,
): Promise<void> {
  const lineas = await lineasDe(v, id, voz)
  if (v.vozJuego !== src || typeof document === 'undefined') return
  const hora = relojDe(ctx, t0)
  const linea = () => {
    if (!caption.on) return null
    const t = hora()
    return lineas.find(([a, b]) => a <= t && t < b) ?? null
  }
  const sub: Subtitulado = { src, linea, texto: () => linea()?.[2] ?? '' }
  actual = sub
  mostrar(v, sub)
}

/** Seconds into the voice; by the wall clock once the audio has stopped. */
function relojDe(ctx: AudioContext, t0: number): () => number {
  let audio = -1
  let muro = 0
  let parado = false
  return () => {
    const ms = performance.now()
    if (!parado && ctx.currentTime !== audio) {
      audio = ctx.currentTime
      muro = ms
    } else if (ms - muro > PARADO) parado = true
    return (parado ? audio + (ms - muro) / 1000 : audio) - t0
  }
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
function mostrar(v: Vocast, sub: Subtitulado): void {
  capa ??= crearCapa()
  const c = capa
  let antes: LineaVoz | null = null
  c.replaceChildren()
  const cuadro = () => {
    if (v.vozJuego !== sub.src) {
      if (actual === sub || !v.vozJuego) c.hidden = true
      return
    }
    const l = sub.linea()
    if (l !== antes) {
      antes = l
      c.replaceChildren(l && !l[3] ? l[2] : '')
      if (l?.[3]) void ponerLienzo(c, l[3], l[2], () => antes === l && actual === sub)
    }
    c.hidden = !l || (!l[3] && l[2] === '')
    requestAnimationFrame(cuadro)
  }
  cuadro()
}

async function ponerLienzo(
  c: HTMLElement,
  l: LineaFuente,
  llano: string,
  vigente: () => boolean,
): Promise<void> {
  const lienzo = await dibujar(l)
  if (!vigente()) return
  if (!lienzo) {
    c.replaceChildren(llano)
    return
  }
  const letra = Number.parseFloat(getComputedStyle(c).fontSize) || 16
  const escala = Math.max(1, Math.round((letra / 12) * 10) / 10)
  lienzo.style.cssText = `width:${lienzo.width * escala}px;image-rendering:pixelated`
  c.replaceChildren(lienzo)
}

async function dibujar(l: LineaFuente): Promise<HTMLCanvasElement | null> {
  const hecho = lienzos.get(l)
  if (hecho?.lienzo) return hecho.lienzo
  const nuevo = { lienzo: await lienzoTexto(l.tj, `${idioma.carpeta(l.i)}vocast/ui/`, { 3: l.glifos }) }
  lienzos.set(l, nuevo)
  return nuevo.lienzo
}

const vigenteEn = (v: Vocast): Subtitulado | null =>
  actual !== null && v.vozJuego === actual.src ? actual : null

export const textoVozJuego = (v: Vocast): string => vigenteEn(v)?.texto() ?? ''

/** Asked for in every frame: the picture is begun once, and null until it is there. */
export function lienzoVozJuego(v: Vocast): HTMLCanvasElement | null {
  const l = vigenteEn(v)?.linea()?.[3]
  if (!l) return null
  const hecho = lienzos.get(l)
  if (hecho) return hecho.lienzo
  lienzos.set(l, { lienzo: null })
  void dibujar(l)
  return null
}
