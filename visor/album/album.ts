// The album's state and its common tools; each of its screens has a file of its own.
import { dosCifras } from '../comun/cifras'
import { cargarImg } from '../comun/imagen'
import { mapaDe, nombreSeguro, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { type Foto, guardarFotos, leerFotos } from '../fotos'
import { listo as idiomaListo, reemplazo } from '../texturas_idioma'
import {
  ADD,
  type Anfitrion,
  blit,
  limpiar,
  OPACO,
  type Textura,
  type TexturaMenu,
  texDeImagen,
  textoChico,
  textoMenu,
} from '../titulo'
import * as adios from './adios'
import { SE, VERDE } from './base'
import * as color from './color'
import * as foto from './foto'
import * as listado from './lista'
import * as nombre from './nombre'

/** What the album needs of the title. */
export type AnfitrionAlbum = Pick<
  Anfitrion,
  'R' | 'pulsadas' | 'pulsado' | 'tomarToque' | '_hover' | 'cursor' | 'se'
> & {
  /** The live list; without it the stored photos are read. */
  fotosAlbum?: (() => Foto[]) | null
  sonido?: Pick<Anfitrion['sonido'], 'cargarEscenario'>
}

export type Estado = 'lista' | 'cargando' | 'foto' | 'nombre' | 'color' | 'exor' | 'saliendo'

/** What each state does in a tick, and what it draws over the picture that it belongs to. */
const PASOS: Record<Estado, (a: Pantalla) => void> = {
  lista: listado.paso,
  cargando() {},
  foto: foto.paso,
  nombre: nombre.paso,
  color: color.paso,
  exor: adios.paso,
  saliendo: listado.salir,
}
const DIBUJOS: Record<Estado, (a: Pantalla, fb: Textura) => void> = {
  lista: listado.dibujar,
  cargando: listado.dibujar,
  saliendo: listado.dibujar,
  foto: foto.dibujar,
  nombre: nombre.dibujar,
  color: color.dibujar,
  exor: adios.dibujar,
}

export class Pantalla {
  fin = false
  estado: Estado = 'lista'
  /** Ticks in this state. */
  f = 0
  readonly lista: Foto[]
  sel = 0
  /** First row shown. */
  tope = 0

  /** Selected button of the open photo, and whether its record has changed. */
  boton = 0
  cambiada = false
  imagen: Textura | null = null
  /** The hidden thing, laid over it. */
  velo: Textura | null = null

  nombreTmp = ''
  tecla = { fila: 0, col: 0 }
  adj: Foto['ajuste'] = [0, 0, 0]
  /** Colour: 0..2 the channels, 3 the buttons. */
  filaColor = 0
  botonColor = 0
  /** Farewell to the hidden thing: 0 asks, 1 lets go; the answer, 0 no, 1 yes. */
  fase = 0
  si = 0

  private readonly tex = new Map<string, Textura>()
  private readonly imagenes = new Map<string, Promise<Textura | null>>()
  private readonly grandes = new Map<string, TexturaMenu>()
  private readonly chicos = new Map<string, Textura>()

  constructor(readonly t: AnfitrionAlbum) {
    this.lista = t.fotosAlbum?.() ?? leerFotos()
  }

  /** Throws when the pack has no extras: the title stays where it was. */
  async cargar(): Promise<void> {
    const r = await fetch('assets/extras/extras.json')
    if (!r.ok) throw new Error(`extras.json ${r.status}`)
    const nombres = mapaDe(registro(await r.json()).camera, (_, k) => nombreSeguro(k))
    await idiomaListo.catch(() => {})
    await Promise.all(
      [...nombres.keys()].map(async k => {
        const img = await this.traer(reemplazo(k)?.url ?? `assets/extras/camera/${k}.png`)
        if (img) this.tex.set(k, img)
      }),
    )
    try {
      await this.t.sonido?.cargarEscenario?.('camera')
    } catch (e) {
      registrarError('album', mensajeDe(e))
    }
  }

  /** A picture by its address, loaded once. */
  private traer(url: string): Promise<Textura | null> {
    let p = this.imagenes.get(url)
    if (!p) this.imagenes.set(url, (p = cargarImg(url).then(i => i && texDeImagen(i))))
    return p
  }

  cuadro(): void {
    this.f++
    PASOS[this.estado](this)
  }

  dibujar(fb: Textura): void {
    limpiar(fb)
    DIBUJOS[this.estado](this, fb)
  }

  ir(estado: Estado, f = 0): void {
    this.estado = estado
    this.f = f
  }

  se(que: keyof typeof SE): void {
    this.t.se(SE[que])
  }

  get abierta(): Foto {
    return this.lista[this.sel]
  }

  async abrir(): Promise<void> {
    const f = this.abierta
    this.se('elige')
    this.ir('cargando')
    const velo = `assets/extras/fantasmas/${dosCifras(f.fantasma)}.png`
    ;[this.imagen, this.velo] = await Promise.all([this.traer(f.img), f.fantasma ? this.traer(velo) : null])
    this.boton = 0
    this.cambiada = false
    this.ir('foto')
  }

  /** Answers false when the open photo is lost: a browser short of room gives up the oldest ones. */
  guardar(): boolean {
    const { abierta } = this
    guardarFotos(this.lista)
    this.sel = Math.max(0, this.lista.indexOf(abierta))
    this.cambiada = false
    return this.abierta === abierta
  }

  // ---------------------------------------------------------------- drawing

  /** A piece by its name, from `x` to `x2` and from `y` to `y2`. */
  pieza(
    fb: Textura,
    k: string,
    x: number,
    x2: number,
    y: number,
    y2: number,
    tinte = VERDE,
    modo = OPACO,
  ): void {
    blit(fb, this.tex.get(k), x, y, x2 - x, y2 - y, ...tinte, modo)
  }

  /** A text in big letters; answers its width. */
  grande(fb: Textura, texto: string, x: number, y: number, tinte = VERDE): number {
    const t = this.textoGrande(texto)
    blit(fb, t, x, y, t.w, t.h, ...tinte, ADD)
    return t.ancho
  }

  textoGrande(texto: string): TexturaMenu {
    let t = this.grandes.get(texto)
    if (!t) this.grandes.set(texto, (t = textoMenu(this.t.R.f8, texto)))
    return t
  }

  chico(fb: Textura, texto: string, x: number | null, y: number, tinte = VERDE): void {
    let t = this.chicos.get(texto)
    if (!t) this.chicos.set(texto, (t = textoChico(this.t.R.f5, texto)))
    blit(fb, t, x ?? 160 - t.w / 2, y, t.w, t.h, ...tinte, ADD)
  }
}
