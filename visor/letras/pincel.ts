/** A new canvas by its drawing context. Small pictures, drawn pixel by pixel: the processor is faster at them. */
export function pincelDe(w: number, h: number): CanvasRenderingContext2D {
  const lienzo = Object.assign(document.createElement('canvas'), { width: w, height: h })
  const x = lienzo.getContext('2d', { willReadFrequently: true })
  if (!x) throw new Error('no 2D canvas')
  return x
}
