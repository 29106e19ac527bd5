// The options screen of the title: every option with its value, changed in place, applied and stored at once.
import { caption, guardarMono } from '../caption'
import { CLAVES, FILTROS, GUARDADA, guardarTodas } from '../comun/guardadas'
import { anunciarOpcion } from '../comun/opciones'
import { ponerVibra, vibraActiva } from '../controles'
import { ponerTodoDesbloqueado } from '../desbloqueo'
import { FILTROS_EN, NOMBRES_FILTRO } from '../filtro_pantalla'
import { decir, enIngles, idioma, type Papel } from '../idioma'
import type { Color, Textura } from './cuadro'
import { type Dedos, dibujarRenglon, fin, ListaDedos } from './lista_dedos'
import {
  enPantallaCompleta,
  type Opciones,
  PERSONAJE,
  pagina,
  ponerPantallaCompleta,
  refrescarCompartidas,
} from './opciones'
import { type Apertura, COLOR, cerrando, dibujarItem, dibujarPanel, haySeleccion } from './panel'
import type { Anfitrion, Boton, MenuOpciones } from './tipos'

const SE = { cursor: 31, vale: 32, vuelve: 33 }
const VOLUMEN = 0.9
/** The page needs up to this many ticks to enter or leave the full screen. */
const ESPERA_PANTALLA = 30
/** The rumble that shows that it is on. */
const MUESTRA_MS = 120
const NO_DISPONIBLE = { en: 'NOT AVAILABLE', es: 'NO DISPONIBLE' }

// ---------------------------------------------------------------- rows

type Clave = keyof Opciones
type Valores<K extends Clave> = readonly (readonly [valor: Opciones[K], nombre: string, en?: string])[]

/**
 * One line of the screen. A row has either mover, which steps an option, or evento, which makes it
 * an action; the exit row has neither. 'offline' and 'salir' are no keys of Opciones, so nothing
 * may look them up there.
 */
export interface Fila {
  readonly clave: Clave | 'offline' | 'salir'
  readonly rotulo: string
  readonly en: string
  /** `en`: in English. */
  nombre(o: Opciones, en?: boolean): string
  /** Steps to the next value, or to the one before; actions have none. */
  mover?(o: Opciones, dir: number): void
  /** The page-wide event that an action sends. */
  evento?: string
}

/**
 * Builds a row for one option, with the type of its values tied to the key. A list that can change
 * is passed as a function and asked for at each call. It needs at least one value, as both methods
 * read an entry from it without a check.
 */
function fila<K extends Clave>(
  clave: K,
  rotulo: string,
  en: string,
  valores: Valores<K> | (() => Valores<K>),
): Fila {
  const lista = typeof valores === 'function' ? valores : () => valores
  // A value that is not in the list counts as the first one: the row shows that name, and a step
  // forward goes to the second.
  const indice = (v: Valores<K>, o: Opciones) =>
    Math.max(
      0,
      v.findIndex(([valor]) => valor === o[clave]),
    )
  return {
    clave,
    rotulo,
    en,
    nombre(o, ingles = false) {
      const v = lista()
      const [, nombre, suyo = nombre] = v[indice(v, o)]
      return ingles ? suyo : nombre
    },
    mover(o, dir) {
      const v = lista()
      // The length is added because % keeps the sign of a negative number. With three values, a
      // step back from the first gives (0 - 1 + 3) % 3 = 2, the last; a step on from there gives
      // (2 + 1 + 3) % 3 = 0.
      o[clave] = v[(indice(v, o) + dir + v.length) % v.length][0]
    },
  }
}

type Palabra = readonly [es: string, en: string]
const siNo = (si: Palabra, no: Palabra) =>
  [
    [true, ...si],
    [false, ...no],
  ] as const
const SI_NO = siNo(['SI', 'YES'], ['NO', 'NO'])
const NORMAL: Palabra = ['NORMAL', 'NORMAL']

/**
 * The value of each step is its place in the list, and that number is what the option holds.
 * NORMAL is 2 in PASOS; a name put in before it would shift the meaning of numbers already stored,
 * while names added at the end, as for brillo, do not.
 */
const pasos = (...nombres: Palabra[]) => nombres.map((n, i) => [i, ...n] as const)
const mas = (n: number): Palabra => [`MAS ${n}`, `PLUS ${n}`]
const PASOS: Palabra[] = [['MENOS 2', 'MINUS 2'], ['MENOS 1', 'MINUS 1'], NORMAL, mas(1), mas(2)]

