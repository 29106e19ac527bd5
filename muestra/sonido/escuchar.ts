// Writes every song and every effect of the sample game as WAV files, for listening without the game, and says how loud
// each one is at its loudest, in LUFS:
//   npx tsx muestra/sonido/escuchar.ts <folder> [seconds of each song]
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { wav } from '../../visor/audio_consola'
import { HZ } from '../../visor/spu-worklet'
import { CANCIONES } from './canciones'
import { DE_ESCENARIO, RESIDENTES } from './efectos'
import { grabarCancion } from './grabar'
import { grabarEfecto } from './grabar_efecto'
import { sonoridad } from './sonoridad'

const [carpeta, segundos = '60'] = process.argv.slice(2)
if (!carpeta) throw new Error('which folder?')
await mkdir(carpeta, { recursive: true })

const guardar = (nombre: string, canales: Float32Array[]) => {
  const enteros = canales.map(c => Int16Array.from(c, v => Math.round(v * 32767)))
  console.log(sonoridad(canales).toFixed(1).padStart(6), nombre)
  return writeFile(join(carpeta, `${nombre}.wav`), new Uint8Array(wav(enteros, HZ)))
}

for (const [archivo, canciones] of Object.entries(CANCIONES)) {
  for (const [nombre, c] of Object.entries(canciones)) {
    await guardar(`${archivo}-${nombre}`, grabarCancion(c(), Number(segundos)))
  }
}
for (const id of Object.keys(RESIDENTES)) await guardar(`efecto-${id}`, grabarEfecto(Number(id), 3))
for (const [escenario, efectos] of Object.entries(DE_ESCENARIO)) {
  for (const id of Object.keys(efectos)) {
    await guardar(`${escenario}-efecto-${id}`, grabarEfecto(Number(id), 3, efectos))
  }
}
