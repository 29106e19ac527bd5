// What benchmarks of the rules share: a clock, and a stage that is full of walls.
import { pared, suelo, zqc } from '../../visor/juego/maqueta'

/** Mean of a call, ms. Some calls before are for the compiler. */
export function media(n: number, fn: (i: number) => void): number {
  for (let i = 0; i < n / 8; i++) fn(i)
  const t = performance.now()
  for (let i = 0; i < n; i++) fn(i)
  return (performance.now() - t) / n
}

/** 600 short walls on 60 × 60 m. */
export const muros = () =>
  Array.from({ length: 600 }, (_, i) => {
    const [x, z] = [(i % 30) * 2, Math.floor(i / 30) * 3]
    return i % 2 ? pared(x, z, x + 0.8, z) : pared(x, z, x, z + 0.8)
  })

/** The same with its floor, in a hundred pieces. */
export const patio = () =>
  zqc({
    paredes: muros(),
    pisos: Array.from({ length: 100 }, (_, i) => {
      const [x, z] = [(i % 10) * 6, Math.floor(i / 10) * 6]
      return suelo(x, z, x + 6, z + 6)
    }),
  })
