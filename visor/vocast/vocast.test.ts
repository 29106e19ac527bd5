/*
 * Drives a radio through calls, dial, memory, save page and voices, and checks what a player or
 * the script would notice: state, shown message, sounds, stored contacts. `conLlamada` puts call 7
 * on the dial at 30005 and lets a false `fetch` serve its events. The radio moves on only by the
 * ticks that a test asks for, through `pasar`, `tocar` or `hasta`, so spans can be checked to the
 * tick. Stubbed globals and the log receiver are taken back after each test; spies are not, and a
 * test that leaves one on a shared object has to restore it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { ponerPagina } from '../comun/pagina_falsa'
import { ponerRegistrador } from '../comun/registro'
import { Guion, HASH } from '../vocast_zsl'
import { P } from './botones'
import { tocarMemoria } from './memoria'
import { senalar } from './pregunta'
import { bancoDeRadio, conContactos } from './pruebas_vocast'
import { RelojAudio } from './reloj_audio'
import { SE } from './sonidos'
import { ESTADO } from './tipos'
import { Vocast } from './vocast'
import { Voces } from './voces'
import { repartirSub } from './voz_llamada'

const MIRTA = 30005
/**
 * The path that `cargarLlamada` builds from the code 7; the false `fetch` knows files by it.
 */
const ARCHIVO = 'assets/vocast/llamadas/7.json'
const dice = (t: string) => ({ tipo: 'hablar', personaje: 1, t })

let errores: string[] = []
beforeEach(() => {
  errores = []
  // Keeps the texts of errors only, so that a test can compare the whole list.
  ponerRegistrador((_, t, error) => void (error && errores.push(t)))
})
afterEach(() => {
  ponerRegistrador(null)
  vi.unstubAllGlobals()
})

/** A radio on whose dial Mirta answers with these events. */
function conLlamada(eventos: unknown[] | null, mas: object = {}) {
  const cierres: number[][] = []
  // With null no file is served, and the call's `fetch` answers 404.
  const b = bancoDeRadio(eventos ? { [ARCHIVO]: { eventos, ...mas } } : {}, {
    alCerrar: ({ tipo, freq }) => void cierres.push([tipo, freq]),
  })
  // Ties call 7 to this frequency; the next line turns the dial there, so that a single press
  // rings it.
  b.v.guion.radioBase(MIRTA, 7)
  b.v.freq = MIRTA
  return { ...b, cierres }
}

test('a call from dialling to its end: lines, contact, question, branch, and what the script hears', async () => {
  const { v, tocar, hasta, cierres } = conLlamada([
    dice('uno'),
    { tipo: 'contacto', freq: MIRTA, nombre: 'MIRTA' },
    { tipo: 'pregunta', opciones: ['a', 'b', 'c'] },
    {
      tipo: 'switch',
      valor: { var: '$w:L000a' },
      casos: [
        { caso: 2, eventos: [dice('tres')] },
        { caso: null, eventos: [dice('otra')] },
      ],
    },
  ])
  expect(v.abrir()).toBe(true)
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('CIRCLE')
  await hasta(() => v.mensaje === 'uno')
  await tocar('CIRCLE')
  await hasta(() => v.estado === ESTADO.pregunta)
  // The third DOWN changes nothing, as the index stops at 2. CIRCLE leaves that 2 in the result
  // variable, where the switch finds it and takes 'tres'.
  await tocar('DOWN', 'DOWN', 'DOWN', 'CIRCLE')
  await hasta(() => v.mensaje === 'tres')
  await tocar('CIRCLE')
  await hasta(() => v.estado === ESTADO.dial)
  expect(v.guion.memoria.lista).toEqual([{ freq: MIRTA, nombre: 'MIRTA' }])
  await tocar('SELECT')
  await hasta(() => !v.abierto)
  // Kind 0 is a screen that the player opened himself; the forced call further down closes with 2.
  expect(cierres).toEqual([[0, MIRTA]])
})

