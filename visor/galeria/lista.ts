// A full-screen list over the page, for keys, pointer and pad.
import { decir } from '../idioma'
import './lista.css'
import { limitar } from '../comun/unidades'
import { B, type Mando, mando } from '../controles'

export interface Fila {
  /** The number shown; its place in the list when absent. */
  n?: number
  texto: string
  /** Second line. */
  sub?: string
  /** At the right end. */
  dur?: string
  /** A heading above the row. */
  sep?: string
  /** What it stands for is being heard. */
  suena?: boolean
}

export interface BotonLista {
  id: string
  texto: string | (() => string)
  accion(): void
  /** In the footer. */
  pie?: boolean
}

export interface DefLista {
  titulo: string
  en: string
  filas(): readonly Fila[]
  alElegir(i: number): void
  alSalir(): void
  botones?: readonly BotonLista[]
  pie?(): string
  /** Keys and pad buttons of the list's own: `izq`, `der`, `L1`, `R1`. True: it was one of them. */
  tecla?(codigo: string): boolean
  boton?(nombre: string): boolean
}

const PAGINA = 8
const MUEVEN: Record<string, number> = {
  ArrowDown: 1,
  KeyS: 1,
  ArrowUp: -1,
  KeyW: -1,
  PageDown: PAGINA,
  PageUp: -PAGINA,
}
const ELIGEN = new Set(['Enter', 'Space', 'NumpadEnter'])
const SALEN = new Set(['Escape', 'Backspace'])

/** Stick, and ms until a held direction repeats. */
const PALANCA = 0.6
const ESPERA = 400
const CADA = 90

const BOTONES: readonly [boton: number, nombre: string][] = [
  [B.IZQ, 'izq'],
  [B.DER, 'der'],
  [B.L1, 'L1'],
  [B.R1, 'R1'],
]

function crear<K extends keyof HTMLElementTagNameMap>(
  tipo: K,
  clase: string,
  ...dentro: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const e = document.createElement(tipo)
  e.className = clase
  e.append(...dentro)
  return e
}

/** Signs that many systems have no letter for: the style sheet draws them. */
const DIBUJADOS: Record<string, string> = { '⏮': 'atras', '⏭': 'adelante' }

function rotular(e: HTMLElement, { texto }: BotonLista): void {
  const partes = (typeof texto === 'string' ? texto : texto()).split(/([⏮⏭])/)
  e.replaceChildren(...partes.map(t => (t in DIBUJADOS ? crear('i', DIBUJADOS[t], t) : t)))
}

interface Capa {
  raiz: HTMLElement
  titulo: HTMLElement
  lista: HTMLElement
  pie: HTMLElement
  botones: { def: BotonLista; e: HTMLElement }[]
  filas: HTMLElement[]
  quitar: AbortController
}

export class PantallaLista {
  sel = 0
  private capa: Capa | null = null
  private cuantas = 0
  /** What the pad held in the last frame; null until it was read once. */
  private antes: number | null = null
  private repite = 0
  private pedido = 0
  private puntero = { x: -1, y: -1 }

  constructor(private readonly def: DefLista) {}

  get abierta(): boolean {
    return this.capa !== null
  }

  abrir(sel = 0): void {
    this.cerrar()
    this.sel = sel
    this.capa = this.armar()
    document.body.append(this.capa.raiz)
    this.refrescar(true)
    this.antes = null
    this.repite = Number.POSITIVE_INFINITY
    this.pedido = requestAnimationFrame(this.leerMando)
  }

  cerrar(): void {
    if (!this.capa) return
    cancelAnimationFrame(this.pedido)
    this.capa.quitar.abort()
    this.capa.raiz.remove()
    this.capa = null
  }

  private armar(): Capa {
    const { def } = this
    const botones = (def.botones ?? []).map(b => ({ def: b, e: this.crearBoton(b) }))
    const salir = {
      id: 'volver',
      texto: () => decir({ en: '✕ BACK', es: '✕ VOLVER' }),
      accion: () => def.alSalir(),
    }
    const volver = { def: salir, e: this.crearBoton(salir) }
    const titulo = crear('h1', '')
    const de = (pie: boolean) => botones.filter(b => !!b.def.pie === pie).map(b => b.e)
    const lista = crear('div', 'lista-filas')
    lista.setAttribute('role', 'listbox')
    const pie = crear('div', 'lista-pie')
    const raiz = crear(
      'section',
      'lista-capa',
      crear('header', '', titulo, ...de(false), volver.e),
      lista,
      crear('footer', '', pie, ...de(true)),
    )
    const quitar = new AbortController()
    const { signal } = quitar
    // Before the page's own listeners.
    addEventListener('keydown', e => this.alApretar(e), { capture: true, signal })
    // A button that was clicked must not keep the keys.
    raiz.addEventListener('mousedown', e => e.preventDefault(), { signal })
    lista.addEventListener('click', e => {
      const i = this.filaDe(e)
      if (i < 0) return
      this.marcar(i)
      def.alElegir(i)
    })
    lista.addEventListener('pointermove', e => {
      // Rows that scroll by under a resting mouse aren't meant.
      if (e.pointerType === 'touch' || (e.clientX === this.puntero.x && e.clientY === this.puntero.y)) return
      this.puntero = { x: e.clientX, y: e.clientY }
      const i = this.filaDe(e)
      if (i >= 0 && i !== this.sel) this.marcar(i)
    })
    return { raiz, titulo, lista, pie, botones: [...botones, volver], filas: [], quitar }
  }

