/*
 * Tests the scene gallery, the reading of song files and the song player against a false pack.
 * `archivos` holds what `fetch` can find and `pedidos` what was asked for; both are emptied before
 * each test, then filled by `pelicula` or `discos`. Songs are built byte by byte with `sgq`, and
 * the false sound of `sonar` lets a test decide when a load ends, so that choices can overlap in a
 * known order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { servirArchivos } from '../comun/paquete_falso'
import { idioma } from '../idioma'
import { cancionesSgq, Galeria, Reproductor, type SonidoReproductor } from '.'

/** The pack's files by their address. */
let archivos: Record<string, unknown> = {}
const pedidos: string[] = []

beforeEach(() => {
  archivos = {}
  // Emptied in place, since the false `fetch` gets this same array.
  pedidos.length = 0
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('fetch', servirArchivos(archivos, pedidos))
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// ---------------------------------------------------------------- scenes

const LUGARES = {
  escenarios: [
    { id: 's01', nombre: 'Salt works (cinemática)' },
    { id: 's02', nombre: 'Pump house' },
  ],
}

/**
 * Covers the odd cases: demos out of order, an entry without an id, a placed film that the film
 * index lacks (`no`) and one in that index that nobody has placed (`z`).
 */
function pelicula(): void {
  archivos['assets/niveles/indice.json'] = LUGARES
  archivos['assets/extras/galeria.json'] = {
    videos: [
      { id: 'b', tras: 1, st: 's02' },
      { id: 'a', tras: 1 },
      { id: 'no', tras: 1 },
    ],
  }
  archivos['assets/demos/indice.json'] = {
    demos: [
      { id: 12, stages: ['s02r'], disco: 2, duracion: 59.4, primer_subtitulo: 'Who\n is  there?' },
      { id: 1, contexto: 's01', duracion: 61 },
      { nada: true },
    ],
  }
  archivos['assets/demos/movie/indice.json'] = {
    videos: [{ id: 'z' }, { id: 'a' }, { id: 'b', primer_subtitulo: 'Water' }],
  }
}

test('scenes and films stand in story order, each once', async () => {
  pelicula()
  const g = new Galeria({ jugar: async () => {} })
  await g.cargar()
  // Both placed films follow scene 1 in the order of their list, `no` is dropped and `z` goes to
  // the end. The line break and double space in the first words become single spaces.
  expect(g.items.map(p => [p.n, p.id, g.nombre(p), g.linea(p)])).toEqual([
    [1, 1, 'Salt works', ''],
    [2, 'b', 'VIDEO · Pump house', 'Water'],
    [3, 'a', 'VIDEO · ', ''],
    [4, 12, 'Pump house (disco 2)', 'Who is there?'],
    [5, 'z', 'VIDEO · ', ''],
  ])
  // Only requests from here on count. With English or Japanese as the text language,
  // `cargarTextos` returns before it reads any subtitles.
  pedidos.length = 0
  await g.cargarTextos()
  expect(pedidos.filter(u => u.includes('/demos/'))).toEqual([])
})

test('first words come in the language that he reads, where the pack has them', async () => {
  pelicula()
  // The first subtitle has no `texto`, so the line has to come from the second.
  archivos['assets/idiomas/es/demos/12.json'] = { subtitulos: [{ tj: 'x' }, { texto: '¿Quién\nanda ahí?' }] }
  archivos['assets/idiomas/es/demos/movie/b.json'] = { sub: [[0, 1, 'Agua']] }
  vi.spyOn(idioma, 'texto', 'get').mockReturnValue('es')
  const g = new Galeria({ jugar: async () => {} })
  await g.cargar()
  await g.cargarTextos()
  expect(g.items.map(p => g.linea(p))).toEqual(['', 'Agua', '', '¿Quién anda ahí?', ''])
  const textos = g.entradasVR().map(e => (typeof e.texto === 'string' ? e.texto : e.texto()))
  // Three entries, for going back, text and voices, stand before the pieces, so index 4 is the
  // second piece. Accents and the opening question mark are gone.
  expect(textos[4]).toBe('2 VIDEO PUMP HOUSE - AGUA')
  expect(textos[6]).toBe('4 PUMP HOUSE - QUIEN ANDA AHI?')
})

test('he can leave while its first words are still on their way', async () => {
  pelicula()
  vi.spyOn(idioma, 'texto', 'get').mockReturnValue('es')
  const g = new Galeria({ jugar: async () => {} })
  await g.cargar()
  vi.spyOn(g.lista, 'abrir').mockImplementation(() => {})
  // Never answers. `abrir` must therefore end through `salir` alone, without waiting for the
  // translation.
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  const fin = g.abrir()
  g.salir()
  await fin
  expect(g.activa).toBe(false)
})

test('a pack without scenes has an empty gallery; one plays at a time, and a failure ends it', async () => {
  const vacia = new Galeria({ jugar: async () => {} })
  expect(await vacia.cargar()).toEqual([])
  pelicula()
  let fallar = () => {}
  // Stays pending until `fallar` is called, which keeps the first piece playing while the second
  // is asked for.
  const jugar = vi.fn(() => new Promise<void>((_, no) => (fallar = () => no(new Error('broken')))))
  const g = new Galeria({ jugar })
  await g.cargar()
  const primera = g.ver(0)
  // Returns at once, because `jugando` is already set; `jugar` isn't called again.
  await g.ver(3)
  expect(jugar).toHaveBeenCalledTimes(1)
  fallar()
  await primera
  expect(g.jugando).toBeNull()
})

// ---------------------------------------------------------------- songs

/** A song file: one list of tracks a song, null for an empty slot; the same text is the same music. */
function sgq(...canciones: (string | null)[][]): Uint8Array {
  // 64 bytes of header, then 52 for each song: 13 track offsets of 4 bytes.
  const bytes = [...new Uint8Array(64 + canciones.length * 52)]
  // Writes a 24-bit number, low byte first, over three bytes that are there already.
  const u = (a: number, v: number) => bytes.splice(a, 3, v & 0xff, (v >> 8) & 0xff, v >> 16)
  canciones.forEach((pistas, n) => {
    const a = 64 + n * 52
    u((n + 1) * 4, a)
    pistas.forEach((p, k) => {
      if (p === null) return
      // The track is added at the present end of the file, so its offset is the length before the
      // push. Tracks that aren't given keep offset 0, which means empty.
      u(a + 4 * k, bytes.length)
      bytes.push(...new TextEncoder().encode(p))
    })
  })
  return Uint8Array.from(bytes)
}

test('songs are known again in another file; broken ones are left out', () => {
  const [a, b] = cancionesSgq(sgq(['alarm'], ['calm', 'bass']))
  const [c, d] = cancionesSgq(sgq(['other'], ['calm', 'bass']))
  expect([a.n, b.n, c.n, d.n]).toEqual([1, 2, 1, 2])
  expect(d.firma).toBe(b.firma)
  expect(new Set([a.firma, b.firma, c.firma]).size).toBe(3)
  // A song whose tracks are all empty is left out, but the next one keeps its number 2.
  expect(cancionesSgq(sgq([null], ['calm'])).map(x => x.n)).toEqual([2])
  const rota = sgq(['calm'], ['alarm'])
  // The high byte of the first song's first track offset: it now points far beyond the end of the
  // file, and only that song is dropped.
  rota[64 + 2] = 0xff
  expect(cancionesSgq(rota).map(x => x.n)).toEqual([2])
  expect(cancionesSgq(Uint8Array.of(1, 2, 3))).toEqual([])
})

/**
 * The music "c" is in all three files that exist, while `zz` names a file that isn't there and
 * `mudo` names none.
 */
function discos(): void {
  archivos['assets/niveles/indice.json'] = LUGARES
  archivos['assets/extras/galeria.json'] = {
    bancos_de: { 'uno:3': 's02' },
    disco: [{ nombre: 'Bonus', sgq: 'extra_1', bancos: ['b1'], qtn: 'q' }],
  }
  archivos['assets/sonido/escenarios.json'] = {
    zz: { sgq: 'tres', canciones: [1, 1] },
    s02: { sgq: 'dos', canciones: [1, 2] },
    s01: { sgq: 'uno', canciones: [1, 2] },
    mudo: {},
  }
  archivos['assets/sonido/sgq/uno.sgq'] = sgq(['a'], ['b'], ['c'])
  archivos['assets/sonido/sgq/dos.sgq'] = sgq(['d'], ['c'])
  archivos['assets/vr/disco/sonido/extra_1.sgq'] = sgq(['e'], ['c'])
}

/** A sound whose loads end when the test says so. */
function sonar() {
  const cargas: (() => void)[] = []
  const oido: (string | number)[] = []
  const codigos: number[] = []
  const sonido: SonidoReproductor = {
    tabla: null,
    escenario: null,
    // The table appears only after a turn, so a player that reads it without waiting finds null.
    async iniciar() {
      await Promise.resolve()
      this.tabla ??= {}
    },
    cargarEscenario(st) {
      this.escenario = st
      // The place is heard when its load ends, not when it is asked for.
      return new Promise(r => {
        cargas.push(() => {
          oido.push(st)
          r()
        })
      })
    },
    cancion: n => void (n && oido.push(n)),
    codigo: c => void codigos.push(c),
  }
  return { sonido, cargas, oido, codigos }
}

test('each song stands once, under the first place that has it', async () => {
  discos()
  const r = new Reproductor({})
  await r.cargar()
  // "c" stands only as song 3 of `uno`, under the place that `bancos_de` gives it; its copies in
  // `dos` and `extra_1` are left out.
  expect(r.temas.map(t => [t.i, t.sgq, t.n, t.st, r.nombre(t)])).toEqual([
    [1, 'uno', 1, 's01', 'Salt works · TEMA DEL LUGAR'],
    [2, 'uno', 2, 's01', 'Salt works · ALERTA'],
    [3, 'uno', 3, 's02', 'Pump house · TEMA 3'],
    [4, 'dos', 1, 's02', 'Pump house · TEMA DEL LUGAR'],
    [5, 'extra', 1, 'disco:extra_1:b1', 'Bonus · TEMA 1'],
  ])
  expect(r.temas[4].tabla).toEqual({
    bancos: ['../../vr/disco/sonido/b1'],
    sgq: '../../vr/disco/sonido/extra_1',
    qtn: '../../vr/disco/sonido/q',
    canciones: [1, 1],
  })
})

test('only the last choice is heard, with its instruments', async () => {
  discos()
  const { sonido, cargas, oido } = sonar()
  const r = new Reproductor({ sonido })
  await r.cargar()
  const pendientes = [r.tocar(0)]
  await vi.waitFor(() => expect(cargas).toHaveLength(1))
  // The same place: its set is still on its way, and ends by starting the normal song.
  pendientes.push(r.tocar(1))
  // Gives the second choice a full turn to go wrong: neither song may sound while the set is
  // loading.
  await new Promise(f => setTimeout(f))
  expect(oido).toEqual([])
  cargas[0]()
  await Promise.all(pendientes)
  // One load served both choices, and song 1 was never started.
  expect(oido).toEqual(['s01', 2])

  const disco = r.tocar(4)
  await vi.waitFor(() => expect(cargas).toHaveLength(2))
  // The disc's place has to be in the sound's table before its load ends.
  expect(sonido.tabla?.['disco:extra_1:b1']?.canciones).toEqual([1, 1])
  cargas[1]()
  await disco
  expect(oido.slice(2)).toEqual(['disco:extra_1:b1', 1])
  // From the last song it goes round to the first.
  const vuelta = r.siguiente()
  expect(r.actual).toBe(0)
  // No load is finished after this, so `vuelta` has to settle without one and nothing more may be
  // heard.
  r.parar()
  await vuelta
  expect(oido).toHaveLength(4)
})

test('whoever leaves while it is paused hears the rest of the game', async () => {
  discos()
  const { sonido, cargas, codigos } = sonar()
  const r = new Reproductor({ sonido })
  await r.cargar()
  const suena = r.tocar(0)
  await vi.waitFor(() => expect(cargas).toHaveLength(1))
  cargas[0]()
  await suena
  r.pausa()
  // Another song is chosen, but doesn't sound yet.
  void r.tocar(3)
  // The pause belongs to the first song, and choosing another must not make the player forget it:
  // the final code is still expected.
  r.parar()
  expect(codigos.at(-1)).toBe(0x01ffff02)
})