test('who hurries through the last lines rings nobody again; after a moment the dial calls', async () => {
  const { v, tocar, hasta, pasar } = conLlamada([dice('uno')])
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('CIRCLE')
  await hasta(() => v.mensaje === 'uno')
  await tocar('CIRCLE')
  await hasta(() => v.estado === ESTADO.dial)
  // Six presses, 8 ticks apart: 48 ticks of hurry in which the dial must not ring. Only the quiet
  // ticks after them make the next press count.
  for (let n = 0; n < 6; n++) {
    await tocar('CIRCLE')
    await pasar(6)
  }
  expect(v.estado).toBe(ESTADO.dial)
  await pasar(20)
  await tocar('CIRCLE')
  expect(v.estado).toBe(ESTADO.llama)
})

// Row 179 gives (179 − 132 − 6 + 3) / 18 = 2.4, the third answer. Row 154 lies two rows above the
// second, which begins at 156, and gives 19 / 18, still index 1. Row 60 gives −5, where there is
// no answer, so the first stays highlighted.
test.each([
  ['the third answer', 179, 'tres'],
  ['a little above the second', 154, 'dos'],
  ['beside all of them', 60, 'uno'],
])('a finger on %s', async (_, y, dicho) => {
  const { v, tocar, hasta } = conLlamada([
    { tipo: 'pregunta', opciones: ['a', 'b', 'c'] },
    {
      tipo: 'switch',
      valor: { var: '$w:L000a' },
      casos: ['uno', 'dos', 'tres'].map((d, caso) => ({ caso, eventos: [dice(d)] })),
    },
  ])
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('CIRCLE')
  await hasta(() => v.estado === ESTADO.pregunta)
  // Only moves the highlight; the choice is made by the CIRCLE that follows.
  senalar(v, y)
  await tocar('CIRCLE')
  await hasta(() => v.mensaje === dicho)
})

test('a call without its file ends at once and the dial is back', async () => {
  const { v, tocar, hasta } = conLlamada(null)
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('UP')
  expect(v.estado).toBe(ESTADO.llama)
  await hasta(() => v.estado === ESTADO.dial, 60)
  // Exactly one error, with the text that `traer` throws; the call ends through `PIDE.fin` because
  // it has no `datos`.
  expect(errores).toEqual([`llamada ${ARCHIVO}: 404`])
})

test('without a voice its lines show and the call goes on', async () => {
  const { v, tocar, hasta } = conLlamada([
    { tipo: 'voz', vox: 9, eventos: [dice('uno'), dice('dos')] },
    dice('tres'),
  ])
  // No sound can be had for voice 9. The player then sets the pace, one CIRCLE a line, and 'tres'
  // shows that the block does not wait for a voice that never began.
  v.voces.cargar = async () => null
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('UP')
  for (const t of ['uno', 'dos', 'tres']) {
    await hasta(() => v.mensaje === t)
    await tocar('CIRCLE')
  }
  await hasta(() => v.estado === ESTADO.dial)
})