/** Values that depend on something that rarely changes: built anew only then, since each frame asks for them. */
function segun<T>(de: () => unknown, hacer: () => T): () => T {
  // Both functions run once here, as the row is built. Later de() is compared by identity, so it
  // has to give another value whenever the result would differ.
  let visto = de()
  let hecho = hacer()
  return () => {
    if (de() !== visto) {
      visto = de()
      hecho = hacer()
    }
    return hecho
  }
}

const lenguas = (papel: Papel) =>
  segun(
    () => idioma.lista.size,
    () => idioma.opciones(papel).map(k => [k, idioma.nombre(k)] as const),
  )

/**
 * Compared is the page's personaje object itself. Without one, the list has a single entry, and a
 * step leads back to it.
 */
const personajes = segun(
  () => pagina.personaje,
  () => [
    [PERSONAJE, 'ORVEK'] as const,
    ...(pagina.personaje?.otros ?? []).map(({ id, rotulo }) => [id, rotulo] as const),
  ],
)

/**
 * The order is that of the screen and of the keys. The exit must stay last, as SALIR is both its
 * index and the number of rows above it. Those 23 rows of 7 pixels end at 31 + 161 = 192; the exit
 * takes taps from 202 on, which leaves room for one more row.
 */
export const FILAS: readonly Fila[] = [
  fila('vista', 'CAMARA', 'CAMERA', [
    ['primera', 'PRIMERA PERSONA', 'FIRST PERSON'],
    ['hombro', 'TERCERA PERSONA', 'THIRD PERSON'],
    ['arriba', 'ORIGINAL'],
  ]),
  fila(
    'dificultad',
    'DIFICULTAD',
    'DIFFICULTY',
    pasos(['MUY FACIL', 'VERY EASY'], ['FACIL', 'EASY'], NORMAL, ['DIFICIL', 'HARD'], ['EXTREMO', 'EXTREME']),
  ),
  fila('sombras', 'SOMBRAS', 'SHADOWS', SI_NO),
  fila('pixel', 'TEXTURAS', 'TEXTURES', siNo(['PIXELADAS', 'PIXELATED'], ['SUAVIZADAS', 'SMOOTH'])),
  fila(
    'filtro',
    'FILTRO',
    'FILTER',
    FILTROS.map(f => [f, NOMBRES_FILTRO[f], FILTROS_EN[f]] as const),
  ),
  fila('brillo', 'BRILLO', 'BRIGHTNESS', pasos(...PASOS, mas(3), mas(4))),
  fila('contraste', 'CONTRASTE', 'CONTRAST', pasos(...PASOS)),
  fila('color', 'COLOR', 'COLOUR', pasos(...PASOS)),
  fila('poligonos', 'POLIGONOS', 'POLYGONS', siNo(['SUAVES', 'SMOOTH'], ['ORIGINALES', 'ORIGINAL'])),
  fila('sonido', 'SONIDO', 'SOUND', SI_NO),
  fila('caption', 'SUBTITULOS', 'SUBTITLES', SI_NO),
  fila('mono', 'SALIDA DE SONIDO', 'SOUND OUTPUT', siNo(['MONO', 'MONO'], ['ESTEREO', 'STEREO'])),
  fila('texto', 'TEXTO', 'TEXT', lenguas('texto')),
  fila('voz', 'IDIOMA DE VOZ', 'VOICES', lenguas('voz')),
  fila('vr', 'VR', 'VR', SI_NO),
  fila('vrcine', 'CINEMATICAS VR', 'SCENES IN VR', siNo(['ADENTRO', 'INSIDE'], ['PANTALLA', 'SCREEN'])),
  fila('pantallaCompleta', 'PANTALLA', 'SCREEN', siNo(['COMPLETA', 'FULL'], ['VENTANA', 'WINDOW'])),
  fila('todo', 'ARMAS E ITEMS', 'WEAPONS AND ITEMS', siNo(['TODAS', 'ALL'], NORMAL)),
  fila('desbloqueado', 'TODO DESBLOQUEADO', 'EVERYTHING UNLOCKED', SI_NO),
  fila('personaje', 'PERSONAJE', 'CHARACTER', personajes),
  fila('vibra', 'VIBRACION', 'RUMBLE', SI_NO),
  {
    clave: 'controles',
    rotulo: 'CONTROLES',
    en: 'CONTROLS',
    nombre: (_, en) => (en ? 'SET UP' : 'CONFIGURAR'),
    evento: 'qvr:controles',
  },
  {
    clave: 'offline',
    rotulo: 'JUGAR SIN SENAL',
    en: 'PLAY OFFLINE',
    nombre: (_, en) => window.qvrOffline?.[en ? 'en' : 'rotulo'] ?? NO_DISPONIBLE[en ? 'en' : 'es'],
    evento: 'qvr:offline',
  },
  { clave: 'salir', rotulo: '', en: '', nombre: () => '' },
]

