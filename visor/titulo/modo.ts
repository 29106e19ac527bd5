// The first question of a page: through which camera the player wants to see the game.

import { GUARDADA } from '../comun/guardadas'
import { nombreAscii, nombreDe } from '../controles'
import { decir, enIngles, idioma } from '../idioma'
import { ADD, blit, type Color, type Textura } from './cuadro'
import { rotuloCaja, textoChico } from './letras'
import type { Opciones } from './opciones'
import { COLOR, dibujarFondo } from './panel'
import type { Anfitrion, Punto } from './tipos'

interface TextosModo {
  nombre: string
  /** `△` stands for the player's own key. */
  lineas: readonly string[]
  /** Shown where there can be a headset. */
  casco: string
}

/** Lines have room for 50 letters. */
interface ModoCamara extends TextosModo {
  valor: Opciones['vista']
  /**
   * Needs as many `lineas` as the Spanish side, because dibujar takes the line at index
   * `m.lineas.length` of that side for the headset's.
   */
  en: TextosModo
  /**
   * Row where the name begins; its small lines follow 13, 21 and 29 rows below. A mode takes
   * touches from 8 rows above to 35 below, so two modes less than 44 rows apart would overlap and
   * the upper one would win.
   */
  y: number
}

/**
 * Up and down walk through them in this order, and `sel` is an index into it, so `y` has to grow
 * along with it.
 */
export const MODOS: readonly ModoCamara[] = [
  {
    valor: 'arriba',
    nombre: 'ORIGINAL',
    lineas: ['DESDE ARRIBA COMO EN EL JUEGO DE CONSOLA', 'PRIMERA PERSONA SOLO CON △ O LA MIRA'],
    casco: 'EN VR EL JUEGO EN UNA PANTALLA GRANDE',
    en: {
      nombre: 'ORIGINAL',
      lineas: ['FROM ABOVE AS IN THE CONSOLE GAME', 'FIRST PERSON ONLY WITH △ OR A SIGHT'],
      casco: 'IN VR THE GAME ON A BIG SCREEN',
    },
    y: 50,
  },
  {
    valor: 'hombro',
    nombre: 'TERCERA PERSONA',
    lineas: ['LA CAMARA SIGUE A ORVEK DESDE ATRAS', 'SE GIRA CON EL STICK DERECHO EL MOUSE O EL DEDO'],
    casco: 'EN VR ORVEK ADELANTE Y VOS DETRAS Y ARRIBA',
    en: {
      nombre: 'THIRD PERSON',
      lineas: ['THE CAMERA FOLLOWS ORVEK FROM BEHIND', 'TURN IT WITH THE RIGHT STICK MOUSE OR FINGER'],
      casco: 'IN VR ORVEK WALKS BELOW AND AHEAD OF YOU',
    },
    y: 96,
  },
  {
    valor: 'primera',
    nombre: 'PRIMERA PERSONA',
    lineas: ['VES CON LOS OJOS DE ORVEK', 'SE MIRA CON EL STICK DERECHO EL MOUSE O EL DEDO'],
    casco: 'EN VR LA DE SIEMPRE',
    en: {
      nombre: 'FIRST PERSON',
      lineas: ['YOU SEE WITH THE EYES OF ORVEK', 'LOOK WITH THE RIGHT STICK MOUSE OR FINGER'],
      casco: 'IN VR THE USUAL ONE',
    },
    y: 142,
  },
]

/** Start-up screens, each once in a page load. */
export const PASOS_INICIO = ['modo'] as const

const SE = { MUEVE: 31, ELIGE: 32 } as const
const PIE = { en: 'YOU CAN CHANGE IT LATER IN OPTIONS', es: 'SE PUEDE CAMBIAR DESPUES EN OPCIONES' }
const CABEZA = { en: 'CAMERA MODE', es: 'MODO DE CAMARA' }
const SEGUIR = { en: 'CONTINUE', es: 'CONTINUAR' }
/**
 * Asked at each call, so the names follow a change of language while the menu stands.
 */
const leido = (m: ModoCamara): TextosModo => (enIngles() ? m.en : m)

/**
 * Index of the mode under a point, −1 if there is none. The first takes rows 42 to 85 and the
 * second 88 to 131, so a touch at row 86 belongs to neither.
 */
const filaEn = ({ x, y }: Punto): number =>
  x < 12 || x > 307 ? -1 : MODOS.findIndex(m => y >= m.y - 8 && y <= m.y + 35)
const enContinuar = ({ x, y }: Punto) => y >= 196 && y <= 217 && x >= 100 && x <= 219