test('a voice shows its lines by itself and moves the lips; cross skips it', async () => {
  const eventos = [
    { tipo: 'voz', vox: 9, eventos: [dice('uno'), dice('dos')] },
    { tipo: 'voz', vox: 10, eventos: [dice('tres')] },
  ]
  const { v, tocar, hasta } = conLlamada(eventos)
  // No sound comes out: the voice runs by the wall clock.
  let ms = 0
  // The voice's time is in the test's hands and stands still unless `seguir` moves it.
  vi.spyOn(performance, 'now').mockImplementation(() => ms)
  // Moves the clock by one frame at every look, before it asks whether the condition holds.
  const seguir = async (que: () => boolean) =>
    hasta(() => {
      ms += 1000 / 30
      return que()
    })
  // Times in seconds. The spans carry no words, as these come from the lines of the block: 'uno'
  // from 0.2 to 0.9, 'dos' from 1 to 1.8.
  const datos = {
    seg: 2,
    sub: [
      [0.2, 0.9, ''],
      [1, 1.8, ''],
    ] satisfies [number, number, string][],
    lip: [
      [0.2, '1', 2],
      [0.3, '1', 4],
    ] satisfies [number, string, number][],
  }
  const ctx = { state: 'suspended', resume: async () => {}, currentTime: 0 }
  v.voces.ctx = () => ctx as unknown as AudioContext
  v.voces.cargar = async () => ({ datos, buffer: {} as AudioBuffer, offset: 0, idioma: 'en' })
  // Timers fire at once, since no real time is to pass here.
  vi.stubGlobal('setTimeout', (f: () => void) => f())
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('UP')
  await seguir(() => v.mensaje === 'uno')
  // Past both lip entries, at 0.2 and 0.3. The eye's value is handed out once: the second look
  // gives the same mouth, but eye 0.
  await seguir(() => v.tiempoVoz() > 0.4)
  expect({ ...v.paku(1) }).toEqual({ boca: 2, ojo: 1 })
  expect({ ...v.paku(1) }).toEqual({ boca: 2, ojo: 0 })
  // In the gap between 0.9 and 1 no line is shown.
  await seguir(() => v.mensaje === null)
  await seguir(() => v.mensaje === 'dos')
  await tocar('CROSS')
  // Cross ends the voice but not the line: 'dos' stays until the player presses CIRCLE, as in a
  // call without sound.
  expect([v.estado, v.mensaje, v.estadoVoz()]).toEqual([ESTADO.linea, 'dos', -1])
  await tocar('CIRCLE')
  await hasta(() => v.mensaje === 'tres')
  // The line of the second block shows while no voice is running.
  expect(v.voz).toBeNull()
})

test('a call in the language of the texts brings its own font and voice numbers', async () => {
  const { idioma } = await import('../idioma')
  // Makes the text language Spanish, so that the translated file is tried first; the English one
  // is there to show that it is passed over.
  vi.spyOn(idioma, 'texto', 'get').mockReturnValue('es')
  const b = bancoDeRadio({
    [ARCHIVO]: { eventos: [dice('one')] },
    'assets/idiomas/es/vocast/llamadas/7.json': { eventos: [{ tipo: 'voz', vox: 70, eventos: [] }] },
  })
  const pedidas: unknown[] = []
  b.v.voces.cargar = async (...quien) => {
    pedidas.push(quien)
    return null
  }
  // The high byte of the code falls away, and file 7 is read.
  await b.v.iniciarLlamada(MIRTA, 0x5000007)
  expect(b.v.cs.llamada?.datos?.idioma).toBe('es')
  // Voice numbers belong to the file that names them, so the language goes along with the number.
  expect(pedidas).toEqual([[70, 'es']])
  // Even an empty `extra` marks a call from elsewhere: it is read in English, from the radio's own
  // file as no `url` is given.
  await b.v.iniciarLlamada(MIRTA, 7, {})
  expect(b.v.cs.llamada?.datos?.idioma).toBe('en')
  // `afterEach` takes back stubbed globals only; left in place, the spy would give the later tests
  // Spanish texts.
  vi.restoreAllMocks()
})

// 200 ticks count; the 50 with `puedeAbrir` false and the 50 with `radioOff` do not. 159 more make
// 359 and the call still rings; the next tick is the 360th and ends it.
test('a call rings for 360 ticks that could be heard, three times aloud', async () => {
  let puede = true
  const { v, se, pasar } = bancoDeRadio({}, { puedeAbrir: () => puede })
  v.llamadaEntrante(MIRTA, 7)
  await pasar(200)
  puede = false
  await pasar(50)
  puede = true
  v.guion.radioOff = true
  await pasar(50)
  expect(v.abrir()).toBe(false)
  v.guion.radioOff = false
  await pasar(159)
  expect(v.entrante.freq).toBe(MIRTA)
  await pasar()
  expect(v.entrante.freq).toBe(0)
  expect(se).toEqual([SE.CALL, SE.CALL, SE.CALL])
})

