// The music player: every song of the pack, played as its place plays it.
import { CODIGO } from '../comun/codigos_sonido'
import { mensajeDe, registrarError } from '../comun/registro'
import { alCambiarNombres, aparato, nombreDe } from '../controles'
import { decir, enIngles, type Frase, idioma } from '../idioma'
import type { Sonido } from '../sonido'
import type { EntradaMenu } from '../vr_paneles'
import { PantallaLista } from './lista'
import { leerTemas, type Tema } from './temas'
import { sinTildes } from './textos'

/**
 * A null or absent sound is allowed: the list still opens and moves, but `tocar` returns before it
 * changes anything.
 */
export type SonidoReproductor = Pick<
  Sonido,
  'iniciar' | 'tabla' | 'escenario' | 'cargarEscenario' | 'codigo' | 'cancion'
>

/**
 * Steps through the list by key. A code that isn't here gives undefined, which `otra` reports as
 * not handled.
 */
const OTRAS: Record<string, number> = { KeyN: 1, ArrowRight: 1, KeyB: -1, ArrowLeft: -1 }
const BOTONES: Record<string, number> = { der: 1, R1: 1, izq: -1, L1: -1 }

/**
 * Worked out at each call, since the device in use and the name of its button can change while the
 * list is open.
 */
const PIE = (): Frase => {
  const a = aparato()
  if (a === 'tactil') return { en: 'SONGS · TOUCH ONE TO HEAR IT', es: 'TEMAS · TOCAR UNO PARA OIRLO' }
  const si = nombreDe('ok').toUpperCase()
  // A pad pauses with the button that plays.
  const [en, es] = a === 'teclado' ? [' · P PAUSE', ' · P PAUSA'] : ['', '']
  return {
    en: `SONGS · ${si} PLAY${en} · ← → PREVIOUS / NEXT`,
    es: `TEMAS · ${si} TOCAR${es} · ← → ANTERIOR / SIGUIENTE`,
  }
}

const ES = { pausa: 'EN PAUSA', suena: 'SONANDO', uso: (t: Tema) => t.uso }
const EN: typeof ES = { pausa: 'PAUSED', suena: 'PLAYING', uso: t => t.en }
const leida = () => (enIngles() ? EN : ES)

export class Reproductor {
  temas: Tema[] = []
  sel = 0
  /** The song that plays; −1 none. */
  actual = -1
  pausado = false
  activa = false
  readonly lista: PantallaLista

  private leidos: Promise<Tema[]> | null = null
  private terminar: (() => void) | null = null
  /** The instruments that were last asked for. */
  private carga: Promise<void> | null = null
  /**
   * Number of the latest request. `tocar` and `parar` raise it, and a `tocar` that finds another
   * number after an await gives up.
   */
  private pedido = 0

  constructor(private readonly op: { sonido?: SonidoReproductor | null; base?: string }) {
    // The result tells the list whether the key was one of its own, and so whether to refresh.
    const otra = (d: number | undefined): boolean => {
      if (d) void this.siguiente(d)
      return d !== undefined
    }
    this.lista = new PantallaLista({
      titulo: 'MUSICA',
      en: 'MUSIC',
      // Called at each refresh, so the mark of the playing row follows `actual` without being
      // stored in the rows.
      filas: () =>
        this.temas.map((t, i) => ({
          n: t.i,
          texto: this.nombre(t, leida()),
          sub: `${t.sgq}.sgq · ${decir({ en: 'song', es: 'canción' })} ${t.n}`,
          suena: i === this.actual,
        })),
      alElegir: i => this.elegir(i),
      alSalir: () => this.salir(),
      botones: [
        {
          id: 'antes',
          texto: () => decir({ en: '⏮ PREVIOUS', es: '⏮ ANTERIOR' }),
          accion: () => void this.siguiente(-1),
          pie: true,
        },
        {
          id: 'pausa',
          texto: () =>
            this.actual < 0 || this.pausado ? '▶ PLAY' : decir({ en: '❚❚ PAUSE', es: '❚❚ PAUSA' }),
          accion: () => this.pausa(),
          pie: true,
        },
        {
          id: 'luego',
          texto: () => decir({ en: 'NEXT ⏭', es: 'SIGUIENTE ⏭' }),
          accion: () => void this.siguiente(),
          pie: true,
        },
      ],
      pie: () => this.estado(leida()) ?? `${this.temas.length} ${decir(PIE())}`,
      tecla: codigo => {
        if (codigo !== 'KeyP' && codigo !== 'KeyK') return otra(OTRAS[codigo])
        this.pausa()
        return true
      },
      boton: nombre => otra(BOTONES[nombre]),
    })
    alCambiarNombres(() => this.lista.rotularPie())
  }

  /** Reads the pack's songs, once. */
  cargar(): Promise<Tema[]> {
    // The promise is kept rather than its result, so calls made during the first read share it.
    this.leidos ??= leerTemas(this.op.base ?? 'assets/').then(t => (this.temas = t))
    return this.leidos
  }

  nombre(t: Tema, { uso } = ES): string {
    return `${idioma.lugar(t.st) ?? t.lugar} · ${uso(t)}`
  }

