// Small pictures drawn as text: a dot is empty, `#` is ink, other signs are colours of their own.

export interface Mapa {
  w: number
  h: number
  /** One value for each pixel; 0 is empty. */
  px: Uint8Array
}

export const nuevo = (w: number, h: number): Mapa => ({ w, h, px: new Uint8Array(w * h) })

export const en = (m: Mapa, x: number, y: number): number =>
  x < 0 || y < 0 || x >= m.w || y >= m.h ? 0 : (m.px[y * m.w + x] ?? 0)

/** Rows of text as a picture. `valores` gives each sign its value; `#` is 1 without it. */
export function dibujo(filas: string[], valores: Record<string, number> = { '#': 1 }): Mapa {
  const m = nuevo(Math.max(...filas.map(f => f.length)), filas.length)
  filas.forEach((f, y) => {
    ;[...f].forEach((c, x) => {
      m.px[y * m.w + x] = valores[c] ?? 0
    })
  })
  return m
}

/** Copies a picture's ink to (X, Y), as `valor` when one is given. */
export function pegar(destino: Mapa, m: Mapa, X: number, Y: number, valor?: number): void {
  for (let y = 0; y < m.h; y++)
    for (let x = 0; x < m.w; x++) {
      const v = en(m, x, y)
      if (!v) continue
      if (X + x >= destino.w || Y + y >= destino.h) throw new Error('the drawing leaves its picture')
      destino.px[(Y + y) * destino.w + X + x] = valor ?? v
    }
}

/**
 * A sheet of glyphs: a line with the characters, then rows in which each glyph stands in its own column,
 * one blank apart. Several such blocks follow one another after an empty line.
 */
export function hoja(texto: string): Map<string, Mapa> {
  const glifos = new Map<string, Mapa>()
  for (const bloque of texto.trim().split(/\n\s*\n/)) {
    const [cabeza = '', ...filas] = bloque.split('\n').map(l => l.trim())
    const columnas = filas.map(f => f.split(/ +/))
    cabeza.split(/ +/).forEach((c, n) => {
      const g = columnas.map(f => f[n] ?? '')
      if (g.some(f => f.length !== g[0]?.length || !f)) throw new Error(`uneven drawing of ${c}`)
      if (glifos.has(c)) throw new Error(`${c} is drawn twice`)
      glifos.set(c, dibujo(g))
    })
  }
  return glifos
}
