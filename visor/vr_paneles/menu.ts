// The headset's menu: one list of rows, which its owner fills. It opens with START, and whoever wants to show a list
// opens it with that.
import { mensajeDe, registrarError } from '../comun/registro'
import { decir } from '../idioma'
import { type EntradaMenu, type Entradas, presentes, rotuloDe } from './entradas'
import { letraLista, ORDEN } from './lienzos'
import { DibujoMenu } from './menu_dibujo'
import type { Boton, Panel } from './tipos'
import type { VRPaneles } from './vr_paneles'

export interface DefinicionMenu {
  /** Asked in every drawing. */
  readonly titulo?: string
  /** Asked in every opening. */
  entradas(): Entradas
  alAbrir?(): void
  alCerrar?(): void
  /** Plays a sound effect. */
  se?(id: number): void
  /** What the buttons do, below the rows. */
  pie?(): string | null | undefined
}

const SE = { ABRIR: 21, CURSOR: 31, OK: 32, ATRAS: 33 } as const
const PIE = {
  en: 'O SELECT   < > CHANGE   X BACK',
  es: 'O ELEGIR   < > CAMBIAR   X VOLVER',
} as const
const PRIO = 75

const avisar = (e: unknown) => registrarError('vr_paneles', `menú: ${mensajeDe(e)}`)

/** A failure is told, and the menu goes on. */
function intentar<T>(f: () => T, fallo: (e: unknown) => void = avisar): T | undefined {
  try {
    const v = f()
    if (v instanceof Promise) v.catch(fallo)
    return v
  } catch (e) {
    fallo(e)
  }
}
const callar = () => {}

export class MenuCasco {
  abierto = false
  sel = 0
  entradas: readonly EntradaMenu[] = []
  /** Raised by every change that has to be drawn. */
  version = 0
  readonly panel: Panel
  /** Of the list that shows. */
  private rotulo = ''
  private readonly dibujo = new DibujoMenu()

  constructor(
    vr: VRPaneles,
    public def: DefinicionMenu,
  ) {
    this.panel = vr.agregar({
      id: 'menu',
      tipo: 'centro',
      prio: PRIO,
      exclusivo: true,
      pixel: false,
      logico: { w: 320, h: 240 },
      visible: () => this.abierto,
      captura: () => this.abierto,
      lienzo: () => this.dibujo.lienzo,
      firma: () => this.firma(),
      preparar: () => this.dibujo.dibujar(this),
      entrada: {
        boton: (n, abajo) => abajo && this.boton(n),
        apuntar: (x, y) => this.apuntar(this.dibujo.en(x, y)),
        tocar: (x, y) => this.tocar(x, y),
      },
    })
  }

  /** Over the title it stands higher than the title does. */
  get prio(): number {
    return this.panel.prio
  }
  set prio(v: number) {
    this.panel.prio = v
    this.panel.mesh.renderOrder = ORDEN.panel + v
  }

  // ---------------------------------------------------------------- what it says

  get titulo(): string {
    return this.rotulo || this.def.titulo || 'MENU'
  }
  get pie(): string {
    return intentar(() => this.def.pie?.(), callar) || decir(PIE)
  }
  private firma(): string {
    let t = `${this.version}|${this.sel}|${this.pie}|${letraLista('9px QVR8')}`
    this.dibujo.acomodar(this)
    const { primera, n } = this.dibujo
    for (let i = 0; i < n; i++) {
      const e = this.entradas[primera + i]
      if (e) t += `|${rotuloDe(e)}`
    }
    return t
  }

  // ---------------------------------------------------------------- open and closed

  /** False where there is nothing to choose, or it is open already. */
  abrir(): boolean {
    if (this.abierto) return false
    const entradas = presentes(intentar(() => this.def.entradas()) ?? [])
    if (!entradas.length) return false
    this.abierto = true
    this.poner(entradas, '')
    // Before the eyes, wherever they look by now.
    this.panel.seg = null
    intentar(() => this.def.alAbrir?.(), callar)
    this.sonar(SE.ABRIR)
    return true
  }

  cerrar(): void {
    if (!this.abierto) return
    this.abierto = false
    this.version++
    intentar(() => this.def.alCerrar?.(), callar)
  }

  /** Another list in the open menu, under a title of its own if it has one. */
  submenu(entradas: Entradas, titulo = ''): void {
    if (this.abierto) this.poner(presentes(entradas), titulo)
  }

  private poner(entradas: readonly EntradaMenu[], titulo: string): void {
    this.entradas = entradas
    this.rotulo = titulo
    this.sel = 0
    this.version++
    // The ray may point at a row before the first drawing.
    this.dibujo.acomodar(this)
  }

  // ---------------------------------------------------------------- input

  private boton(n: Boton): void {
    if (!this.abierto) return
    const e = this.entradas[this.sel]
    if (n === 'arriba') this.mover(-1)
    else if (n === 'abajo') this.mover(1)
    else if (n === 'izq') this.cambiar(e, 'izq')
    else if (n === 'der') this.cambiar(e, 'der')
    else if (n === 'circulo') this.elegir(e)
    else if (n === 'cruz') this.volver()
    else if (n === 'start') this.irse()
  }

  private mover(d: number): void {
    const n = this.entradas.length
    if (n) this.apuntar((this.sel + d + n) % n)
  }

  private apuntar(i: number): void {
    if (i < 0 || i === this.sel) return
    this.sel = i
    this.sonar(SE.CURSOR)
  }

  /** The ends of a row that changes something are its arrows. */
  private tocar(x: number, y: number): void {
    const i = this.dibujo.en(x, y)
    if (i < 0) return
    this.apuntar(i)
    const e = this.entradas[i]
    const lado = this.dibujo.ladoDe(x)
    if (lado < 0 && e?.izq) this.cambiar(e, 'izq')
    else if (lado > 0 && e?.der) this.cambiar(e, 'der')
    else this.elegir(e)
  }

  private cambiar(e: EntradaMenu | undefined, lado: 'izq' | 'der'): void {
    if (!e?.[lado]) return
    intentar(() => e[lado]?.())
    this.version++
    this.sonar(SE.CURSOR)
  }

  private elegir(e: EntradaMenu | undefined): void {
    if (!e) return
    if (e.cierra !== false) this.cerrar()
    this.sonar(SE.OK)
    intentar(() => e.accion?.())
    this.version++
  }

  private volver(): void {
    const e = this.entradas.find(e => e.volver)
    if (!e) {
      this.irse()
      return
    }
    this.sonar(SE.ATRAS)
    intentar(() => e.accion?.())
    this.version++
  }

  private irse(): void {
    this.sonar(SE.ATRAS)
    this.cerrar()
  }

  private sonar(id: number): void {
    intentar(() => this.def.se?.(id), callar)
  }
}
