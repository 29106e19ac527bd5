/*
 * Drives whole scenes through `Demo` with an invented page, files served from memory and one fake
 * sound element, and checks what can be seen from outside: frame, state, effects, poses and
 * reported ends. `crear` makes a player without a page layer; `empezar` and `conSonido` also
 * prepare scene 1 and start it, which leaves it on frame 1. Time passes only through `update`, so
 * each test counts its frames exactly. The sound moves only when a test or `correr` sets its time,
 * which lets picture and sound drift apart on purpose. All players share that one element, and it
 * is reset before every test.
 */
import { Group, Object3D, Quaternion, Scene, Texture, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ponerPagina } from '../comun/pagina_falsa'
import { type Archivos, servirArchivos } from '../comun/paquete_falso'
import { agregarPiso, type Piso } from '../comun/suelos'
import { Demo } from './demo'
import { EF } from './efectos'
import { cajaDe, ventanaCine } from './encuadre'
import { archivosDe, cuerpo, Parlante } from './maqueta'
import { crearModelo, vestir } from './modelos'
import type { FinDemo, OpcionesDemo } from './tipos'

const parlante = new Parlante()
// A plain function, because an arrow can't be called with `new`. The object it returns takes the
// place of the new one, so every `new Audio()` yields the shared speaker.
vi.stubGlobal('Audio', function Audio() {
  return parlante
})

beforeEach(() => {
  ponerPagina()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Copies a fresh speaker's fields onto the old one: the stub above keeps handing out this same
  // object.
  Object.assign(parlante, new Parlante())
})
afterEach(() => vi.restoreAllMocks())

const TIC = 1 / 30

function crear(archivos: Archivos, op: OpcionesDemo = {}): Demo {
  vi.stubGlobal('fetch', servirArchivos(archivos))
  // The options come last, so a test can put its own loader in place of this one.
  const demo = new Demo({ cargar: async () => cuerpo(1), ...op })
  demo._armarUI = () => {}
  return demo
}

/** Prepares scene 1 of `n` frames and starts it; `fines` hears of its end. */
async function empezar(n: number, cambios: Record<string, unknown> = {}, op: OpcionesDemo = {}) {
  const demo = crear(archivosDe(1, n, cambios), op)
  await demo.preparar(1)
  const fines: FinDemo[] = []
  demo.reproducir({ alTerminar: f => fines.push(f) })
  return { demo, fines }
}

/**
 * The id is made of kind and first frame, so two effects of one kind that start apart don't count
 * as one: kind 3 from frame 5 on gets 3005.
 */
const efecto = (
  tipo: number,
  c0: number,
  c1: number,
  d: object = {},
  p: number[] = [],
  id = tipo * 1000 + c0,
) => ({
  ...{ tipo, id, c0, c1, d, p },
  n: '',
})

// ---------------------------------------------------------------- its course

test('a scene that waits because nobody sees it goes on for who puts a headset on', async () => {
  // Read anew through the closure, so changing the variable is enough to make the scene visible to
  // someone.
  let oculta = true
  const { demo } = await empezar(30, {}, { oculta: () => oculta })
  demo.pausar()
  demo._pausaPagina = true
  demo.update(TIC)
  expect(demo.cuadro).toBe(1)
  oculta = false
  // This single step both ends the pause and moves on, from frame 1 to 2.
  demo.update(TIC)
  expect([demo.cuadro, demo.pausada]).toEqual([2, false])
})

test('a silent scene ends one frame after its last, once, and only then', async () => {
  const { demo, fines } = await empezar(30)
  // The scene starts on frame 1, so 29 steps reach frame 30. The next step ends it, and the one
  // after that must not report a second end.
  for (let i = 0; i < 29; i++) demo.update(TIC)
  expect([demo.cuadro, fines]).toEqual([30, []])
  demo.update(TIC)
  demo.update(TIC)
  expect(fines).toEqual([{ salteada: false, negro: false }])
  expect([demo.estado, demo.activa, demo.grupo?.visible]).toEqual(['lista', false, false])
})

