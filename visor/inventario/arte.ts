// The pictures of boxes and menus, made ready once: icons bright and dim, letters in each colour.
import { traerArchivo } from '../comun/archivo'
import { entero, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { cargarAtlasHud, type Tinte } from '../hud'
import { pincelDe } from '../letras'
import { type Tema, temaDe } from './temas'
import type { Color } from './tipos'

/** Where an icon lies in its picture, and where it goes in a cell. */
export interface Icono {
  u: number
  v: number
  w: number
  h: number
  ox: number
  oy: number
}

/** The letters' picture lacks two signs: they are drawn beside it. */
const ANCHO_LETRAS = 268
const EXTRA = [
  { x: 256, filas: ['....#', '...#.', '..#..', '.#...', '#....'] },
  { x: 262, filas: ['#.#.#', '.###.', '#####', '.###.', '#.#.#'] },
] as const

/** No cell is larger. */
const LADO_MAX = 4096

async function imagen(ruta: string): Promise<HTMLImageElement | null> {
  const img = new Image()
  img.src = `assets/${ruta}`
  try {
    await img.decode()
    return img
  } catch {
    registrarError('inventario', `${ruta}: no picture`)
    return null
  }
}

/** A copy in one colour, or with every channel times `factor`. Without a picture: nothing to see. */
export function teñir(img: CanvasImageSource | null, w: number, h: number, rgb?: Tinte | null, factor = 1) {
  const x = pincelDe(img ? w : 1, img ? h : 1)
  if (!img) return x.canvas
  x.drawImage(img, 0, 0)
  const datos = x.getImageData(0, 0, w, h)
  const px = datos.data
  for (let n = 0; n < px.length; n += 4)
    for (const c of [0, 1, 2] as const) px[n + c] = (rgb?.[c] ?? px[n + c]) * factor
  x.putImageData(datos, 0, 0)
  return x.canvas
}

function leerIconos(v: unknown): Map<number, Icono> {
  const iconos = new Map<number, Icono>()
  for (const [clave, x] of Object.entries(registro(v))) {
    const r = registro(x)
    const medida = (k: string) => entero(r[k], 0, -LADO_MAX, LADO_MAX)
    const w = medida('w')
    const h = medida('h')
    if (w <= 0 || h <= 0) continue
    iconos.set(Number(clave), { u: medida('u'), v: medida('v'), w, h, ox: medida('ox'), oy: medida('oy') })
  }
  return iconos
}

export class Arte {
  readonly tema: Tema
  /** All pictures have come or failed. */
  listo = false
  iconos = new Map<number, Icono>()
  claro: HTMLCanvasElement | null = null
  oscuro: HTMLCanvasElement | null = null
  /** The letters' picture in each colour; empty without one. */
  readonly letras = new Map<Color, HTMLCanvasElement>()

  constructor(tema?: string) {
    this.tema = temaDe(tema)
  }

  async cargar(): Promise<void> {
    const json = (ruta: string) =>
      traerArchivo(ruta).catch((e: unknown) => registrarError('inventario', `${ruta}: ${mensajeDe(e)}`))
    const [num, atlas, donde] = await Promise.all([
      imagen('hud/num.png'),
      imagen('hud/inventario.png'),
      json('hud/inventario.json'),
      cargarAtlasHud(),
    ])
    this.iconos = leerIconos(donde)
    if (atlas) {
      const { naturalWidth: w, naturalHeight: h } = atlas
      this.claro = teñir(atlas, w, h)
      this.oscuro = teñir(atlas, w, h, null, 0.5)
    }
    if (num) this.colorear(num)
    this.listo = true
  }

  private colorear(num: HTMLImageElement): void {
    const x = pincelDe(ANCHO_LETRAS, num.naturalHeight)
    x.drawImage(num, 0, 0)
    x.fillStyle = '#fff'
    for (const s of EXTRA)
      for (const [y, fila] of s.filas.entries())
        for (let i = 0; i < fila.length; i++) if (fila[i] === '#') x.fillRect(s.x + i, y, 1, 1)
    for (const [color, rgb] of Object.entries(this.tema.letras))
      this.letras.set(color as Color, teñir(x.canvas, x.canvas.width, x.canvas.height, rgb))
  }
}
