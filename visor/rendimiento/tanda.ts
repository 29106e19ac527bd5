// The pieces of a stage's maps come together and repeat the same few textures: they share their atlases.
import type { Texture, WebGLRenderer } from 'three'
import { armarAtlases, cabenJuntas, clasificar, type EnAtlas } from './atlas'

export type Lugares = ReadonlyMap<Texture, EnAtlas>

export class Tanda {
  private readonly mapas = new Set<Texture>()
  private readonly avisos = new Map<string, () => void>()
  /** Of each model: it is here, or will never be. */
  readonly llegadas: Promise<void>[]
  private readonly lugares: Promise<Lugares | null>

  constructor(rutas: Iterable<string>, R: WebGLRenderer) {
    this.llegadas = [...new Set(rutas)].map(r => new Promise(si => this.avisos.set(r, si)))
    this.lugares = Promise.all(this.llegadas).then(() => {
      const clases = clasificar(this.mapas)
      // In several atlases like ones would lie apart, and fewer meshes could be joined than with one for each model.
      return cabenJuntas(clases) ? armarAtlases(clases, R, 'mapa') : null
    })
  }

  /** Nobody waits for this model any longer. */
  seguir(ruta: string): void {
    this.avisos.get(ruta)?.()
  }

  /** Brings a model's textures and waits for the others. Null when it has to make atlases of its own. */
  async reunir(ruta: string, mapas: readonly Texture[]): Promise<Lugares | null> {
    for (const t of mapas) this.mapas.add(t)
    this.seguir(ruta)
    const lugares = await this.lugares
    return lugares && mapas.every(t => lugares.has(t)) ? lugares : null
  }
}
