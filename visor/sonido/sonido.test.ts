import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MensajeChip } from '../spu-worklet'
import { MODO, SE, Sonido } from './index'

vi.mock('../spu-worklet', async original => ({
  ...(await original<typeof import('../spu-worklet')>()),
  moduloChip: async () => 'chip.js',
}))

let enviados: MensajeChip[]
let archivos: Record<string, unknown>
/** Files that answer only when they are released. */
let retenidos: Map<string, () => void>

const TABLA = {
  playa: { bancos: ['playa', 'falta'], sgq: 'playa', qtn: 'playa', canciones: [3, 4] },
  monte: { bancos: ['monte'] },
  fuera: { bancos: ['../../../../secreto', '..\\..\\..\\..\\secreto'], sgq: '../../vr/cancion' },
}

class Nodo {
  port = {
    postMessage: (m: MensajeChip) => enviados.push(m),
    onmessage: null as ((e: unknown) => void) | null,
  }
  positionX = { setValueAtTime: vi.fn() }
  positionY = this.positionX
  positionZ = this.positionX
  connect = vi.fn((a: unknown) => a)
}

beforeEach(() => {
  enviados = []
  retenidos = new Map()
  archivos = {
    'bancos/residente.vbk': 1,
    'residente.json': {},
    'escenarios.json': TABLA,
    'bancos/playa.vbk': 2,
    'bancos/monte.vbk': 3,
    'sgq/playa.sgq': 4,
    'qtn/playa.qtn': 5,
    'sgq/../../vr/cancion.sgq': 6,
  }
  vi.stubGlobal('fetch', async (url: string) => {
    const nombre = url.replace('assets/sonido/', '')
    if (retenidos.has(nombre)) await new Promise<void>(seguir => retenidos.set(nombre, seguir))
    return nombre in archivos
      ? new Response(JSON.stringify(archivos[nombre]))
      : new Response('', { status: 404 })
  })
  vi.stubGlobal(
    'AudioContext',
    class {
      state = 'running'
      currentTime = 0
      destination = {}
      audioWorklet = { addModule: async () => {} }
      resume = vi.fn(async () => {})
    },
  )
  vi.stubGlobal('AudioWorkletNode', Nodo)
  vi.stubGlobal('PannerNode', Nodo)
  vi.stubGlobal('GainNode', Nodo)
})
afterEach(() => vi.unstubAllGlobals())

const listo = async () => {
  const s = new Sonido()
  await s.iniciar()
  enviados = []
  return s
}
const codigos = () => enviados.flatMap(m => ('codigo' in m ? [m.codigo.toString(16)] : []))
const tipos = () => enviados.map(m => m.tipo).join(' ')

test('before the start everything is dropped but the options and the last stage', async () => {
  const s = new Sonido()
  s.se(1)
  s.cancion(2)
  s.alerta(1)
  s.setVolumen(0.4)
  await s.cargarEscenario('playa')
  await s.cargarEscenario('monte')
  expect(enviados).toEqual([])
  await s.iniciar()
  await vi.waitFor(() => expect(s.canciones).toEqual([1, 2]))
  expect(tipos()).toBe('banco residente volumen espacial callar banco codigo')
  expect(enviados).toContainEqual({ tipo: 'volumen', v: 0.4 })
  expect(s.panners).toHaveLength(8)
})

test.each(['escenarios.json', 'AudioWorkletNode'])(
  'a start without %s leaves a silent, working object',
  async falta => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    if (falta === 'AudioWorkletNode') vi.stubGlobal(falta, undefined)
    else delete archivos[falta]
    const s = new Sonido()
    await s.iniciar()
    await s.iniciar()
    s.se(1)
    await s.cargarEscenario('playa')
    expect([s.listo, enviados]).toEqual([false, []])
    expect(console.warn).toHaveBeenCalledWith(expect.stringContaining('sonido no disponible'))
  },
)

test('a stage loads what there is, in order, and plays its normal song', async () => {
  const s = await listo()
  await s.cargarEscenario('playa')
  expect(tipos()).toBe('callar banco sng qtn codigo')
  expect(codigos()).toEqual(['1000003'])
  expect(s.modo).toBe(MODO.normal)
  enviados = []
  await s.cargarEscenario('nadie')
  expect(tipos()).toBe('callar')
})

test('the newer of two stage requests wins', async () => {
  const s = await listo()
  retenidos.set('bancos/playa.vbk', () => {})
  const vieja = s.cargarEscenario('playa')
  await s.cargarEscenario('monte')
  retenidos.get('bancos/playa.vbk')!()
  await vieja
  expect(tipos()).toBe('callar callar banco codigo')
  expect([s.escenario, s.canciones]).toEqual(['monte', [1, 2]])
})

test('names in the table stay within the pack', async () => {
  const s = await listo()
  const pedir = vi.mocked(vi.fn(fetch))
  vi.stubGlobal('fetch', pedir)
  await s.cargarEscenario('fuera')
  expect(pedir.mock.calls.map(c => c[0])).toEqual(['assets/sonido/sgq/../../vr/cancion.sgq'])
  expect(tipos()).toBe('callar sng codigo')
})

