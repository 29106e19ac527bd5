// Models of what the weapons put into the stage: each file is loaded once, each use gets a copy.
import { Box3, Group, Mesh, MeshBasicMaterial, type Object3D, SphereGeometry, Vector3 } from 'three'
import type { Armas } from './armas'
import { MODELOS } from './constantes'

/** The system's own: no ray and no wall test finds it. */
export function propio<T extends Object3D>(o: T): T {
  o.userData.propio = true
  o.traverse(h => {
    h.userData.sinColision = true
  })
  return o
}

const rutaDe = (clave: string): string | undefined =>
  Object.hasOwn(MODELOS, clave) ? MODELOS[clave as keyof typeof MODELOS] : undefined

/** Puts a loaded model right within its group. Files keep a weapon where a hand holds it. */
export type Colocar = (o: Object3D) => void

export function modelo(armas: Armas, clave: string, respaldo?: () => Object3D, colocar?: Colocar): Group {
  const grupo = propio(new Group())
  armas.escena.add(grupo)
  const ruta = rutaDe(clave)
  const { cargar } = armas.ctx
  const poner = (o: Object3D | undefined | null) => {
    if (o) grupo.add(propio(o))
  }
  if (!ruta || !cargar) {
    poner(respaldo?.())
    return grupo
  }
  let carga = armas.modelos.get(ruta)
  if (!carga) {
    // The loader has told why it failed.
    carga = cargar(ruta).catch(() => null)
    armas.modelos.set(ruta, carga)
  }
  void carga.then(o => {
    const copia = o?.clone()
    if (copia) colocar?.(copia)
    poner(copia ?? respaldo?.())
  })
  return grupo
}

const limites = new Box3()
const medio = new Vector3()

/** Its middle, or the middle of the side named, comes to the group's origin. */
const alOrigen =
  (lado?: 'y' | 'z'): Colocar =>
  o => {
    limites.setFromObject(o).getCenter(medio)
    if (limites.isEmpty()) return
    if (lado) medio[lado] = limites.min[lado]
    o.position.sub(medio)
  }
/** What flies turns about its middle; what lies stands on the floor; what sticks leans on its back. */
export const centrar = alOrigen()
export const asentar = alOrigen('y')
export const adosar = alOrigen('z')

const esferas = new Map<number, SphereGeometry>()
const colores = new Map<number, MeshBasicMaterial>()

/** One colour for all who ask for it. */
export function color(c: number): MeshBasicMaterial {
  let m = colores.get(c)
  if (!m) colores.set(c, (m = new MeshBasicMaterial({ color: c })))
  return m
}

export function bolita(c: number, r = 0.04): Mesh {
  let forma = esferas.get(r)
  if (!forma) esferas.set(r, (forma = new SphereGeometry(r, 8, 6)))
  return propio(new Mesh(forma, color(c)))
}
