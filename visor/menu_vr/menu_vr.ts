// The menu of the challenge rooms: pages of labels over the moving backdrop. Labels open one after the other, turn into
// the headings of the next page, and the times of a room flip as the cursor moves.
import { traerArchivo } from '../comun/archivo'
import { type Caja, CENTRO, cargarImg, cargarRotulos, type Fondo, type Imagen, seguir } from '../pantallas_vr'
import { Botones } from './botones'
import * as cifras from './cifras'
import { type DatosMenu, leerMenu, type Pagina } from './datos'
import * as dibujo from './dibujo'
import * as elegir from './elegir'
import { cerrar, ITEM, type Item, itemDe, pasar, poner } from './items'
import { BLOQUE, CIFRAS, MENU, PROGRESO_TOTAL, SE, TIRA } from './plano'

const FUNDIDO = 15
const NINGUNO: readonly Item[] = []
const ARCHIVO = 'vr/menu_items.json'
const CARPETA = 'vr/menu/tex/'
const FAMILIA = 'menuvr'

export interface OpcionesMenu {
  /** Where the pack lies. */
  base?: string
  /** Plays an effect. */
  sonar?: ((id: number) => void) | null | undefined
  /** Takes the number of the choice. */
  elegir?: ((n: number) => void) | null | undefined
  guardar?: (() => void) | null | undefined
  fondo?: Fondo | null | undefined
}

export interface Fundido {
  entra: boolean
  /** Ticks done. */
  n: number
  total: number
}

export class MenuVR {
  readonly op: OpcionesMenu
  /** The menu's file and pictures; fails without the file. */
  readonly listo: Promise<MenuVR>
  activo = false
  /** Working copies of the file's items. */
  it: Item[] = []
  /** The same by page, and those that show the digits of times. */
  private porPagina: Item[][] = []
  cifras: Item[] = []
  /** The page that is shown, and the one that is being entered. */
  pag = 0
  pagNext = 0
  /** The item under the cursor in this tick, and the one that the cursor goes to. */
  cur = 0
  curNext = 0
  /** See `MENU`. */
  estado: number = MENU.quieto
  /** How much is unlocked. */
  P = 1
  /** Times in ticks, three for each item that shows some: negative are those that came with the pack. */
  rec: readonly number[] = []
  readonly cursor: Caja = [...CENTRO]
  bajado = false
  fade: Fundido | null = null
  /** Ticks since the menu was opened. */
  f = 0
  /** Somebody else draws the backdrop behind this canvas. */
  fondoAparte: (() => boolean) | null = null
  readonly botones = new Botones()
  /** Pictures by name. */
  readonly tex = new Map<string, Imagen | null>()
  private readonly base: string
  private datos: DatosMenu | null = null

  constructor(op: OpcionesMenu = {}) {
    this.op = op
    this.base = op.base ?? 'assets/'
    this.listo = this.cargar()
  }

  get paginas(): readonly Pagina[] {
    return this.datos?.paginas ?? []
  }

  private async cargar(): Promise<MenuVR> {
    this.datos = leerMenu(await traerArchivo(ARCHIVO, this.base))
    await this.traerImagenes(this.datos)
    return this
  }

  private async traerImagenes({ items, texturas }: DatosMenu): Promise<void> {
    const ids = new Set(items.flatMap(({ tex, alt }) => [tex, alt]).filter(id => texturas.has(id)))
    const [marco] = await Promise.all([
      cargarImg(`${this.base}vocast/ui/marco.png`),
      cargarRotulos(this.tex, `${this.base}${CARPETA}`, ids.add(TIRA.tex), FAMILIA),
    ])
    this.tex.set('marco', marco)
  }

  // ---------------------------------------------------------------- opening

  /** The top page. `records`: see `rec`. */
  abrir({ progreso = 1, records = [] }: { progreso?: number; records?: readonly number[] } = {}): void {
    const { datos } = this
    if (!datos) return
    this.it = datos.items.map(itemDe)
    this.porPagina = datos.paginas.map(({ primero, n }) => this.it.slice(primero, primero + n))
    this.cifras = this.it.slice(CIFRAS.desde, CIFRAS.hasta + 1)
    let n = 0
    for (const it of this.it) if (it.proc > 0) it.nproc = n++
    this.P = Math.max(1, Math.trunc(progreso) || 0)
    this.rec = records
    this.pag = this.pagNext = 0
    this.cur = this.curNext = datos.paginas[0]?.cursor ?? 0
    this.estado = MENU.quieto
    Object.assign(this.cursor, CENTRO)
    this.botones.reiniciar()
    this.bajado = false
    for (const it of this.it) if (it.abre > this.P) this.cerrarItem(it)
    for (const it of this.enPagina(0)) poner(it, ITEM.espera)
    this.fade = { entra: true, n: 0, total: FUNDIDO }
    this.f = 0
    this.activo = true
  }

  cerrar(): void {
    this.activo = false
  }

  /** Whether the choice that `elegir` would hand over as `n` is still locked at so much progress. */
  cerrada(n: number, progreso: number): boolean {
    const it = this.datos?.items.filter(i => i.proc > 0)[n]
    return it !== undefined && it.abre > progreso
  }

