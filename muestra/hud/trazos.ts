// Large letters as strokes in a square of 1, corner to corner; cut corners, as bent glass tubes have.

export type Punto = readonly [x: number, y: number]
export type Trazo = readonly Punto[]

/** `x,y x,y …`, one stroke after the other between bars. */
const trazos = (texto: string): readonly Trazo[] =>
  texto.split('|').map(t =>
    t
      .trim()
      .split(' ')
      .map((p): Punto => {
        const [x = 0, y = 0] = p.split(',').map(Number)
        return [x, y]
      }),
  )

export const TRAZOS: Record<string, readonly Trazo[]> = {
  A: trazos('0,1 0,0.3 0.5,0 1,0.3 1,1 | 0,0.62 1,0.62'),
  Á: trazos('0,1 0,0.3 0.5,0 1,0.3 1,1 | 0,0.62 1,0.62 | 0.45,-0.14 0.75,-0.32'),
  C: trazos('1,0.2 0.75,0 0.25,0 0,0.2 0,0.8 0.25,1 0.75,1 1,0.8'),
  D: trazos('0,0 0.7,0 1,0.25 1,0.75 0.7,1 0,1 0,0'),
  E: trazos('1,0 0,0 0,1 1,1 | 0,0.5 0.75,0.5'),
  F: trazos('1,0 0,0 0,1 | 0,0.5 0.75,0.5'),
  G: trazos('1,0.2 0.75,0 0.25,0 0,0.2 0,0.8 0.25,1 0.75,1 1,0.8 1,0.5 0.55,0.5'),
  I: trazos('0.5,0 0.5,1'),
  L: trazos('0,0 0,1 1,1'),
  M: trazos('0,1 0,0 0.5,0.5 1,0 1,1'),
  N: trazos('0,1 0,0 1,1 1,0'),
  O: trazos('0.25,0 0.75,0 1,0.2 1,0.8 0.75,1 0.25,1 0,0.8 0,0.2 0.25,0'),
  P: trazos('0,1 0,0 0.75,0 1,0.2 1,0.35 0.75,0.55 0,0.55'),
  R: trazos('0,1 0,0 0.75,0 1,0.2 0.75,0.5 0,0.5 | 0.5,0.5 1,1'),
  S: trazos('1,0.2 0.75,0 0.25,0 0,0.2 0,0.3 0.25,0.5 0.75,0.5 1,0.7 1,0.8 0.75,1 0.25,1 0,0.8'),
  T: trazos('0,0 1,0 | 0.5,0 0.5,1'),
  V: trazos('0,0 0.5,1 1,0'),
}
