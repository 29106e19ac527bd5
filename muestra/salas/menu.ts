// The menu of the loft: its pages, and what each row of them leads to.
import { CABECERAS } from '../../visor/menu_vr/plano'
import { ALTO } from '../../visor/pantallas_vr/marco'
import type { Paquete } from '../paquete'
import { Lienzo } from '../titulo/lienzo'
import { croquis } from './croquis'
import { anchoDe, type Estilo, orlar, rotular } from './letras'
import { SE_MUESTRAN } from './recorrido'
import {
  ALTO_TITULO,
  ANCHO_TITULO,
  escribirRotulo,
  type Juego,
  PRACTICA,
  rotuloAguante,
  titulo,
} from './rotulos'
import {
  abre,
  clavesRecord,
  type Frase,
  MARCAS_RELEVO,
  MARCAS_SUPERVIVENCIA,
  type Marcas,
  MODO,
  records,
  SALAS,
  type Sala,
} from './tabla'
import { VOCES } from './voces'

const MENU: Juego = { carpeta: 'vr/menu/tex/', familia: 'menuvr' }

/** An item of the menu's file. The engine gives some places of the list a meaning of their own. */
interface Item {
  i: number
  x: number
  y: number
  w: number
  h: number
  tex?: string
  alt?: string
  vec: [number, number, number, number]
  barra: [number, number, number, number]
  delay: number
  page: number
  morph: number
  proc: number
  rec: number
  link: number
  semi: boolean
  abre?: number
}

interface Imagen {
  tex: string
  w: number
  h: number
}

interface Entrada {
  tipo?: 'titulo' | 'demo'
  st?: string
  modo?: number
}

const VACIO: Omit<Item, 'i'> = {
  x: 0,
  y: 0,
  w: 0,
  h: 0,
  vec: [-1, -1, -1, -1],
  barra: [0, 0, 0, 0],
  delay: 0,
  page: -1,
  morph: -1,
  proc: 0,
  rec: -1,
  link: 0,
  semi: false,
}

/** First items of the pages: the top page, training, time attack, shooting. */
const PRIMEROS = [0, 9, 36, 65] as const
const FIN = 95
/** Places of a page's headings, counted from its first item. */
const CABEZA = { titulo: 0, modo: 1, dicho: 2, croquis: 4 } as const
const CROQUIS = { i: 6, x: 188, y: 66 } as const
/** First row of each page with rooms, and first label before them. What a page has besides follows its last room. */
const FILAS = [0, 24, 51, 80] as const
const NUMEROS = [0, 14, 41, 70] as const
/** The engine looks for its times here. */
const AGUANTE = 92
const CAJA = [0, 0, 62, 94] as const
/** Labels that the engine keeps when a row of their page is chosen: a row there would stay, too. */
const SE_QUEDAN = new Set(CABECERAS.flat())
const CIFRAS = { desde: 95, x: 228, y: 102, paso: 14 } as const

const X = 36
const Y = 82
const PASO = 15
const BARRA = { x: X - 8, w: 150, h: 14 } as const

const MODOS: readonly { nombre: Frase; dicho: Frase }[] = [
  {
    nombre: { en: 'TRAINING', es: 'ENTRENAMIENTO' },
    dicho: { en: 'NO CLOCK. LEARN THE ROOM.', es: 'SIN RELOJ. APRENDE LA SALA.' },
  },
  {
    nombre: { en: 'TIME ATTACK', es: 'CONTRARRELOJ' },
    dicho: { en: 'YOU KNOW THE WAY. NOW RUN IT.', es: 'YA SABES EL CAMINO. AHORA CORRE.' },
  },
  {
    nombre: { en: 'SHOOTING', es: 'TIRO' },
    dicho: { en: 'SIX ROUNDS. EACH ONE LEFT IS TIME.', es: 'SEIS BALAS. LA QUE SOBRA ES TIEMPO.' },
  },
]

class Menu {
  readonly items: Item[] = Array.from({ length: 120 }, (_, i) => ({ i, ...structuredClone(VACIO) }))
  readonly entradas: Entrada[] = []
  private readonly texturas = new Set<string>()
  private readonly destinos = new Map<number, Entrada>()
  /** Record keys in the menu's order. */
  readonly claves: string[] = []
  readonly fabrica: Record<string, unknown> = {}