  /** Locks the items at places `a` to `b` of a page, counted from 1 at the one where its cursor begins. */
  bloquear(p: number, a: number, b: number): void {
    const cursor = this.paginas[p]?.cursor
    if (cursor === undefined) return
    for (const it of this.it.slice(cursor + a - 1, cursor + b)) this.cerrarItem(it)
  }

  private cerrarItem(it: Item): void {
    it.bloq = true
    const pareja = it.link ? this.it[it.link] : undefined
    if (pareja) pareja.bloq = true
  }

  /** Goes dark in so many ticks, and stays so. */
  fundirSalida(cuadros: number): void {
    this.fade = { entra: false, n: 0, total: cuadros }
  }

  /** The items of a page. */
  enPagina(p: number): readonly Item[] {
    return this.porPagina[p] ?? NINGUNO
  }

  sonar(id: number): void {
    this.op.sonar?.(id)
  }

  // ---------------------------------------------------------------- time

  /** One tick of 1/30 s. */
  cuadro(): void {
    if (!this.activo) return
    this.f++
    const { fade } = this
    if (fade && ++fade.n >= fade.total && fade.entra) this.fade = null
    if (this.estado === MENU.quieto) this.esperar()
    else {
      // Whoever is too quick would choose on a page that he hasn't seen.
      this.botones.olvidar()
      if (this.estado === MENU.pasaPagina) this.pasarPagina()
      else this.despedir()
    }
    seguir(this.cursor, this.it[this.curNext]?.barra ?? CENTRO)
  }

  private esperar(): void {
    this.cur = this.curNext
    elegir.entrada(this)
    for (const it of this.enPagina(this.pag)) if (pasar(it) && it.delay && !it.bloq) this.sonar(SE.APARECE)
    if (cifras.conRecords(this, this.cur) || cifras.cerrando(this)) cifras.pasarCifras(this)
  }

  private pasarPagina(): void {
    if (cifras.conRecords(this, this.cur)) for (const it of this.cifras) pasar(it)
    let ocupado = false
    for (const it of this.enPagina(this.pagNext)) {
      pasar(it)
      if (it.estado !== ITEM.visto) ocupado = true
    }
    for (const it of this.enPagina(this.pag)) {
      pasar(it)
      if (it.estado !== ITEM.oculto) ocupado = true
      else if (it.dest >= 0) {
        const destino = this.it[it.dest]
        if (destino) poner(destino, ITEM.visto)
      }
    }
    if (ocupado) return
    this.pag = this.pagNext
    this.cur = this.curNext
    this.estado = MENU.quieto
    if (cifras.conRecords(this, this.cur)) cifras.preparar(this)
  }

  private despedir(): void {
    let ocupado = false
    for (const it of this.enPagina(this.pag)) {
      pasar(it)
      if (it.i !== this.cur && it.estado !== ITEM.visto && it.estado !== ITEM.oculto) ocupado = true
    }
    if (cifras.conRecords(this, this.cur)) for (const it of this.cifras) pasar(it)
    if (ocupado || this.estado !== MENU.elegido) return
    this.estado = MENU.entregado
    const n = this.it[this.cur]?.nproc ?? -1
    if (n >= 0) this.op.elegir?.(n)
  }

  /** The old labels go, or turn into those of the new page, which open meanwhile. */
  cambiarPagina(a: number): void {
    const pagina = this.paginas[a]
    if (!pagina) return
    this.estado = MENU.pasaPagina
    this.pagNext = a
    for (const it of this.enPagina(a)) poner(it, ITEM.abreLinea)
    for (const it of this.enPagina(this.pag)) {
      const destino = it.morph >= 0 && it.morph < pagina.n ? this.it[pagina.primero + it.morph] : undefined
      it.dest = -1
      if (destino && (it.page < 0 || it.page === a)) {
        it.dest = destino.i
        poner(it, ITEM.cambia)
        poner(destino, ITEM.oculto)
      } else cerrar(it)
    }
    if (cifras.conRecords(this, this.cur)) cifras.voltear(this)
    this.curNext = pagina.cursor
    if (a === BLOQUE.pagina && this.P >= PROGRESO_TOTAL && !this.bajado) this.moverBloque(BLOQUE.baja)
    else if (a === BLOQUE.arriba && this.bajado) this.moverBloque(-BLOQUE.baja)
  }

  private moverBloque(dy: number): void {
    this.bajado = dy > 0
    for (const it of this.it) {
      const { i } = it
      if (i !== BLOQUE.suelto && (i < BLOQUE.desde || i > BLOQUE.hasta)) continue
      it.y += dy
      if (i === BLOQUE.suelto) it.barra[1] += dy
    }
  }

  // ---------------------------------------------------------------- input and picture

  /** A key goes down or up; false when the menu has no use for it. */
  tecla(codigo: string, abajo: boolean): boolean {
    return this.botones.tecla(codigo, abajo)
  }

  /** A point of the frame. */
  clic(x: number, y: number): void {
    elegir.clic(this, x, y)
  }

  dibujar(c: CanvasRenderingContext2D, margen: number): void {
    if (this.activo) dibujo.dibujar(this, c, margen)
  }

  /** Changes whenever the picture does. */
  get firma(): string {
    return dibujo.firma(this)
  }
}
