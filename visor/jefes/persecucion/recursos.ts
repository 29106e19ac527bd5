// Models, motions and pictures of a chase. All of them are there before it starts, so that whoever comes up on the
// road is complete in the step that makes him.
import { NearestFilter, type Object3D, SRGBColorSpace, type Texture } from 'three'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import type { ConjuntoAnim } from '../../anim'
import { type Cargador, texturaCompartida } from '../../compartidos'
import { mensajeDe, registrarError } from '../../comun/registro'
import { cargarAnim, cargarModelo } from '../cuerpo'

/** Folder of a chase's files below `assets/`. */
export const DIR = 'jefes/jeep/'

/** Pictures of the effects by their role. */
export const TEXTURA = {
  gota: 'gota',
  fuego: 'fuego',
  halo: 'halo',
  vidrio: 'vidrio',
  fogonazo: 'fogonazo',
  humo: 'humo',
  chispa: 'chispa',
} as const
export const TEXTURAS: readonly string[] = Object.values(TEXTURA)
/** Columns and rows of a sheet's cells. */
export const HOJA = { fuego: [4, 4], humo: [8, 4] } as const

const rutaModelo = (n: string): string => (n.includes('/') ? `${n}.glb` : `${DIR}${n}.glb`)

export class Recursos {
  readonly modelos = new Map<string, Object3D | null>()
  readonly anims = new Map<string, ConjuntoAnim | null>()
  readonly tex = new Map<string, Texture>()

  constructor(readonly ctx: { cargar?: Cargador }) {}

  /** Loads what isn't here yet. What fails is told once, and stays missing. */
  async cargar(nombres: readonly string[], anims: readonly string[] = []): Promise<void> {
    const faltan = (todos: readonly string[], hay: ReadonlyMap<string, unknown>) =>
      [...new Set(todos)].filter(n => !hay.has(n))
    await Promise.all([
      ...faltan(nombres, this.modelos).map(n => this.traerModelo(n)),
      ...faltan(anims, this.anims).map(async n => {
        const datos = await cargarAnim(n).catch((e: unknown) => {
          registrarError('jeep', `no cargó anim/${n}.json: ${mensajeDe(e)}`)
          return null
        })
        this.anims.set(n, datos)
      }),
      ...TEXTURAS.map(n => this.texturaLista(n)),
    ])
  }

  private async traerModelo(n: string): Promise<void> {
    const ruta = rutaModelo(n)
    const o = await cargarModelo(this.ctx, ruta).catch((e: unknown) => {
      registrarError('jeep', `no cargó ${ruta}: ${mensajeDe(e)}`)
      return null
    })
    this.modelos.set(n, o)
  }

  /** The picture once it can be copied: copies made before would stay empty. */
  async texturaLista(n: string): Promise<Texture> {
    // One that couldn't be had is asked for again.
    if (!this.tex.get(n)?.image) this.tex.delete(n)
    const t = this.textura(n)
    if (t.image) return t
    await t.userData.listo
    if (!t.image) registrarError('jeep', `no cargó ${n}`)
    return t
  }

  /** A copy that shares geometry and materials; null when there is no such model. */
  nuevo(modelo: string): Object3D | null {
    const o = this.modelos.get(modelo)
    return o ? clone(o) : null
  }
  anim(n: string): ConjuntoAnim | null {
    return this.anims.get(n) ?? null
  }
  textura(n: string): Texture {
    let t = this.tex.get(n)
    if (!t) {
      t = texturaCompartida(`assets/${DIR}${n}.png`, { colorSpace: SRGBColorSpace, mag: NearestFilter })
      this.tex.set(n, t)
    }
    return t
  }
}
