// The end of a cleared room: echoes meet at its heading, the moving backdrop takes the world's place, the results are
// counted and written out, and the player chooses how to go on. It decides nothing: it shows what it is given.
import { E, type EntradaClear, entradasDe, type VarianteClear } from './clear_entradas'
import { LineasClear, type LineaTexto, type Resultados } from './clear_lineas'
import { CENTRO, dibujarCursor, seguir } from './cursor'
import type { Fuente } from './fuente'
import { ALTO, ANCHO, velar } from './marco'
import { dibujarRotulo, pasoItem, type Rect, ROTULO, TINTE } from './rotulo'
import { type Caja, type Color, type Contexto, type Fondo, type Rotulos, SE } from './tipos'

export const CLEAR = { menu: 0, llega: 2, cierra: 3, hecho: 5, soloFondo: 4 } as const

export interface OpcionesClear extends VarianteClear, Resultados {
  fondo?: Fondo | null | undefined
  fuente: Fuente
  /** Speaks about the result. */
  voz?: (() => void) | null | undefined
}

const DIRECCIONES = ['arriba', 'izq', 'abajo', 'der']
const CABECERA: readonly number[] = [E.palabra, E.cierre, E.numero]
const OPCIONES: readonly number[] = [E.reintentar, E.siguiente, E.salir]

/** Echoes on each side of the heading: how far apart, which labels, and how they fade from tick to tick. */
const ECO = { copias: 4, paso: 37, rotulos: ['dd3d', '6462', '7e37'] } as const
const ECO_LUZ: readonly Color[] = [148, 119, 89, 60, 30].map(v => [v, v, v] as const)
/** The heading begins to open on one tick, and is drawn from the next. */
const ABRE = 4
/** Columns that the backdrop gains in a tick. */
const BARRE = 64

const eco: Rect = { x: 0, y: 0, w: 0, h: 0 }

export class ClearVR {
  readonly d: OpcionesClear
  /** The labels; see `EntradaClear`. */
  readonly it: EntradaClear[]
  /** See `CLEAR`. */
  estado: number = CLEAR.llega
  /** The option that the cursor goes to, and the one that a choice is about. */
  sel: number
  cur: number = E.nada
  readonly cursorR: Caja = [...CENTRO]
  /** Ticks of the entrance, and of what follows it. */
  anim = 0
  t = 0
  private readonly lineas: LineasClear

  constructor(d: OpcionesClear) {
    this.d = d
    this.it = entradasDe(d)
    this.lineas = new LineasClear(d, d.tiroModo)
    this.sel = d.supervivencia ? E.reintentar : d.siguiente ? E.siguiente : E.salir
    if (d.supervivencia && !d.conRecords) this.estado = CLEAR.soloFondo
    else d.sonar(SE.LLEGA)
  }

  /** Lines of results as they stand now. */
  get txt(): readonly LineaTexto[] {
    return this.lineas.txt
  }

  /** Bullets are being counted. */
  get contando(): boolean {
    return this.d.conRecords && this.lineas.contando
  }

  /** The options come. */
  mensaje(): void {
    if (this.estado !== CLEAR.llega) return
    for (const [n, it] of this.it.entries())
      if (!CABECERA.includes(n)) {
        it.estado = ROTULO.abreLinea
        it.cnt = 0
      }
    this.estado = CLEAR.menu
    this.anim = this.t = 0
    this.d.voz?.()
  }

  /** One tick; answers once with the choice: 0 again, 1 on, 2 out. */
  cuadro(): number | null {
    if (this.estado === CLEAR.llega) {
      if (this.anim >= ABRE) for (const n of CABECERA) this.pasar(n)
      this.anim++
      return null
    }
    if (this.estado === CLEAR.soloFondo) {
      this.t++
      return null
    }
    if (this.estado === CLEAR.menu) this.cur = this.sel
    let ocupado = false
    for (let n = 0; n < E.nada; n++) {
      const estado = this.pasar(n)
      if (n !== this.cur && estado !== ROTULO.visto && estado !== ROTULO.oculto) ocupado = true
    }
    if (this.d.conRecords) this.lineas.paso(this.t)
    this.t++
    seguir(this.cursorR, this.it[this.sel]?.barra ?? CENTRO)
    if (this.estado !== CLEAR.cierra || ocupado) return null
    this.estado = CLEAR.hecho
    return this.it[this.cur]?.op ?? null
  }