test('a slow frame steps the effects of all that it skips and poses only the last', async () => {
  const { demo } = await empezar(30)
  const pasos: number[] = []
  const poses: number[] = []
  demo._pasoCuadro = f => pasos.push(f)
  demo.aplicarCuadro = c => poses.push(c)
  // A tenth of a second is three frames: from 1 to 4, with 2 and 3 skipped by the poses but not by
  // the effects.
  demo.update(0.1)
  expect([pasos, poses]).toEqual([[2, 3, 4], [4]])
})

// The scene lasts one second, so the parts are seconds too; 0.97 already lies in the last frame.
test.each([0, 0.1, 0.5, 0.97])('cut %d of the way in, it darkens for a second and ends', async parte => {
  const { demo, fines } = await empezar(30)
  demo.update(parte)
  demo.saltear()
  const { cuadro } = demo
  demo.update(1)
  // A second cut during the darkening must not start it afresh: 1 s is not quite enough, and 0.07
  // s more ends it.
  demo.saltear()
  expect([fines, demo.cuadro, demo.estado]).toEqual([[], cuadro, 'saliendo'])
  demo.update(0.07)
  expect(fines).toEqual([{ salteada: true, negro: true }])
})

test('paused it never ends; a seek shows one frame with all that led to it', async () => {
  const { demo, fines } = await empezar(10, { efectos: [efecto(EF.FADEOUT, 3, 3, { cuadros: 4 })] })
  // Far past the end of a scene of 10 frames, which lasts a third of a second.
  demo.tiempo = 5
  demo.pausar()
  demo.update(1)
  expect(fines).toEqual([])
  // The fade begins on frame 3, so on frame 4 it has taken two steps. Going back to frame 2 has to
  // drop it again, which a seek that only went on from the current state would miss.
  demo.irA(4)
  expect(demo._fundidos).toMatchObject([{ k: 2 }])
  demo.irA(2)
  expect(demo._fundidos).toEqual([])
  // Targets outside the scene are held to its first and last frame.
  demo.irA(-5)
  expect(demo.cuadro).toBe(1)
  demo.irA(99)
  expect([demo.cuadro, demo._fundidoFinal()]).toEqual([10, 1])
})

test('who waits for a scene that is torn down hears of its end', async () => {
  const demo = crear(archivosDe(1, 30))
  // Not awaited yet: the promise settles only through `destruir` further down.
  const fin = demo.jugar(1)
  await vi.waitFor(() => expect(demo.activa).toBe(true))
  demo.destruir()
  expect(await fin).toEqual({ salteada: true, negro: false })
  expect([demo.estado, demo.ocupada, demo.grupo]).toEqual(['vacia', false, null])
  expect(() => demo.reproducir()).toThrow('demo: llamá a preparar() antes')
})

test('a scene that is given up while it loads leaves nothing behind', async () => {
  const scene = new Scene()
  let cargado = () => {}
  const demo = crear(archivosDe(1, 30), {
    scene,
    // The model stays on its way until the test calls `cargado`, which it does after the scene has
    // been torn down.
    cargar: () => new Promise(si => (cargado = () => si(cuerpo(1)))),
  })
  const pedida = demo.preparar(1)
  // The scene's group is already in the host's scene while the models are loading, so giving up
  // has to take it out again.
  await vi.waitFor(() => expect(scene.children).toHaveLength(1))
  demo.destruir()
  cargado()
  await expect(pedida).rejects.toThrow('demo 1')
  expect([demo.estado, scene.children, demo.datos]).toEqual(['vacia', [], null])
})

