// Credit cards: still images that fade in, hold and fade out, one after the other. The game runs on below.
import { type LineaVoz, leerInfoVoz } from '../audio_consola'
import { hex4 } from '../comun/hash'
import { PALABRA } from '../comun/palabras'
import { idioma } from '../idioma'
import { reemplazo } from '../texturas_idioma'
import type { Vocast } from '../vocast'
import { type ActorEscena, idDe, numeroDe } from './boton'
import { armarCapa, ponerEnBanda } from './capa'
import type { Clase, Movie } from './movie'

export const LIENZO = { w: 320, h: 160 } as const
/** Full level of a card: 1.5 times the picture's own brightness. */
const PLENO = 192
const PROPIO = 128
/** Empty frames between two cards. */
const HUECO = 15
/** The message that lets go of a card. */
const SOLTAR = PALABRA.SUELTA_TARJETA

/** The canvas of the credits, over the picture band. */
export function ponerLienzo(m: Movie): CanvasRenderingContext2D | null {
  const cv = Object.assign(document.createElement('canvas'), { width: LIENZO.w, height: LIENZO.h })
  if (m.capa) ponerEnBanda(m.capa, cv, 'image-rendering:pixelated;')
  m.lienzo = cv
  return cv.getContext('2d')
}

export function pedirImagen(url: string): HTMLImageElement {
  const i = new Image()
  i.src = url
  return i
}

/** A picture of the pack that carries words: in the player's language, where that has its own. */
export const pedirEscrita = (base: string, png: string): HTMLImageElement =>
  reemplazo(png.replace(/^.*\/|\.png$/g, ''))?.img ?? pedirImagen(base + png)

export const cargada = (i: HTMLImageElement | undefined): i is HTMLImageElement =>
  !!i?.complete && i.naturalWidth > 0

type Estado = 'inicio' | 'entra' | 'queda' | 'sale' | 'hueco' | 'fin'

export class Tarjetas implements Clase {
  estado: Estado = 'inicio'
  indice = 0
  cuenta = 0
  suelta = false
  /** Level of what stands on the canvas. */
  private visto = 0
  /** Lines of the loose voice, and the page's second at which it began. */
  voz: { sub: readonly LineaVoz[]; desde: number | null; antes: object | null } | null = null

  constructor(
    private readonly m: Movie,
    private readonly imagenes: readonly HTMLImageElement[],
    private readonly x: CanvasRenderingContext2D | null,
    /** Frames of a fade, and of the hold; −1 holds until the script says. */
    private readonly fundido: number,
    private readonly pausa: number,
  ) {}

  static async empezar(m: Movie, actor: ActorEscena): Promise<void> {
    const { ficha } = m
    const serie = hex4(idDe(actor, 't') ?? 0)
    const creditos = await m.cargarCreditos()
    if (!m.vigente(ficha)) return
    const lista = creditos?.archivos.get(serie) ?? []
    if (!lista.length) {
      m.nada('ED_TELOP sin imágenes', { serie })
      return
    }
    m.capa = armarCapa(false, 0)
    const x = ponerLienzo(m)
    // A fade of no frames would divide by nothing.
    const fundido = Math.max(1, numeroDe(actor, 'f', 30))
    const pausa = numeroDe(actor, 'd', 150)
    const imagenes = lista.map(i => pedirEscrita(m.b, i.png))
    m.clase = new Tarjetas(m, imagenes, x, fundido, pausa)
    const vocast = m.ctx.vocast?.()
    if (vocast) engancharVoces(m, vocast)
    m.estado = 'reproduciendo'
    m.anotar('ED_TELOP', { serie, imagenes: lista.length, fundido, pausa })
  }

  cuadro(): void {
    const { fundido, pausa } = this
    let nivel = -1
    switch (this.estado) {
      case 'inicio':
        this.pasar('entra', fundido)
        break
      case 'entra':
        nivel = PLENO - (--this.cuenta * PLENO) / fundido
        if (this.cuenta <= 0) this.pasar('queda', pausa)
        break
      case 'queda':
        nivel = PLENO
        if ((--this.cuenta <= 0 && pausa !== -1) || this.suelta) {
          this.suelta = false
          this.pasar('sale', fundido)
        }
        break
      case 'sale':
        nivel = (--this.cuenta * PLENO) / fundido
        if (this.cuenta > 0) break
        this.indice++
        this.pasar(this.indice < this.imagenes.length ? 'hueco' : 'fin', HUECO)
        break
      case 'hueco':
        if (--this.cuenta <= 0) this.estado = 'inicio'
        break
      case 'fin':
        this.m.terminar('fin')
        return
    }
    this.dibujar(nivel)
  }

  private pasar(estado: Estado, cuenta: number): void {
    this.estado = estado
    this.cuenta = cuenta
  }

  private dibujar(nivel: number): void {
    const { x } = this
    const i = this.imagenes[this.indice]
    const visto = nivel > 0 && cargada(i) ? nivel : 0
    // A card that holds stands there already; between two of them there is always an empty frame.
    if (!x || visto === this.visto) return
    this.visto = visto
    x.clearRect(0, 0, LIENZO.w, LIENZO.h)
    if (!visto || !i) return
    x.filter = `brightness(${(nivel / PROPIO).toFixed(3)})`
    x.drawImage(i, Math.round((LIENZO.w - i.naturalWidth) / 2), Math.round((LIENZO.h - i.naturalHeight) / 2))
    x.filter = 'none'
  }

  mensaje(v: readonly number[]): void {
    if ((v[0] & 0xffff) !== SOLTAR) return
    this.suelta = true
    this.m.anotar('mensaje #29b9')
  }

  /** What the script's voice says over the cards. */
  dibujado(): void {
    const { voz, m } = this
    if (!voz || !m.capa) return
    const suena = m.ctx.vocast?.()?.vozJuego ?? null
    const ahora = performance.now() / 1000
    if (suena && suena !== voz.antes) {
      voz.antes = suena
      voz.desde = ahora
    }
    if (voz.desde !== null) m.subtitular(voz.sub, ahora - voz.desde)
  }
}

const enganchadas = new WeakSet<Vocast>()

/** Voices that the script starts while cards show get their lines on the player's layer. Once for each radio. */
export function engancharVoces(m: Movie, vocast: Vocast): void {
  if (enganchadas.has(vocast)) return
  enganchadas.add(vocast)
  const reproducir = vocast.reproducirVoz.bind(vocast)
  vocast.reproducirVoz = (id, op) => {
    if (m.activo && m.clase instanceof Tarjetas) void subtitular(m, m.clase, vocast, id)
    return reproducir(id, op)
  }
}

async function subtitular(m: Movie, tarjetas: Tarjetas, vocast: Vocast, id: number): Promise<void> {
  const antes = vocast.vozJuego
  const sub =
    (await vocast.voces.subtitulosEn(id, idioma.texto).catch(() => null)) ??
    (await leerInfoVoz(`${m.base}vocast/vox/`, String(id)))?.sub
  if (!sub || !m.activo || m.clase !== tarjetas) return
  tarjetas.voz = { sub, desde: null, antes }
  m.anotar('voz con subtítulos', { id })
}
