// Ties what saves draw calls to the page: every model passes through it once when it is downloaded, and every
// copy of a character when it is handed out.

import { carasConsola } from '../../caras_consola'
import { hex4 } from '../../comun/hash'
import { alCambiarOpcion } from '../../comun/opciones'
import type { Actor, Nivel } from '../../comun/tipos_nivel'
import { decir } from '../../idioma'
import {
  cullingPersonajes,
  esMallaUnida,
  ordenOpaco,
  parcheAtlas,
  prepararPersonajes,
  REND,
  Tanda,
  texturasQueCorren,
  unirMallas,
  unirSiempre,
} from '../../rendimiento'
import { texturasPixel } from '../../texturas_pixel'
import { aviso } from '../avisos'
import { R } from '../escena_base'
import { ganchos } from '../ganchos'
import { OPCIONES, rotularMenu } from '../menu_lateral'
import { ponerComponente } from '../orden'
import type { Carga } from './cargador'
import { compartirTextura, parches } from './materiales'
import { COPIA, juntos, PREPARACION } from './modelos'

/** Models of these actors that lie in the stage's own folder are parts of its map. */
const DEL_MAPA = new Set(['WALL', 'PUT_OBJECT', 'DOOR', 'ITEM'])
const DEL_NIVEL = /^(niveles|vr)\//

/** Paths of the models whose primitives are joined. */
let piezas: ReadonlySet<string> = new Set()

/** All map pieces but those whose vertices an actor shakes. */
function piezasDe({ mapas, actores }: Nivel): Set<string> {
  const rutas = new Set(mapas.flatMap(m => m.piezas))
  for (const { tipo, modelo } of actores)
    if (modelo && DEL_MAPA.has(tipo) && DEL_NIVEL.test(modelo)) rutas.add(modelo)
  for (const { tipo, modelo } of actores) if (modelo && tipo === 'SHAKEMODEL') rutas.delete(modelo)
  return rutas
}

/** Ids of the textures that an actor moves. */
const texturasDe = ({ opts }: Actor): string[] =>
  (opts.t ?? []).flatMap(v => {
    const id = typeof v === 'object' && v && 'id' in v ? v.id : v
    return typeof id === 'number' ? [hex4(id)] : []
  })

ponerComponente('dibujo', {
  preparar({ nivel }: Carga): void {
    texturasQueCorren(nivel.actores.filter(a => a.tipo === 'TEXSCROLL').flatMap(texturasDe))
    piezas = piezasDe(nivel)
  },
})

PREPARACION.caras = async (raiz, url) => void (await carasConsola(raiz, url))
/** By the paths of their models, until those are joined. */
const tandas = new Map<string, Tanda>()

juntos.avisar = (urls, puestos) => {
  const tanda = new Tanda(urls, R)
  urls.forEach((url, i) => {
    tandas.set(url, tanda)
    // It may have failed, or have nothing to join.
    void puestos[i].finally(() => {
      tanda.seguir(url)
      if (tandas.get(url) === tanda) tandas.delete(url)
    })
  })
  return tanda.llegadas
}

PREPARACION.unir = async (raiz, url) => {
  if (piezas.has(url) || unirSiempre(url))
    await unirMallas(raiz, R, url, compartirTextura, tandas.get(url) ?? null)
}
PREPARACION.personajes = raiz => prepararPersonajes(raiz, R)
COPIA.push(cullingPersonajes)
parches.push((malla, material) => {
  if (esMallaUnida(malla)) parcheAtlas(material)
})
if (REND.activo) {
  R.setOpaqueSort(ordenOpaco)
  planasDesdeLaPrimera()
}

/**
 * Atlases hand each triangle a flat value. By default the last corner's counts, for which some phones rebuild the
 * index at every draw call; here all corners have the same one, so the first will do.
 */
function planasDesdeLaPrimera(): void {
  const e: unknown = R.getContext().getExtension('WEBGL_provoking_vertex')
  if (typeof e !== 'object' || e === null || !('provokingVertexWEBGL' in e)) return
  if (typeof e.provokingVertexWEBGL === 'function' && 'FIRST_VERTEX_CONVENTION_WEBGL' in e)
    e.provokingVertexWEBGL(e.FIRST_VERTEX_CONVENTION_WEBGL)
}

function avisarPixel(): void {
  rotularMenu()
  const frase = texturasPixel.pixel
    ? { en: 'Pixelated textures', es: 'Texturas pixeladas' }
    : { en: 'Smooth textures', es: 'Texturas suavizadas' }
  aviso(decir(frase))
}

/** Once, before the menu takes its rows. */
export function conectarTexturas(): void {
  OPCIONES.push({
    id: 'opt-pixel',
    rotulo: () =>
      decir(
        texturasPixel.pixel
          ? { en: 'Textures: pixelated (P)', es: 'Texturas: pixeladas (P)' }
          : { en: 'Textures: smooth (P)', es: 'Texturas: suavizadas (P)' },
      ),
    alPulsar: () => texturasPixel.alternar(),
  })
  ganchos.alternarPixel = () => {
    texturasPixel.alternar()
    avisarPixel()
  }
  alCambiarOpcion((clave, valor) => {
    if (clave === 'pixel' && typeof valor === 'boolean') texturasPixel.poner(valor)
  })
}
