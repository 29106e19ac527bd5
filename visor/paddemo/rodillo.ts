// The credit roll: pages that rise over a dimmed video or over a voice, by the clock of what plays.
import { leerInfoVoz, urlVoz } from '../audio_consola'
import { hex4 } from '../comun/hash'
import { FPS } from '../comun/unidades'
import { type ActorEscena, numeroDe } from './boton'
import { armarCapa, ponerNegro } from './capa'
import { pedirVideo } from './datos'
import type { Clase, Movie } from './movie'
import { cargada, LIENZO, pedirEscrita, ponerLienzo } from './tarjetas'

/** Rows a second. */
const RITMO = 45
/** Frames of the last fade. */
const SALE = 40
/** Frames without progress after which the roll keeps time itself; more where the media hasn't begun. */
const ATASCO = 90
const SIN_EMPEZAR = 300
const ATENUADO = 'filter:brightness(0.625);'

interface Pagina {
  imagen: HTMLImageElement
  /** Seconds at which it enters. */
  s: number
  h: number
}

export class Rodillo implements Clase {
  fase: 'espera' | 'arranca' | 'rueda' | 'sale'
  sombra = SALE
  /** The video or the voice is over, or can't be had. */
  terminada = false
  tAnterior = -1
  atasco = 0
  /** Seconds by its own clock, once the media doesn't move. */
  propio: number | null = null

  private constructor(
    private readonly m: Movie,
    private readonly x: CanvasRenderingContext2D | null,
    private readonly paginas: readonly Pagina[],
    private readonly duracion: number,
    private faltan: number,
  ) {
    this.fase = faltan > 0 ? 'espera' : 'arranca'
  }

  static async empezar(m: Movie, actor: ActorEscena): Promise<void> {
    const { ficha } = m
    const voz = numeroDe(actor, 'v', 0)
    const espera = numeroDe(actor, 'w', 660)
    const id = hex4(actor.nombre)
    const voces = `${m.b}vocast/vox/`
    const [creditos, infoVoz, video] = await Promise.all([
      m.cargarCreditos(),
      voz ? leerInfoVoz(voces, String(voz)) : null,
      voz ? null : pedirVideo(m.b, id),
    ])
    if (!m.vigente(ficha)) return
    const lista = creditos?.archivos.get('credit') ?? []
    if (!lista.length || !(infoVoz ?? video)) {
      m.nada('ENDINGROLL sin datos', { id, voz })
      return
    }
    m.capa = armarCapa(false, 0)
    let fin = 0
    const paginas = lista.map(({ png, h }, k): Pagina => {
      const s = Math.max((creditos?.tiempos_rodillo[k] ?? 0) / 60, fin)
      fin = s + h / RITMO
      return { imagen: pedirEscrita(m.b, png), s, h }
    })
    const media = m.tomarMedia(
      () => r.acabarMedia(),
      () => {
        r.acabarMedia()
        m.anotar('ENDINGROLL: el audio/video no carga')
      },
    )
    if (video) m.ponerVideo(video, ATENUADO)
    const r = new Rodillo(m, ponerLienzo(m), paginas, infoVoz?.seg ?? video?.duracion ?? 0, espera)
    m.clase = r
    if (infoVoz) void r.ponerVoz(media, urlVoz(voces, String(voz), infoVoz))
    m.estado = 'reproduciendo'
    m.anotar('ENDINGROLL', { voz, id, paginas: paginas.length, fin: Number(fin.toFixed(1)), espera })
    if (m.op.cortable) m.ponerSalto()
  }

  private async ponerVoz(media: HTMLMediaElement, direccion: ReturnType<typeof urlVoz>): Promise<void> {
    const { m } = this
    const d = await direccion.catch(() => null)
    // Another film may play on the element by now.
    if (m.clase !== this) {
      if (d?.esBlob) URL.revokeObjectURL(d.url)
      return
    }
    if (!d) {
      this.acabarMedia()
      return
    }
    if (d.esBlob) m.blob = d.url
    media.src = d.url
    if (this.fase === 'rueda') m.reproducir()
  }

  get espera(): boolean {
    return this.fase === 'espera' || this.fase === 'arranca'
  }

  private acabarMedia(): void {
    this.terminada = true
  }

  saltar(): void {
    if (this.fase === 'sale') return
    this.m.anotar('cortado')
    this.fase = 'sale'
    this.sombra = SALE
  }

  cuadro(): void {
    const { m } = this
    if (this.fase === 'espera') {
      if (--this.faltan <= 0) this.fase = 'arranca'
      return
    }
    if (this.fase === 'arranca') {
      this.fase = 'rueda'
      m.reproducir()
    }
    const t = m.tRodillo ?? this.reloj()
    // A media that stands still and whose length nobody knows won't report its end either.
    if (this.propio !== null && t >= this.duracion) this.terminada = true
    this.dibujar(t)
    const ultima = this.paginas.at(-1)
    const leido = !ultima || t > ultima.s + (ultima.h + LIENZO.h) / RITMO
    if (this.fase === 'rueda' && leido && (this.terminada || m.media?.ended)) this.fase = 'sale'
    if (this.fase !== 'sale') return
    if (m.capa) ponerNegro(m.capa, 1 - Math.max(0, this.sombra) / SALE)
    if (--this.sombra < 0) m.terminar('fin')
  }

  /** The media's time; its own once that stands still, so that nobody watches a frozen roll. */
  private reloj(): number {
    const { media } = this.m
    const t = media?.currentTime ?? 0
    if (this.propio === null) {
      const quieta = t > 0 && media?.paused
      if (this.terminada || media?.ended) this.propio = t
      else if (t !== this.tAnterior || quieta) this.atasco = 0
      else if (++this.atasco > (media?.paused ? SIN_EMPEZAR : ATASCO)) {
        this.propio = t
        this.m.anotar('ENDINGROLL: el video no avanza; sigue con el reloj de la página')
      }
      this.tAnterior = t
    }
    if (this.propio === null) return t
    this.propio += 1 / FPS
    return Math.max(this.propio, t)
  }

  private dibujar(t: number): void {
    const { x } = this
    if (!x) return
    x.clearRect(0, 0, LIENZO.w, LIENZO.h)
    for (const { imagen, s, h } of this.paginas) {
      if (s > t) return
      const y = LIENZO.h - (t - s) * RITMO
      if (y < LIENZO.h && y + h > 0 && cargada(imagen)) x.drawImage(imagen, 0, Math.round(y))
    }
  }
}