  private crearBoton(b: BotonLista): HTMLElement {
    const e = crear('button', '')
    rotular(e, b)
    e.type = 'button'
    e.dataset.b = b.id
    e.addEventListener('click', () => {
      b.accion()
      this.refrescar()
    })
    return e
  }

  private filaDe({ target }: Event): number {
    const fila = target instanceof Element ? target.closest('.lista-fila') : null
    return fila instanceof HTMLElement ? (this.capa?.filas.indexOf(fila) ?? -1) : -1
  }

  /** Writes all texts and rows anew. `centrar` brings the selected one into view. */
  refrescar(centrar = false): void {
    const { capa, def } = this
    if (!capa) return
    const titulo = decir({ en: def.en, es: def.titulo })
    capa.titulo.textContent = titulo
    capa.lista.setAttribute('aria-label', titulo)
    for (const b of capa.botones) rotular(b.e, b.def)
    this.rotularPie()
    const filas = def.filas()
    this.cuantas = filas.length
    capa.filas = []
    const nuevas = filas.flatMap((f, i) => {
      const texto = crear('div', '', f.texto, ...(f.sub ? [crear('small', '', f.sub)] : []))
      const n = crear('b', '', `${f.suena ? '▶ ' : ''}${f.n ?? i + 1}`)
      const e = crear('div', `lista-fila${f.suena ? ' suena' : ''}`, n, texto, crear('time', '', f.dur ?? ''))
      e.setAttribute('role', 'option')
      capa.filas.push(e)
      return f.sep ? [crear('div', 'lista-sep', f.sep), e] : [e]
    })
    capa.lista.replaceChildren(...nuevas)
    this.marcar(limitar(this.sel, 0, Math.max(0, this.cuantas - 1)))
    if (centrar) capa.filas[this.sel]?.scrollIntoView({ block: 'center' })
  }

  /** The footer names keys: the rest stays as it is, under the finger that has just come down on it. */
  rotularPie(): void {
    if (this.capa) this.capa.pie.textContent = this.def.pie?.() ?? ''
  }

  private marcar(i: number): void {
    const filas = this.capa?.filas
    filas?.[this.sel]?.removeAttribute('aria-selected')
    this.sel = i
    filas?.[i]?.setAttribute('aria-selected', 'true')
  }

  /** By so many rows; beyond an end it goes on at the other one. */
  mover(d: number): void {
    const n = this.cuantas
    if (!n) return
    this.marcar((((this.sel + d) % n) + n) % n)
    this.capa?.filas[this.sel]?.scrollIntoView({ block: 'nearest' })
  }

  private elegir(): void {
    if (this.cuantas) this.def.alElegir(this.sel)
  }

  private alApretar(e: KeyboardEvent): void {
    if (e.altKey || e.ctrlKey || e.metaKey || /^F\d+$/.test(e.code)) return
    // The page below hears nothing: its keys play the game.
    e.stopImmediatePropagation()
    const { code } = e
    if (code === 'Tab') return
    const enBoton = e.target instanceof HTMLButtonElement && this.capa?.raiz.contains(e.target)
    if (enBoton && ELIGEN.has(code)) return
    e.preventDefault()
    if (code in MUEVEN) this.mover(MUEVEN[code])
    // Held since the list was opened, or since the last choice.
    else if (e.repeat) return
    else if (ELIGEN.has(code)) this.elegir()
    else if (SALEN.has(code)) this.def.alSalir()
    else if (this.def.tecla?.(code)) this.refrescar()
  }

  // ---------------------------------------------------------------- pad

  private readonly leerMando = (ahora: number): void => {
    this.pedido = requestAnimationFrame(this.leerMando)
    const pad = mando()
    const estado = pad ? apretados(pad) : 0
    const nuevos = this.antes === null ? 0 : estado & ~this.antes
    this.antes = estado
    const es = (bits: number, boton: number) => (bits & (1 << boton)) !== 0
    const dir = es(estado, B.ABAJO) ? 1 : es(estado, B.ARRIBA) ? -1 : 0
    if (dir) {
      const recien = es(nuevos, dir > 0 ? B.ABAJO : B.ARRIBA)
      if (recien || ahora >= this.repite) {
        this.mover(dir)
        this.repite = ahora + (recien ? ESPERA : CADA)
      }
    } else this.repite = Number.POSITIVE_INFINITY
    if (es(nuevos, B.CIRCULO)) this.elegir()
    else if (es(nuevos, B.CRUZ)) this.def.alSalir()
    else for (const [b, nombre] of BOTONES) if (es(nuevos, b) && this.def.boton?.(nombre)) this.refrescar()
  }
}

/** Held buttons as bits; the stick pushes the directions, too. */
function apretados({ buttons, axes }: Mando): number {
  let bits = 0
  buttons.forEach((b, i) => {
    if (b.pressed) bits |= 1 << i
  })
  const y = axes[1] ?? 0
  if (y > PALANCA) bits |= 1 << B.ABAJO
  else if (y < -PALANCA) bits |= 1 << B.ARRIBA
  return bits
}
