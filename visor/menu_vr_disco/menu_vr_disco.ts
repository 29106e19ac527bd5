// The menu of the catalogue: a tree of pages, groups and missions, with what the chosen row is about beside it.
import { traerArchivo } from '../comun/archivo'
import { guardar, leer } from '../comun/preferencias'
import { todoDesbloqueado } from '../desbloqueo'
import {
  type Caja,
  CENTRO,
  type Contexto,
  type Fondo,
  type Fuente,
  type Imagen,
  seguir,
} from '../pantallas_vr'
import { armados } from '../vr_textos'
import {
  type Catalogo,
  construirArbol,
  leerCatalogo,
  type Mision,
  type Nodo,
  type Progreso,
  progresoDe,
} from './catalogo'
import { dibujar, panel } from './dibujo'
import { FILAS, PASO, Y0 } from './lugares'

export interface Nivel {
  nodo: Nodo
  /** The chosen row, and the first one that shows. */
  sel: number
  ini: number
}
export type Lugar = Pick<Nivel, 'sel' | 'ini'>

export interface MarcaMision {
  t: number
  def: boolean
}

export interface OpcionesMenuDisco {
  /** Where the pack lies. */
  base?: string
  fondo?: Fondo | null
  fuente: Fuente
  /** The cursor's glow. */
  marco?: Imagen | null | undefined
  sonar(id: number): void
  elegir(m: Mision): void
  salir(): void
  /** Label of the row that leads back; null: the menu's own. */
  textoVolver?(): string | null
  /** The mission's ranking; null while it isn't known, or when there is none. */
  record(m: Mision): readonly MarcaMision[] | null
  superadas(): readonly string[]
}

export const SE = { CURSOR: 31, ENTRA: 177, VUELVE: 179, ELIGE: 102, NO: 33 } as const
const CLAVE_TODO = 'qvr_vr_disco_todo'
const FUNDIDO = 10

type Accion = (m: MenuDisco) => void
const mover =
  (d: number): Accion =>
  m =>
    m.mover(d)
const atras: Accion = m => m.volver()
const acepta: Accion = m => m.aceptar()

const TECLAS = new Map<string, Accion>([
  ...['ArrowUp', 'KeyW'].map((k): [string, Accion] => [k, mover(-1)]),
  ...['ArrowDown', 'KeyS'].map((k): [string, Accion] => [k, mover(1)]),
  ...['ArrowRight', 'KeyD'].map((k): [string, Accion] => [k, m => m.aceptar(true)]),
  ...['Enter', 'Space', 'KeyE'].map((k): [string, Accion] => [k, acepta]),
  ...['ArrowLeft', 'KeyA', 'Escape', 'Backspace', 'KeyQ', 'KeyM'].map((k): [string, Accion] => [k, atras]),
  ['KeyU', m => m.alternarTodo()],
])

export class MenuDisco {
  activo = false
  /** Ticks since it opened. */
  f = 0
  datos: Catalogo | null = null
  arbol: Nodo | null = null
  prog: Progreso | null = null
  /** The way from the root to the list that shows. */
  pila: Nivel[] = []
  readonly cur: Caja = [...CENTRO]
  fade: { modo: 'entra' | 'sale'; n: number; total: number; fn?: () => void } | null = null
  aviso: { texto: string; t: number } | null = null
  /** The menu's own wish that all be open. */
  todo = leer(CLAVE_TODO) === '1'
  /** Set by the headset's panel: it shows the backdrop itself. */
  fondoAparte: (() => boolean) | null = null

  constructor(readonly op: OpcionesMenuDisco) {}

  async cargar(): Promise<Catalogo | null> {
    // A pack without missions is no fault.
    this.datos = leerCatalogo(await traerArchivo('vr/disco/catalogo.json', this.op.base).catch(() => null))
    if (this.datos) {
      this.arbol = construirArbol(this.datos)
      this.aplicarProgreso()
    }
    return this.datos
  }

  get hay(): boolean {
    return (this.datos?.misiones.length ?? 0) > 0
  }

  get todoAbierto(): boolean {
    return this.todo || todoDesbloqueado() || !this.datos?.menu
  }
  set todoAbierto(si: boolean) {
    this.todo = si
    guardar(CLAVE_TODO, si ? '1' : '0')
    this.aplicarProgreso()
  }

  aplicarProgreso(): void {
    const { datos, arbol } = this
    if (!datos || !arbol) return
    this.prog = progresoDe(datos, this.op.superadas())
    this.abrirNodo(arbol, this.prog)
  }

  /** The mission can be chosen, as far as has been cleared by now. */
  abierta(clave: string): boolean {
    this.aplicarProgreso()
    const m = this.datos?.misiones.find(m => m.clave === clave)
    return m !== undefined && this.seElige(m)
  }

  private seElige({ clave, grupo }: Mision): boolean {
    return this.todoAbierto || grupo === 'photo' || this.prog?.abiertas.has(clave) === true
  }

  private abrirNodo(n: Nodo, prog: Progreso): void {
    if (n.que === 'todo') n.texto = `ALL OPEN  ${this.todoAbierto ? 'ON' : 'OFF'}`
    else if (n.mision) {
      n.abierta = this.seElige(n.mision)
      n.superada = prog.superadas.has(n.mision.clave)
    } else if (n.que === 'rama') {
      for (const h of n.hijos) this.abrirNodo(h, prog)
      n.abierta = n.hijos.some(h => h.abierta)
      n.jugables = n.hijos.reduce(
        (s, h) => s + (h.mision ? Number(h.abierta && h.mision.jugable) : h.jugables),
        0,
      )
    }
  }

