// The pause of a challenge room: go on, begin the room again, or leave it.
import { CODIGO } from '../comun/codigos_sonido'
import { CENTRO, dibujarCursor, seguir } from './cursor'
import { ALINEA, type Fuente, NEUTRO } from './fuente'
import { velar } from './marco'
import { dibujarRotulo, type Rect } from './rotulo'
import { type Caja, type Contexto, type Imagen, type Musica, type Rotulos, SE, type Sonar } from './tipos'

const SEGUIR = 0
const REINTENTAR = 1

interface Fila {
  rotulo: string
  r: Rect
  /** The cursor's place, which also answers to a finger. */
  barra: Readonly<Caja>
}

/** From top to bottom. */
const FILAS: readonly Fila[] = [
  { rotulo: 'edaf', r: { x: 126, y: 151, w: 68, h: 8 }, barra: [120, 148, 80, 14] },
  { rotulo: 'e43c', r: { x: 128, y: 169, w: 64, h: 8 }, barra: [122, 166, 76, 14] },
  { rotulo: '6dc8', r: { x: 132, y: 188, w: 56, h: 14 }, barra: [132, 188, 57, 14] },
]

export type SalidaPausa = 'reintentar' | 'salir'

export interface OpcionesPausa {
  tex: Rotulos
  /** The cursor's glow. */
  marco: Imagen | null | undefined
  fuente: Fuente
  sonar: Sonar
  sonido?: Musica | null | undefined
}

export class PausaVR {
  readonly tex: Rotulos
  readonly marco: Imagen | null | undefined
  readonly fuente: Fuente
  readonly sonar: Sonar
  readonly sonido: Musica | null | undefined
  abierta = false
  /** The chosen row. */
  sel = SEGUIR
  readonly cur: Caja = [...CENTRO]
  /** What follows a choice: `n` of `total` ticks have passed. */
  fade: { n: number; total: number; que: SalidaPausa } | null = null

  constructor({ tex, marco, fuente, sonar, sonido }: OpcionesPausa) {
    this.tex = tex
    this.marco = marco
    this.fuente = fuente
    this.sonar = sonar
    this.sonido = sonido
  }

  abrir(): void {
    this.abierta = true
    this.sel = SEGUIR
    this.fade = null
    Object.assign(this.cur, FILAS[SEGUIR]?.barra)
  }

  cerrar(): void {
    this.abierta = false
  }

  /** A button by its name; answers `continuar` when play goes on. */
  tecla(t: string): 'continuar' | null {
    if (!this.abierta || this.fade) return null
    if (t === 'arriba') this.mover(-1)
    else if (t === 'abajo') this.mover(1)
    else if (t === 'start' || (t === 'ok' && this.sel === SEGUIR)) {
      this.cerrar()
      return 'continuar'
    } else if (t === 'ok') this.elegir()
    return null
  }

  private mover(paso: number): void {
    const a = this.sel + paso
    if (!FILAS[a]) return
    this.sel = a
    this.sonar(SE.CURSOR)
  }

  private elegir(): void {
    if (this.sel === REINTENTAR) {
      this.sonido?.codigo(CODIGO.termina05s)
      this.fade = { n: 0, total: 15, que: 'reintentar' }
      return
    }
    this.sonido?.codigo(CODIGO.termina1s)
    this.sonar(SE.SALE)
    this.fade = { n: 0, total: 30, que: 'salir' }
  }

  /** One tick; answers once the picture is dark after a choice. */
  cuadro(): SalidaPausa | null {
    if (!this.abierta) return null
    const fila = FILAS[this.sel]
    if (fila) seguir(this.cur, fila.barra)
    const { fade } = this
    if (!fade || ++fade.n < fade.total) return null
    this.cerrar()
    return fade.que
  }

  /** `suma`: see `dibujarCursor`. */
  dibujar(c: Contexto, _margen: number, suma?: Contexto | null): void {
    const { fade, cur } = this
    const v = fade ? 32 + Math.floor((223 * fade.n) / Math.max(1, fade.total - 1)) : 32
    velar(c, v / 128)
    if (fade) return
    dibujarCursor(c, this.marco, cur[0], cur[1], cur[2], cur[3], suma)
    for (const { rotulo, r } of FILAS) dibujarRotulo(c, this.tex.get(rotulo), r)
    this.fuente.texto(c, 'PAUSE', 160, 80, NEUTRO, ALINEA.centro)
  }
}