test('effects and songs as code words', async () => {
  const s = await listo()
  s.se(1)
  s.se(1, -32)
  s.se(300, 5, 64 + 3)
  s.cancion(0)
  s.cancion(7)
  expect(codigos()).toEqual(['3f01', 'e03f01', '5032c', '1ffffff', '1000007'])
})

test('alert music: each change once', async () => {
  const s = await listo()
  await s.cargarEscenario('playa')
  const cambios = (...modos: number[]) => {
    enviados = []
    for (const m of modos) s.alerta(m)
    return codigos()
  }
  const efecto = (id: number) => (0x3f00 | id).toString(16)
  expect(cambios(1, 1)).toEqual([efecto(SE.SIRENA), '1ffff0b', '1000004'])
  expect(cambios(2)).toEqual(['1ffff10'])
  expect(cambios(1)).toEqual(['1ffff03'])
  expect(cambios(0)).toEqual([efecto(SE.RADAR_OK), '1000003'])
})

test('ducks are sent when they change', async () => {
  const s = await listo()
  s.voz(true)
  s.voz(true)
  s.primeraPersona(true)
  s.primeraPersona(true)
  s.primeraPersona()
  s.primeraPersona(true)
  expect(tipos()).toBe('vox codigo codigo')
})

test('the music steps back as long as anybody speaks, also who began before it was there; who is cut off fades', async () => {
  const bajar = vi.fn()
  const nivel = { gain: { setTargetAtTime: bajar }, connect: vi.fn(), disconnect() {} }
  const context = { createGain: () => nivel, currentTime: 5, state: 'running' }
  const voz = () => ({
    context,
    connect: () => nivel,
    start: vi.fn(),
    stop: vi.fn(),
    onended: null as (() => void) | null,
  })
  const [a, b] = [voz(), voz()]
  const acabadas: string[] = []
  const s = new Sonido()
  const nodo = (v: typeof a) => v as unknown as AudioBufferSourceNode
  const hablar = (v: typeof a, nombre: string) =>
    s.hablar(nodo(v), {} as AudioNode, () => acabadas.push(nombre), 2, 0.5)
  hablar(a, 'a')
  await s.iniciar()
  hablar(b, 'b')
  const vox = () => enviados.flatMap(m => (m.tipo === 'vox' ? [m.on] : []))
  a.onended?.()
  expect([vox(), b.start.mock.calls]).toEqual([[true], [[2, 0.5]]])
  s.cortarVoz(nodo(a))
  s.cortarVoz(nodo(b))
  expect([a.stop.mock.calls.length, b.stop.mock.calls[0]![0] > 5, bajar.mock.calls[0]![0]]).toEqual([
    0,
    true,
    0,
  ])
  b.onended?.()
  expect([vox(), acabadas]).toEqual([
    [true, false],
    ['a', 'b'],
  ])
})

test('a page element speaks until it stops; what it still tells of the last recording ends nothing', async () => {
  const s = await listo()
  const el = Object.assign(new EventTarget(), {
    paused: true,
    ended: false,
    error: null,
    play: async () => {},
  })
  const decir = () => {
    el.paused = false
    s.hablarElemento(el as unknown as HTMLMediaElement)
  }
  const vox = () => enviados.flatMap(m => (m.tipo === 'vox' ? [m.on] : []))
  decir()
  decir()
  el.dispatchEvent(new Event('pause'))
  expect(vox()).toEqual([true])
  el.paused = true
  el.dispatchEvent(new Event('pause'))
  expect(vox()).toEqual([true, false])
})

test('a positional effect is placed when it starts; of 65 waiting ones the first is forgotten', async () => {
  const s = await listo()
  const empieza = (fuente: number) =>
    s.nodo!.port.onmessage!({ data: { tipo: 'canal', i: 2, fuente } } as MessageEvent)
  const puesto = vi.spyOn(s, 'ubicar')
  const p = { x: 1, y: 2, z: 3 }
  s.seEspacial(9, p)
  p.x = 50
  empieza(1)
  expect(puesto).toHaveBeenCalledExactlyOnceWith(2, { x: 1, y: 2, z: 3 })
  for (let i = 0; i < 64; i++) s.seEspacial(9, p)
  empieza(1)
  expect(puesto).toHaveBeenCalledTimes(1)
  s.sigFuente = 0x7fffffff
  s.seEspacial(9, p)
  expect(s.sigFuente).toBe(1)
})

test('mono reaches the driver and the nodes that follow it', async () => {
  const s = await listo()
  const nodo = { channelCount: 2, channelCountMode: 'max' } as GainNode
  s.registrarMono(nodo)
  s.setMono(true)
  expect([codigos(), nodo.channelCount, nodo.channelCountMode]).toEqual([['ff000005'], 1, 'explicit'])
  s.setMono(false)
  expect([nodo.channelCount, nodo.channelCountMode]).toEqual([2, 'max'])
})
