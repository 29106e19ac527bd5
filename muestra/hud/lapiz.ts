// Draws small things as if they lay on a workbench under one lamp: whoever draws gives shapes and materials,
// edges, wear and outline come by themselves, so that all icons are of one family.

type RGB = readonly [r: number, g: number, b: number]

/** Five shades of each material, dark to light. */
const MATERIALES = {
  /** Worn steel. */
  acero: [
    [30, 36, 44],
    [62, 74, 86],
    [104, 120, 132],
    [150, 166, 176],
    [214, 228, 234],
  ],
  /** Blackened iron. */
  hierro: [
    [18, 20, 26],
    [36, 42, 50],
    [58, 66, 76],
    [86, 98, 108],
    [140, 154, 164],
  ],
  madera: [
    [44, 26, 18],
    [84, 50, 30],
    [128, 80, 46],
    [168, 112, 66],
    [212, 160, 104],
  ],
  laton: [
    [58, 40, 12],
    [112, 78, 24],
    [170, 124, 42],
    [216, 170, 72],
    [250, 222, 138],
  ],
  /** Insulating tape, the colour of the lamps. */
  cinta: [
    [84, 40, 8],
    [150, 76, 16],
    [214, 122, 34],
    [242, 165, 65],
    [255, 210, 130],
  ],
  lona: [
    [32, 38, 24],
    [58, 66, 40],
    [90, 100, 62],
    [124, 134, 86],
    [170, 178, 124],
  ],
  carton: [
    [66, 48, 30],
    [112, 84, 54],
    [158, 122, 80],
    [190, 154, 106],
    [222, 192, 146],
  ],
  papel: [
    [92, 92, 84],
    [142, 142, 132],
    [186, 186, 176],
    [218, 218, 208],
    [246, 246, 238],
  ],
  goma: [
    [14, 14, 16],
    [28, 30, 32],
    [46, 48, 52],
    [68, 72, 76],
    [104, 110, 114],
  ],
  rojo: [
    [62, 12, 10],
    [112, 22, 16],
    [168, 40, 28],
    [210, 72, 48],
    [244, 132, 100],
  ],
  verde: [
    [10, 42, 30],
    [20, 80, 56],
    [52, 136, 96],
    [127, 209, 160],
    [206, 250, 220],
  ],
  vidrio: [
    [14, 34, 48],
    [28, 66, 90],
    [52, 112, 140],
    [110, 176, 196],
    [206, 240, 246],
  ],
  brasa: [
    [90, 22, 6],
    [160, 48, 12],
    [226, 96, 30],
    [250, 170, 70],
    [255, 236, 170],
  ],
} as const satisfies Record<string, readonly RGB[]>
export type Material = keyof typeof MATERIALES

const CONTORNO: RGB = [8, 10, 14]
const MEDIO = 2
/** One pixel in so many is scratched. */
const RAYA = 23
const GASTADOS: readonly Material[] = ['acero', 'hierro', 'laton', 'lona', 'carton']

interface Pixel {
  material: Material
  /** The shape that it belongs to: light and shadow fall along its edge. */
  parte: number
  /** Lighter or darker than its material. */
  tono: number
}

export class Lapiz {
  private readonly px: (Pixel | undefined)[]
  private parte = 0

  constructor(
    readonly w: number,
    readonly h: number,
  ) {
    this.px = new Array<Pixel | undefined>(w * h)
  }

  private en(x: number, y: number): Pixel | undefined {
    return x < 0 || y < 0 || x >= this.w || y >= this.h ? undefined : this.px[y * this.w + x]
  }

  /** A shape: all pixels whose middle lies within. */
  forma(material: Material, dentro: (x: number, y: number) => boolean, tono = 0): this {
    this.parte++
    for (let y = 0; y < this.h; y++)
      for (let x = 0; x < this.w; x++)
        if (dentro(x + 0.5, y + 0.5)) this.px[y * this.w + x] = { material, parte: this.parte, tono }
    return this
  }

  caja(m: Material, x: number, y: number, w: number, h: number, tono = 0): this {
    return this.forma(m, (a, b) => a > x && a < x + w && b > y && b < y + h, tono)
  }

  disco(m: Material, x: number, y: number, r: number, ry = r, tono = 0): this {
    return this.forma(m, (a, b) => ((a - x) / r) ** 2 + ((b - y) / ry) ** 2 <= 1, tono)
  }

  /** A ring that is `g` wide, its outer edge at `r`. */
  aro(m: Material, x: number, y: number, r: number, g: number, ry = r): this {
    const d = (a: number, b: number, rx: number, rY: number) => ((a - x) / rx) ** 2 + ((b - y) / rY) ** 2
    return this.forma(m, (a, b) => d(a, b, r, ry) <= 1 && d(a, b, r - g, ry - g) > 1)
  }

  /** From corner to corner; the shape closes by itself. */
  poli(m: Material, ...p: readonly (readonly [x: number, y: number])[]): this {
    return this.forma(m, (a, b) => {
      let dentro = false
      p.forEach(([x0, y0], i) => {
        const [x1, y1] = p[(i + 1) % p.length] ?? [0, 0]
        if (y0 > b !== y1 > b && a < ((x1 - x0) * (b - y0)) / (y1 - y0) + x0) dentro = !dentro
      })
      return dentro
    })
  }

  linea(m: Material, x0: number, y0: number, x1: number, y1: number, g = 1, tono = 0): this {
    const dx = x1 - x0
    const dy = y1 - y0
    const largo2 = dx * dx + dy * dy || 1
    return this.forma(
      m,
      (a, b) => {
        const t = Math.min(1, Math.max(0, ((a - x0) * dx + (b - y0) * dy) / largo2))
        return Math.hypot(a - x0 - t * dx, b - y0 - t * dy) <= g / 2
      },
      tono,
    )
  }

  /** Single pixels: a shine, a screw, a scratch. */
  punto(m: Material, tono: number, ...p: readonly (readonly [x: number, y: number])[]): this {
    for (const [x, y] of p) this.caja(m, x, y, 1, 1, tono)
    return this
  }

  /** Cuts a hole. */
  hueco(x: number, y: number, w: number, h: number): this {
    for (let j = y; j < y + h; j++) for (let i = x; i < x + w; i++) this.px[j * this.w + i] = undefined
    return this
  }

  private tono(x: number, y: number, p: Pixel): number {
    const otra = (dx: number, dy: number) => this.en(x + dx, y + dy)?.parte !== p.parte
    let t = MEDIO + p.tono
    if (otra(0, -1)) t++
    if (otra(0, 1)) t--
    else if (otra(1, 0) && !otra(-1, 0)) t--
    const gastado = GASTADOS.includes(p.material) && (x * 7 + y * 11 + p.parte * 5) % RAYA === 0
    if (gastado && p.tono === 0) t += (x + y) & 1 ? 1 : -1
    return Math.min(4, Math.max(0, t))
  }

  /** Four bytes a pixel. What is drawn has a dark line around it. */
  rgba(): Uint8Array {
    const { w, h } = this
    const datos = new Uint8Array(w * h * 4)
    for (let y = 0; y < h; y++)
      for (let x = 0; x < w; x++) {
        const p = this.en(x, y)
        const color = p
          ? MATERIALES[p.material][this.tono(x, y, p)]
          : this.en(x - 1, y) || this.en(x + 1, y) || this.en(x, y - 1) || this.en(x, y + 1)
            ? CONTORNO
            : null
        if (color) datos.set([...color, 255], (y * w + x) * 4)
      }
    return datos
  }
}