test('a missing model is left out, a missing frame file ends the scene', async () => {
  // The loader's refusal doesn't reach `preparar`: the model keeps a root, hidden and without an
  // object.
  const bien = crear(archivosDe(1, 3), { cargar: () => Promise.reject(new Error('no')) })
  await bien.preparar(1)
  expect(bien.modelos).toMatchObject([{ obj: null, raiz: { visible: false } }])
  const archivos = archivosDe(1, 3)
  // Without this entry the request for the frames is answered with 404.
  delete archivos['assets/demos/1/cuadros.bin']
  const mal = crear(archivos)
  await expect(mal.jugar(1)).rejects.toThrow('cuadros.bin 404')
  expect([mal.estado, mal.ocupada]).toEqual(['cargando', true])
})

// The host's scene is used only where there is one and no stage is named; in the other cases the
// player makes its own. Undefined and null come to the same here.
test.each([
  [false, undefined, 'propia'],
  [false, null, 'propia'],
  [true, undefined, 'host'],
  [true, null, 'host'],
  [true, 'salina', 'propia'],
])('host scene %s, stage %s: drawn in %s', async (hay, contexto, donde) => {
  const scene = hay ? new Scene() : undefined
  const demo = crear(archivosDe(1, 3), { scene })
  await demo.preparar(1, { contexto })
  expect(demo.escena).toBe(donde === 'host' ? scene : demo.propia)
  expect(demo.propia === null).toBe(donde === 'host')
})

// ---------------------------------------------------------------- poses

test('camera, roots and bones stand where the frame has them', async () => {
  const { demo } = await empezar(5)
  demo.update(2 * TIC)
  const { fov, ojo, modelos } = demo.proyectar()
  expect([fov, ojo, modelos[0].raiz]).toEqual([42.23, [0, 1.6, 4], [0.02, 0, 0]])
  expect(modelos[0].enCuadro).toBe(true)
  // A quarter turn of roll: the camera's up points to its right.
  demo.datos?.set([1024], demo.stride * 4 + 6)
  // Frame 5 begins at four times the stride, and its value 6 is the roll: 1024 of 4096 is 90
  // degrees.
  demo.aplicarCuadro(5)
  const arriba = new Vector3(0, 1, 0).applyQuaternion(demo.camara.quaternion)
  expect(arriba.x).toBeCloseTo(1)
  // Eye and target in one place: however often the frame is shown, the camera stays as it was.
  demo.datos?.set([0, 0, 0, 0, 0, 0], demo.stride * 4)
  // A copy, as the camera's quaternion is changed in place and would otherwise be compared with
  // itself.
  const antes = demo.camara.quaternion.clone()
  demo.aplicarCuadro(5)
  expect(demo.camara.quaternion.angleTo(antes)).toBeCloseTo(0)
})

test('a model in one piece turns about its rest place; a second head piece turns with the head', async () => {
  const pieza = new Group()
  // The group has no named bones, so the player has to make bone 0 itself and hang the piece below
  // it.
  const demo = crear(archivosDe(1, 2), { cargar: async () => pieza })
  await demo.preparar(1)
  const [m] = demo.modelos
  expect([m.huesos[0]?.name, pieza.parent]).toEqual(['hueso_0', m.huesos[0]])

  const conCara = cuerpo(7)
  const cara = new Object3D()
  cara.name = 'hueso_16'
  conCara.getObjectByName('hueso_5')?.add(cara)
  // The block begins right after the camera's 8 values. With 7 values of its own and 3 for each of
  // 7 bones it ends at 36, the stride set below.
  const info = { ...m.info, huesos: 7, offset: 8 }
  const vivo = crearModelo(info)
  vestir(vivo, conCara)
  expect(vivo.cara).toBe(cara)
  Object.assign(demo, { modelos: [vivo], stride: 36, datos: new Int16Array(36).fill(512), n: 1 })
  demo.aplicarCuadro(1)
  expect(cara.rotation.x).not.toBe(0)
  // The face hangs below bone 5 but has to carry the turn of bone 6.
  expect(cara.quaternion.equals(vivo.huesos[6]?.quaternion ?? new Quaternion())).toBe(true)
})