  /** What the rows say, for whoever has put one too many. */
  private readonly nombres = new Map<string | undefined, string>()

  constructor(private readonly p: Paquete) {}

  poner(i: number, campos: Partial<Item>): void {
    const item = this.items[i]
    if (!item || (campos.tex && item.tex)) this.sobra(campos.tex)
    Object.assign(item, campos)
  }

  private sobra(tex: string | undefined): never {
    throw new Error(`the menu has no place left for ${this.nombres.get(tex) ?? tex}`)
  }

  /** A picture for this menu, once. */
  dibujar(id: string, en: Lienzo, es?: Lienzo): Imagen {
    if (!this.texturas.has(id)) escribirRotulo(this.p, MENU, id, en, es)
    this.texturas.add(id)
    return { tex: id, w: en.w, h: en.h }
  }

  /** Both languages in one size: a label is stretched over its place. */
  palabra(id: string, t: Frase, estilo: Estilo = {}): Imagen {
    const w = Math.max(...[t.en, t.es].map(s => anchoDe(s, !estilo.fino))) + 1
    const hacer = (s: string) => rotular(s, w, 8, { lugar: 0, ...estilo })
    return this.dibujar(id, hacer(t.en), t.en === t.es ? undefined : hacer(t.es))
  }

  /** A row's label before the moving picture; locked it is a shadow of itself. */
  rotulo(id: string, t: Frase): Imagen & { alt: string } {
    this.nombres.set(id, t.en)
    const w = Math.max(anchoDe(t.en), anchoDe(t.es)) + 1
    return this.doble(id, (lengua, luz) => rotular(t[lengua], w, 8, { lugar: 0, luz }))
  }

  doble(id: string, hacer: (lengua: keyof Frase, luz: number) => Lienzo): Imagen & { alt: string } {
    const [clara, apagada] = ([1, 0.36] as const).map((luz, n) =>
      this.dibujar(n ? `${id}_no` : id, orlar(hacer('en', luz)), orlar(hacer('es', luz))),
    )
    if (!clara || !apagada) throw new Error(`no label ${id}`)
    return { ...clara, alt: apagada.tex }
  }

  /** A row with its cursor. */
  fila(i: number, y: number, rotulo: Imagen, campos: Partial<Item> = {}): void {
    if (SE_QUEDAN.has(i) || y + BARRA.h > ALTO) this.sobra(rotulo.tex)
    this.poner(i, {
      ...rotulo,
      x: X,
      y,
      barra: [BARRA.x, y - 2, BARRA.w, BARRA.h],
      delay: 4 + Math.round((y - Y) / 5),
      ...campos,
    })
  }

  elige(i: number, entrada: Entrada): void {
    this.poner(i, { proc: 1 })
    this.destinos.set(i, entrada)
  }

  /** The times that a row shows: `lugar` is where the engine looks for them. */
  tiempos(i: number, lugar: number, claves: readonly string[], marcas: Marcas): void {
    this.poner(i, { rec: 0 })
    for (const [n, clave] of claves.entries()) {
      this.claves[lugar + n] = clave
      this.fabrica[clave] = records(marcas)[n]
    }
  }

  /** Rows above each other know their neighbours. */
  columna(filas: readonly number[]): void {
    for (const [n, i] of filas.entries())
      this.poner(i, { vec: [filas[n - 1] ?? -1, -1, filas[n + 1] ?? -1, -1] })
  }

  cerrar(): void {
    for (const { i, proc } of this.items) if (proc > 0) this.entradas.push(this.destinos.get(i) ?? {})
    this.p.json('vr/menu_items.json', {
      items: this.items,
      paginas: PRIMEROS.map((primero, n) => ({
        primero,
        n: (PRIMEROS[n + 1] ?? FIN) - primero,
        cursor: n ? FILAS[n] : 3,
        padre: n ? 0 : -1,
      })),
      texturas: Object.fromEntries([...this.texturas].map(id => [id, true])),
    })
  }
}

