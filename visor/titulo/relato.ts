// A story told in pages, inside the title: a picture, and lines that come in one after the other. The pack's extras
// bring the pages.
import { traerArchivo } from '../comun/archivo'
import { lista, listaDe, registro, texto } from '../comun/leer'
import { idioma } from '../idioma'
import { ADD, blit, OPACO, type Textura } from './cuadro'
import { textoChico } from './letras'
import { COLOR } from './panel'
import type { Anfitrion, Pantalla } from './tipos'

interface Pagina {
  /** Name in the title's catalogue. */
  imagen: string
  lineas: Textura[]
}

const LINEAS_MAX = 10
const Y_TEXTO = 146
const PASO_TEXTO = 9
/** Ticks: a page comes in, each line after the one before, the screen goes dark. */
const TICKS = { pagina: 12, linea: 14, sale: 12 } as const
const SE = { SIGUE: 31, SALE: 33 } as const

class Relato implements Pantalla {
  fin = false
  private paginas: Pagina[] = []
  private i = 0
  private f = 0
  private saliendo = false

  constructor(
    private readonly t: Anfitrion,
    private readonly clave: string,
  ) {}

  async cargar(): Promise<void> {
    const { paginas } = registro(registro(await traerArchivo('extras/extras.json'))[this.clave])
    this.paginas = listaDe(paginas, v => this.leer(v))
    if (!this.paginas.length) throw new Error('no pages')
  }

  private leer(v: unknown): Pagina | null {
    const p = registro(v)
    const textos = registro(p.texto)
    const lineas = lista(textos[idioma.texto] ?? textos.en ?? Object.values(textos)[0]).slice(0, LINEAS_MAX)
    return {
      imagen: texto(p.imagen),
      lineas: lineas.map(l => textoChico(this.t.R.f5, l)),
    }
  }

  cuadro(): void {
    const { t } = this
    this.f++
    if (this.saliendo) {
      this.fin = this.f >= TICKS.sale
      return
    }
    const pagina = this.paginas[this.i]
    const sigue = t.pulsado('o', 'start', 'der', 'abajo') !== null || t.tomarToque() !== null
    if (t.pulsado('x')) this.salir()
    else if (t.pulsado('izq', 'arriba')) this.pasar(-1)
    else if (sigue && pagina) {
      // The first press shows all lines, the next one turns the page.
      const completa = TICKS.pagina + pagina.lineas.length * TICKS.linea
      if (this.f < completa) this.f = completa
      else this.pasar(1)
    }
  }

  private pasar(a: number): void {
    if (this.i + a < 0) return
    if (this.i + a >= this.paginas.length) {
      this.salir()
      return
    }
    this.i += a
    this.f = 0
    this.t.se(SE.SIGUE)
  }

  private salir(): void {
    this.saliendo = true
    this.f = 0
    this.t.se(SE.SALE)
  }

  dibujar(fb: Textura): void {
    const pagina = this.paginas[this.i]
    if (!pagina) return
    const luz = (desde: number) =>
      this.saliendo ? 1 - this.f / TICKS.sale : Math.min(1, Math.max(0, (this.f - desde) / TICKS.pagina))
    const imagen = this.t.R.tex.get(pagina.imagen)
    const gris = 128 * luz(0)
    if (imagen) blit(fb, imagen, 160 - imagen.w / 2, 0, imagen.w, imagen.h, gris, gris, gris, OPACO)
    const [r, g, b] = COLOR.elegido
    pagina.lineas.forEach((l, i) => {
      const k = luz(TICKS.pagina + i * TICKS.linea)
      if (k > 0) blit(fb, l, 160 - l.w / 2, Y_TEXTO + PASO_TEXTO * i, l.w, l.h, r * k, g * k, b * k, ADD)
    })
  }
}

/** What is to be done tonight. */
export class Briefing extends Relato {
  constructor(t: Anfitrion) {
    super(t, 'brf')
  }
}

/** What came before this night. */
export class Antes extends Relato {
  constructor(t: Anfitrion) {
    super(t, 'preope')
  }
}