// The shadow lies 0.012 above the floor that is found. A floor at -9 gives the same height as none
// at all, so one that far down isn't used.
test.each([
  ['the floor of the page', 0.4, 0.412],
  ['a floor two storeys below', -9, -0.068],
  ['no floor', null, -0.068],
])('a shadow over %s', async (_, piso, alto) => {
  const { demo } = await empezar(
    5,
    {
      efectos: [efecto(EF.SHADOW, 1, 5, { modelo: 1 }), efecto(EF.SHADOW, 4, 5, { modelo: 1, sacar: true })],
    },
    { pisoEn: () => piso },
  )
  demo._texturaSombra = new Texture()
  demo.update(TIC)
  const malla = demo._sombras[0].malla
  expect(malla?.position.y).toBeCloseTo(alto)
  expect(malla?.parent).toBe(demo.grupo)
  // Reaches frame 4, where the second effect withdraws the shadow: it leaves the list and its mesh
  // leaves the group.
  demo.update(2 * TIC)
  expect([demo._sombras, malla?.parent]).toEqual([[], null])
})

test('where the page knows no floor, a shadow lies on that of the stage around the scene', async () => {
  const { demo } = await empezar(5, { efectos: [efecto(EF.SHADOW, 1, 5, { modelo: 1 })] })
  const piso = (y: number): Piso => [
    { x: -2, y, z: -2 },
    { x: 2, y, z: -2 },
    { x: 2, y, z: 2 },
    { x: -2, y, z: 2 },
  ]
  // Of three floors on top of one another the middle one must win: neither the highest nor the
  // first that was added.
  for (const y of [0.2, 0.5, 0.6]) agregarPiso(demo._pisos, piso(y))
  demo._texturaSombra = new Texture()
  demo.update(TIC)
  expect(demo._sombras[0].malla?.position.y).toBeCloseTo(0.512)
})

// ---------------------------------------------------------------- effects

test('fades end one another, and one that holds leaves the end black', async () => {
  const { demo, fines } = await empezar(20, {
    efectos: [
      efecto(EF.FADEOUT, 1, 1, { cuadros: 2 }),
      efecto(EF.FADEIN, 5, 5, { cuadros: 4 }),
      efecto(EF.FADEOUT, 15, 16, { cuadros: 3 }),
    ],
  })
  // Frame 4: the fade of two steps is long over but stays in the list, as it keeps the picture
  // black.
  demo.update(3 * TIC)
  expect([demo._fundidos.length, demo._fundidoFinal()]).toEqual([1, 1])
  // On frame 5 the fade-in takes the place of the black one and makes its first step; after four
  // steps, on frame 9, it is gone.
  demo.update(TIC)
  expect(demo._fundidos).toMatchObject([{ entra: true, k: 1 }])
  demo.update(4 * TIC)
  expect(demo._fundidos).toEqual([])
  // Runs past frame 20. The last fade-out was complete by then, hence `negro`.
  demo.update(1)
  expect(fines).toEqual([{ salteada: false, negro: true }])
})

test('a caption rises, holds and falls; a stop leaves it alone but ends what is switched on', async () => {
  // Texture 255 is looked up as '00ff', the four-digit hexadecimal key.
  const { demo } = await empezar(90, {
    texturas: { '00ff': { png: 't.png', w: 64, h: 12 } },
    efectos: [
      efecto(EF.TEXT, 1, 50, { tex: 255, reload: 26, x: 10, y: 20 }),
      efecto(EF.GHOST, 2, 2, { prender: 1 }),
      efecto(EF.STOP, 10, 10),
    ],
  })
  const ver = () => demo._telops.map(t => [t.visible, t.shade])
  expect([demo._telops[0].png, ver()]).toEqual(['t.png', [[true, 0]]])
  demo.update(TIC)
  expect(demo._conm[EF.GHOST]).toBeTruthy()
  // Frame 17, 16 frames after the start: the caption is at its full 128. The stop on frame 10 has
  // ended the ghost effect without touching the caption.
  demo.update(15 * TIC)
  expect([ver(), demo._conm[EF.GHOST]]).toEqual([[[true, 128]], null])
  demo.update(10 * TIC)
  expect(ver()).toEqual([[true, 128]])
  // Frame 28 is the first step down, by 8. Sixteen such steps use up 128, so on frame 43 the
  // caption is gone although its span runs to 50.
  demo.update(TIC)
  expect(ver()).toEqual([[true, 120]])
  demo.update(15 * TIC)
  expect(ver()).toEqual([])
})

