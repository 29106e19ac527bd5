/*
 * Presses and releases controller buttons through botonVR and checks which game action answers,
 * with the action modules replaced by mocks while E stays the real state object. The hoisted modo
 * and the mocked demoCancel and padDemo are switches that a test sets to steer the handler. pulsar
 * makes one press and release and names the actions that the press called. What a test changes
 * stays changed until beforeEach puts it back, so the checks within a test build on one another.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Vitest lifts vi.mock above the imports, so the object its factories read must be lifted too. The
 * mocks look into it at every call: a change counts at once.
 */
const modo = vi.hoisted(() => ({ vr: 'primera', libre: true }))
vi.mock('../../personajes', () => ({ botonMandoVR: vi.fn() }))
vi.mock('../escenas/pad_grabado', () => ({
  demoCancel: { activo: false, fase: 'espera', mascara: 0 },
  padDemo: { activo: false, cancelable: true },
}))
vi.mock('../jugador/acciones', () => ({ abrirVocast: vi.fn() }))
vi.mock('../jugador/posturas', () => ({ alternarAgachado: vi.fn(), golpearPared: vi.fn() }))
vi.mock('../jugador/vistas', () => ({ vrModo: () => modo.vr }))
vi.mock('../modos', () => ({ puede: () => modo.libre }))
vi.mock('./disparo', () => ({ dispararVR: vi.fn(), soltarVR: vi.fn() }))

import { PAD } from '../../comun/equipo'
import { botonMandoVR } from '../../personajes'
import type { Boton } from '../../vr_paneles'
import { demoCancel, padDemo } from '../escenas/pad_grabado'
import { E } from '../estado'
import { abrirVocast } from '../jugador/acciones'
import { alternarAgachado, golpearPared } from '../jugador/posturas'
import { botonVR } from './botones'
import { dispararVR, soltarVR } from './disparo'

/**
 * The keys are the names that the expectations spell out.
 */
const HACEN = { abrirVocast, alternarAgachado, golpearPared, dispararVR, soltarVR }

/** Presses and lets go; answers what happened in the game. */
function pulsar(n: Boton): string {
  vi.clearAllMocks()
  botonVR(n, true)
  // Counted before the release, so soltarVR, which letting go of the trigger calls, doesn't get
  // into the answer.
  const abajo = [...Object.entries(HACEN)].filter(([, f]) => vi.mocked(f).mock.calls.length)
  botonVR(n, false)
  // Whichever step takes the button, the pad readers must have heard both halves first.
  expect(vi.mocked(botonMandoVR).mock.calls).toEqual([
    [n, true],
    [n, false],
  ])
  return abajo.map(([k]) => k).join()
}

beforeEach(() => {
  Object.assign(modo, { vr: 'primera', libre: true })
  Object.assign(demoCancel, { activo: false, fase: 'espera', mascara: 0 })
  Object.assign(padDemo, { activo: false, cancelable: true })
  Object.assign(E, { modo: 'escenarios', juego: {}, armas: null, otroCuerpo: null, cendral: null })
  E.muerteOrvek = null
  E.botonesCineVR = E.botonesGuion = 0
})

test.each<[Boton, string]>([
  ['cuadrado', 'dispararVR'],
  ['circulo', 'golpearPared'],
  ['cruz', 'alternarAgachado'],
  ['select', 'abrirVocast'],
  ['triangulo', ''],
  ['start', ''],
  ['R1', ''],
])('in play "%s" does: %s', (n, hace) => {
  expect(pulsar(n)).toBe(hace)
  // Another screen leaves his body alone; whether the radio opens over it, the radio knows.
  modo.libre = false
  expect(pulsar(n)).toBe(n === 'circulo' || n === 'cruz' ? '' : hace)
  // Who dies, or stands before a room's rules, only hears his own trigger.
  E.muerteOrvek = { t: 0 }
  expect(pulsar(n)).toBe(n === 'cuadrado' ? hace : '')
})

test('a voice over the game takes the buttons that may end it, and no others', () => {
  Object.assign(demoCancel, { activo: true, mascara: PAD.CRU })
  botonVR('cruz', true)
  expect(E.botonesCineVR).toBe(PAD.CRU)
  botonVR('cruz', false)
  // The first element is read before pulsar runs, so it shows the bit cleared by the release. Only
  // cruz is in the mask: circulo passes on to the wall.
  expect([E.botonesCineVR, pulsar('cruz'), pulsar('circulo')]).toEqual([0, '', 'golpearPared'])
  demoCancel.fase = 'fundido'
  expect(pulsar('cruz')).toBe('alternarAgachado')
  padDemo.activo = true
  expect(pulsar('cruz')).toBe('')
  padDemo.cancelable = false
  expect(pulsar('cruz')).toBe('alternarAgachado')
})

test('another body has the hands; in a stage he crouches as Orvek does', () => {
  const otro = { activo: true, enEscenario: false, botones: {} }
  E.otroCuerpo = otro
  botonVR('circulo', true)
  expect([otro.botones, E.botonesGuion]).toEqual([{ circulo: true }, PAD.CIR])
  // select isn't among the other body's buttons and still reaches the radio.
  expect([pulsar('cuadrado'), pulsar('cruz'), pulsar('select')]).toEqual(['', '', 'abrirVocast'])
  otro.enEscenario = true
  expect(pulsar('cruz')).toBe('alternarAgachado')
  otro.activo = false
  expect(pulsar('cuadrado')).toBe('dispararVR')
})

test('through binoculars the action button brings near, and what it has reached stays', () => {
  const armas = { itemConZoom: () => true, zoomItem: 700, zoomPedido: 320 }
  Object.assign(E, { armas })
  botonVR('circulo', true)
  expect(armas.zoomPedido).toBe(3200)
  botonVR('circulo', false)
  // Letting go asks for the zoom reached, 700, in place of 3200. Both buttons are taken here, so
  // he neither knocks nor crouches.
  expect([armas.zoomPedido, pulsar('circulo'), pulsar('cruz')]).toEqual([700, '', ''])
})

test('the look of the game camera is held on the big screen only', () => {
  for (const [vr, si] of [
    ['pantalla', true],
    ['tercera', false],
  ] as const) {
    modo.vr = vr
    botonVR('triangulo', true)
    expect(E.teclas.KeyE).toBe(si)
  }
})
