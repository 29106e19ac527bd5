/** A new canvas by its drawing context. */
export function pincelDe(w: number, h: number): CanvasRenderingContext2D {
  const x = Object.assign(document.createElement('canvas'), { width: w, height: h }).getContext('2d')
  if (!x) throw new Error('no 2D canvas')
  return x
}
