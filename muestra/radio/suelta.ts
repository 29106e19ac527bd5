// Voices outside calls: each carries its lines by itself, and speaks the language that it shows.
import { repartir } from '../mundo/dichos'
import type { Paquete } from '../paquete'
import type { Linea } from './gente'
import { grabarVoz } from './hablar'

export function escribirSuelta(p: Paquete, id: number, lineas: readonly Linea[]): void {
  for (const [carpeta, idioma] of [
    ['vocast', 'en'],
    ['idiomas/es', 'es'],
  ] as const) {
    const { info, voz } = grabarVoz(id, lineas, idioma, repartir)
    p.json(`${carpeta}/vox/${id}.json`, info)
    p.escribir(`${carpeta}/vox/${id}.adpcm`, voz)
  }
}
