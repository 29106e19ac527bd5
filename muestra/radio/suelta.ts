// Voices outside calls: each carries its lines by itself, once a language.
import { repartir } from '../mundo/dichos'
import { Paquete } from '../paquete'
import type { Linea } from './gente'
import { escribirVoz } from './hablar'

export function escribirSuelta(p: Paquete, id: number, lineas: readonly Linea[]): void {
  const suelta = new Paquete()
  escribirVoz(suelta, id, lineas)
  const [ficha, voz] = ['json', 'adpcm'].map(x => suelta.leer(`vocast/vox/${id}.${x}`))
  if (!ficha || !voz) throw new Error(`voice ${id} wasn't written`)
  const info = JSON.parse(new TextDecoder().decode(ficha))
  for (const [carpeta, idioma] of [
    ['vocast', 'en'],
    ['idiomas/es', 'es'],
  ] as const) {
    const sub = lineas.flatMap(({ t }, i) => repartir(t[idioma], info.sub[i][0], info.sub[i][1]))
    p.json(`${carpeta}/vox/${id}.json`, { ...info, sub })
    p.escribir(`${carpeta}/vox/${id}.adpcm`, voz)
  }
}