const SALIR = FILAS.length - 1
/** As the player reads it. */
const rotuloDe = (i: number): string => (enIngles() ? FILAS[i].en : FILAS[i].rotulo)

// ---------------------------------------------------------------- layout

const X_ROTULO = 34
const X_VALOR = 228
const Y_FILAS = 31
const ALTO_FILA = 7
const CAJA_SALIR = { x: 132, y: 205, w: 56, h: 12 }
/** Taps left of it only select a row. */
const FIN_ROTULO = 148

const enFila = (x: number) => x >= 16 && x < 312

/** Which row lies at a point; −1 for none. */
function filaEn(x: number, y: number): number {
  if (y >= 202 && y < 218 && x >= 110 && x < 210) return SALIR
  // A row's band starts one pixel above its text: row i takes y from 30 + 7 * i to 36 + 7 * i. For
  // y = 68, 38 / 7 rounds down to 5, which is brillo.
  const i = Math.floor((y - Y_FILAS + 1) / ALTO_FILA)
  return i >= 0 && i < SALIR && enFila(x) ? i : -1
}

// ---------------------------------------------------------------- effects

/** What a change does besides being stored; the rest the page applies on hearing of it, or when play begins. */
const EFECTOS: { [K in Clave]?: (t: Anfitrion, valor: Opciones[K]) => void } = {
  // An effect gets the value after the step and runs before the options are stored, so what it
  // changes in t.opc is stored along with it. Keys without an entry need nothing more here.
  sonido: (t, si) => t.sonido.setVolumen?.(si ? VOLUMEN : 0),
  caption(_, si) {
    caption.poner(si)
    anunciarOpcion('caption', si)
  },
  mono(t, si) {
    if (t.sonido.setMono) t.sonido.setMono(si)
    else guardarMono(si)
    anunciarOpcion('mono', si)
  },
  vibra(_, si) {
    // cuadro() reads the option back from vibraActiva() in each frame, so a change that did not go
    // through here would be lost on the next one.
    ponerVibra(si)
    if (si) navigator.vibrate?.(MUESTRA_MS)
  },
  pantallaCompleta: (_, si) => void ponerPantallaCompleta(si),
  texto: (_, k) => idioma.poner('texto', k),
  voz: (_, k) => idioma.poner('voz', k),
  desbloqueado(t, si) {
    ponerTodoDesbloqueado(si)
    if (si) t.opc.todo = true
  },
  personaje: (_, id) => pagina.personaje?.poner(id),
}

// ---------------------------------------------------------------- screen

const BOTONES = ['x', 'arriba', 'abajo', 'o', 'start', 'der', 'izq'] as const satisfies Boton[]

/**
 * Holds the selection and turns a frame's input into changes of t.opc, which belongs to the host.
 * The rows come from FILAS, and their place on the screen from one of two layouts: fixed rows of 7
 * pixels, or, while t.dedos is set, the list that scrolls under a finger. Input and drawing both
 * ask disponible(), so a dimmed row can't be changed either.
 */
export class PantallaOpciones implements MenuOpciones {
  sel = 0
  /** Tick of the last change of the full screen. */
  private cambioPantalla = Number.NEGATIVE_INFINITY
  private readonly lista = new ListaDedos(SALIR)

  constructor(private readonly t: Anfitrion) {}

  abrir(): void {
    this.sel = 0
    // Any tick is further than the wait from minus infinity, so the first frame reads the real
    // state of the page.
    this.cambioPantalla = Number.NEGATIVE_INFINITY
    this.lista.abrir()
  }

