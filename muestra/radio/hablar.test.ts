import { expect, test } from 'vitest'
import { decodificarADPCM } from '../../visor/audio_consola'
import { escribirDicho } from '../mundo/dichos'
import { Paquete } from '../paquete'
import { mirta, odrel, orvek, sabel } from './gente'
import { escribirVoz } from './hablar'
import { escribirSuelta } from './suelta'

/** Which part of each caption's time lies between the first and the last sound in it. */
function partes(p: Paquete, ruta: string): number[] {
  const { sub, hz } = JSON.parse(new TextDecoder().decode(p.leer(`${ruta}.json`)))
  const [x] = decodificarADPCM(p.leer(`${ruta}.adpcm`) ?? new Uint8Array())
  return sub.map(([de, a]: [number, number]) => {
    const tramo = x?.subarray(Math.round(de * hz), Math.round(a * hz)) ?? new Int16Array()
    const suena = (v: number) => Math.abs(v) > 700
    return (tramo.findLastIndex(suena) - tramo.findIndex(suena)) / tramo.length
  })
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

test.each([1, 2, 3].flatMap(id => [`vocast/vox/${id}`, `idiomas/es/vox/${id}`]).concat('vocast/vox/4'))(
  '%s: somebody speaks for most of the time for which his words stand there',
  ruta => {
    for (const parte of partes(p, ruta)) expect(parte).toBeGreaterThan(0.6)
  },
)
