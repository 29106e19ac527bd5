// The scene gallery: all scenes and films of the pack in story order, to be seen again.
import { mensajeDe, registrarError } from '../comun/registro'
import { alCambiarNombres, aparato, nombreDe } from '../controles'
import { decir, enIngles, type Frase, idioma, type Papel } from '../idioma'
import type { EntradaMenu } from '../vr_paneles'
import { type Fila, PantallaLista } from './lista'
import { leerPiezas, lineaEn, type Pieza } from './piezas'
import { leerTablas, lugarDe, type Tablas } from './tablas'
import { mmss, sinTildes } from './textos'

export interface OpcionesGaleria {
  /** Root of the pack. */
  base?: string
  /** Shows it; done when it has ended. */
  jugar(p: Pieza): Promise<void>
  /**
   * Asked each time a piece ends, as the player may have put on or taken off the headset
   * meanwhile.
   */
  enVR?: () => boolean
  /** Shows the headset's list again; without it the page's own list comes back. */
  reabrirVR?: () => void
  /** Whether scenes are recorded while they play; `poner` flips it. Absent where that can't be done. */
  grabar?: { get(): boolean; poner(): void }
}

const GRABAR = {
  si: { en: 'RECORD VIDEO: YES', es: 'GRABAR VIDEO: SI' },
  no: { en: 'RECORD VIDEO: NO', es: 'GRABAR VIDEO: NO' },
}
const CON_DEDO = { en: 'SCENES · TOUCH ONE TO SEE IT', es: 'CINEMATICAS · TOCAR UNA PARA VERLA' }
/**
 * Made anew for each drawing of the footer: touch devices get a text without button names, the
 * others the names of the buttons in use.
 */
const PIE = (si: string, no: string): Frase =>
  aparato() === 'tactil'
    ? CON_DEDO
    : {
        en: `SCENES · ${si} PLAY · ${no} BACK · DURING A SCENE ${no} CUTS IT`,
        es: `CINEMATICAS · ${si} VER · ${no} VOLVER · DURANTE LA CINEMATICA ${no} LA CORTA`,
      }

/** The index has the first; the second has a writing of its own. */
const SIN_LINEAS = ['en', 'ja']
/** Columns of the headset's menu. */
const LARGO_VR = 60

export class Galeria {
  items: Pieza[] = []
  /** First words by language and piece. */
  readonly textos = new Map<string, Map<Pieza, string>>()
  /**
   * Index of the last piece seen, where the list opens again.
   */
  sel = 0
  activa = false
  jugando: Pieza | null = null
  readonly lista: PantallaLista

  private tablas: Tablas | null = null
  private carga: Promise<Pieza[]> | null = null
  /**
   * Resolves the promise that `abrir` is waiting on; null while nobody waits.
   */
  private terminar: (() => void) | null = null

  constructor(private readonly op: OpcionesGaleria) {
    const { grabar } = op
    this.lista = new PantallaLista({
      titulo: 'CINEMATICAS',
      en: 'SCENES',
      // Read at each drawing, because `items` is still empty when the list is made and is replaced
      // by `cargar`.
      filas: () => this.items.map(p => this.fila(p)),
      alElegir: i => void this.ver(i),
      alSalir: () => this.salir(),
      botones: [
        {
          id: 'texto',
          texto: () => decir({ en: `TEXT: ${idioma.nombre(idioma.texto)}`, es: this.rotuloTexto() }),
          accion: () => this.rotar('texto'),
        },
        {
          id: 'voz',
          texto: () => `${decir({ en: 'VOICES', es: 'VOZ' })}: ${idioma.nombre(idioma.voz)}`,
          accion: () => this.rotar('voz'),
        },
        ...(grabar
          ? [
              {
                id: 'grabar',
                texto: () => decir(GRABAR[grabar.get() ? 'si' : 'no']),
                accion: () => grabar.poner(),
              },
            ]
          : []),
      ],
      pie: () =>
        `${this.items.length} ${decir(PIE(nombreDe('ok').toUpperCase(), nombreDe('volver').toUpperCase()))}`,
    })
    // The footer names the buttons, so it is written again when those names change.
    alCambiarNombres(() => this.lista.rotularPie())
  }

  private get base(): string {
    return this.op.base ?? 'assets/'
  }

  private rotuloTexto(): string {
    return `TEXTO: ${idioma.nombre(idioma.texto)}`
  }

  /** Reads the pack's indexes, once. */
  cargar(): Promise<Pieza[]> {
    // The promise itself is kept, so calls that come during the reading share it. The tables go
    // first, because the pieces are read with their help.
    this.carga ??= (async () => {
      this.tablas = await leerTablas(this.base)
      this.items = await leerPiezas(this.base, this.tablas)
      return this.items
    })()
    return this.carga
  }