  disponible(i: number): boolean {
    const vr = pagina.enVR()
    switch (FILAS[i].clave) {
      case 'filtro':
        return !vr
      case 'vr':
        return !vr && this.t.vrPosible
      case 'vrcine':
        return this.t.vrPosible
      case 'pantallaCompleta':
        return !vr && typeof document.documentElement.requestFullscreen === 'function'
      case 'offline':
        return !vr && window.qvrOffline !== undefined
      default:
        return true
    }
  }

  cuadro(): void {
    const { t } = this
    // States that can change outside this screen are read before the input, so that a step starts
    // from the current value. The list follows the finger before the taps are handled, as they are
    // matched to rows where these now stand.
    this.seguirPantalla()
    t.opc.vibra = vibraActiva()
    refrescarCompartidas(t.opc)

    if (t.dedos) this.lista.seguir(t.tomarArrastre(), t.dedos)
    const punto = t._hover()
    if (punto) this.elegir(this.filaEn(punto.x, punto.y))
    let abierta = true
    for (let p = t.tomarToque(); p && abierta; p = t.tomarToque()) abierta = this.tocar(p.x, p.y)
    for (let b = t.pulsado(...BOTONES); b && abierta; b = t.pulsado(...BOTONES)) abierta = this.apretar(b)
  }

  /** The player may leave the full screen with a key of the browser's. */
  private seguirPantalla(): void {
    // After a change at tick 100 the page is not asked up to tick 130, and again from 131 on.
    // Asked sooner, it could still show the old state and undo the player's choice.
    if (this.t.n - this.cambioPantalla > ESPERA_PANTALLA) this.t.opc.pantallaCompleta = enPantallaCompleta()
  }

  private filaEn(x: number, y: number): number {
    const { dedos } = this.t
    if (!dedos) return filaEn(x, y)
    return enFila(x) ? this.lista.en(y, dedos) : -1
  }

  private elegir(i: number): void {
    if (i < 0 || i === this.sel || !this.disponible(i)) return
    this.sel = i
    if (this.t.dedos) this.lista.mostrar(i, this.t.dedos)
    this.t.se(SE.cursor)
  }

  private correr(dir: number): void {
    let i = this.sel + dir
    // Unavailable rows are stepped over; past either end FILAS[i] is undefined, which stops the
    // loop and leaves the selection alone. In the headset, down from pixel (3) skips filtro (4)
    // and lands on brillo (5).
    while (FILAS[i] && !this.disponible(i)) i += dir
    if (FILAS[i]) this.elegir(i)
  }

  /** This and the next answer false when the screen closes. */
  private tocar(x: number, y: number): boolean {
    if (this.lista.anda) {
      this.lista.parar()
      return true
    }
    const i = this.filaEn(x, y)
    if (i < 0 || !this.disponible(i)) return true
    if (i === SALIR) return this.cerrar()
    // Has to be taken before elegir(), which makes the tapped row the selected one. A tap on the
    // label of a row that was already selected changes it as well.
    const nueva = i !== this.sel
    this.elegir(i)
    if (!nueva || x >= FIN_ROTULO) this.cambiar(1)
    return true
  }

  /**
   * 'x' closes from any row, 'o' and 'start' only from the exit; elsewhere these two step forward
   * like 'der'. On the exit 'der' reaches cambiar(), which finds nothing to change.
   */
  private apretar(b: Boton): boolean {
    if (b === 'x') return this.cerrar()
    if (b === 'arriba') this.correr(-1)
    else if (b === 'abajo') this.correr(1)
    else if (b === 'izq') this.cambiar(-1)
    else if (b !== 'der' && this.sel === SALIR) return this.cerrar()
    else this.cambiar(1)
    return true
  }

  private cerrar(): false {
    this.t.se(SE.vuelve)
    this.t.ir('opc_cierra')
    return false
  }

  /** Changes the selected row, applies the change and stores it. */
  cambiar(dir: number): void {
    const { t } = this
    const { clave, mover, evento } = FILAS[this.sel]
    if (!this.disponible(this.sel)) return
    if (evento) {
      if (dir < 0) return
      t.se(SE.vale)
      dispatchEvent(new CustomEvent(evento))
      return
    }
    if (!mover || clave === 'offline' || clave === 'salir') return
    if (clave === 'pantallaCompleta') {
      // The real state is read first, then the wait begins; the other way round the distance would
      // be 0 and nothing would be read. During a wait that still runs, the step starts from the
      // last wished value.
      this.seguirPantalla()
      this.cambioPantalla = t.n
    }
    mover(t.opc, dir)
    t.se(SE.vale)
    this.aplicar(clave)
    guardarTodas(t.opc)
    const anunciada = CLAVES.find(k => k === clave && GUARDADA[k].anuncia)
    if (anunciada) anunciarOpcion(anunciada, t.opc[anunciada])
  }