/**
 * Moves a selection through MODOS until cuadro answers true; by then elegir has stored the choice.
 * dibujar only shows the state and refreshes the written labels.
 */
export class MenuModo {
  sel = 0
  private cabeza: Textura | null = null
  private lineas: Textura[][] = []
  /** What △ was called when they were written, and in which language. */
  private tecla = ''
  private lengua = ''
  private pie: Textura | null = null

  constructor(private readonly t: Anfitrion) {}

  abrir(): void {
    const vista = GUARDADA.vista.elegida() ?? 'arriba'
    this.sel = MODOS.findIndex(m => m.valor === vista)
    // With the name emptied, the next escribir finds a difference and writes the labels again.
    this.tecla = ''
  }

  /**
   * Called for every picture, so it writes again only if the key's name or the language has
   * changed.
   */
  private escribir(): void {
    const tecla = nombreAscii(nombreDe('triangulo'), enIngles()).toUpperCase()
    if (tecla === this.tecla && idioma.texto === this.lengua) return
    this.tecla = tecla
    this.lengua = idioma.texto
    const { f8, f5 } = this.t.R
    this.cabeza = rotuloCaja(f8, decir(CABEZA), 20)
    this.pie = textoChico(f5, decir(PIE))
    this.lineas = MODOS.map(leido).map(m =>
      [...m.lineas, m.casco].map(l => textoChico(f5, l.replace('△', tecla))),
    )
  }

  /**
   * Ignores a step past either end and the −1 of filaEn, so the selection doesn't wrap around. A
   * pointer resting on the selected row makes no sound.
   */
  private mover(a: number): void {
    if (a === this.sel || !MODOS[a]) return
    this.sel = a
    this.t.se(SE.MUEVE)
  }

  /** One tick; true once the player has decided. */
  cuadro(): boolean {
    const { t } = this
    const sobre = t._hover()
    if (sobre) this.mover(filaEn(sobre))
    const toque = t.tomarToque()
    if (toque) {
      // A touch on another mode only selects it. On the selected mode, on CONTINUAR or beside all
      // modes it decides.
      const fila = enContinuar(toque) ? -1 : filaEn(toque)
      if (fila < 0 || fila === this.sel) return this.elegir()
      this.mover(fila)
    }
    // Whatever is neither up nor down decides, `x` included: there is no way back from here.
    const b = t.pulsado('arriba', 'abajo', 'o', 'start', 'x')
    if (b === 'arriba') this.mover(this.sel - 1)
    else if (b === 'abajo') this.mover(this.sel + 1)
    else if (b) return this.elegir()
    return false
  }

  /**
   * Puts the choice both in storage, where abrir looks for it, and in the options in use. The
   * literal return type lets cuadro pass the answer on.
   */
  private elegir(): true {
    const valor = MODOS[this.sel]?.valor ?? 'arriba'
    this.t.se(SE.ELIGE)
    GUARDADA.vista.guardar(valor)
    this.t.opc.vista = valor
    return true
  }

  dibujar(fb: Textura, pulso: Color): void {
    // Has to come before the fields are taken out below, or the first picture would lack header
    // and footer.
    this.escribir()
    const { t, cabeza, pie } = this
    dibujarFondo(fb, t, 128)
    // Centres by `ancho`, not always by the picture: textoMenu makes its picture 8 texels wider
    // than the text, which would shift it 4 to the left.
    const poner = (tex: Textura, y: number, [r, g, b]: Color, ancho = tex.w) =>
      blit(fb, tex, 160 - ancho / 2, y, tex.w, tex.h, r, g, b, ADD)
    if (cabeza) poner(cabeza, 22, COLOR.item)
    MODOS.forEach((m, i) => {
      const elegido = i === this.sel
      const nombre = t.texto('menu', leido(m).nombre)
      const ancho = nombre.ancho ?? nombre.w
      if (elegido) t.cursor(fb, 160 - ancho / 2 - 4, m.y - 2, ancho + 6, 9)
      poner(nombre, m.y, elegido ? COLOR.elegido : COLOR.item, ancho)
      this.lineas[i]?.forEach((linea, k) => {
        const casco = k === m.lineas.length
        // Without a possible headset the third line is left out and its place stays empty.
        if (casco && !t.vrPosible) return
        const color = !elegido ? COLOR.cabeza : casco ? COLOR.aviso : COLOR.item
        poner(linea, m.y + 13 + 8 * k, color)
      })
    })
    if (pie) poner(pie, 188, COLOR.cabeza)
    const seguir = t.texto('menu', decir(SEGUIR))
    poner(seguir, 204, pulso, seguir.ancho ?? seguir.w)
  }
}
