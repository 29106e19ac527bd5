/*
 * Renders songs and effects into sample arrays and measures them, so that a change to an
 * instrument or a level fails here instead of being noticed by ear. Songs come from CANCIONES
 * through grabarCancion, effects from the resident and stage tables through grabarEfecto. What
 * they return goes to pico for clipping and silence, to altura for pitch, or to the loudness
 * functions. Tests that need several sounds at once share one chip, which must get its tables
 * before any effect is asked for.
 */
import { expect, test } from 'vitest'
import { decodificarADPCM } from '../../visor/audio_consola'
import { EFECTOS_REGLAS, SE, sonido } from '../../visor/sonido'
import { HZ } from '../../visor/spu-worklet'
import { SE as VOCAST } from '../../visor/vocast'
import { codificar } from './adpcm'
import { CANCIONES } from './canciones'
import { DE_ESCENARIO, type Efecto, qtn, RESIDENTES, tablaResidente } from './efectos'
import { altura, chipListo, copia, grabar, grabarCancion, segundosDePaso } from './grabar'
import { grabarEfecto } from './grabar_efecto'
import { PASOS_SUELO, SONIDO, SONIDO_CIMA, SONIDO_VIVERO } from './nombres'
import { sostenida } from './ondas'
import type { Pista } from './partitura'
import { asoma, perfil, sonoridad, sonoridadMedia } from './sonoridad'

/**
 * Largest absolute sample over all channels. The inner reduce starts at 0, so an empty channel
 * counts as silence.
 */
const pico = (canales: Float32Array[]) =>
  Math.max(...canales.map(c => c.reduce((a, v) => Math.max(a, Math.abs(v)), 0)))

test('the encoder keeps a wave, and a loop joins without a corner', () => {
  const { x } = sostenida(440, 0.1, n => 1 / n ** 2)
  const fuerte = x.map(v => v * 0.5)
  const bytes = codificar(fuerte, true)
  // Decoded twice in a row, as the chip does it.
  const dos = decodificarADPCM(Uint8Array.from([...bytes, ...bytes]))[0]!
  let error = 0
  // The modulo folds the second pass back onto the single wave, so the seam at x.length is
  // compared like any other sample. That works only while one pass decodes to exactly x.length
  // samples; a longer one would shift the second pass and raise the error. The first 300 samples
  // are not compared.
  for (let i = 300; i < dos.length; i++)
    error = Math.max(error, Math.abs(dos[i]! / 32768 - fuerte[i % x.length]!))
  expect(error).toBeLessThan(0.02)
})

/** Tracks of the theme, by the notes that open them. */
const llevaTema = (p: Pista) =>
  p.escritas
    .slice(0, 5)
    .map(n => n.midi % 12)
    .join() === '2,5,4,9,7'

test.each(Object.entries(CANCIONES))(
  'the songs of %s share the theme, and its notes are heard as written',
  (_, canciones) => {
    for (const [nombre, hacer] of Object.entries(canciones)) {
      // Songs whose name starts with odrel need not carry the theme.
      if (nombre.startsWith('odrel')) continue
      const c = hacer()
      const tema = c.pistas.find(llevaTema)
      expect(tema, nombre).toBeDefined()
      const notas = tema!.escritas.slice(0, 5)
      const fin = segundosDePaso(c, notas[4]!.en + notas[4]!.largo)
      // Only the theme's track is rendered, because other tracks sounding with it would disturb
      // the pitch reading. The extra 0.3 s leaves room after the fifth note.
      const [izq, der] = grabarCancion({ ...c, pistas: [tema!] }, fin + 0.3)
      const oidas = notas.map(n => {
        const dura = segundosDePaso(c, n.largo) - segundosDePaso(c, 0)
        // Pitch is read 30% into the note but at most 0.4 s in: a note of 1 s is read at 0.3 s,
        // one of 2 s at 0.4 s.
        const h = altura(
          izq.map((v, i) => v + der[i]!),
          segundosDePaso(c, n.en) + Math.min(0.4, dura * 0.3),
          0.07,
        )
        // Rounds to the nearest semitone and drops the octave, so 74 and 62 both give 2, a D. A
        // null stays in the list and fails the comparison.
        return h === null ? null : Math.round(h) % 12
      })
      expect(oidas, nombre).toEqual([2, 5, 4, 9, 7])
    }
  },
)