  private estado(l = ES): string | null {
    const t = this.temas[this.actual]
    // With `actual` at −1 there is no song and this is null; the footer and the VR menu then show
    // their own text.
    return t ? `${this.pausado ? l.pausa : l.suena}: ${this.nombre(t, l)}` : null
  }

  private elegir(i: number): void {
    // Choosing the song that is already current pauses or resumes it instead of starting it over.
    if (i === this.actual) this.pausa()
    else void this.tocar(i)
  }

  async tocar(i: number): Promise<void> {
    const t = this.temas[i]
    const { sonido } = this.op
    if (!t || !sonido) return
    const mio = ++this.pedido
    // Set before the first await, so that a quick second "next" counts on from this song and not
    // from the one still heard.
    this.actual = this.sel = this.lista.sel = i
    this.pausado = false
    this.lista.refrescar()
    // Into view, but not away from under the finger that chose it.
    this.lista.mover(0)
    try {
      // The sound brings its table only when it has started.
      await sonido.iniciar()
      if (mio !== this.pedido) return
      // Only songs of the bonus disc bring an entry of their own. It has to be in the table before
      // their stage is loaded below.
      if (t.tabla) (sonido.tabla ??= {})[t.st] = t.tabla
      // When the stage is already the current one nothing is loaded again, and `carga` is still
      // the promise of its earlier load.
      if (sonido.escenario !== t.st) this.carga = sonido.cargarEscenario(t.st)
      // Another song of the same place may still be waiting for its instruments.
      await this.carga
    } catch (e) {
      registrarError('musica', `${t.sgq} ${t.n}: ${mensajeDe(e)}`)
      // So that the next try loads them again.
      this.carga = null
      // Otherwise the check above would take the failed stage for loaded. If another request has
      // set a different stage meanwhile, that one is left alone.
      if (sonido.escenario === t.st) sonido.escenario = null
    }
    // Asked again because the load may have taken long. A failed load comes through here too, and
    // its song is still requested.
    if (mio !== this.pedido) return
    // Lifts a pause left from the song before, then ends that song with 0 before the new one
    // starts.
    sonido.codigo(CODIGO.sigue)
    sonido.cancion(0)
    sonido.cancion(t.n)
    // He may have paused it while its instruments were on their way.
    if (this.pausado) sonido.codigo(CODIGO.calla)
    this.lista.refrescar()
  }

  pausa(): void {
    // Nothing has been chosen yet, so the button starts the selected row.
    if (this.actual < 0) {
      void this.tocar(this.lista.sel)
      return
    }
    // During a load this only flips the flag and sends the code; `tocar` reads the flag again once
    // its song has started.
    this.pausado = !this.pausado
    this.op.sonido?.codigo(this.pausado ? CODIGO.calla : CODIGO.sigue)
    this.lista.refrescar()
  }

  async siguiente(d = 1): Promise<void> {
    const n = this.temas.length
    if (!n) return
    const desde = this.actual < 0 ? this.lista.sel : this.actual
    // Adding `n` keeps the index from going negative: with 10 songs, one back from 0 gives −1,
    // then 9.
    await this.tocar((((desde + d) % n) + n) % n)
  }

  parar(): void {
    // Makes a `tocar` that is still loading stop, so its song can't start after the player was
    // left.
    this.pedido++
    this.actual = -1
    this.pausado = false
    this.op.sonido?.cancion(0)
    // A pause would hold whatever plays next, too.
    this.op.sonido?.codigo(CODIGO.sigue)
  }

  /** Done when the player leaves. */
  async abrir(): Promise<void> {
    // Releases whoever still waits on an earlier `abrir`, whose resolver is about to be replaced.
    this.terminar?.()
    this.activa = true
    this.lista.abrir(this.sel)
    await new Promise<void>(r => {
      this.terminar = r
    })
  }

  salir(): void {
    if (!this.activa) return
    this.activa = false
    // Kept so that the next `abrir` starts on the same row.
    this.sel = this.lista.sel
    this.parar()
    this.lista.cerrar()
    this.terminar?.()
    this.terminar = null
  }

  /**
   * One entry per song known at this moment: call it after `cargar` is done. Texts are functions,
   * so the state and the mark are read when they are asked for.
   */
  entradasVR(): EntradaMenu[] {
    const plano = (t: string) => sinTildes(t).toUpperCase()
    return [
      { texto: '< VOLVER AL TITULO', en: '< BACK TO THE TITLE', accion: () => this.salir(), volver: true },
      {
        texto: () => plano(this.estado() ?? 'ELEGI UN TEMA'),
        en: () => plano(this.estado(EN) ?? 'CHOOSE A SONG'),
        accion: () => this.pausa(),
        izq: () => void this.siguiente(-1),
        der: () => void this.siguiente(),
        cierra: false,
      },
      ...this.temas.map((t, i): EntradaMenu => {
        const fila = (nombre: string) => plano(`${i === this.actual ? '> ' : ''}${t.i} ${nombre}`)
        return {
          texto: () => fila(this.nombre(t)),
          en: () => fila(this.nombre(t, EN)),
          accion: () => this.elegir(i),
          cierra: false,
        }
      }),
    ]
  }
}
