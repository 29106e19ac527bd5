// Picture and music become a small video that every browser plays. Needs ffmpeg.
import { execFileSync } from 'node:child_process'
import { copyFileSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { sonoridadMedia } from '../sonido/sonoridad'

const HZ = 44_100
/** Kilobits a second. */
const KBPS = { imagen: 66, sonido: 40 } as const
/** LUFS: as loud as the songs that the page plays before and after it. */
const SONORIDAD = -21

export interface Medida {
  w: number
  h: number
  fps: number
  segundos: number
}

/** A folder for what is made on the way; it goes again, whatever happens. */
export async function conTaller(hacer: (en: (nombre: string) => string) => Promise<void>): Promise<void> {
  const taller = mkdtempSync(join(tmpdir(), 'video-'))
  try {
    await hacer(nombre => join(taller, nombre))
  } finally {
    rmSync(taller, { recursive: true })
  }
}

type Canales = readonly [Float32Array, Float32Array]
type Nombrar = (nombre: string) => string

const ffmpegEn =
  (en: Nombrar) =>
  (...args: (string | number)[]) =>
    execFileSync('ffmpeg', ['-y', '-loglevel', 'error', ...args.map(String)], {
      cwd: en('.'),
      stdio: 'inherit',
    })

/** Gives a film its sound; `imagen` may have another one, which goes. */
export function sonorizar(
  en: Nombrar,
  imagen: string,
  canales: Canales,
  segundos: number,
  salida: string,
): void {
  const ffmpeg = ffmpegEn(en)
  const [izq, der] = canales
  const juntos = new Float32Array(izq.length * 2)
  for (const [i, v] of izq.entries()) juntos.set([v, der[i] ?? 0], 2 * i)
  writeFileSync(en('tema.f32'), new Uint8Array(juntos.buffer))
  const volumen = `volume=${SONORIDAD - sonoridadMedia(canales)}dB,afade=t=out:st=${segundos - 2}:d=2`
  const entrada = ['-f', 'f32le', '-ar', HZ, '-ac', 2, '-i', 'tema.f32']
  ffmpeg(...entrada, '-t', segundos, '-af', volumen, '-ar', 48_000, '-b:a', `${KBPS.sonido}k`, 'tema.opus')
  // The recorder's notes say that the picture is see-through: some browsers then look for what isn't there.
  const juntar = ['-c', 'copy', '-map', '0:v', '-map', '1:a', '-map_metadata', -1]
  ffmpeg('-i', imagen, '-i', 'tema.opus', ...juntar, 'junta.webm')
  copyFileSync(en('junta.webm'), salida)
}

/** `cuadros`: how ffmpeg finds the frames, which come in order, whatever time they bear. */
export function montar(
  en: Nombrar,
  cuadros: readonly (string | number)[],
  canales: Canales,
  { w, h, fps, segundos }: Medida,
  salida: string,
): void {
  const ffmpeg = ffmpegEn(en)
  const filtro = `setpts=N/${fps}/TB,fps=${fps},scale=${w}:${h}:flags=area,hqdn3d=1.5:1.5:4:4`
  const imagen = [...cuadros, '-vf', filtro, '-an', '-t', segundos, '-c:v', 'libvpx-vp9']
  const calidad = ['-b:v', `${KBPS.imagen}k`, '-maxrate', '140k', '-g', 20 * fps, '-cpu-used', 1]
  ffmpeg(...imagen, ...calidad, '-pass', 1, '-f', 'null', '/dev/null')
  ffmpeg(...imagen, ...calidad, '-pass', 2, 'imagen.webm')
  sonorizar(en, 'imagen.webm', canales, segundos, salida)
}