  private aplicar<K extends Clave>(clave: K): void {
    EFECTOS[clave]?.(this.t, this.t.opc[clave])
  }

  dibujar(fb: Textura, cabeza: Textura, a: Apertura): void {
    const { t } = this
    dibujarPanel(fb, t, cabeza, a)
    // With fingers the rows are drawn by dibujarParaDedos(), so just the panel is drawn here.
    // Otherwise the selection comes before the rows, which puts their text on top of it.
    if (t.dedos) return
    if (haySeleccion(a) && !cerrando(a)) this.dibujarSeleccion(fb)
    for (let i = 0; i < SALIR; i++) {
      const color = this.color(i, a)
      const y = Y_FILAS + ALTO_FILA * i
      const rotulo = t.texto('plano', rotuloDe(i))
      dibujarItem(fb, rotulo, X_ROTULO, y, rotulo.w, rotulo.h, color, a)
      const valor = this.valor(i)
      dibujarItem(fb, valor, X_VALOR - valor.w / 2, y, valor.w, valor.h, color, a)
    }
    const { x, y, w, h } = CAJA_SALIR
    dibujarItem(fb, t.R.tex.get('sp_exit'), x, y, w, h, this.color(SALIR, a), a)
  }

  dibujarParaDedos(en: Textura, x0: number, y0: number, a: Apertura): void {
    const { t, lista } = this
    const { dedos: d } = t
    if (!d) return
    const elige = haySeleccion(a) && !cerrando(a)
    if (haySeleccion(a)) lista.dibujar(en, x0, y0, d, a.k)
    lista.recorrer(d, (i, y) => {
      const color = this.color(i, a)
      const valor = this.valor(i)
      const x = X_VALOR - valor.w / 2
      // The cursor is left out when the value would reach the end of the list, so it doesn't run
      // into the exit's room.
      if (elige && i === this.sel && y + valor.h < fin(d)) t.cursor(en, x0 + x, y0 + y, valor.w, valor.h)
      dibujarRenglon(en, x0, y0, t.texto('plano', rotuloDe(i)), X_ROTULO, y, color, a, d)
      dibujarRenglon(en, x0, y0, valor, x, y, color, a, d)
    })
    this.dibujarSalir(en, x0, y0, d, a, elige)
  }

  /** In the middle of the thumb's room below the list. */
  private dibujarSalir(en: Textura, x0: number, y0: number, d: Dedos, a: Apertura, elige: boolean): void {
    const { x, w, h } = CAJA_SALIR
    // With a thumb's height of 25 and a picture 12 high, it stands 6.5 pixels below the end of the
    // list.
    const y = y0 + fin(d) + (d.alto - h) / 2
    dibujarItem(en, this.t.R.tex.get('sp_exit'), x0 + x, y, w, h, this.color(SALIR, a), a)
    if (elige && this.sel === SALIR) this.t.cursor(en, x0 + x, y, w, h)
  }

  private dibujarSeleccion(fb: Textura): void {
    if (this.sel === SALIR) {
      const { x, y, w, h } = CAJA_SALIR
      this.t.cursor(fb, x, y, w, h)
    } else {
      const { w } = this.valor(this.sel)
      this.t.cursor(fb, X_VALOR - w / 2, Y_FILAS + ALTO_FILA * this.sel, w, ALTO_FILA, 255, 2)
    }
  }

  private valor(i: number): Textura {
    return this.t.texto(
      'plano',
      this.disponible(i) ? FILAS[i].nombre(this.t.opc, enIngles()) : decir(NO_DISPONIBLE),
    )
  }

  private color(i: number, a: Apertura): Color {
    // Checked first, as a row can become unavailable while it is selected; it is then dimmed and
    // not highlighted.
    if (!this.disponible(i)) return COLOR.apagado
    return i === this.sel && haySeleccion(a) ? COLOR.elegido : COLOR.item
  }
}