test('no song clips; the credits end by themselves, the others go on', () => {
  for (const canciones of Object.values(CANCIONES)) {
    for (const [nombre, hacer] of Object.entries(canciones)) {
      const seg = nombre === 'creditos' ? 66 : 12
      const canales = grabarCancion(hacer(), seg)
      expect(pico(canales), nombre).toBeLessThan(0.9)
      // The last two seconds: from 64 s for the credits, from 10 s for the rest.
      const final = canales.map(x => x.subarray((seg - 2) * HZ))
      if (nombre === 'creditos') expect(pico(final)).toBeLessThan(0.001)
      else expect(pico(final), nombre).toBeGreaterThan(0.05)
    }
  }
})

test('the music box is wound up before it falls silent', () => {
  const canales = grabarCancion(CANCIONES.salas.cajita(), 36)
  // Collects the numbers of the silent seconds instead of a yes or no, so a failure shows where
  // the box ran down.
  const callado = Array.from({ length: 35 }, (_, s) => s).filter(
    s => pico(canales.map(c => c.subarray(s * HZ, (s + 1) * HZ))) < 0.01,
  )
  expect(callado).toEqual([])
})

test('all that the engine asks for by name is there', () => {
  const ids = [...Object.values(SE), ...Object.values(EFECTOS_REGLAS)]
  const propios = [...Object.values(PASOS_SUELO).flat(), ...Object.values(SONIDO)]
  for (const [escenario, efectos] of Object.entries(DE_ESCENARIO)) {
    // Ids below 128 are looked up among the residents, the others in the stage's own table: 83
    // must be resident, 160 must be in every stage.
    const faltan = [...ids, ...propios].filter(id => !(id < 128 ? RESIDENTES : efectos)[id])
    expect(faltan, escenario).toEqual([])
  }
})

/** A calm song's loudness, in LUFS: what all else is measured by. */
const CALMA = -21
const SIRENA = 42
const SORPRESA = 83
const EXPLOSION = 41
const BOTAS = [160, 161, 162, 163, 164, 165, 166, 167]
/** What is left of a volume of 63 at 5 m, and over the player's shoulder while he runs. */
const A_5_M = 30
const AL_HOMBRO = 39

test.each(['salina', 'bombas', 'vivero', 'torre'] as const)(
  'in %s steps are heard above both songs, and an alarm is no blow',
  st => {
    const calma = grabarCancion(CANCIONES[st].calma(), 24)
    const alerta = grabarCancion(CANCIONES[st].alerta(), 24)
    // For each octave perfil gives the level that three quarters of the song's 0.05 s stretches
    // stay within: of 480 stretches in 24 s, the one at index 360 when sorted. asoma then needs
    // just one octave and one moment to rise above it.
    for (const musica of [calma, alerta].map(perfil)) {
      expect(asoma(grabarEfecto(SORPRESA, 1), musica), '!').toBeGreaterThan(6)
      for (const id of BOTAS)
        expect(asoma(grabarEfecto(id, 1, DE_ESCENARIO[st], A_5_M), musica), `boot ${id}`).toBeGreaterThan(2)
      for (const id of [...PASOS_SUELO.hormigon, ...PASOS_SUELO.metal, ...PASOS_SUELO.madera])
        expect(asoma(grabarEfecto(id, 1, DE_ESCENARIO[st], AL_HOMBRO), musica), `step ${id}`).toBeGreaterThan(
          2,
        )
    }
    // Allows -23 to -19 LUFS on average.
    expect(Math.abs(sonoridadMedia(calma) - CALMA)).toBeLessThan(2)
    expect(sonoridadMedia(alerta) - sonoridadMedia(calma)).toBeLessThan(6)
    expect(sonoridad(grabarEfecto(SIRENA, 2))).toBeLessThan(sonoridadMedia(calma) + 6)
  },
)

test('a call that ends is no louder than one that begins', () => {
  const chip = chipListo()
  chip.mensaje({ tipo: 'residente', datos: tablaResidente() })
  // Each of both portraits closes with it.
  const cierra = { tipo: 'se', codigo: VOCAST.DISCONNECT | DELANTE } as const
  expect(sonoridad(grabar(chip, [cierra, cierra], 2))).toBeLessThan(
    sonoridad(grabarEfecto(VOCAST.CONNECT, 2)),
  )
})

