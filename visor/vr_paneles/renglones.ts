// What is being said, written on the canvas of a panel.

const LETRA = '"Trebuchet MS", Verdana, Arial, sans-serif'

/** Pixels of the canvas. */
export interface Renglones {
  letra: number
  /** From one row to the next. */
  entre: number
  borde: number
  /** Middle of the rows, and where the first one's middle or baseline is. */
  x: number
  y: number
  base?: 'middle' | 'alphabetic'
  ancho?: number
}

export function escribirRenglones(c: CanvasRenderingContext2D, filas: readonly string[], r: Renglones): void {
  c.font = `${r.letra}px ${LETRA}`
  c.textAlign = 'center'
  c.textBaseline = r.base ?? 'middle'
  c.lineJoin = 'round'
  c.lineWidth = r.borde
  c.strokeStyle = '#000'
  c.fillStyle = '#e8e8e8'
  for (const [i, t] of filas.entries()) {
    const y = r.y + i * r.entre
    c.strokeText(t, r.x, y, r.ancho)
    c.fillText(t, r.x, y, r.ancho)
  }
}

/** Sharp letters: as many times their size as fits, and in no case smaller. */
export const vecesQueCabe = ({ width, height }: HTMLCanvasElement, w: number, h: number): number =>
  Math.max(1, Math.floor(Math.min(w / width, h / height)))