test('goggles come up after some frames and go when told; messages lose their zeros', async () => {
  const oidos: unknown[] = []
  const { demo } = await empezar(
    30,
    {
      efectos: [
        efecto(EF.DARKVISIBLEGOGGLE, 1, 1, {}, [0, 1]),
        efecto(EF.IRRAYSGOGGLE, 5, 6, {}, [0]),
        efecto(EF.SCOPE, 12, 12, {}, [1]),
        efecto(EF.MESSAGE, 2, 9, { destino: 7, mensaje: [1, 0, 3] }),
      ],
    },
    { alMensaje: (...m) => oidos.push(m) },
  )
  // The filter is read before each step, so entry 0 belongs to frame 1. Night vision shows on
  // frames 3 and 4, the thermal picture on 8 to 11, and the scope on frame 12 takes it off.
  const vistos = Array.from({ length: 13 }, () => {
    const f = demo.filtroAntiparras
    demo.update(TIC)
    return f
  })
  expect(vistos.join()).toBe(',,nvg,nvg,,,,termica,termica,termica,termica,,')
  // One call for a span of eight frames, with the frame it was sent on as the third argument.
  expect(oidos).toEqual([[7, [1, 3], 2]])
})

// ---------------------------------------------------------------- sound

const CON_AUDIO = { audio: { archivo: 'a.m4a' } }

async function conSonido(n = 60, antes: () => void = () => {}) {
  const demo = crear(archivosDe(1, n, CON_AUDIO))
  // Runs before the scene is prepared, so a test can change how the speaker behaves at its first
  // start.
  antes()
  await demo.preparar(1)
  const fines: FinDemo[] = []
  demo.reproducir({ alTerminar: f => fines.push(f) })
  await Promise.resolve()
  // Lets the callbacks of the settled start promise run before the test looks at the player.
  await new Promise(setImmediate)
  return { demo, fines }
}

/** Seconds pass for the page; the sound plays at its own pace. */
function correr(demo: Demo, s: number, paso = 0): void {
  // Steps of 0.1 s; the count is rounded because products of decimals may miss a whole number by a
  // hair.
  for (let i = 0; i < Math.round(s * 10); i++) {
    parlante.currentTime += paso
    demo.update(0.1)
  }
}

test('the picture follows the sound: a little ahead is caught up, much is jumped, back never', async () => {
  const { demo } = await conSonido()
  // The sound is 0.2 s in while the picture would get to 0.1; it goes 0.12 instead, so it closes
  // the gap by running faster.
  parlante.currentTime = 0.2
  demo.update(0.1)
  expect(demo.tiempo).toBeCloseTo(0.12)
  // Too far behind to catch up that way: the picture jumps to the sound's second.
  parlante.currentTime = 1
  demo.update(0.1)
  expect(demo.tiempo).toBe(1)
  parlante.currentTime = 0.4
  demo.update(0.1)
  expect(demo.tiempo).toBe(1)
})