test('a forced call holds the player for 40 ticks, opens, and closes by itself', async () => {
  const { v, pasar, tocar, hasta, cierres } = conLlamada([dice('oye')])
  // The third argument forces the call. For 40 ticks the pad is held and the screen shut; the 41st
  // frees the one and opens the other.
  v.llamadaEntrante(MIRTA, 7, 5)
  await pasar(40)
  expect([v.padTrabado, v.abierto]).toEqual([true, false])
  await pasar()
  expect([v.padTrabado, v.abierto]).toEqual([false, true])
  await hasta(() => v.mensaje === 'oye')
  await tocar('CIRCLE')
  // Nobody presses SELECT: after its last line a forced call shuts the screen instead of going
  // back to the dial.
  await hasta(() => !v.abierto)
  expect(cierres).toEqual([[2, MIRTA]])
})

test('without its fonts the radio stays shut and holds nobody', async () => {
  const { v, pasar } = bancoDeRadio({})
  v.listo = false
  // No files are served, so the fonts cannot load.
  expect(await v.cargar()).toBe(false)
  v.llamadaEntrante(MIRTA, 7, 5)
  // Longer than the 40 ticks of a forced call, which would by now have held the pad and opened the
  // screen.
  await pasar(60)
  expect([v.abrir(), v.abierto, v.padTrabado]).toEqual([false, false, false])
  expect(errores.at(-1)).toContain('stays shut')
})

test('the dial: a step at once, ten ticks of rest, then one a tick; it goes round', async () => {
  const { v, pasar, hasta, tocar } = bancoDeRadio({})
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  v.boton('der', true)
  await pasar(30)
  // In 30 ticks: one step at once, ten of rest, 19 steps in the 19 that remain, 20 in all from
  // 30000.
  expect(v.freq).toBe(30020)
  v.boton('der', false)
  v.freq = 30000
  await tocar('LEFT')
  // One step below the lowest frequency lands on the highest, 199 above it.
  expect(v.freq).toBe(30199)
  await tocar('UP')
  await hasta(() => v.mensaje === 'NO RESPONSE', 31)
})

test('the memory opens where the last call was, refuses to leave the list, and dials', async () => {
  const guion = new Guion({ memoria: conContactos(12, 10) })
  const { v, hasta, tocar, se } = bancoDeRadio({}, { guion })
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('DOWN')
  // Entry 10 of 12 is the last call's, and the list is scrolled so that it can be seen.
  expect(v.mem).toMatchObject({ top: 4, idx: 10 })
  await tocar('DOWN', 'RIGHT', 'RIGHT')
  // DOWN goes to 11, the last entry; both RIGHT presses are refused and move neither the choice
  // nor the list.
  expect(v.mem).toMatchObject({ top: 4, idx: 11 })
  expect(se.filter(n => n === SE.RCURSOR)).toHaveLength(3)
  // Takes the place of a drawing context: whatever is called on it does nothing, and whatever is
  // set is accepted. The bench itself draws only the faces.
  v.dibujar = () => v.dibujarMemoria(new Proxy(Object(), { get: () => () => {}, set: () => true }))
  await tocar('CIRCLE')
  await hasta(() => v.estado === ESTADO.nadie, 12)
  // 30011 is entry 11; no call is tied to it, so the radio ends in `nadie`.
  expect(v.freq).toBe(30011)
})

// The touch answers with the button to press. On a name it also moves the choice: 30006 is entry
// 6, the third from `top` 4. On the arrow the choice stays at 30010, because the DOWN it returns
// is what will move it.
test.each([
  ['a name calls that one', [40, 158], 'CIRCLE', 30006],
  ['the arrow below goes on down the list', [160, 215], 'DOWN', 30010],
  ['the frame means nobody', [160, 60], null, 30010],
] as const)('a finger on the memory: %s', async (_, [x, y], pulsa, freq) => {
  const { v, hasta, tocar, pasar } = bancoDeRadio({}, { guion: new Guion({ memoria: conContactos(12, 10) }) })
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  v.dibujar = () => v.dibujarMemoria(new Proxy(Object(), { get: () => () => {}, set: () => true }))
  await tocar('DOWN')
  await pasar(6)
  expect(tocarMemoria(v, x, y)).toBe(pulsa ? P[pulsa] : 0)
  expect(v.mem?.lista[v.mem.idx].freq).toBe(freq)
})

