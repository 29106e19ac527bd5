// The picture behind the title: a panorama from the data pack, wider and higher than the frame, whose lower part
// moves as water, and layers over it that come in one after the other, drift, breathe or walk about.
import { entero, listaDe, numero, numeros, registro, texto } from '../comun/leer'
import { limitar } from '../comun/unidades'
import { blit, fundir, OPACO, type Textura } from './cuadro'
import { enteros } from './plancha'

/** Ticks of the entry animation; then everything is in its place. */
export const ENTRADA = 408

const LEJOS = 4096

/** One layer. Places are pixels of the frame, times are ticks. */
interface Capa {
  tex: string
  x: number
  y: number
  /** Blend mode of the frame. */
  modo: number
  /** It comes in at this tick of the entry and takes so long. */
  desde: number
  tarda: number
  /** It comes in grain by grain, as salt grows. */
  grano: boolean
  /** Pixels per tick to the right; it comes round again after its own width. */
  deriva: number
  /** Breathes: ticks of a breath, how much of its light goes, and where in the breath it begins (0..1). */
  late: readonly [ticks: number, fondo: number, fase: number] | null
  /** Walks so far and back again. */
  anda: readonly [dx: number, dy: number, ticks: number] | null
}

export interface DibujoArte {
  fondo: string
  /** Point of the panorama where the frame begins. */
  x: number
  y: number
  /** Row of the frame below which there is water. */
  agua: number
  /** Ticks until the panorama has its full light. */
  tarda: number
  /** Place of the prompt's text. */
  yAviso: number
  capas: Capa[]
}

function leerCapa(v: unknown): Capa | null {
  const c = registro(v)
  const [ticks, profundo, fase = 0] = numeros(c.late, -LEJOS, LEJOS)
  const [dx, dy, paseo] = numeros(c.anda, -LEJOS, LEJOS)
  return {
    tex: texto(c.tex),
    x: numero(c.x, 0, -LEJOS, LEJOS),
    y: numero(c.y, 0, -LEJOS, LEJOS),
    modo: entero(c.modo, OPACO, 0, 3),
    desde: numero(c.desde, 0, 0, ENTRADA),
    tarda: numero(c.tarda, 1, 1, ENTRADA),
    grano: c.grano === true,
    deriva: numero(c.deriva, 0, -8, 8),
    late: ticks !== undefined && profundo !== undefined && ticks >= 2 ? [ticks, profundo, fase] : null,
    anda: dx !== undefined && dy !== undefined && paseo !== undefined && paseo >= 2 ? [dx, dy, paseo] : null,
  }
}

export function leerArte(v: unknown): DibujoArte {
  const a = registro(v)
  return {
    fondo: texto(a.fondo),
    x: entero(a.x, 0, 0, LEJOS),
    y: entero(a.y, 0, 0, LEJOS),
    agua: entero(a.agua, LEJOS, 0, LEJOS),
    tarda: numero(a.tarda, 1, 1, ENTRADA),
    yAviso: entero(a.yAviso, 180, 0, 218),
    capas: listaDe(a.capas, leerCapa).slice(0, 64),
  }
}

/** Largest shift of a row of water, pixels, and the rows until it is reached. */
const OLA = { px: 2.2, filas: 70 } as const

/** Draws the part `k` of a picture's pixels, scattered over it. */
function granear(dst: Textura, src: Textura, x0: number, y0: number, k: number): void {
  for (let y = Math.max(0, -y0); y < src.h && y + y0 < dst.h; y++)
    for (let x = Math.max(0, -x0); x < src.w && x + x0 < dst.w; x++) {
      const j = (y * src.w + x) * 4
      // Neighbours have far numbers, and a column begins at its foot.
      const turno = (((x * 167 + y * 59 + x * y * 13) & 127) / 127) * 0.7 + (1 - y / src.h) * 0.3
      if (src.d[j + 3] < 128 || turno > k) continue
      const i = ((y + y0) * dst.w + x + x0) * 4
      for (let c = 0; c < 3; c++) dst.d[i + c] = src.d[j + c]
    }
}

const suave = (v: number) => v * v * (3 - 2 * v)

export class Arte {
  /** Clock of the entry animation. */
  g = 0
  /** Goes on for ever: drift, breath and waves. */
  private t = 0
  private readonly fondo: Textura | undefined
  private readonly fondo32: Uint32Array | null

  constructor(
    private readonly dibujo: DibujoArte,
    private readonly tex: ReadonlyMap<string, Textura>,
  ) {
    this.fondo = tex.get(dibujo.fondo)
    this.fondo32 = this.fondo ? enteros(this.fondo) : null
  }

  paso(): void {
    this.g++
    this.t++
  }

  /** Everything stands in its final form. */
  completar(): void {
    this.g = Math.max(this.g, ENTRADA)
  }

  /** The start prompt may show: a press would only end what still comes in. */
  get conAviso(): boolean {
    return this.g >= ENTRADA
  }
  get yAviso(): number {
    return this.dibujo.yAviso
  }

  /** Fills `dst`, in which the frame begins at (ox, oy); `dst32` are its pixels. */
  dibujar(dst: Textura, dst32: Uint32Array, ox: number, oy: number): void {
    this.panorama(dst, dst32, ox, oy)
    const { g, t } = this
    fundir(dst, suave(limitar(g / this.dibujo.tarda, 0, 1)))
    for (const c of this.dibujo.capas) {
      const tex = this.tex.get(c.tex)
      const llega = suave(limitar((g - c.desde) / c.tarda, 0, 1))
      if (!tex || llega <= 0) continue
      let luz = 128 * llega
      if (c.late) luz *= 1 - c.late[1] * (0.5 - 0.5 * Math.cos((t / c.late[0] + c.late[2]) * Math.PI * 2))
      let x = ox + c.x
      let y = oy + c.y
      if (c.anda) {
        const ciclo = (t % (2 * c.anda[2])) / c.anda[2]
        const lejos = ciclo < 1 ? ciclo : 2 - ciclo
        x += Math.round(c.anda[0] * lejos)
        y += Math.round(c.anda[1] * lejos)
      }
      if (c.grano && llega < 1) {
        granear(dst, tex, Math.round(x), y, llega)
        continue
      }
      if (!c.deriva) {
        blit(dst, tex, x, y, tex.w, tex.h, luz, luz, luz, c.modo)
        continue
      }
      x += Math.floor(t * c.deriva) % tex.w
      while (x > 0) x -= tex.w
      for (; x < dst.w; x += tex.w) blit(dst, tex, x, y, tex.w, tex.h, luz, luz, luz, c.modo)
    }
  }

  /** Copies the part that shows; each row of water is a little beside its place. */
  private panorama(dst: Textura, dst32: Uint32Array, ox: number, oy: number): void {
    const { fondo, fondo32, t } = this
    if (!fondo || !fondo32) return
    const { agua } = this.dibujo
    for (let py = 0; py < dst.h; py++) {
      const fila = py - oy
      const sy = limitar(fila + this.dibujo.y, 0, fondo.h - 1)
      const honda = limitar((fila - agua) / OLA.filas, 0, 1)
      const ola = honda
        ? Math.round(OLA.px * honda * (Math.sin(fila * 0.9 + t * 0.11) + Math.sin(fila * 0.37 - t * 0.06)))
        : 0
      const sx = this.dibujo.x - ox + ola
      let i = py * dst.w
      const ultimo = fondo.w - 1
      for (let px = 0; px < dst.w; px++, i++) {
        const x = px + sx
        dst32[i] = fondo32[sy * fondo.w + limitar(x, 0, ultimo)]
      }
    }
  }
}
