// What the level script costs in a frame, and what one access to a script variable costs.
import { GuionVivo } from '../visor/guion_vivo'
import { VarsZSL } from '../visor/vocast_zsl'

const ZONAS = 200
const ATADURAS = 200
const ACTORES = 20

/** Zones of 2 m in a grid, half of them one above the other, so that everybody stands in some. */
function documento(sentencias: number): unknown {
  // Boxes are 2500 wide on a grid of 2000, so neighbours overlap by 500. The row repeats after
  // 100: i = 13 and i = 113 both start at x = 6000, z = 2000.
  const caja = (i: number) => {
    const x = (i % 10) * 2000
    const z = Math.floor((i % 100) / 10) * 2000
    return [
      [
        [x, 0, z],
        [x + 2500, 2500, z + 2500],
      ],
    ]
  }
  // Filler for procedures that main doesn't call. 1000 statements make 10 procedures and 50,000
  // make 500, while zones and bindings stay the same; a frame should therefore cost alike with
  // both.
  const relleno = { cmd: 'print', args: [1, 2, 3] }
  return {
    zonas: Object.fromEntries(Array.from({ length: ZONAS }, (_, i) => [String(1000 + i), caja(i)])),
    main: Array.from({ length: ATADURAS }, (_, i) => ({
      cmd: 'trap',
      args: [
        { id: 1000 + i },
        { id: 0 },
        { id: 0x0dd2 },
        { bloque: [{ eval: [{ var: '$w:G0100' }, i, { op: 20 }] }] },
      ],
    })),
    procs: Object.fromEntries(
      Array.from({ length: sentencias / 100 }, (_, i) => [
        i.toString(16).padStart(4, '0'),
        Array.from({ length: 100 }, () => relleno),
      ]),
    ),
  }
}

/** Milliseconds for one 30 Hz frame in which everybody walks. */
async function cuadro(sentencias: number, actores: number): Promise<number> {
  const doc = documento(sentencias)
  const g = new GuionVivo({ cargarJSON: async () => doc })
  await g.cargarEscenario('medida')
  const pos = { x: 0, y: 0, z: 0 }
  // The player holds the very object pos, so correr moves him by writing pos.x and needn't build a
  // new state for each frame.
  const orvek = { pos, dir: 0, estado: 0, botones: 0, primeraPersona: false }
  const otros = Array.from({ length: actores }, (_, i) => ({ nombre: 5000 + i, pos: { x: i, y: 0, z: i } }))
  // The player goes 1 m a second along x, the others 0.03 m a frame along z. Both wrap at 20 m,
  // the width of the grid, so they keep entering and leaving zones.
  const correr = (n: number) => {
    for (let i = 0; i < n; i++) {
      pos.x = (i / 30) % 20
      for (const o of otros) o.pos.z = (o.pos.z + 0.03) % 20
      g.actualizar(1 / 30, orvek, otros)
    }
  }
  // Untimed: 100 seconds of script, five laps for the player, let the compiler settle first.
  correr(3000)
  const cuadros = 6000
  const t = performance.now()
  correr(cuadros)
  return (performance.now() - t) / cuadros
}

function variable(): number {
  const vars = new VarsZSL()
  const nombres = ['$w:L000a', '$f:G0001.3', '$i:G0010', '$s:L000c']
  // The mask takes the four names in turn, so the result is a mean over four kinds of name. Each
  // turn is one write and one read.
  const correr = (n: number) => {
    let suma = 0
    for (let i = 0; i < n; i++) {
      const nombre = nombres[i & 3]
      vars.set(nombre, i)
      suma += vars.get(nombre)
    }
    return suma
  }
  correr(1e5)
  const n = 2e6
  const t = performance.now()
  correr(n)
  // Milliseconds to nanoseconds, over two accesses a turn: 200 ms for 2e6 turns would be 50 ns.
  return ((performance.now() - t) * 1e6) / (2 * n)
}

export async function medir(): Promise<Record<string, number | string>> {
  // Measured first because both ratios below divide by it.
  const normal = await cuadro(1000, ACTORES)
  const r = (v: number, decimales: number) => Number(v.toFixed(decimales))
  return {
    'script frame, 200 zones, 200 bindings, 20 actors (ms, at most 0.2)': r(normal, 4),
    'the same with a script 50 times as long (ratio, near 1)': r((await cuadro(50_000, ACTORES)) / normal, 2),
    'the same with half the actors (ratio, near 0.5)': r((await cuadro(1000, ACTORES / 2)) / normal, 2),
    'access to a script variable (ns)': r(variable(), 1),
  }
}
