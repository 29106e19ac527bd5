// What a campaign costs: an entry's dry run, a saved record, and the clock that runs in every frame.
import { sesionDe } from '../muestra/partida'
import { nueva } from '../muestra/partida/nueva'
import { leerSesion, Partida } from '../visor/partida'

const base = new URL('http://pack/')

export async function medir(): Promise<Record<string, number | string>> {
  const larga = {
    st: 'larga',
    main: Array.from({ length: 10_000 }, (_, n) => ({ eval: [{ var: '$w:G0200' }, n, { op: 20 }] })),
  }
  const archivos: Record<string, unknown> = { nueva: nueva(), salina: sesionDe('salina'), larga }
  // Takes the place of the network: the path without its slash and its .json ending is the key, so
  // /salina.json answers the entry salina. A name that isn't in the table answers null as JSON.
  globalThis.fetch = async url => {
    const { pathname } = new URL(String(url), base)
    return Response.json(archivos[pathname.slice(1, -5)] ?? null)
  }
  const p = await Partida.nueva(2, { base: '/', autoGuardar: false })

  /** Milliseconds of one entry, its files already there. */
  const entrada = async (st: string) => {
    const entrar = async (n: number) => {
      for (let i = 0; i < n; i++) {
        p.alPedirCarga(st, { n: [] })
        await p.alEntrarEscenario(st)
      }
    }
    // Fifty entries go untimed, so that loading the file and compiling stay out of the average
    // over the next 200.
    await entrar(50)
    const t = performance.now()
    await entrar(200)
    return (performance.now() - t) / 200
  }
  const corta = await entrada('salina')
  const muchas = await entrada('larga')
  // A hundred hours at 60 frames a second, which is 21,600,000 frames. The same entry is then
  // timed again, to show whether its cost grows with the time played.
  p.frames = 100 * 3600 * 60
  const tarde = await entrada('salina')
  if (!leerSesion(archivos.salina)) throw new Error('no session file')

  const cuadros = (n: number) => {
    for (let i = 0; i < n; i++) p.tick(1 / 90)
  }
  // Warms up the clock before the heap is read, so that what compiling allocates isn't charged to
  // the frames.
  cuadros(1e5)
  const n = 2e6
  const memoria = process.memoryUsage().heapUsed
  const t = performance.now()
  cuadros(n)
  // Milliseconds times a million are nanoseconds, here shared out over two million frames.
  const ns = ((performance.now() - t) * 1e6) / n
  return {
    'stage entry with its dry run (ms)': corta,
    'the same with an entry script of 10,000 statements (ms)': muchas,
    'the same after 100 hours of play (ratio, near 1)': tarde / corta,
    'saved record at the start (bytes)': JSON.stringify(p.datos()).length,
    'clock of one frame (ns)': ns,
    'heap that a frame of the clock leaves behind (bytes, near 0)': Math.max(
      0,
      (process.memoryUsage().heapUsed - memoria) / n,
    ),
  }
}
