import { Object3D, PerspectiveCamera } from 'three'
import { expect, test, vi } from 'vitest'
import { ponerPagina } from '../comun/pagina_falsa'

vi.mock('../hud', async original => ({
  ...(await original<typeof import('../hud')>()),
  cargarAtlasHud: async () => false,
}))

import { FPS } from '../comun/unidades'
import { leerVistel } from '../mira_scope'
import { Blancos } from './blancos'
import { juntar, MUEVEN } from './capas'
import { rumboEscrito } from './gafas'
import { correrCapa, giro } from './giro'
import { MiraArma } from './mira_arma'

const archivo = { cuadros: 5, prims: [{ tipo: 'linea', v: [[20, 4087]], color: [9, 9, 9] }] }
vi.stubGlobal('fetch', async () => Response.json(archivo))
ponerPagina()

const cam = new PerspectiveCamera(60, 4 / 3, 0.1, 200)
cam.updateMatrixWorld()

test('several files make one drawing; only some types store heights in 12 bits', () => {
  const uno = leerVistel(archivo)
  if (!uno) throw new Error('refused')
  const junto = juntar('nvg', [uno, { ...uno, cuadros: 9 }])
  expect(junto.cuadros).toBe(9)
  expect(junto.prims.map(p => p.capa)).toEqual([0, 1])
  expect(junto.prims[0]?.v).toEqual([20, -9])
  expect(juntar('caja', [uno]).prims[0]?.v).toEqual([20, 4087])
})

test('layers stay behind the view up to their limit, and come back', () => {
  const [suelta, inversa] = MUEVEN.nvg ?? []
  if (!suelta || !inversa) throw new Error('no layers')
  const [a, b] = [
    { x: 0, y: 0 },
    { x: 0, y: 0 },
  ]
  for (let n = 0; n < 15; n++) {
    correrCapa(a, suelta, 1, -1)
    correrCapa(b, inversa, 1, -1)
  }
  expect([a, b]).toEqual([
    { x: 20, y: -20 },
    { x: -12, y: 0 },
  ])
  correrCapa(a, suelta, 0, -1)
  correrCapa(b, inversa, 0, 0)
  expect([a, b]).toEqual([
    { x: 18, y: -20 },
    { x: -11, y: 0 },
  ])
  expect([giro(4090, 4), giro(4, 4090), giro(10, 7)]).toEqual([10, -10, -3])
})

test('squares only about those whom the camera sees', () => {
  const en = (x: number, z: number, mas = {}) => {
    const o = new Object3D()
    o.position.set(x, -0.9, z)
    return { o, ...mas }
  }
  const escondido = en(0, -5)
  escondido.o.visible = false
  const fijado = en(0, -10)
  const guardias = [en(0, 5), en(40, -5), escondido, en(0, -5, { inactivo: true }), fijado]
  const b = new Blancos()
  const grande = { c: { x: 1000, y: 0, z: -20_000 }, alto: 4, fijado: false }
  b.medir({ fijado, guardias: () => guardias, blancosGrandes: () => [grande] }, cam)
  expect(b.n).toBe(2)
  expect(b.lista[0]).toEqual({ x: 0, y: 0, medio: 0.094, fijado: true })
  expect(b.lista[1]?.medio).toBeCloseTo(0.346, 3)
  b.medir(null, cam)
  expect(b.firma).toBe('')
})

test('the compass counts from 32 in the middle down to both sides', () => {
  expect([-3, 0, 32, 33, 63, 64, 66].map(rumboEscrito)).toEqual(['03', '00', '32', '31', '01', '00', '02'])
})

test('the mask breathes every second and a half; a scene has its scope open at once', async () => {
  const sonidos: number[] = []
  const m = new MiraArma({ se: id => sonidos.push(id) })
  await vi.waitFor(() => expect(m.dibujos.size).toBe(8))
  const pasar = (n: number, e: Parameters<MiraArma['actualizar']>[1]) => {
    for (let i = 0; i < n; i++) m.actualizar(1 / FPS, e)
  }
  pasar(53, { tipo: 'mascara', camara: cam })
  expect(sonidos).toEqual([])
  expect(m.ocultaArma).toBe(false)
  pasar(1, { tipo: 'mascara', camara: cam })
  expect(sonidos).toEqual([114])
  pasar(45, { tipo: 'mascara', camara: cam })
  expect(sonidos).toEqual([114, 114])

  const quieta = () => {
    const antes = m.firma
    pasar(1, { tipo: 'rifle', camara: cam })
    return m.firma === antes
  }
  m.actualizar(0, { tipo: 'rifle', camara: cam })
  expect(quieta()).toBe(false)
  pasar(1, { tipo: null })
  m.actualizar(0, { tipo: 'rifle', camara: cam, rapida: true })
  expect(quieta()).toBe(true)
  expect(m.ocultaArma).toBe(true)
  m.actualizar(0, { tipo: 'rifle', camara: cam, vr: true })
  expect(m.ocultaArma).toBe(false)
})