test('the save page stores the game, tells of a failure, and the call goes on', async () => {
  const nombres = ['Ponds', '', 'Pumps', '']
  // Flags 0x100 are `SIN_VOCES`; the save page must clear them, which the check for 0 below
  // proves.
  const { v, hasta, tocar, pasar } = conLlamada([{ tipo: 'guardar', area: 2, nombres }, dice('ya')], {
    flags: 0x100,
  })
  v.guion.st = 'bombas'
  v.guion.vars.set('$b:G0005', 9)
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('UP')
  await hasta(() => v.estado === ESTADO.guardar)
  await tocar('UP', 'CIRCLE')
  const [uno, , tres] = Vocast.partidas()
  expect(uno).toBeNull()
  // Area 2 picks 'Pumps' from the names, and the variable G0005 is stored as the pair of its
  // number and value. After UP the record lies in the third slot while the first is still empty.
  expect(tres).toMatchObject({ area: 'Pumps', areaIdx: 2, st: 'bombas', freq: MIRTA, vars: { g: [[5, 9]] } })
  await hasta(() => v.mensaje === 'ya')
  expect(v.cs.flags).toBe(0)

  v.iniciarGuardado()
  // What is read back is '{', which is no JSON; the page must take that for three empty slots and
  // not throw.
  vi.stubGlobal('localStorage', { ...almacenFalso(new Map(), () => true), getItem: () => '{' })
  v.pasoGuardado({ press: 16, release: 0, status: 16 })
  expect(v.guardado).toMatchObject({ fase: 2, partidas: [null, null, null] })
  // One more tick, to show that the page can go on after the failure.
  await pasar()
})

/** A face whose picture stays for ever, and a call that waits for its end. */
const ETERNA = {
  caras: { '0005': { tipo: 'completa', carpeta: 'x', cuadros: [{ img: 'a.png', espera: 1e9 }] } },
}
const espera = { tipo: 'cara', personaje: 1, cara: 5, espera: true }

test.each([
  ['lines', [dice('uno'), dice('dos')]],
  ['a voice that nobody hears end', [{ tipo: 'voz', vox: 9, eventos: [dice('uno')] }]],
  ['a face that never comes to its end', [espera, dice('uno')]],
  ['a long rumble', [{ tipo: 'sonido', sub: 'vibracion', frames: 3000 }]],
  ['a question', [{ tipo: 'pregunta', opciones: ['a', 'b'] }]],
  ['a save page', [{ tipo: 'guardar', area: 1, nombres: [] }]],
])('whoever holds cross gets out of %s, and the call has done its part', async (_, eventos) => {
  // A contact and a last line follow whatever holds the call up. The contact must be stored even
  // when the player leaves, as the script may count on it.
  const { v, hasta, tocar, pasar } = conLlamada(
    [...eventos, { tipo: 'contacto', freq: MIRTA, nombre: 'MIRTA' }, dice('fin')],
    ETERNA,
  )
  // Voices never finish loading, so the block with voice 9 cannot end by itself.
  v.voces.cargar = () => new Promise(() => {})
  v.guion.vars.resultado = 1
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('CIRCLE')
  // Long enough for each call to reach the place where it gets stuck.
  await pasar(60)
  const antes = v.estado
  v.boton('cruz', true)
  await pasar(30)
  // A short press still does what it always did.
  if (antes !== ESTADO.voz && antes !== ESTADO.guardar) expect(v.estado).toBe(antes)
  await hasta(() => v.estado === ESTADO.dial, 120)
  expect(v.guion.memoria.lista).toHaveLength(1)
  // A question that was left counts as −1, no answer. Elsewhere the 1 set before the call has to
  // survive.
  expect(v.guion.vars.resultado).toBe(antes === ESTADO.pregunta ? -1 : 1)
})