  /** First words in the language that the player reads. */
  async cargarTextos(): Promise<void> {
    await idioma.iniciar()
    const k = idioma.texto
    if (SIN_LINEAS.includes(k) || this.textos.has(k)) return
    const suyas = new Map<Pieza, string>()
    // Stored before the lines arrive, so a second call for the same language doesn't read them
    // again. Until a line is there, `linea` falls back to the piece's `en`.
    this.textos.set(k, suyas)
    await Promise.all(
      this.items.map(async p => {
        // A piece without words in `en` isn't looked up.
        const l = p.en ? await lineaEn(idioma.carpeta(k), p) : null
        if (l) suyas.set(p, l)
      }),
    )
  }

  linea(p: Pieza): string {
    return this.textos.get(idioma.texto)?.get(p) ?? p.en
  }

  private lugar(p: Pieza): string {
    return this.tablas ? lugarDe(this.tablas, p.st) : ''
  }

  /** `en`: in English. */
  nombre(p: Pieza, en = false): string {
    return `${p.tipo === 'video' ? 'VIDEO · ' : ''}${this.lugar(p)}${p.disco === 2 ? ` (${en ? 'disc' : 'disco'} 2)` : ''}`
  }

  private fila(p: Pieza): Fila {
    const l = this.linea(p)
    // A scene without words says so; a film without them gets an empty line.
    const sub = l ? `“${l}”` : p.tipo === 'demo' ? decir({ en: '(no dialogue)', es: '(sin diálogo)' }) : ''
    return { n: p.n, texto: this.nombre(p, enIngles()), sub, dur: mmss(p.dur) }
  }

  /** Done when the player leaves. */
  async abrir(): Promise<void> {
    // Ends an earlier `abrir` that is still waiting, since its resolver is about to be replaced.
    this.terminar?.()
    const fin = new Promise<void>(r => {
      this.terminar = r
    })
    this.activa = true
    this.lista.abrir(this.sel)
    // Not awaited: the list shows at once with the words it has and is refreshed when the others
    // come.
    this.traducir()
    await fin
  }

  private traducir(): void {
    void this.cargarTextos().then(() => this.lista.refrescar())
  }

  rotar(papel: Papel, dir = 1): void {
    idioma.rotar(papel, dir)
    // Only the text language changes the first words; another voice needs no reading.
    if (papel === 'texto') this.traducir()
  }

  async ver(i: number): Promise<void> {
    const p = this.items[i]
    // One piece at a time. `jugando` is set before the first await, so a second choice made while
    // this one plays ends here.
    if (!p || this.jugando) return
    this.sel = i
    this.jugando = p
    this.lista.cerrar()
    try {
      await this.op.jugar(p)
    } catch (e) {
      // A failure is only noted, so that the steps below still free `jugando` and bring the list
      // back.
      registrarError('galeria', `${p.tipo} ${p.id}: ${mensajeDe(e)}`)
    }
    this.jugando = null
    // `salir` may have been called during the piece; then no list must come back.
    if (!this.activa) return
    const { enVR, reabrirVR } = this.op
    // The headset's list needs both the callback and a headset in use; otherwise the page's list
    // opens at the same piece.
    if (reabrirVR && enVR?.()) reabrirVR()
    else this.lista.abrir(this.sel)
  }

  salir(): void {
    // A second call does nothing, so the waiting `abrir` is ended once.
    if (!this.activa) return
    this.activa = false
    this.lista.cerrar()
    this.terminar?.()
    this.terminar = null
  }

  entradasVR(): EntradaMenu[] {
    // The texts are functions, so an entry that stays open after a change can show the new
    // language. Left goes back one, right and choosing go on one.
    const lengua = (papel: Papel, es: string, en: string): EntradaMenu => ({
      texto: () => `${es}: ${idioma.nombre(idioma[papel])}`,
      en: () => `${en}: ${idioma.nombre(idioma[papel])}`,
      accion: () => idioma.rotar(papel),
      izq: () => idioma.rotar(papel, -1),
      der: () => idioma.rotar(papel),
      cierra: false,
    })
    return [
      { texto: '< VOLVER AL TITULO', en: '< BACK TO THE TITLE', accion: () => this.salir(), volver: true },
      lengua('texto', 'TEXTO', 'TEXT'),
      lengua('voz', 'IDIOMA DE VOZ', 'VOICES'),
      ...this.items.map((p, i) => ({ texto: () => this.entrada(p), accion: () => void this.ver(i) })),
    ]
  }

  private entrada(p: Pieza): string {
    const l = this.linea(p)
    const texto = `${p.n} ${p.tipo === 'video' ? 'VIDEO ' : ''}${this.lugar(p)}${l ? ` - ${l}` : ''}`
    // Cut last, so the 60 columns include the number, the place and the first words: a long line
    // loses its end, never its number.
    return sinTildes(texto).toUpperCase().slice(0, LARGO_VR)
  }
}
