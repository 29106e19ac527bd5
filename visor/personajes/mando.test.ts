/*
 * Drives the pad through a bare event target that serves as both page and picture. Events sent to
 * it are gathered by the pad until `leer` asks for the next frame's word, and the tests compare
 * the held and the new bits. The headset's state belongs to the module and outlasts a test, so
 * what is pressed there has to be released again. The last test lets whole game frames do the
 * reading, for a Cerrojo that counts pulls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { juegoPrueba } from '../juego/maqueta'
import { Cerrojo } from './cerrojo'
import { botonMandoVR, type DuenoMando, Mando, PAD, PAD_UDLR } from './mando'
import { Sistema } from './sistema'
import { STATE } from './tablas'

const oidos: string[] = []
let pagina: EventTarget
// A pad that is never deactivated leaves its listeners on the old page, so each test gets a new
// one. It must be in place before `activar`, which registers nothing without a `window`.
beforeEach(() => {
  pagina = new EventTarget()
  vi.stubGlobal('window', pagina)
})
afterEach(() => {
  vi.unstubAllGlobals()
  oidos.length = 0
})

function nuevo(sis: Partial<DuenoMando> = {}) {
  // Events sent to `pagina` have it as their target, so `toca` takes them for taps on the picture.
  const dueno = { estado: 0, mascaraPad: false, padMask: -1, ctx: { lienzo: () => pagina }, ...sis }
  const pad = new Mando(dueno)
  let f = 0
  /** Held and newly pressed in the next frame. */
  const leer = () => {
    const { status, press } = pad.leer(++f)
    return [status, press]
  }
  return { pad, dueno, leer }
}

function tecla(tipo: 'keydown' | 'keyup', code: string, repeat = false): void {
  pagina.dispatchEvent(Object.assign(new Event(tipo, { cancelable: true }), { code, repeat }))
}
/** The rest of the page, which listens as well. */
const pageOye = () => {
  for (const t of ['keydown', 'keyup']) pagina.addEventListener(t, () => void oidos.push(t))
}

test('a key is held in every read and new in one, and a short tap is not lost', () => {
  const { pad, leer } = nuevo()
  pad.activar(pad)
  tecla('keydown', 'Space')
  expect([leer(), leer()]).toEqual([
    [PAD.CIRCLE, PAD.CIRCLE],
    [PAD.CIRCLE, 0],
  ])
  // Frame 2 was read just now: the stored answer comes back and nothing is consumed.
  expect(pad.leer(2).press).toBe(0)
  tecla('keyup', 'Space')
  tecla('keydown', 'Space')
  // Up and down again between two reads is no new press, since only the words of the reads are
  // compared.
  expect(leer()).toEqual([PAD.CIRCLE, 0])
  tecla('keyup', 'Space')
  tecla('keydown', 'KeyX')
  tecla('keyup', 'KeyX')
  expect([leer(), leer()]).toEqual([
    [PAD.CROSS, PAD.CROSS],
    [0, 0],
  ])
})

test('taps on the picture press the button one by one', () => {
  const { pad, leer } = nuevo()
  pad.activar(pad)
  for (let i = 0; i < 3; i++) pagina.dispatchEvent(new Event('pointerdown'))
  // Each read uses up one tap, and a tap never enters `prev`, so three in a row need no release
  // between them.
  expect([leer(), leer(), leer(), leer()].map(([, press]) => press)).toEqual([0x20, 0x20, 0x20, 0])
})

test('while nobody may press anything the pad is silent, and what stays held is no new press after it', () => {
  const { pad, dueno, leer } = nuevo()
  pad.activar(pad)
  dueno.estado = STATE.PADRELEASE
  tecla('keydown', 'KeyG')
  tecla('keydown', 'KeyW')
  expect(leer()).toEqual([0, 0])
  dueno.estado = 0
  // `prev` took both keys in before the lock silenced them.
  expect(leer()).toEqual([PAD.CIRCLE | PAD.UP, 0])
  Object.assign(dueno, { mascaraPad: true, padMask: PAD_UDLR })
  expect(leer()).toEqual([PAD.UP, 0])
})

test('its keys are its own, but a key that was down before is let go for everybody', () => {
  const { pad, leer } = nuevo()
  pad.activar(pad)
  pageOye()
  tecla('keydown', 'KeyG')
  tecla('keyup', 'KeyG')
  tecla('keydown', 'KeyM')
  expect(oidos).toEqual(['keydown'])
  // A repeat without a first press means that the key went down before the pad listened: it counts
  // as held, and its release goes through to the page.
  tecla('keydown', 'KeyW', true)
  expect(leer()[0] & PAD.UP).toBe(PAD.UP)
  tecla('keyup', 'KeyW')
  tecla('keyup', 'KeyS')
  expect(oidos).toEqual(['keydown', 'keyup', 'keyup'])
  pad.desactivar(pad)
  tecla('keydown', 'KeyG')
  expect([oidos.length, leer()]).toEqual([4, [0, 0]])
})

test('the headset presses, too', () => {
  const { pad, leer } = nuevo()
  botonMandoVR('cruz', true)
  botonMandoVR('cruz', false)
  botonMandoVR('nada', true)
  expect([leer(), leer()]).toEqual([
    [PAD.CROSS, PAD.CROSS],
    [0, 0],
  ])
  // Pressed while nobody read buttons.
  botonMandoVR('cruz', true)
  botonMandoVR('cruz', false)
  pad.activar(pad)
  // `activar` drops the headset's old pulses when the pad had no user.
  expect(leer()).toEqual([0, 0])
})

test('what sticks gives way to whoever goes on pulling, and lets go of whoever stops', () => {
  const J = juegoPrueba(null, [])
  const procs: number[] = []
  const sis = Sistema.de(J, {
    juego: J,
    mundo: J.ctx.mundo,
    vocesSimuladas: true,
    proc: pid => void procs.push(pid),
  })
  const opts = { n: [3], e: [{ proc: 9 }] }
  const c = new Cerrojo({ tipo: 'CERROJO', nombre: 1, p: [0, 0, 0], d: [0, 0, 0], opts }, sis.mgr, sis)
  sis.mgr.agregar(c)
  const tirar = (veces: number) => {
    // The second frame reads the release; without it the next pull would be no new press.
    for (let i = 0; i < veces; i++) {
      tecla('keydown', 'KeyG')
      J.cuadro()
      tecla('keyup', 'KeyG')
      J.cuadro()
    }
  }
  tirar(4)
  c.recibir([0x0dd2])
  J.cuadro()
  tirar(1)
  // The four pulls before the message cost nothing; the one after it leaves 2 of 3.
  expect([c.quedan, sis.bloqueos.size]).toEqual([2, 1])
  for (let i = 0; i < 95; i++) J.cuadro()
  tirar(3)
  expect([c.quedan, sis.bloqueos.size, procs]).toEqual([2, 0, []])
  c.recibir([0x0dd2])
  J.cuadro()
  tirar(2)
  expect([sis.bloqueos.size, procs, sis.mando?.usuarios.size]).toEqual([0, [9], 0])
  sis.receptores.push(c)
  sis.reiniciar()
  expect(c.quedan).toBe(3)
  J.destruir()
})