test('a call that never loads is given up by whoever holds cross', async () => {
  const { v, hasta, tocar } = conLlamada([])
  // Neither answers nor fails, so `cargando` stays true and no error comes to end the call.
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('CIRCLE')
  v.boton('cruz', true)
  await hasta(() => v.estado === ESTADO.dial, 200)
})

test('a face that would fade for years comes at once', async () => {
  // `hablar` sleeps until the portrait is done when it has frames, so 1e9 of them would keep the
  // line away; it has to show within the 200 ticks of `hasta`.
  const { v, hasta, tocar } = conLlamada([{ ...dice('uno'), cara: 5, frames: 1e9 }], {
    caras: { '0005': { tipo: 'simple', carpeta: 'x' } },
  })
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('CIRCLE')
  await hasta(() => v.mensaje === 'uno')
})

test('closing ends the task for good', async () => {
  const { v, hasta, tocar, pasar } = conLlamada([dice('uno'), { tipo: 'contacto', freq: 1, nombre: 'x' }])
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('UP')
  await hasta(() => v.mensaje === 'uno')
  v.cerrarDelTodo()
  // A late wake after closing: the task must not go on to its next event, which would store the
  // contact.
  v.despertarTarea(true)
  await pasar(3)
  expect(v.guion.memoria.lista).toEqual([])
})

test('a face that the player speaks with is asked for on the right', async () => {
  const { v, hasta, tocar } = conLlamada([{ ...dice('yo'), personaje: HASH.ORVEK, cara: 5, frames: 4 }])
  const lados: unknown[] = []
  // The real method still runs behind the recorder, or `hablar` would wait for a portrait that
  // nobody asked for.
  const pedir = v.pedirCara.bind(v)
  v.pedirCara = (...que) => {
    lados.push(que)
    pedir(...que)
  }
  v.abrir()
  await hasta(() => v.estado === ESTADO.dial)
  await tocar('UP')
  // The file defines no such face: nobody waits for it.
  await hasta(() => v.mensaje === 'yo')
  // Side 1 is the right one; 4 frames are at least 1, so the request also asks to be waited for.
  expect(lados).toEqual([[1, HASH.ORVEK, 5, 4, true]])
})

test('five lines share the span of three by their length', () => {
  const sub: [number, number, string][] = [
    [1, 2, ''],
    [3, 4, ''],
    [5, 6, ''],
  ]
  // The expected times share out the 5 seconds from 1 to 6: one each for 'a' and 'bb', three for
  // the 24 letters. Each line ends 0.05 early, which leaves a short gap before the next.
  const lineas = repartirSub(sub, ['a', 'bb', 'x'.repeat(24)])
  expect(lineas.map(l => l.slice(0, 2).map(t => Math.round(Number(t) * 100) / 100))).toEqual([
    [1, 1.95],
    [2, 2.95],
    [3, 5.95],
  ])
})

test('24 voices are kept, by number, numbering language and voice language', async () => {
  const voces = new Voces({ base: 'assets/vocast/', op: {} })
  voces.ctx = () => null
  // Numbers that are no voice give null and take no room in the cache, while 0 is a valid number.
  expect(await voces.cargar(-1)).toBeNull()
  expect(await voces.cargar(Number.NaN)).toBeNull()
  expect(voces.cache.size).toBe(0)
  const primera = voces.cargar(0)
  // The very same promise: a second request joins the load that is under way.
  expect(voces.cargar(0)).toBe(primera)
  expect(voces.cargar(0, 'es')).not.toBe(primera)
  for (let id = 1; id <= 23; id++) void voces.cargar(id)
  // Voice 0 in two numberings and 23 more make 25, one too many. The oldest, 'en:en:0', has gone,
  // so 'es:en:0' now stands first.
  expect([...voces.cache.keys()].slice(0, 2)).toEqual(['es:en:0', 'en:en:1'])
  expect(voces.cache.size).toBe(24)
})