function cabeza(m: Menu, pagina: number): void {
  const primero = PRIMEROS[pagina] ?? 0
  m.poner(primero, {
    ...m.dibujar('titulo', titulo(PRACTICA.en), titulo(PRACTICA.es)),
    w: ANCHO_TITULO,
    h: ALTO_TITULO,
    x: 24,
    y: 12,
    morph: CABEZA.titulo,
  })
}

const principal = (m: Menu): void => {
  cabeza(m, 0)
  m.poner(CABEZA.dicho, {
    ...m.palabra(
      'altillo',
      { en: "SABEL'S LOFT - BEFORE THE NIGHT", es: 'ALTILLO DE SABEL - ANTES DE LA NOCHE' },
      { fino: true },
    ),
    x: 26,
    y: 56,
    semi: true,
    delay: 6,
  })
  for (const [n, { nombre }] of MODOS.entries())
    m.fila(3 + n, Y + n * PASO, m.rotulo(`modo${n}`, nombre), {
      page: n + 1,
      morph: CABEZA.modo,
      abre:
        [
          1,
          abre(MODO.contrarreloj, SALAS[0]),
          abre(
            MODO.tiro,
            SALAS.find(s => s.tiro),
          ),
        ][n] ?? 1,
    })
  // It stays where it is beside the training rooms, which have no times to show.
  const dibujo = { ...m.dibujar('croquis', croquis()), x: CROQUIS.x, y: CROQUIS.y, semi: true, delay: 20 }
  m.poner(CROQUIS.i, { ...dibujo, page: 1, morph: CABEZA.croquis })
  m.poner(PRIMEROS[1] + CABEZA.croquis, { ...dibujo, page: 0, morph: CROQUIS.i })
  m.fila(7, Y + 4 * PASO, m.rotulo('guardar', { en: 'SAVE', es: 'GUARDAR' }), { proc: -1 })
  m.fila(8, Y + 5 * PASO, m.rotulo('salir', { en: 'EXIT', es: 'SALIR' }))
  m.elige(8, { tipo: 'titulo' })
  m.columna([3, 4, 5, 7, 8])
}

/** A page of rooms; answers the first place after them, and its height. */
function salas(m: Menu, pagina: number, modo: number, cuales: readonly Sala[]): [i: number, y: number] {
  const primero = PRIMEROS[pagina] ?? 0
  const { nombre, dicho } = MODOS[pagina - 1] ?? { nombre: PRACTICA, dicho: PRACTICA }
  cabeza(m, pagina)
  // The row that was chosen becomes the heading, and on the way back the row again.
  m.poner(primero + CABEZA.modo, {
    ...m.rotulo(`modo${pagina - 1}`, nombre),
    x: 26,
    y: 44,
    morph: 2 + pagina,
  })
  m.poner(primero + CABEZA.dicho, {
    ...m.palabra(`dicho${pagina}`, dicho, { fino: true }),
    x: 26,
    y: 56,
    semi: true,
  })
  for (const [n, sala] of cuales.entries()) {
    const i = (FILAS[pagina] ?? 0) + n
    const numero = (NUMEROS[pagina] ?? 0) + n
    const y = Y + n * PASO
    const cifra = `0${SALAS.indexOf(sala) + 1}`
    m.fila(i, y, m.rotulo(sala.id, sala.nombre), { x: X + 20, abre: abre(modo, sala), link: numero })
    m.poner(numero, {
      ...m.palabra(`n${cifra}`, { en: cifra, es: cifra }, { luz: 0.8 }),
      alt: m.palabra(`n${cifra}_no`, { en: cifra, es: cifra }, { luz: 0.3 }).tex,
      x: X,
      y: y + 1,
      semi: true,
    })
    m.elige(i, { st: sala.id, modo })
  }
  return [(FILAS[pagina] ?? 0) + cuales.length, Y + cuales.length * PASO]
}

function volver(m: Menu, i: number, y: number): number {
  m.fila(i, y, m.rotulo('6555', { en: 'BACK', es: 'VOLVER' }), { page: 0 })
  return i
}

