/*
 * Plays whole chains against a real Demo with faked files and a timer in place of the game loop,
 * and then reads the chain file in its damaged and missing forms. Each run notes which scenes
 * became active, whether the player was ever free in between and what was left behind. Warnings
 * are caught, so that a scene passed over can be checked by its message.
 */
import { Scene } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ponerPagina } from '../comun/pagina_falsa'
import { type Archivos, servirArchivos } from '../comun/paquete_falso'
import { leerCadenas, type OpcionesPasos, reproducirPasos } from './cadenas'
import type { PasoCadena } from './datos'
import { Demo } from './demo'
import { archivosDe, cuerpo } from './maqueta'

let avisos: unknown[][]
beforeEach(() => {
  avisos = []
  ponerPagina()
  vi.spyOn(console, 'warn').mockImplementation((...a) => void avisos.push(a))
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

const DOS = { ...archivosDe(1, 3), ...archivosDe(2, 3), ...archivosDe(3, 3) }

/** Plays the chain, cutting scene `corta`; tells which scenes were seen, and where each was drawn. */
async function jugar(pasos: PasoCadena[], op: OpcionesPasos = {}, corta = 0, archivos: Archivos = DOS) {
  vi.stubGlobal('fetch', servirArchivos(archivos))
  const anfitriona = new Scene()
  const demo = new Demo({ scene: anfitriona, cargar: async () => cuerpo(1) })
  demo._armarUI = () => {}
  const vistas: string[] = []
  // Counts the ticks at which the player wasn't busy. It has to stay 0, or the game could take
  // over between two scenes.
  let libre = 0
  const reloj = setInterval(() => {
    if (!demo.ocupada) libre++
    if (!demo.activa) return
    // "aquí" marks a scene drawn in the host's own Scene rather than in another one.
    const vista = `${demo.sector}${demo.escena === anfitriona ? ' aquí' : ''}`
    if (vistas.at(-1) !== vista) vistas.push(vista)
    if (demo.sector === corta) demo.saltear()
    // Nothing else moves the scene on: without these steps the awaited chain would never end.
    demo.update(0.05)
  }, 1)
  const fin = await reproducirPasos(demo, pasos, op)
  clearInterval(reloj)
  return { ...fin, vistas, libre, queda: [demo.estado, demo.ocupada, anfitriona.children.length] }
}
/**
 * The state after every chain: idle, not busy and nothing left in the host's scene.
 */
const VACIA = ['vacia', false, 0]

test('scenes play in a row; a cut one ends alone, a missing one is passed over', async () => {
  const r = await jugar([{ demo: 1 }, { demo: 9 }, { demo: 2, st: 'b' }, {}, { demo: 3 }], {}, 2)
  // Scene 2 is cut and the only one counted; 9 has no file and leaves a warning; the empty step is
  // skipped in silence. With no enEscena given, the stage 'b' takes scene 2 away from the host's.
  expect(r).toEqual({ salteadas: 1, vistas: ['1 aquí', '2', '3 aquí'], libre: 0, queda: VACIA })
  expect(avisos).toEqual([['demo', 9, 'demo 9: demo.json 404']])
  expect(await jugar([])).toMatchObject({ salteadas: 0, queda: VACIA })
})

test('where a scene is drawn is for the host to say; calls go to whoever can ring', async () => {
  const oido: unknown[] = []
  const pasos = [
    { st: 'a', demo: 1 },
    { radio: 300, demo: 2 },
    { st: 'b', demo: 3 },
  ]
  const op: OpcionesPasos = {
    enEscena: st => st === 'a',
    alPaso: p => oido.push(p.demo),
    alRadio: async f => {
      oido.push(`radio ${f}`)
      // Even then the player isn't left busy.
      throw new Error('no radio')
    },
  }
  expect(await jugar(pasos, op)).toMatchObject({ vistas: ['1 aquí', '3'], libre: 0, queda: VACIA })
  // A step with a call never reaches its scene, so 2 is missing here, and the call that failed
  // doesn't keep 3 from playing.
  expect(oido).toEqual([1, 'radio 300', 3])
  expect(await jugar(pasos, { enEscena: op.enEscena })).toMatchObject({ vistas: ['1 aquí', '3'] })
})

test('a damaged chain file keeps what can be read', () => {
  const c = leerCadenas({
    entrada_cadena: { puente: { pasos: [{ demo: 4 }, 'x', { st: '../b' }], destino: '../a' }, b: null },
    partida_nueva: 7,
    salidas: { a: [{ zona: 3, via: 'puente', pasos: [{ demo: 5, t: -2 }] }, { zona: 4 }], c: {} },
  })
  expect(c.entrada_cadena.get('puente')).toMatchObject({ pasos: [{ demo: 4 }], destino: undefined })
  expect(c.partida_nueva.pasos).toEqual([])
  expect(c.salidas.get('a')).toMatchObject([{ zona: 3, via: 'puente', pasos: [{ demo: 5, t: 0 }] }])
})

test('the chain file is read once, and a failure is remembered', async () => {
  // The promise is kept in a module variable, so a fresh copy of the module is needed to see a
  // first read.
  vi.resetModules()
  const { cargarCadenas } = await import('./cadenas')
  const pedidos: string[] = []
  vi.stubGlobal('fetch', servirArchivos({}, pedidos))
  // The second call's base plays no part: it gets the first call's promise, and no second request
  // goes out.
  expect([await cargarCadenas('x/'), await cargarCadenas()]).toEqual([null, null])
  expect(pedidos).toEqual(['x/demos/cadenas.json'])
})