test('a loose voice brings the lines of the text language in its own time; a second one takes over, but lets others finish', async () => {
  const { idioma } = await import('../idioma')
  const { caption } = await import('../caption')
  vi.spyOn(idioma, 'texto', 'get').mockReturnValue('es')
  let otroHabla = false
  const { v, pasar } = bancoDeRadio({}, { otroHabla: () => otroHabla })
  // Just enough of a page element for the caption layer to be built and measured.
  const getBoundingClientRect = () => ({ top: 0, height: 0 })
  const capa = { style: {}, hidden: false, replaceChildren() {}, getBoundingClientRect }
  ponerPagina({ createElement: () => capa })
  vi.stubGlobal('requestAnimationFrame', () => 0)
  // Every sound source that is made lands here, so that the test can end one by hand through
  // `onended`.
  const fuentes: { onended: () => void }[] = []
  const nivel = { gain: { setTargetAtTime() {} }, connect() {}, disconnect() {} }
  const ctx = {
    state: 'running',
    currentTime: 100,
    createGain: () => nivel,
    createBufferSource() {
      const f = { context: ctx, connect: () => nivel, start() {}, stop() {}, onended() {} }
      fuentes.push(f)
      return f
    },
  }
  v.voces.ctx = () => ctx as unknown as AudioContext
  v.voces.cargar = async () => ({
    datos: { sub: [[0, 20, 'long']] },
    buffer: {} as AudioBuffer,
    offset: 0,
    idioma: 'en',
  })
  // The lines in the text language, with times of their own that differ from the English 0 to 20.
  v.voces.subtitulosEn = async () => [
    [0, 5, 'uno'],
    [5, 10, 'dos'],
  ]
  const fin = v.reproducirVoz(1, { retraso: 2 })
  await pasar()
  // While a loose voice is on, the radio cannot be opened.
  expect([v.estadoVoz(), v.abrir()]).toEqual([2, false])
  const dice = [1, 9, 10, 18].map(t => {
    ctx.currentTime = 100 + t
    return v.textoVozJuego()
  })
  // At 101 the voice has not begun to speak. At 118 the translated lines are over, although the
  // English one would last 20 seconds.
  expect(dice).toEqual(['', 'uno', 'dos', ''])
  ctx.currentTime = 105
  caption.poner(false)
  expect(v.textoVozJuego()).toBe('')
  caption.poner(true)

  void v.reproducirVoz(2, { subtitulos: false })
  await pasar()
  const segunda = v.vozJuego
  expect(v.textoVozJuego()).toBe('')
  // The first source reports its end only after the second voice has taken over. That settles the
  // first promise, but must leave the second voice alone.
  fuentes[0]?.onended()
  expect(await fin).toBe(true)
  expect(v.vozJuego).toBe(segunda)
  void v.reproducirVoz(3)
  // Stopped before its load has come back; the sound that arrives later must not start.
  v.pararVozJuego()
  await pasar()
  expect(v.vozJuego).toBeNull()

  otroHabla = true
  void v.reproducirVoz(4)
  await pasar(3)
  expect(v.vozJuego).toBeNull()
  otroHabla = false
  // Once the other speaker is silent the voice starts by itself, so this asks again until it is
  // there.
  await vi.waitFor(() => expect(v.vozJuego).not.toBeNull())
  vi.restoreAllMocks()
})

test('an audio clock that a page out of sight had held has not stopped; one that stands while he looks has', () => {
  const muro = vi.spyOn(performance, 'now')
  const reloj = new RelojAudio()
  const mirar = (ms: number) => {
    muro.mockReturnValue(ms)
    // The audio clock stands at 5 in every look; only the wall clock moves.
    return reloj.parado(5)
  }
  mirar(0)
  // A gap of 60 000 ms counts for 100 only, the longest a frame may take, so the clock is not yet
  // held to have stopped.
  const vuelve = mirar(60_000)
  // The looks go on 50 ms apart from those 100: 150 at index 0, 600 at index 9, which is not above
  // the limit, and 650 at index 10, the first to report a stop.
  const cuadros = Array.from({ length: 12 }, (_, i) => mirar(60_050 + 50 * i))
  expect([vuelve, cuadros.findIndex(s => s > 0)]).toEqual([0, 10])
  muro.mockRestore()
})
