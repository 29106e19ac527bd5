// What is heard in a scene: its stage's song, voices, steps, and whatever else its director asks for, in one track.
import type { InfoAudio } from '../../visor/audio_consola'
import type { V3 } from '../mundo/horno'
import type { Paquete } from '../paquete'
import { GENTE } from '../radio/gente'
import { type Habla, leerEnVoz } from '../radio/hablar'
import { codificar } from '../sonido/adpcm'
import { type Archivo, CANCIONES } from '../sonido/canciones'
import { grabarCancion } from '../sonido/grabar'
import { azar, filtrar, formar, mezcla, nivelar, type Onda, onda, ruido } from '../sonido/ondas'
import { Actor } from './actor'
import type { Pelicula, Voz } from './pelicula'

const HZ = 16000
const HZ_CHIP = 44100

/** Song files that have a calm one. */
export type ConCalma = Exclude<Archivo, 'titulo' | 'camino' | 'salas'>

export interface Banda {
  /** The calm song of a stage. */
  musica: { de: ConCalma; volumen: number } | null
  /** Wind from the first picture to the last, this loud. */
  viento: number
  ruidos: { que: keyof typeof RUIDOS; t: number; volumen: number }[]
}

const RUIDOS = {
  /** A long gust over the dykes. */
  viento: (): Onda =>
    formar(
      filtrar(ruido(12, 5, HZ), 'banda', t => 420 + 260 * Math.sin(t * 0.7) + 120 * Math.sin(t * 1.9), 1.4),
      (_t, u) => Math.sin(Math.PI * u) ** 1.5,
    ),
  /** A flood that comes down the stairs and doesn't end. */
  crecida: (): Onda =>
    formar(
      mezcla(
        [filtrar(ruido(13, 9, HZ), 'bajo', t => 380 + 90 * Math.sin(t * 1.3)), 1],
        [filtrar(ruido(13, 10, HZ), 'banda', t => 1100 + 350 * Math.sin(t * 2.3), 0.8), 0.5],
      ),
      t => Math.min(1, t / 1.2, (13 - t) / 2) * (0.85 + 0.15 * Math.sin(t * 3.1)),
    ),
  /** A heavy book falls open. */
  libro: (): Onda => {
    const r = azar(8)
    return filtrar(
      onda(0.4, t => r() * (Math.exp(-t * 26) + 0.5 * Math.exp(-Math.abs(t - 0.14) * 50)), HZ),
      'bajo',
      900,
    )
  },
  /** Plates of a tank that gives way, deep and slow. */
  crujido: (): Onda => {
    const r = azar(21)
    const chapa = (f: number, de: number) =>
      onda(2.6, t => (t < de ? 0 : Math.sin(f * (t - de) * (7 - t)) * Math.exp(-(t - de) * 2.2)), HZ)
    const agua = filtrar(
      onda(2.6, t => r() * Math.min(1, t) * Math.exp(-t * 0.7), HZ),
      'bajo',
      420,
    )
    return mezcla([chapa(41, 0), 0.5, 0], [chapa(57, 0.5), 0.4, 0], [chapa(33, 1.1), 0.5, 0], [agua, 0.9, 0])
  },
}

/** Gust after gust, none like the one before. */
const vendaval = (dura: number): Onda =>
  formar(
    filtrar(ruido(dura, 6, HZ), 'banda', t => 430 + 240 * Math.sin(t * 0.7) + 110 * Math.sin(t * 1.9), 1.4),
    t =>
      Math.max(0, Math.min(1, t / 1.6, (dura - t) / 1.2)) *
      (0.56 + 0.26 * Math.sin(t * 0.7 - 1) + 0.16 * Math.sin(t * 0.43)),
  )

/** Soldiers speak through cloth. */
const VOCES: Record<Voz, Habla> = {
  orvek: GENTE.orvek,
  odrel: GENTE.odrel,
  mirta: GENTE.mirta,
  guardia: { tono: 124, canto: 0.14, silaba: 0.12, pausa: 0.05, modo: { aire: 0.2, aspero: 0.08 } },
  guardia2: { tono: 92, canto: 0.1, silaba: 0.14, pausa: 0.07, modo: { aire: 0.16, aspero: 0.05 } },
}
const VOLUMEN = { voz: 0.78, pisada: 0.5, musica: 0.8 } as const

/** At this track's rate; slower waves are drawn out between their samples. */
function aHz({ x, hz }: Onda): Onda {
  const n = Math.floor((x.length * HZ) / hz)
  const k = hz / HZ
  const y = new Float32Array(n)
  for (let i = 0; i < n; i++) {
    const p = i * k
    const j = Math.floor(p)
    // Faster ones give the mean of what falls into one sample.
    if (k > 1) {
      let s = 0
      const hasta = Math.min(x.length, Math.floor(p + k))
      for (let q = j; q < hasta; q++) s += x[q] ?? 0
      y[i] = s / Math.max(1, hasta - j)
    } else y[i] = (x[j] ?? 0) * (1 - (p - j)) + (x[j + 1] ?? 0) * (p - j)
  }
  return { x: y, hz: HZ }
}

function musica(de: ConCalma, dura: number): Onda {
  const [izq, der] = grabarCancion(CANCIONES[de].calma(), dura)
  return aHz(filtrar({ x: izq.map((v, i) => (v + (der[i] ?? 0)) / 2), hz: HZ_CHIP }, 'bajo', 7000))
}

const pisada = (semilla: number): Onda => {
  const r = azar(semilla + 3)
  return filtrar(
    onda(0.09, t => r() * Math.exp(-t * 70), HZ),
    'bajo',
    1300,
  )
}

const lejos = (a: V3, b: V3) => Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2])

/** Writes the track and answers how to play it. `ojo` is where the camera stands at a second. */
export function sonorizar(
  p: Paquete,
  carpeta: string,
  { dura, dichos, actores, banda }: Pelicula,
  ojo: (t: number) => V3,
): InfoAudio {
  const capas: [Onda, number, number][] = [[onda(dura, () => 0, HZ), 0, 0]]
  if (banda.musica)
    capas.push([
      formar(nivelar(musica(banda.musica.de, dura), 0.7), t => Math.min(1, t / 0.4, (dura - t) / 1.4)),
      VOLUMEN.musica * banda.musica.volumen,
      0,
    ])
  if (banda.viento) capas.push([vendaval(dura), banda.viento, 0])
  for (const { que, t, volumen } of banda.ruidos) capas.push([RUIDOS[que](), volumen, t])
  dichos.forEach(({ t, d, quien, texto }, i) => {
    const soldados = actores.filter(a => a.quien === 'guardia')
    const voz =
      quien instanceof Actor
        ? quien.quien === 'orvek' || quien.quien === 'odrel'
          ? quien.quien
          : soldados.indexOf(quien) % 2
            ? 'guardia2'
            : 'guardia'
        : quien
    const { o } = leerEnVoz(VOCES[voz], [[t, t + d, texto.en]], i * 7 + 1)
    capas.push([aHz(o), VOLUMEN.voz, t])
  })
  for (const a of actores)
    a.pisadas.forEach(({ t, p: lugar }, i) => {
      capas.push([pisada(i % 5), VOLUMEN.pisada / (1 + lejos(lugar, ojo(t)) / 2.5), t])
    })
  const junta = mezcla(...capas).x.subarray(0, Math.round(dura * HZ))
  p.escribir(`${carpeta}/audio.adpcm`, codificar(junta.map(v => Math.tanh(v))))
  return { archivo: 'audio.adpcm', formato: 'adpcm', canales: 1, hz: HZ }
}