test('birds that never rest stay below the song and the boots of the glasshouse', () => {
  const { vivero } = DE_ESCENARIO
  const cuervos = Array.from({ length: 8 }, (_, i) => SONIDO_VIVERO.cuervos + i)
  // splice takes the fourth id out of cuervos and returns it, so the quiet limit below covers the
  // other seven and the loud one covers this.
  const grito = cuervos.splice(3, 1)
  for (const id of cuervos) expect(sonoridad(grabarEfecto(id, 1, vivero))).toBeLessThan(CALMA - 6)
  for (const id of [...grito, SONIDO_VIVERO.despiertan])
    expect(sonoridad(grabarEfecto(id, 3, vivero))).toBeGreaterThan(CALMA)
})

test('a blast is louder than any gun, and shots at him louder than his own feet', () => {
  const fuerte = (id: number) => sonoridad(grabarEfecto(id, 2))
  expect(fuerte(EXPLOSION)).toBeGreaterThan(Math.max(...[SE.Tervik, SE.RIFLE, SE.BRANNOC].map(fuerte)))
  for (const id of [SE.DISPARO_E, SE.DISPARO_E2, SE.DAÑO1, SE.DAÑO2])
    expect(fuerte(id), `${id}`).toBeGreaterThan(fuerte(SE.PASO_I) + 2)
})

/** At arm's length: from one side, and straight ahead. */
const AL_LADO = (60 << 8) | (-22 << 16)
/**
 * The volume sits above the low eight bits, so an id below 256 can be joined with a bitwise or: 41
 * becomes 15360 + 41 = 15401. An earlier test uses this constant too, which works because vitest
 * runs test bodies after the module has been evaluated.
 */
const DELANTE = 60 << 8
/** 3 dB above full scale: the page turns so much down for a moment, and nobody hears that it does. */
const LIMITE = 10 ** (3 / 20)

test.each([
  ['a grenade, shots and cries', 'torre', 'alerta', [41, 145], [25, 45]],
  [
    "Odrel's key and his steam",
    'cima',
    'odrelOscuro',
    [SONIDO_CIMA.llavazo, SONIDO_CIMA.chorro, SONIDO_CIMA.silba, SONIDO.valvula],
    [25],
  ],
] as const)('%s leave room for one another, and each sound is heard', (_, st, nombre, alLado, delante) => {
  // Both rows take their song from torre, even the one whose effects come from cima.
  const cancion = CANCIONES.torre[nombre]()
  const efectos = DE_ESCENARIO[st]
  const chip = chipListo()
  chip.mensaje({ tipo: 'volumen', v: sonido.volumen })
  chip.mensaje({ tipo: 'residente', datos: tablaResidente() })
  chip.mensaje({ tipo: 'qtn', buf: copia(qtn(efectos)) })
  // Starts the song on the same chip that gets the blows, so the recordings below contain both.
  grabarCancion(cancion, 1, chip)
  const golpes = [...alLado.map(id => id | AL_LADO), ...delante.map(id => id | DELANTE)].map(
    codigo => ({ tipo: 'se', codigo }) as const,
  )
  // Wherever in the song they fall.
  for (let vez = 0; vez < 12; vez++) expect(pico(grabar(chip, golpes, 2.6))).toBeLessThan(LIMITE)
  // The song alone, without the blows, is what each sound is measured against.
  const musica = perfil(grabarCancion(cancion, 24))
  for (const id of [...alLado, ...delante])
    expect(asoma(grabarEfecto(id, 1, efectos), musica), `${id}`).toBeGreaterThan(4)
})

test('every effect can be heard, does not clip and frees its channels', () => {
  const probar = (id: number, efectos?: Record<number, Efecto>) => {
    const e = (efectos ?? RESIDENTES)[id]!
    const canales = grabarEfecto(id, 4, efectos)
    const nombre = `0x${id.toString(16)}`
    expect(pico(canales), nombre).toBeGreaterThan(0.05)
    expect(pico(canales), nombre).toBeLessThan(0.99)
    expect(sonoridad(canales), `loudness of ${nombre}`).toBeLessThan(CALMA + 12)
    // An effect without sinFin must be silent for the last 0.3 s of the 4 s recorded.
    if (!e.sinFin) expect(pico(canales.map(c => c.subarray(3.7 * HZ))), nombre).toBeLessThan(0.001)
  }
  for (const id of Object.keys(RESIDENTES)) probar(Number(id))
  // Compares by object identity: an effect shared by several stages is tested once, with the table
  // of the first stage that has it.
  const probados = new Set<Efecto>()
  for (const efectos of Object.values(DE_ESCENARIO)) {
    for (const [id, e] of Object.entries(efectos)) {
      if (probados.has(e)) continue
      probados.add(e)
      probar(Number(id), efectos)
    }
  }
})
