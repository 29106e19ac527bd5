// The catalogue's own title. It knows neither rooms nor menus: it is told what there is, and says what was chosen.
import { traerArchivo } from '../comun/archivo'
import { strcode } from '../comun/hash'
import { cargarImg } from '../comun/imagen'
import { esRegistro, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { todoDesbloqueado } from '../desbloqueo'
import { type Foto, leerFotos } from '../fotos'
import { idioma } from '../idioma'
import type { ActorEscena } from '../paddemo'
import { reemplazo, listo as texturasListas } from '../texturas_idioma'
import {
  ALTO,
  ANCHO,
  type Boton,
  type Punto,
  type Recursos,
  recursosTitulo,
  TECLAS,
  texDeImagen,
} from '../titulo'
import { Compositor } from './compositor'
import { type DatosTitulo, leerTitulo, texturasDe } from './datos'
import { armar, filaEn } from './dibujo'
import { type Fila, filasDe, lugarDe } from './filas'
import { Huesped } from './huesped'
import type { Pieza, TexturaPieza } from './piezas'

const CARPETA = 'vr/disco/'
const SE = { CURSOR: 31, ELIGE: 102, VUELVE: 179 } as const
/** Ticks until a mission plays itself, and until the song begins. */
const SIN_NADIE = 900
const CANTA = 8

function marcar(t: TexturaPieza): TexturaPieza {
  t.llena = t.w === ANCHO && t.h === ALTO
  for (let i = 3; t.llena && i < t.d.length; i += 4) t.llena = t.d[i] === 255
  return t
}

export interface OpcionesTituloDisco {
  /** Where the pack's files are. */
  base: string
  sonar(id: number): void
  sonido?: { cancion(n: number): void } | null | undefined
  /** Missions that were cleared. */
  cuenta(): number
  /** All of them are open; and the wish for it. */
  todo(): boolean
  ponerTodo(si: boolean): void
  /** Loads its music, which begins in silence. */
  sonidoTitulo(): void
  alSalir(): void
  alEntrenamiento(): void
  /** The photo sessions that there are. */
  fotos(): readonly { clave: string; titulo: string }[]
  /** A photo session by its mission's key; `estado` is where the title goes on afterwards. */
  alFoto(clave: string, estado: number): void
  /** The player's photos, as the game keeps them; without it the stored ones. */
  album?: (() => Foto[]) | undefined
  /** Plays a film of the catalogue; null where nothing can. */
  reproducir: ((actor: ActorEscena, op: { cortable: boolean; alTerminar(): void }) => boolean) | null
  /** Nobody touches anything: a mission plays itself. False when there is none. */
  demo(): boolean
}

export class TituloDisco extends Compositor {
  /** Settles when it is known whether there is one. */
  readonly listo: Promise<void>
  datos: DatosTitulo | null = null
  filas: readonly Fila[] = []
  /** The chosen row. */
  sel = 0
  /** The title's letters and cursor. */
  R: Recursos | null = null

  /** The pack has the album's pieces. */
  private conPiezas = false
  private huesped: Huesped | null = null
  /** A film runs, or the album comes. */
  private ocupado = false
  /** Ticks for which nobody has touched anything. */
  private quieto = 0
  /** Language of the loaded pictures. */
  private lengua = ''

  constructor(readonly op: OpcionesTituloDisco) {
    super()
    this.listo = this.leer()
  }

  private async leer(): Promise<void> {
    const leer = (ruta: string) => traerArchivo(ruta, this.op.base).catch(() => null)
    const [titulo, extras] = await Promise.all([leer(`${CARPETA}titulo.json`), leer('extras/extras.json')])
    this.conPiezas = esRegistro(registro(extras).camera)
    // A pack without a title has its catalogue in this place.
    if (esRegistro(titulo)) this.datos = leerTitulo(titulo)
  }

  get hay(): boolean {
    return this.datos !== null
  }

  /** There is something to look at in it. */
  get conAlbum(): boolean {
    return this.conPiezas && (todoDesbloqueado() || (this.op.album?.() ?? leerFotos()).length > 0)
  }

  /** At one of its states: 1 its first page, 4 the training, 5 the photo sessions. */
  abrir(estado: number): void {
    this.cerrar()
    this.activo = true
    this.f = 0
    this.pasar('')
    this.sel = lugarDe(this.filas, estado)
    this.op.sonidoTitulo()
    void this.cargar()
  }

  cerrar(): void {
    this.activo = this.ocupado = false
    this.huesped = this.album = null
    this.pant = ''
  }

  /** To the page of that name; the first one has none. */
  pasar(pant: string): void {
    this.pant = pant
    this.sel = 0
    this.quieto = 0
    this.filas = filasDe(this)
  }

  /** Its pictures, once for each language. */
  private async cargar(): Promise<void> {
    const { datos, op } = this
    if (!datos || (this.T && this.lengua === idioma.texto)) return
    try {
      await texturasListas.catch(() => {})
      const lengua = idioma.texto
      const R = await recursosTitulo()
      const T = new Map<string, TexturaPieza>(R.tex)
      await Promise.all(
        texturasDe(datos).map(async n => {
          const img = await cargarImg(reemplazo(`disco_${n}`)?.url ?? `${op.base}${CARPETA}${n}.png`)
          if (img) T.set(n, marcar(texDeImagen(img)))
        }),
      )
      this.R = R
      this.T = T
      this.lengua = lengua
    } catch (e) {
      registrarError('vr', `sin imágenes del título: ${mensajeDe(e)}`)
    }
  }

  // ---------------------------------------------------------------- time and picture

  /** One tick. */
  cuadro(): void {
    if (!this.activo) return
    this.f++
    const { huesped, datos, op } = this
    if (this.f === CANTA && datos?.cancion) op.sonido?.cancion(datos.cancion)
    if (huesped) {
      huesped.pantalla.cuadro()
      if (huesped.pantalla.fin) this.volver('album')
    } else if (!this.ocupado && ++this.quieto >= SIN_NADIE) {
      this.quieto = 0
      op.demo()
    }
  }

  armar(): readonly Pieza[] {
    return armar(this)
  }

  // ---------------------------------------------------------------- keys and clicks

  /** False for keys that mean nothing here. */
  tecla(codigo: string, abajo: boolean): boolean {
    const b = TECLAS[codigo]
    if (!b) return false
    if (abajo) this.tocar(b)
    return true
  }

  /** A point of the frame. */
  clic(x: number, y: number): void {
    this.tocar({ x, y })
  }

  private tocar(que: Boton | Punto): void {
    this.quieto = 0
    if (!this.activo || this.ocupado) return
    if (this.huesped) this.huesped.pulsadas.push(que)
    else if (typeof que === 'string') this.pulsar(que)
    else {
      const i = filaEn(this, que.x, que.y)
      if (i === this.sel) this.elegir()
      else if (i >= 0) this.mover(i)
    }
  }

  private pulsar(b: Boton): void {
    const { length } = this.filas
    if (b === 'arriba') this.mover((this.sel + length - 1) % length)
    else if (b === 'abajo') this.mover((this.sel + 1) % length)
    else if (b === 'o' || b === 'start') this.elegir()
    // One has come here by going right.
    else if (b === 'x' || b === 'izq') this.atras()
  }

  private mover(i: number): void {
    if (i === this.sel) return
    this.sel = i
    this.op.sonar(SE.CURSOR)
  }

  private elegir(): void {
    this.op.sonar(SE.ELIGE)
    this.filas[this.sel]?.hacer(this)
  }

  private atras(): void {
    this.op.sonar(SE.VUELVE)
    if (this.pant) this.volver('fotos')
    else this.op.alSalir()
  }

  // ---------------------------------------------------------------- what the rows lead to

  /** From what a row has led to, back to that row. */
  private volver(fila: string): void {
    this.huesped = this.album = null
    this.pasar('')
    this.sel = Math.max(
      0,
      this.filas.findIndex(f => f.id === fila),
    )
  }

  async abrirAlbum(): Promise<void> {
    const { R, op } = this
    if (!R) return
    this.ocupado = true
    try {
      const huesped = await Huesped.abrir({
        R,
        se: id => op.sonar(id),
        cursor: (...a) => this.cursorCPU(...a),
        fotosAlbum: op.album ?? null,
      })
      // He may have left meanwhile.
      if (!this.activo || !this.ocupado) return
      this.huesped = huesped
      this.album = huesped.pantalla
      this.pant = 'album'
    } catch (e) {
      registrarError('vr', `sin álbum: ${mensajeDe(e)}`)
    }
    this.ocupado = false
  }

  verPelicula(): void {
    const { op, datos } = this
    if (!datos) return
    this.ocupado = true
    const alTerminar = () => {
      if (!this.activo) return
      this.ocupado = false
      // The song begins anew.
      this.f = 0
    }
    if (!op.reproducir?.({ nombre: strcode(datos.pelicula), opts: {} }, { cortable: true, alTerminar }))
      this.ocupado = false
  }
}
