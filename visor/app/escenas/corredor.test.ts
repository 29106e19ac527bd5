/*
 * Runs chains through a real `Demo` on a faked page with faked files, and compares one shared
 * diary with the order expected. Things put away write `-name` and come back as `+name`, the timer
 * writes `ve` with a scene's number when it comes up, and the context's callbacks write radio
 * calls and the end. The same timer steps the demo, so scenes advance only while it runs.
 */
import { Scene } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ponerPagina } from '../../comun/pagina_falsa'
import { servirArchivos } from '../../comun/paquete_falso'
import { Demo, type PasoCadena } from '../../demo'
import { archivosDe, cuerpo } from '../../demo/maqueta'
import { type Apartar, Corredor } from './corredor'

let diario: string[]
let reloj: ReturnType<typeof setInterval>
let demo: Demo
let corredor: Corredor

/**
 * The return is written before the error is thrown, so the diary shows a failing part was tried
 * and the parts after it must still follow.
 */
const cosa =
  (nombre: string, falla = false): Apartar =>
  () => {
    diario.push(`-${nombre}`)
    return () => {
      diario.push(`+${nombre}`)
      if (falla) throw new Error(nombre)
    }
  }

beforeEach(() => {
  diario = []
  ponerPagina()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Scenes 1, 2 and 7 have files. Number 9 has none: it never appears as `ve 9`, yet is named at
  // the end.
  vi.stubGlobal('fetch', servirArchivos({ ...archivosDe(1, 3), ...archivosDe(2, 3), ...archivosDe(7, 9000) }))
  demo = new Demo({ scene: new Scene(), cargar: async () => cuerpo(1) })
  demo._armarUI = () => {}
  corredor = new Corredor({
    demo,
    apartar: [cosa('luz'), cosa('hud', true), cosa('velo')],
    radio: async p => void diario.push(`radio ${p.radio}`),
    colgar() {},
    terminadas: pasos => diario.push(`fin ${pasos.map(p => p.demo ?? 'r').join(' ')}`),
  })
  // Remembers the scene written last, so one that runs for many ticks is written once.
  let vista = 0
  reloj = setInterval(() => {
    if (demo.activa && demo.sector && demo.sector !== vista) diario.push(`ve ${(vista = demo.sector)}`)
    demo.update(0.05)
  }, 1)
})
afterEach(() => {
  clearInterval(reloj)
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

const VUELVE = ['+velo', '+hud', '+luz']
const APARTA = ['-luz', '-hud', '-velo']

test('the game comes back in the opposite order, though a scene and a part of the game fail', async () => {
  await corredor.correr([{ demo: 1 }, { demo: 9 }, { radio: 30 }, { demo: 2 }])
  expect(diario).toEqual([...APARTA, 've 1', 'radio 30', 've 2', ...VUELVE, 'fin 1 9 r 2'])
  expect([corredor.activo, demo.ocupada]).toEqual([false, false])
})

test('what could not be put away whole comes back as far as it had gone', async () => {
  // The second entry throws, so only the way back for `luz` has been collected: `velo` is never
  // put away, scene 1 isn't played, and the end is still told.
  const rota = new Corredor({
    demo,
    apartar: [
      cosa('luz'),
      () => {
        throw new Error('no panel')
      },
      cosa('velo'),
    ],
    colgar() {},
    radio: async () => {},
    terminadas: () => diario.push('fin'),
  })
  await rota.correr([{ demo: 1 }])
  expect(diario).toEqual(['-luz', '+luz', 'fin'])
})

test('a second chain beside the first plays nothing, but its script goes on', async () => {
  const primera = corredor.correr([{ demo: 1 }])
  // The first call has set `activo` before it returned its promise, so this one skips playing and
  // reports its end at once.
  await corredor.correr([{ demo: 2 }])
  expect(diario.at(-1)).toBe('fin 2')
  await primera
  await corredor.correr([{ demo: 2 }], { galeria: true })
  await corredor.correr([])
  expect(diario.filter(d => /^(ve |fin)/.test(d))).toEqual(['fin 2', 've 1', 'fin 1', 've 2', 'fin '])
})

test.each([
  ['while it loads', 0],
  ['while it runs', 3],
])('a stage that goes away ends its chain %s', async (_, espera) => {
  const pasos: PasoCadena[] = [{ demo: 7 }, { demo: 2 }]
  const cadena = corredor.correr(pasos)
  if (espera) await vi.waitFor(() => expect(demo.activa).toBe(true))
  // With 0 this comes straight after the start, otherwise once the demo is active. Either way
  // scene 2 isn't played, though the end names both.
  corredor.parar()
  await cadena
  expect(diario.filter(d => d !== 've 7')).toEqual([...APARTA, ...VUELVE, 'fin 7 2'])
  expect(demo.ocupada).toBe(false)
})