/** The frame of the best times, with their places. */
function marcador(lengua: keyof Frase): Lienzo {
  const t: Frase = { en: 'BEST TIMES', es: 'MEJORES' }
  const [w, h] = [92, 66]
  const cabeza = rotular(t[lengua], w, 8, { fino: true })
  const puestos = ['1', '2', '3'].map(n => rotular(n, 10, 8, { luz: 0.7 }))
  return new Lienzo(w, h).pintar((x, y) => {
    if (cabeza.hay(x, y)) return cabeza.leer(x, y)
    for (const [n, l] of puestos.entries()) {
      const [u, v] = [x - 4, y - 18 - n * CIFRAS.paso]
      if (l.hay(u, v)) return l.leer(u, v)
    }
    return (y === 11 || y === h - 2) && x < w - 1 && x % 4 < 3 ? [110, 110, 110] : null
  })
}

export function menu(p: Paquete): void {
  const m = new Menu(p)
  principal(m)

  let [i, y] = salas(m, 1, MODO.entrenamiento, SALAS)
  const mirar = i + 1
  m.fila(mirar, y, m.rotulo('mirar', { en: 'WATCH HOW IT IS DONE', es: 'MIRAR COMO SE HACE' }))
  m.elige(mirar, { tipo: 'demo' })
  m.columna([...SALAS.map((_, n) => FILAS[1] + n), mirar, volver(m, i, y + PASO + 3)])

  ;[i, y] = salas(m, 2, MODO.contrarreloj, SALAS)
  for (const [n, s] of SALAS.entries())
    m.tiempos(FILAS[2] + n, 3 * n, clavesRecord(MODO.contrarreloj, s.id), s.contrarreloj)
  m.fila(i, y, m.rotulo('relevo', { en: 'ALL SIX ON ONE CLOCK', es: 'LAS SEIS CON UN RELOJ' }), {
    abre: abre(MODO.relevo),
  })
  m.elige(i, { st: SALAS[0]?.id ?? '', modo: MODO.relevo })
  m.tiempos(i, 3 * (i - FILAS[2]), clavesRecord(MODO.relevo), MARCAS_RELEVO)
  m.columna([...SALAS.map((_, n) => FILAS[2] + n), i, volver(m, i + 1, y + PASO + 3)])

  const conTiro = SALAS.filter(s => s.tiro)
  ;[i, y] = salas(m, 3, MODO.tiro, conTiro)
  for (const [n, s] of conTiro.entries())
    if (s.tiro) m.tiempos(FILAS[3] + n, 30 + 3 * n, clavesRecord(MODO.tiro, s.id), s.tiro)
  m.fila(AGUANTE, y + 6, m.doble('93d8', rotuloAguante), { abre: abre(MODO.supervivencia) })
  m.elige(AGUANTE, { st: SALAS[0]?.id ?? '', modo: MODO.supervivencia })
  m.tiempos(AGUANTE, 60, clavesRecord(MODO.supervivencia), MARCAS_SUPERVIVENCIA)
  m.columna([...conTiro.map((_, n) => FILAS[3] + n), AGUANTE, volver(m, i, y + PASO + 12)])

  for (const pagina of [2, 3] as const)
    m.poner(CAJA[pagina], {
      ...m.dibujar('marcador', marcador('en'), marcador('es')),
      x: CIFRAS.x - 18,
      y: CIFRAS.y - 19,
      semi: true,
    })
  for (let n = 0; n < 24; n++)
    m.poner(CIFRAS.desde + n, {
      x: CIFRAS.x + (n % 8) * 8,
      y: CIFRAS.y + Math.floor(n / 8) * CIFRAS.paso,
      w: 8,
      h: 8,
    })
  m.dibujar('957b', tira())
  m.cerrar()

  p.json('vr/menu.json', {
    entradas: m.entradas,
    orden: SALAS.map(s => s.id),
    recorrido: SE_MUESTRAN.map(s => s.id),
    // The first one stands for the progress.
    rankings_menu: ['progreso', ...Array.from(m.claves, clave => clave ?? 'nada')],
    rankings_defecto: m.fabrica,
    ...VOCES,
  })
}

/** Digits and the colon, each in a cell of eight. */
function tira(): Lienzo {
  const celdas = [...'0123456789:'].map(c => rotular(c, 8, 8, { lugar: c === ':' ? 0.5 : 0 }))
  return new Lienzo(88, 8).pintar((x, y) => {
    const l = celdas[x >> 3]
    return l?.hay(x & 7, y) ? l.leer(x & 7, y) : null
  })
}