  /** At the place where it was left, or at its beginning. */
  abrir(pila?: readonly Lugar[] | null): void {
    const { arbol } = this
    if (!arbol) return
    this.activo = true
    this.f = 0
    this.aviso = null
    this.aplicarProgreso()
    this.pila = []
    for (const { sel, ini } of pila?.length ? pila : [{ sel: 0, ini: 0 }]) {
      const antes = this.tope
      this.pila.push({ nodo: antes ? (antes.nodo.hijos[antes.sel] ?? antes.nodo) : arbol, sel, ini })
    }
    Object.assign(this.cur, this.barra())
    this.fade = { modo: 'entra', n: 0, total: FUNDIDO }
  }

  cerrar(): void {
    this.activo = false
    this.fade = null
  }

  get tope(): Nivel | null {
    return this.pila.at(-1) ?? null
  }

  get elegido(): Nodo | null {
    const t = this.tope
    return t?.nodo.hijos[t.sel] ?? null
  }

  barra(): Caja {
    const t = this.tope
    return [14, Y0 - 3 + ((t?.sel ?? 0) - (t?.ini ?? 0)) * PASO, 182, 12]
  }

  /** Changes with its picture, but for the backdrop. */
  get firma(): string {
    return [
      this.pila.map(({ sel, ini }) => `${sel}:${ini}`).join('.'),
      this.cur.join(),
      Number(this.todo),
      this.fondoAparte?.() ? 'g' : '',
      this.aviso?.texto ?? '',
      this.fade?.n ?? '',
      armados(),
    ].join('|')
  }

  // ---------------------------------------------------------------- keys

  /** False for keys that mean nothing here. */
  tecla(codigo: string, abajo: boolean): boolean {
    if (!abajo || !this.activo || this.fade?.modo === 'sale') return true
    const a = TECLAS.get(codigo)
    a?.(this)
    return a !== undefined
  }

  mover(d: number): void {
    const t = this.tope
    if (!t) return
    const n = t.nodo.hijos.length
    this.elegirFila((t.sel + d + n) % n)
  }

  private elegirFila(i: number): void {
    const t = this.tope
    if (!t || i === t.sel) return
    t.sel = i
    if (i < t.ini) t.ini = i
    else if (i >= t.ini + FILAS) t.ini = i - FILAS + 1
    this.aviso = null
    this.op.sonar(SE.CURSOR)
  }

  alternarTodo(): void {
    this.todoAbierto = !this.todo
    this.op.sonar(SE.CURSOR)
    this.aviso = { texto: `ALL OPEN ${this.todo ? 'ON' : 'OFF'}`, t: 60 }
  }

  private negar(texto: string): void {
    this.op.sonar(SE.NO)
    this.aviso = { texto, t: 75 }
  }

  /** `soloEntrar`: a push to the right leads into groups, and does nothing else. */
  aceptar(soloEntrar = false): void {
    const n = this.elegido
    if (!n || (soloEntrar && n.que !== 'rama')) return
    const { op } = this
    if (n.que === 'volver') {
      op.sonar(SE.VUELVE)
      op.salir()
    } else if (n.que === 'todo') {
      this.todoAbierto = !this.todo
      op.sonar(SE.ELIGE)
    } else if (!n.abierta) this.negar('LOCKED')
    else if (n.que === 'rama') {
      this.pila.push({ nodo: n, sel: 0, ini: 0 })
      op.sonar(SE.ENTRA)
      this.aviso = null
    } else if (n.mision) {
      const { mision } = n
      if (!mision.jugable) {
        this.negar('NOT AVAILABLE')
        return
      }
      op.sonar(SE.ELIGE)
      this.fade = { modo: 'sale', n: 0, total: FUNDIDO, fn: () => op.elegir(mision) }
    }
  }

  volver(): void {
    this.op.sonar(SE.VUELVE)
    if (this.pila.length > 1) {
      this.pila.pop()
      this.aviso = null
    } else this.op.salir()
  }

  clic(x: number, y: number): void {
    const t = this.tope
    if (!this.activo || this.fade || !t) return
    if (y < 34 && x < 70 && this.pila.length > 1) {
      this.volver()
      return
    }
    const i = Math.floor((y - (Y0 - 3)) / PASO) + t.ini
    if (x < 14 || x > 196 || y < Y0 - 3 || i >= Math.min(t.nodo.hijos.length, t.ini + FILAS)) return
    if (i === t.sel) this.aceptar()
    else this.elegirFila(i)
  }

  // ---------------------------------------------------------------- time and picture

  cuadro(): void {
    if (!this.activo) return
    this.f++
    seguir(this.cur, this.barra())
    if (this.aviso && --this.aviso.t <= 0) this.aviso = null
    const { fade } = this
    if (!fade || ++fade.n < fade.total) return
    this.fade = null
    if (fade.modo === 'entra') return
    this.activo = false
    fade.fn?.()
  }

  dibujar(x: Contexto, margen: number): void {
    if (this.activo) dibujar(this, x, margen)
  }

  /** What the row `h` is about, in its box beside the list. */
  panel(x: Contexto, h: Nodo | null): void {
    panel(this, x, h)
  }
}
