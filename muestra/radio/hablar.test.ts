/*
 * Writes four voices into one package while the module loads, then decodes each recording and
 * measures the sound under every caption. The same limits are tried on a lone word and on whole
 * sentences, from low and high voices alike.
 */
import { expect, test } from 'vitest'
import { decodificarADPCM } from '../../visor/audio_consola'
import { escribirDicho } from '../mundo/dichos'
import { Paquete } from '../paquete'
import { sonoridadHabla } from '../sonido/sonoridad'
import { mirta, odrel, orvek, sabel } from './gente'
import { escribirVoz, NIVEL } from './hablar'
import { escribirSuelta } from './suelta'

const HZ = 8000

/** What is heard while each caption stands there. */
function tramos(p: Paquete, ruta: string): Float32Array[] {
  const { sub } = JSON.parse(new TextDecoder().decode(p.leer(`${ruta}.json`)))
  const [x = new Int16Array()] = decodificarADPCM(p.leer(`${ruta}.adpcm`) ?? new Uint8Array())
  // Captions count in seconds, so each is cut out by sample: one from 0.1 to 2.1 at 8000 Hz takes
  // 800 up to 16800.
  return sub.map(([de, a]: [number, number]) =>
    Float32Array.from(x.subarray(Math.round(de * HZ), Math.round(a * HZ)), v => v / 32768),
  )
}

const p = new Paquete()
escribirSuelta(p, 1, [
  sabel(
    "They're all staring at the pumps. The red door, now.",
    'Todos miran las bombas. La puerta roja, ahora.',
  ),
])
escribirSuelta(p, 2, [odrel('That book. Am I in it?', 'Ese libro. ¿Salgo yo?')])
escribirDicho(p, 3, [
  { quien: 'orvek', t: { en: 'I pull, and it shuts. Again!', es: 'Tiro, y se cierra. ¡Tira, y otra vez!' } },
  { quien: 'jardinera', t: { en: 'Bring the ledger home.', es: 'Lleva el libro a casa.' } },
])
escribirVoz(p, 4, [
  mirta(
    'Eight hundred jars, and one book that tells them apart.',
    'Ochocientos frascos, y un libro que los distingue.',
  ),
  orvek('I know the way.', 'Conozco el camino.'),
  sabel('Workshop.', 'Taller.'),
])

// Voice 4 has no Spanish path here, since `escribirVoz` makes one recording for both languages.
test.each([1, 2, 3].flatMap(id => [`vocast/vox/${id}`, `idiomas/es/vox/${id}`]).concat('vocast/vox/4'))(
  '%s: somebody speaks for most of the time for which his words stand there, all equally loud',
  ruta => {
    for (const x of tramos(p, ruta)) {
      const suena = (v: number) => Math.abs(v) > 0.02
      // In a silent stretch both searches give -1, the share is 0 and the test fails.
      expect((x.findLastIndex(suena) - x.findIndex(suena)) / x.length).toBeGreaterThan(0.6)
      expect(Math.abs(sonoridadHabla({ x, hz: HZ }) - NIVEL.sonoridad)).toBeLessThan(1.5)
      // Levelling keeps peaks below 0.6; the rest leaves room for the clicks, mixed in afterwards,
      // and for coding loss.
      expect(Math.max(...x)).toBeLessThan(NIVEL.pico + 0.1)
    }
  },
)
