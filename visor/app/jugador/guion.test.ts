import { Group, PerspectiveCamera, Scene } from 'three'
import { beforeEach, describe, expect, test, vi } from 'vitest'

vi.mock('../escena_base', () => {
  const rig = new Group()
  const R = { xr: { isPresenting: false, getSession: () => null }, setAnimationLoop: () => {} }
  return {
    scene: new Scene(),
    mundo: new Group(),
    rig,
    cam: new PerspectiveCamera(),
    R,
    enVR: () => false,
    ALTURA_OJOS: 1.6,
  }
})
vi.mock('../bucle', () => ({ PASOS: { guion: [], reglas: [] } }))
vi.mock('../../anim', async original => {
  const largo = (cuadros: number, sube: number) => ({
    n: 7,
    cuadros,
    rot: [],
    altura: Array.from({ length: cuadros }, (_, f) => 940 + (sube * f) / (cuadros - 1)),
    paso: Array.from({ length: cuadros }, () => [0, 10]).flat(),
    ciclo: false,
  })
  const conjuntos: Record<string, unknown> = {
    orvek: { huesos: 0, clips: { 'anim 7': largo(30, 0), 'anim 106': largo(60, 3000) } },
    orvek_00ab: { huesos: 0, clips: { suyo: largo(90, 0) } },
  }
  return {
    ...(await original<typeof import('../../anim')>()),
    cargarAnims: async (n: string) => {
      if (!conjuntos[n]) throw new Error(n)
      return conjuntos[n]
    },
  }
})

import { CamaraJuego } from '../../camara_juego'
import type { Actor } from '../../comun/tipos_nivel'
import { rig } from '../escena_base'
import { E } from '../estado'
import { leerHornos } from '../hornos'
import { componentes } from '../orden'
import { actualizarOrvekGuion, cortarMotionOrvek, mensajeOrvek, ponerKeshOrvek } from './guion'

const M = { STOP: 0x5e8b, POSITION: 0x62b6, MOVE2: 0x89cb, STANCE: 0x3238, MOTION: 0x937a, RUN_MOVE: 0x70fb }
const decir = (que: keyof typeof M, ...v: number[]) => mensajeOrvek([M[que], ...v], { entrada: false })
const deEntrada = (que: keyof typeof M, ...v: number[]) => mensajeOrvek([M[que], ...v], { entrada: true })
const pasar = (s: number) => {
  for (let t = 0; t < s - 1e-6; t += 0.05) actualizarOrvekGuion(0.05)
}
const motion = () => E.orvekScript.motion

beforeEach(async () => {
  const nivel = { id: 'x', principal: 0, visibles: [], mapas: [], actores: [], salidas: [], demos: [] }
  await componentes('construir')[0].construir?.({
    nivel: { ...nivel, juego: { fondo: [0, 0, 0] } },
    entrada: {},
    actores: [],
    vigente: async x => x,
  })
  cortarMotionOrvek()
  Object.assign(E.orvekScript, { frenado: false, sinPad: false, destino: null, ctl: null })
  Object.assign(E, { agachado: false, reptando: false, vista: 'arriba', rumbo: 0, cargaNivel: null })
  rig.position.set(0, 0, 0)
})

test('every message is taken; a short one does nothing', () => {
  expect(mensajeOrvek([0x1234], { entrada: false })).toBe(true)
  decir('POSITION', 1000, 2000)
  decir('MOTION')
  expect([rig.position.x, motion()]).toEqual([0, null])
  decir('POSITION', -1000, 2000, -3000)
  expect(rig.position.toArray()).toEqual([-1, 2, -3])
  decir('STANCE', 2)
  expect([E.agachado, E.reptando]).toEqual([true, true])
  decir('STANCE', 0)
  expect([E.agachado, E.reptando]).toEqual([false, false])
})

test('while the stage is entered he is only placed and moved', () => {
  deEntrada('STOP')
  deEntrada('STANCE', 2)
  deEntrada('POSITION', 1000, 1100, 0)
  expect([E.orvekScript.frenado, E.reptando, rig.position.x, rig.position.y]).toEqual([false, false, 1, 0])
  deEntrada('MOTION', 106, 1024)
  expect(motion()?.escalera).toBe(true)
})

describe('motions', () => {
  test('play along their way and end on their last frame', () => {
    decir('MOTION', 7, 1024, 0, 1, 0)
    expect([motion()?.clip, E.agachado]).toEqual(['anim 7', true])
    pasar(0.5)
    expect(rig.position.x).toBeCloseTo(0.16, 1)
    pasar(0.6)
    expect(motion()).toBeNull()
    expect(rig.position.x).toBeCloseTo(0.3)
  })

  test('stand still behind the loading screen', () => {
    E.cargaNivel = Promise.resolve()
    decir('MOTION', 7, 1024)
    pasar(3)
    expect(motion()?.t).toBe(0)
    E.cargaNivel = null
    pasar(0.5)
    expect(motion()?.t).toBeCloseTo(0.5)
  })

  test('without a clip they only take a second', () => {
    decir('MOTION', 55, 1024)
    pasar(0.9)
    expect([motion()?.fis, rig.position.x]).toEqual([null, 0])
    pasar(0.2)
    expect(motion()).toBeNull()
  })

  test('the stage’s own ones come first, unless the common one is asked for or they never arrive', async () => {
    ponerKeshOrvek(0xab)
    await vi.waitFor(() => {
      decir('MOTION', 7, 0)
      expect(motion()?.clip).toBe('orvek_00ab:7')
    })
    decir('MOTION', 7, 0, 0, 0, 0x80)
    expect(motion()?.clip).toBe('anim 7')
    decir('MOTION', 106, 0)
    pasar(2.9)
    expect(motion()?.clip).toBeNull()
    pasar(0.3)
    expect(motion()?.clip).toBe('anim 106')
    ponerKeshOrvek(null)
  })

  test('a ladder is seen from outside, and the player’s own view comes back', () => {
    E.vista = 'primera'
    E.camJuego = new CamaraJuego()
    decir('MOTION', 106, 1024)
    expect([E.vista, E.rumbo]).toEqual(['arriba', expect.closeTo(Math.PI * 1.5)])
    pasar(2.1)
    expect([E.vista, E.pitch, E.yaw]).toEqual(['primera', 0, expect.closeTo(Math.PI * 1.5)])
    E.camJuego = null
  })
})

test('he runs to a point and stops near it, or gives up', () => {
  decir('RUN_MOVE', 3000, 0, 0)
  pasar(0.5)
  expect(rig.position.x).toBeCloseTo(1.7, 0)
  pasar(1)
  expect([E.orvekScript.destino, rig.position.x > 2.7]).toEqual([null, true])
  decir('RUN_MOVE', 90_000, 0, 0)
  pasar(7.9)
  expect(E.orvekScript.destino).not.toBeNull()
  pasar(0.3)
  expect(E.orvekScript.destino).toBeNull()
})

test('kill volumes: swapped corners are put in order, short ones left out', () => {
  const horno = (opts: Actor['opts'], tipo = 'FURNACE'): Actor => ({
    tipo,
    nombre: 1,
    p: [0, 0, 0],
    d: [0, 0, 0],
    opts,
  })
  const b = [5000, 0, 0, 1000, 2000, -3000]
  expect(
    leerHornos([
      horno({ b, e: [{ proc: 9 }] }),
      horno({ b: b.slice(1) }),
      horno({ b }, 'WT_AREA'),
      horno({ b, e: [4] }),
    ]),
  ).toEqual([9, 4].map(e => ({ b: [1, 0, -3, 5, 2, 0], e })))
})
