// A stage's map comes in pieces with a few meshes each. The renderer finds them joined: the like ones of neighbouring
// pieces are drawn in one call, and the pieces themselves aren't visited. Everybody else, rays and rules above all,
// finds the pieces as they are.
import { AdditiveBlending, type Material, Mesh, type Object3D, type WebGLRenderer } from 'three'
import { Cosas } from './cosas'
import { unirGeos } from './geometria'
import { CapasNodo, engancharDibujo, mostrarSolo, paraVista } from './pases'
import { REND } from './rend'
import { aspecto, type MallaSimple, simple } from './unir'

/** A larger mesh is cut in two: what lies behind the camera needn't be drawn. */
const TRIANGULOS = 40_000

const triangulos = ({ geometry: g }: Mesh): number => (g.index?.count ?? g.getAttribute('position').count) / 3

/** Light that is only added comes out the same in any order. */
export const soloSuma = (m: Material): boolean => m.blending === AdditiveBlending && !m.depthWrite

/** Meshes of one map that look alike and lie in one place can be drawn together. */
const clave = (m: MallaSimple): string => [aspecto(m), m.material.map?.uuid, m.matrixWorld.elements].join('|')

const centro = (m: Mesh, eje: 'x' | 'z'): number => {
  if (!m.geometry.boundingSphere) m.geometry.computeBoundingSphere()
  return m.geometry.boundingSphere?.center[eje] ?? 0
}

/** Cuts a list between neighbours until no part is too large. The rest keeps its order. */
function porZonas<M extends Mesh>(mallas: readonly M[]): (readonly M[])[] {
  const suma = mallas.reduce((n, m) => n + triangulos(m), 0)
  if (suma <= TRIANGULOS || mallas.length < 2) return [mallas]
  const ancho = (eje: 'x' | 'z') => {
    const c = mallas.map(m => centro(m, eje))
    return Math.max(...c) - Math.min(...c)
  }
  const eje = ancho('x') > ancho('z') ? 'x' : 'z'
  const aqui = new Set(mallas.toSorted((a, b) => centro(a, eje) - centro(b, eje)).slice(mallas.length >> 1))
  return [...porZonas(mallas.filter(m => aqui.has(m))), ...porZonas(mallas.filter(m => !aqui.has(m)))]
}

/** Draws several meshes at once, as the first of them looks now. */
class Junta extends Mesh {
  constructor(
    private readonly primera: MallaSimple,
    mallas: readonly MallaSimple[],
  ) {
    const partes = mallas.map(m => ({ geo: m.geometry }))
    super(unirGeos(partes, Object.keys(primera.geometry.attributes), false).geo, primera.material)
    this.name = `junta_${mallas.length}`
    this.matrixWorld.copy(primera.matrixWorld)
    this.renderOrder = primera.renderOrder
    this.layers.mask = primera.layers.mask
  }

  /** The light may have changed, and with it all materials. */
  vestir(): void {
    this.material = this.primera.material
  }
}

const NORMAL = 1

/** A piece that shows only whole, and only to ordinary cameras. */
function entera(pieza: Object3D): boolean {
  let si = true
  pieza.traverse(o => {
    const malla = o instanceof Mesh
    si &&= (o === pieza || o.visible) && o.renderOrder === 0 && o.layers.mask === NORMAL
    si &&= malla ? !o.children.length : o.type === 'Group' || o.type === 'Object3D'
  })
  return si
}

/** The pieces of one map: they come and go together. */
class Conjunto {
  /** What the renderer finds in place of the pieces. */
  readonly mallas: Mesh[] = []
  /** True when all pieces show, false when none does; null when they don't agree. */
  visto: boolean | null = null
  private readonly juntas: Junta[] = []

  constructor(readonly piezas: readonly Object3D[]) {
    const clases = new Map<string, MallaSimple[]>()
    for (const pieza of piezas) {
      pieza.updateWorldMatrix(true, true)
      pieza.traverse(o => {
        if (!(o instanceof Mesh)) return
        if (!simple(o) || (o.material.transparent && !soloSuma(o.material))) {
          this.mallas.push(o)
          return
        }
        const k = clave(o)
        const clase = clases.get(k)
        if (clase) clase.push(o)
        else clases.set(k, [o])
      })
    }
    for (const mallas of [...clases.values()].flatMap(porZonas)) {
      if (mallas.length > 1) this.juntas.push(new Junta(mallas[0], mallas))
      else this.mallas.push(...mallas)
    }
    this.mallas.push(...this.juntas)
  }

  /** Looks at the pieces; true when they show otherwise than before. */
  mirar(mundo: Object3D): boolean {
    const antes = this.visto
    this.visto = this.piezas[0].visible
    for (const p of this.piezas) if (p.visible !== this.visto || p.parent !== mundo) this.visto = null
    if (this.visto) for (const j of this.juntas) j.vestir()
    return this.visto !== antes
  }

  soltar(): void {
    for (const j of this.juntas) j.geometry.dispose()
  }
}

export class MapaJunto {
  private conjuntos: (Conjunto | Cosas)[] = []
  private lista: Object3D[] = []
  /** Somebody came or went since the list was made. */
  private cambio = true

  /** All pieces stand in `mundo`. */
  constructor(
    private readonly mundo: Object3D,
    R: WebGLRenderer,
  ) {
    engancharDibujo(R)
    mundo.layers = new CapasNodo(mundo.layers.mask, (_, capas) => {
      if (REND.unirMapa && paraVista(capas)) this.mostrar()
    })
    const cambiar = () => {
      this.cambio = true
    }
    mundo.addEventListener('childadded', cambiar)
    mundo.addEventListener('childremoved', cambiar)
  }

  /**
   * From now on these pieces of one map, which never move, are drawn together: of faces in one plane the last one is
   * seen.
   */
  unir(piezas: readonly Object3D[]): void {
    const suyas = piezas.filter(entera)
    if (!REND.activo || suyas.length < 2) return
    this.conjuntos.push(new Conjunto(suyas))
    this.cambio = true
  }

  /** From now on these things, each by itself, are drawn together while they lie where they lie now. */
  unirCosas(cosas: readonly Object3D[]): void {
    if (REND.activo) this.conjuntos.push(new Cosas(cosas.filter(entera)))
  }

  soltar(): void {
    for (const c of this.conjuntos) c.soltar()
    this.conjuntos = []
    this.cambio = true
  }

  /** For this pass. */
  mostrar(): void {
    const { conjuntos, mundo } = this
    if (!conjuntos.length) return
    for (const c of conjuntos) if (c.mirar(mundo)) this.cambio = true
    if (this.cambio) this.listar()
    mostrarSolo(mundo, this.lista)
  }

  private listar(): void {
    this.cambio = false
    const juntos = new Set<Object3D>()
    const mallas: Object3D[] = []
    for (const { visto, piezas, mallas: suyas } of this.conjuntos) {
      if (visto === null) continue
      for (const p of piezas) juntos.add(p)
      if (visto) mallas.push(...suyas)
    }
    // A pass within this one may still go through the old list.
    this.lista = [...mallas, ...this.mundo.children.filter(o => !juntos.has(o))]
  }
}
