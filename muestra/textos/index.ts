// Languages of the sample game, and the font in which its radio, scenes and inventory write.
import type { Paquete } from '../paquete'
import { AREAS } from './areas'
import { codigos } from './codigos'
import { escribirFuente } from './fuente'

export { AREAS, numeroArea } from './areas'
export { codigos, type Lugar, paginas } from './codigos'

/** The credits are seen from the valley, and the practice rooms have songs of their own. */
const LUGARES_ES = {
  ...Object.fromEntries(Object.entries(AREAS).map(([st, a]) => [st, a.es])),
  creditos: AREAS.valle.es,
  vr: 'Práctica',
}

export function textos(p: Paquete): void {
  p.json('idiomas/indice.json', {
    idiomas: { en: { texto: true, voz: true }, es: { texto: true, voz: true, lugares: LUGARES_ES } },
  })
  escribirFuente(p, 'vocast/ui/')
  escribirFuente(p, 'idiomas/es/vocast/ui/')
  p.json(
    'idiomas/es/vocast/areas.json',
    Object.values(AREAS).map(a => ({ t: codigos(a.es, 'subtitulo'), glifos: [] })),
  )
}
