// What the title's lists need to know: every scene and film of the pack, and names for music that belongs to no
// stage.
import { lista, numero, registro, texto } from '../../visor/comun/leer'
import { FPS } from '../../visor/comun/unidades'
import type { Paquete } from '../paquete'

const leer = (p: Paquete, ruta: string): unknown => JSON.parse(new TextDecoder().decode(p.leer(ruta)))

/** The name of a scene's file, for menus that name scenes. */
export const nombreEscena = (id: string | number): string => `s${id}.dmo`

export function indices(p: Paquete): void {
  const demos = p.rutas.flatMap(ruta => {
    const id = /^demos\/(\d+)\/demo\.json$/.exec(ruta)?.[1]
    if (!id) return []
    const d = registro(leer(p, ruta))
    return {
      id: Number(id),
      contexto: texto(d.contexto),
      // As the developer room's menus call it.
      dmo: [nombreEscena(id)],
      disco: 1,
      duracion: Math.round((numero(d.n_cuadros) / FPS) * 10) / 10,
      primer_subtitulo: texto(registro(lista(d.subtitulos)[0]).texto),
    }
  })
  p.json('demos/indice.json', { demos })
  const videos = p.rutas.flatMap(ruta => {
    const id = /^demos\/movie\/([0-9a-f]{4})\.json$/.exec(ruta)?.[1]
    return id ? { id, disco: 1, duracion: numero(registro(leer(p, ruta)).duracion) } : []
  })
  p.json('demos/movie/indice.json', { videos })
  // Films close the story.
  const fin = demos.reduce((a, b) => (b.id > a.id ? b : a))
  p.json('extras/galeria.json', {
    videos: videos.map(({ id }) => ({ id, tras: fin.id, st: fin.contexto })),
    lugares: { title: 'Salitre', creditos: 'The valley', vr: 'Practice' },
    // Songs that share a file, but not their place.
    bancos_de: { 'torre:3': 'cima', 'titulo:2': 'creditos' },
  })
}
