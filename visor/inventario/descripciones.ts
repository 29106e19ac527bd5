// The panel that says what the chosen thing is for.
import { leerArchivo } from '../comun/archivo'
import { IT } from '../comun/equipo'
import { entero, esRegistro, lista, type Registro, texto } from '../comun/leer'
import { trasCarga } from '../comun/tras_carga'
import { FPS } from '../comun/unidades'
import { anchoTextoMenu } from '../hud'
import { idioma } from '../idioma'
import { fuenteDe, Tablero } from '../letras'
import type { Inventario } from './inventario'
import { type Punto, posTexto, TEXTO } from './lugar'
import { type Casilla, ESTADO_MENU, LADO, type Lado } from './tipos'

/** Texts behind those of the items. */
const HELADA = { racion: 24, sorval: 25 }
/** Milliseconds for which a cell must have been chosen. */
const ESPERA = 4000 / FPS
/** The tab with the heading: its height, and its slanted edge. */
const SOLAPA = 9
const SESGO = 10

const lugar: Punto = { x: 0, y: 0 }

interface Textos {
  armas: string[]
  items: string[]
  /** Place of the card's level in its text; −1 none. */
  carta: number
}

const leerTextos = (r: Registro): Textos => ({
  armas: lista(r.armas).map(t => texto(t)),
  items: lista(r.items).map(t => texto(t)),
  carta: entero(r.carta, -1),
})

export class Descripciones {
  private textos: Textos | null = null
  private tablero: Tablero | null = null
  private pedido = 0
  /** The chosen cell, and since when; milliseconds. */
  private casilla: Casilla | null = null
  private desde = 0
  /** The text that was printed last, and its picture. */
  private impreso = ''
  private imagen: HTMLCanvasElement | null = null

  /** In the language of the texts; a language without them shows the English ones. */
  async cargar(): Promise<void> {
    const mio = ++this.pedido
    await Promise.all([idioma.listo, trasCarga()])
    const k = idioma.texto
    const suyos = k === 'en' ? null : await leerArchivo(`idiomas/${k}/textos.json`)
    const datos = suyos ?? (await leerArchivo('hud/descripciones.json'))
    const f = await fuenteDe(`${suyos ? idioma.carpeta(k) : idioma.base}vocast/ui/`)
    if (mio !== this.pedido) return
    this.textos = f && esRegistro(datos) ? leerTextos(datos) : null
    this.tablero = f && new Tablero(f, TEXTO.w, TEXTO.h)
    this.impreso = ''
  }

  /** The text to show now. Called in every frame: it measures how long the cell has been chosen. */
  vigente(inv: Inventario): string {
    const L = inv.ladoAbierto
    const c = L?.lista?.[L.sel] ?? null
    const quieta = L?.estado === ESTADO_MENU.abierto && L.mov.n === 0 && c?.pos === 0
    if (!quieta || c !== this.casilla) {
      this.casilla = quieta ? c : null
      this.desde = performance.now()
      return ''
    }
    return L && c && performance.now() - this.desde >= ESPERA ? this.texto(inv, L, c) : ''
  }

  private texto(inv: Inventario, L: Lado, c: Casilla): string {
    const t = this.textos
    if (!t || c.id < 0) return ''
    if (L.k === LADO.armas) return t.armas[c.id] ?? ''
    const helado =
      inv.congeladas && (c.id === IT.RATION ? HELADA.racion : c.id === IT.SORVAL && HELADA.sorval)
    const propio = (helado && t.items[helado]) || t.items[c.id] || ''
    if (c.id !== IT.CARD || t.carta < 0) return propio
    return propio.slice(0, t.carta) + Math.max(1, c.num) + propio.slice(t.carta + 1)
  }

  dibujar(inv: Inventario, x: CanvasRenderingContext2D, L: Lado, t: string): void {
    if (!this.tablero || !t) return
    if (t !== this.impreso) {
      this.tablero.imprimir(t)
      this.imagen = this.tablero.volcar()
      this.impreso = t
    }
    const { x: x0, y: y0 } = posTexto(L, lugar)
    const titulo = L.k === LADO.items ? 'EQUIP' : 'WEAPON'
    const ancho = anchoTextoMenu(titulo) + 12
    const izq = Math.max(0, x0 - TEXTO.margen)
    x.fillStyle = 'rgba(0,0,0,.75)'
    x.fillRect(izq, y0, TEXTO.w + TEXTO.margen, TEXTO.h)
    x.beginPath()
    x.moveTo(izq, y0)
    x.lineTo(izq, y0 - SOLAPA)
    x.lineTo(izq + ancho - SESGO, y0 - SOLAPA)
    x.lineTo(izq + ancho, y0)
    x.fill()
    inv.letra(x, izq + 2, y0 - 7, titulo)
    if (this.imagen) x.drawImage(this.imagen, x0, y0)
  }
}