  private pasar(n: number): number {
    const it = this.it[n]
    if (!it) return ROTULO.oculto
    pasoItem(it)
    return it.estado
  }

  /** A button by its name. */
  tecla(t: string): void {
    if (this.estado !== CLEAR.menu) return
    if (this.contando) {
      this.t = Math.max(this.t, this.lineas.finCuenta)
      return
    }
    const hacia = DIRECCIONES.indexOf(t)
    if (hacia >= 0) this.mover(hacia)
    else if (t === 'ok') this.elegir()
  }

  private mover(hacia: number): void {
    let n = this.cur
    do n = this.it[n]?.vec[hacia] ?? -1
    while (n >= 0 && !this.it[n]?.tex)
    if (n < 0) return
    this.sel = n
    this.d.sonar(SE.CURSOR)
  }

  private elegir(): void {
    const { cur } = this
    if (!OPCIONES.includes(cur)) return
    this.estado = CLEAR.cierra
    for (const n of OPCIONES) {
      const it = this.it[n]
      if (!it || n === cur) continue
      it.estado = ROTULO.cierraAlto
      it.cnt = 0
    }
    this.d.sonar(cur === E.salir ? SE.SALE : SE.SIGUE)
  }

  // ---------------------------------------------------------------- picture

  /** `suma`: a canvas whose light the page adds to the world; the entrance shines on it. */
  dibujar(c: Contexto, margen: number, img: Rotulos = this.d.img, suma?: Contexto | null): void {
    const llega = this.estado === CLEAR.llega
    if (!llega) this.barrer(c, Math.ceil(margen))
    if (llega) this.ecos(suma ?? c, img, !suma)
    else if (this.estado !== CLEAR.soloFondo) this.menu(c, img)
  }

  /** The backdrop comes from both sides, every other row from the right. */
  private barrer(c: Contexto, m: number): void {
    if (this.t <= 0) return
    const fondo = this.d.fondo?.lienzo(ANCHO + 2 * m)
    if (!fondo) return
    const w = Math.min(BARRE * this.t, ANCHO)
    if (w === ANCHO) {
      // An upright window shows more than the frame.
      velar(c, 1)
      c.drawImage(fondo, -m, 0)
      return
    }
    for (let y = 0; y < ALTO; y++) {
      if (y % 2 === 0) c.drawImage(fondo, 0, y, w + m, 1, -m, y, w + m, 1)
      else c.drawImage(fondo, ANCHO + m - w, y, w + m, 1, ANCHO - w, y, w + m, 1)
    }
  }

  private ecos(c: Contexto, img: Rotulos, aditivo: boolean): void {
    const centro = this.it[E.palabra]
    if (!centro) return
    Object.assign(eco, { y: centro.y, w: centro.w, h: centro.h })
    for (let k = 0; k < ECO.copias; k++) {
      const luz = ECO_LUZ[this.anim + k - (ECO.copias - 1)]
      if (!luz) continue
      for (const rotulo of ECO.rotulos)
        for (let lado = -1; lado <= 1; lado += 2) {
          eco.x = centro.x + lado * ECO.paso * (k + 1)
          dibujarRotulo(c, img.get(rotulo), eco, luz, aditivo, 0, !aditivo)
        }
    }
    if (this.anim > ABRE) for (const n of CABECERA) this.rotulo(c, img, n, aditivo)
  }

  private rotulo(c: Contexto, img: Rotulos, n: number, aditivo = true): void {
    const it = this.it[n]
    if (it?.tex) dibujarRotulo(c, img.get(it.tex), it.r, TINTE, aditivo, it.u0, !aditivo)
  }

  private menu(c: Contexto, img: Rotulos): void {
    const [x, y, w, h] = this.cursorR
    if (!this.contando) dibujarCursor(c, img.get('marco'), x, y, w, h)
    for (let n = E.numero; n >= 0; n--) this.rotulo(c, img, n)
    for (const l of this.txt)
      if (l.texto) this.d.fuente.texto(c, l.texto, l.x, l.y, l.color, l.alin, l.letras)
  }
}