test('a sound that ends early or late: the picture runs out, or waits a moment', async () => {
  // The picture lasts 2 s, its sound 1 s. After the sound's end the page's clock has to carry the
  // rest: at 1.8 s the scene still runs, at 2.1 s it is over.
  const corta = await conSonido(60)
  parlante.duration = 1
  correr(corta.demo, 1, 0.1)
  parlante.ended = true
  correr(corta.demo, 0.8)
  expect(corta.fines).toEqual([])
  correr(corta.demo, 0.3)
  expect(corta.fines).toHaveLength(1)

  // Takes back the duration and the ended flag of the first half before the speaker serves a
  // second player.
  Object.assign(parlante, new Parlante())
  const larga = await conSonido(30)
  // The picture is over after 1 s but the sound plays on: at 2 s the last frame still stands, and
  // by 2.7 s the wait has been ended.
  correr(larga.demo, 2, 0.1)
  expect([larga.demo.cuadro, larga.fines]).toEqual([30, []])
  correr(larga.demo, 0.7, 0.1)
  expect(larga.fines).toHaveLength(1)
})

// The last column is roughly when the player gives up: half a second earlier the picture is still
// held back, half a second later the sound is off and paused.
test.each([
  ['never starts', { empieza: () => new Promise<void>(() => {}) }, {}, 6.2],
  ['has no data', {}, { readyState: 1 }, 6.2],
  ['stands still', {}, {}, 4.2],
])('a sound that %s is given up, and the scene goes on', async (_, antes, luego, tras) => {
  const { demo, fines } = await conSonido(60, () => Object.assign(parlante, antes))
  Object.assign(parlante, { currentTime: 0.05, ...luego })
  correr(demo, tras - 0.5)
  expect(demo.tiempo).toBeLessThan(1)
  correr(demo, 1)
  expect([demo._conAudio, parlante.paused]).toEqual([false, true])
  correr(demo, 3)
  expect(fines).toEqual([{ salteada: false, negro: false }])
})

test('refused before the first touch, the sound joins the picture at the touch', async () => {
  // The name that browsers give the error when they refuse to play without a user's gesture.
  const error = Object.assign(new Error(), { name: 'NotAllowedError' })
  const { demo } = await conSonido(90, () => (parlante.empieza = () => Promise.reject(error)))
  // Meanwhile the picture goes by the page's clock, and `esperaGesto` says that a touch is wanted.
  correr(demo, 1)
  expect([demo.tiempo.toFixed(1), demo.esperaGesto]).toEqual(['1.0', true])
  parlante.empieza = () => Promise.resolve()
  demo._reengancharAudio()
  await new Promise(setImmediate)
  expect([demo._conAudio, parlante.currentTime.toFixed(1), parlante.paused]).toEqual([true, '1.0', false])
})

test('a cut download is asked for once more, then the sound joins', async () => {
  let veces = 0
  const { demo } = await conSonido(90, () => {
    // Only the first start fails; every later one succeeds.
    parlante.empieza = () => (veces++ ? Promise.resolve() : Promise.reject(new Error('cut')))
  })
  correr(demo, 0.5)
  expect(demo._conAudio).toBe(false)
  // The event tells that data has come again. The sound then joins at the picture's time of 0.5 s,
  // not at its own start.
  parlante.dispatchEvent(new Event('canplay'))
  await new Promise(setImmediate)
  expect([demo._conAudio, parlante.currentTime.toFixed(1)]).toEqual([true, '0.5'])
})

test('neither a cut nor a pause nor another player lets the sound run on', async () => {
  const { demo } = await conSonido()
  demo.pausar()
  expect(parlante.paused).toBe(true)
  // Updates during the pause must not set the sound going again.
  correr(demo, 1)
  expect(parlante.paused).toBe(true)
  demo.pausar(false)
  expect(parlante.paused).toBe(false)
  demo.saltear()
  correr(demo, 0.5)
  expect(parlante.paused).toBe(true)

  const otro = crear(archivosDe(1, 30, CON_AUDIO))
  // Both players use the one element: preparing the second takes it from the first, whose `_audio`
  // becomes null.
  await otro.preparar(1)
  expect([demo._audio, otro._audio]).toEqual([null, parlante])
  otro.destruir()
  expect(parlante.src).toBe('')
})

