// The menus as page elements over the whole window.
import { soltarMouse } from '../comun/mouse'
import type { Fila, Menu } from './menu'
import { leida, limpiar } from './textos'

/** What the elements tell the menu. */
export interface AlTocar {
  /** The mouse is over an item. */
  apuntar(i: number): void
  /** `dedo`: a finger chooses first, and takes with a second touch. */
  tocar(i: number, dedo: boolean): void
  responder(si: boolean): void
  ok(): void
  atras(): void
}

/** What stands in the help line and in place of the buttons. */
export interface Pie {
  ayuda: string
  /** Steady and bright. */
  fija: boolean
  /** Answer that is selected while a question is asked. */
  pregunta: boolean | null
}

/** Window that the title's letters were drawn for, in their own pixels. */
const MARCO = { w: 190, h: 150 } as const

export const escala = (w: number, h: number): number =>
  Math.min(4, Math.max(2, Math.floor(Math.min(w / MARCO.w, h / MARCO.h))))

const crear = (etiqueta: string, clase: string, texto = ''): HTMLElement => {
  const e = document.createElement(etiqueta)
  e.className = clase
  e.textContent = texto
  return e
}

export class Capa {
  private readonly raiz = crear('div', '')
  private readonly titulo = crear('h1', 'pu-titulo')
  private readonly sub = crear('p', 'pu-sub')
  private readonly lista = crear('div', 'pu-lista')
  private readonly botones = crear('div', 'pu-botones')
  private readonly ayuda = crear('p', 'pu-ayuda')
  private items: HTMLElement[] = []
  private readonly medir = () => {
    const k = escala(innerWidth, innerHeight)
    this.raiz.style.setProperty('--k', String(k))
    this.raiz.style.setProperty('--kr', String(Math.max(2, k - 1)))
  }

  constructor(
    contenedor: HTMLElement,
    capa: number,
    private readonly al: AlTocar,
  ) {
    const { raiz } = this
    raiz.id = 'partida-ui'
    raiz.hidden = true
    raiz.style.zIndex = String(capa)
    raiz.setAttribute('role', 'dialog')
    // It names two buttons. A finger has neither, so it takes them from here.
    this.ayuda.addEventListener('click', e => {
      const { left, width } = this.ayuda.getBoundingClientRect()
      if (e.clientX < left + width / 2) al.ok()
      else al.atras()
    })
    const columna = crear('div', 'pu-columna')
    columna.append(this.titulo, this.sub, this.lista, this.botones, this.ayuda)
    raiz.append(columna)
    raiz.addEventListener('contextmenu', e => {
      e.preventDefault()
      al.atras()
    })
    contenedor.append(raiz)
  }

  mostrar(si: boolean): void {
    if (this.raiz.hidden === !si) return
    this.raiz.hidden = !si
    if (si) {
      this.medir()
      addEventListener('resize', this.medir)
      soltarMouse()
    } else removeEventListener('resize', this.medir)
  }

  /** Pictures have come. Whoever has a finger on an item goes on pressing it. */
  pintar({ lienzoSub, datos }: Menu): void {
    if (lienzoSub) this.sub.replaceChildren(lienzoSub)
    datos.filas.forEach(({ lienzo }, i) => {
      if (lienzo) this.items[i]?.querySelector('.pu-nombre')?.replaceChildren(lienzo)
    })
  }

  /** Another menu. */
  montar(m: Menu): void {
    const { titulo, subtitulo = '', filas, centradas } = m.datos
    this.titulo.textContent = limpiar(leida(titulo))
    this.raiz.setAttribute('aria-label', leida(titulo))
    this.sub.replaceChildren(m.lienzoSub ?? limpiar(subtitulo))
    const rows = filas.map((f, i) => this.fila(f, i))
    this.lista.classList.toggle('centrada', centradas ?? false)
    this.lista.replaceChildren(...rows)
    const botones = m.botones.map((t, i) => this.boton(leida(t), 'pu-boton', () => i + filas.length))
    this.botones.replaceChildren(...botones)
    this.items = [...rows, ...botones]
    this.marcar(m)
  }

  private boton(texto: string, clase: string, indice: () => number): HTMLElement {
    const b = crear('button', clase, limpiar(texto))
    b.setAttribute('type', 'button')
    b.tabIndex = -1
    let dedo = false
    b.addEventListener('pointerdown', e => {
      dedo = e.pointerType !== 'mouse'
    })
    b.addEventListener('pointermove', e => {
      // A menu that opens below a resting mouse isn't chosen from.
      if (e.pointerType === 'mouse' && (e.movementX || e.movementY)) this.al.apuntar(indice())
    })
    b.addEventListener('click', () => this.al.tocar(indice(), dedo))
    return b
  }

  private fila(f: Fila, i: number): HTMLElement {
    const b = this.boton('', 'pu-fila', () => i)
    b.classList.toggle('vacia', f.vacia ?? false)
    const cuerpo = crear('span', 'pu-cuerpo')
    const nombre = crear('span', 'pu-nombre', f.lienzo ? '' : limpiar(f.texto))
    if (f.lienzo) nombre.append(f.lienzo)
    cuerpo.append(nombre)
    if (f.detalle?.length) {
      const detalle = crear('span', 'pu-detalle')
      detalle.append(...f.detalle.map(t => crear('span', '', limpiar(t))))
      cuerpo.append(detalle)
    }
    if (f.num) b.append(crear('span', 'pu-num', f.num))
    b.append(cuerpo)
    if (f.marca) b.append(crear('span', 'pu-marca', f.marca))
    return b
  }

  marcar({ sel, fila, enBoton }: Menu): void {
    this.items.forEach((e, i) => {
      e.classList.toggle('elegida', i === sel)
      e.classList.toggle('recordada', enBoton && i === fila)
    })
    this.items[sel]?.scrollIntoView({ block: 'nearest' })
  }

  /** The help line, and a question's answers where the buttons were. */
  pie({ ayuda, fija, pregunta }: Pie): void {
    this.ayuda.textContent = limpiar(ayuda)
    this.ayuda.classList.toggle('fija', fija)
    this.botones.classList.toggle('pregunta', pregunta !== null)
    const respuestas = this.botones.querySelectorAll('.pu-respuesta')
    if (pregunta === null) {
      for (const b of respuestas) b.remove()
      return
    }
    if (respuestas.length) {
      respuestas.forEach((b, i) => {
        b.classList.toggle('elegida', (i === 0) === pregunta)
      })
      return
    }
    for (const si of [true, false]) {
      const b = crear('button', 'pu-boton pu-respuesta', si ? 'YES' : 'NO')
      b.setAttribute('type', 'button')
      b.tabIndex = -1
      b.classList.toggle('elegida', si === pregunta)
      b.addEventListener('click', () => this.al.responder(si))
      this.botones.append(b)
    }
  }
}