test('what a given-up scene was loading no longer touches the element', async () => {
  // No data yet, so the sound of scene 1 is still under way when its missing frame file makes the
  // scene fail.
  parlante.readyState = 0
  const archivos = archivosDe(1, 3, CON_AUDIO)
  delete archivos['assets/demos/1/cuadros.bin']
  const demo = crear({ ...archivos, ...archivosDe(2, 3, { audio: { archivo: 'b.m4a' } }) })
  await expect(demo.preparar(1)).rejects.toThrow()
  await vi.waitFor(() => expect(parlante.src).toMatch('a.m4a'))
  const otra = demo.preparar(2)
  await vi.waitFor(() => expect(parlante.src).toMatch('b.m4a'))
  // The handlers of scene 1 must be off by now, or this error would bring its file back into the
  // element.
  parlante.dispatchEvent(new Event('error'))
  expect([parlante.src, parlante.cargas]).toEqual(['assets/demos/2/b.m4a', 3])
  parlante.dispatchEvent(new Event('canplay'))
  await otra
  expect(demo._audioOk).toBe(true)
})

// ---------------------------------------------------------------- framing

test.each([
  [1920, 1080, { x: 261, y: 0, w: 1398, h: 1080 }],
  [390, 844, { x: 0, y: 272, w: 390, h: 301 }],
])('the game frame on %i×%i', (w, h, caja) => {
  // The picture keeps its shape and is centred: (1920 - 1398) / 2 is 261, and on the upright phone
  // half of 844 - 301 is rounded to 272.
  expect(cajaDe('juego', w, h)).toEqual(caja)
  expect(cajaDe('cine', w, h)).toEqual({ x: 0, y: 0, w, h })
})

// The width is the number of rows times the screen's ratio: 160 rows at 21:9 give 373.3. Below 290
// the window gets no narrower but takes in more rows, far beyond the frame on a phone.
test.each([
  ['21:9', 21 / 9, 24, 184, 373.3],
  ['2:1', 2, 24, 184, 320],
  ['16:9', 16 / 9, 22.44, 185.56, 290],
  ['a phone held upright', 1080 / 2340, -210.17, 418.17, 290],
])('a cinema screen of %s', (_, asp, desde, hasta, ancho) => {
  const { yT, hW, wW } = ventanaCine(asp)
  expect(yT).toBeCloseTo(desde, 1)
  expect(yT + hW).toBeCloseTo(hasta, 1)
  expect(wW).toBeCloseTo(ancho, 1)
})

test('in every framing the row on the axis stays where the frame has it', async () => {
  const { demo } = await empezar(3)
  const { ajustar } = await import('./encuadre')
  // A point a known number of rows above the axis, seen at clip 320.
  const filas = 40
  // Projected afresh on each call, because `ajustar` changes the camera's matrix between them.
  const punto = () => {
    const p = new Vector3(0, ((filas * 64) / 58 / 320) * 10, -10)
    return p.applyMatrix4(demo.camara.projectionMatrix).y
  }
  for (const [encuadre, asp] of [
    ['juego', 1.2946],
    ['llenar', 2],
    ['cine', 16 / 9],
    ['cine', 0.5],
  ] as const) {
    demo.encuadre = encuadre
    ajustar(demo, asp)
    const { yT, hW } = encuadre === 'cine' ? ventanaCine(asp) : { yT: 0, hW: 224 }
    // Projected heights run from 1 at the top to -1 at the bottom; this turns them into rows of
    // the window, counted from `yT`.
    const fila = yT + ((1 - punto()) / 2) * hW
    // The axis lies at row 112, half of 224, so the point belongs at row 72 in every framing.
    expect(fila).toBeCloseTo(112 - filas, 2)
    expect(demo.camara.fov).toBeCloseTo(42.234, 2)
  }
})
