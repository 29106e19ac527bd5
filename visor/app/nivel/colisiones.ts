// What the player collides with: walls and floors from the collision files, and the visible geometry.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  SkinnedMesh,
} from 'three'
import { PARED, type ParedZqc, type PisoZqc, type Punto3, type Zqc } from '../../comun/tipos_nivel'
import { MM } from '../../comun/unidades'
import { mundo } from '../escena_base'
import { E } from '../estado'

/** Actors on which one can walk; the first marked ancestor of a mesh decides. */
const PISABLES = new Set(['ELEVATOR', 'LIFT', 'TORVANE_EL', 'PUT_OBJECT', 'BOXALL', 'DMYFLOOR', 'DYNFLOOR'])

export function esPisable(m: Mesh): boolean {
  for (let o: Mesh['parent'] = m; o; o = o.parent) {
    const tipo: unknown = o.userData.actor?.tipo
    if (typeof tipo === 'string') return PISABLES.has(tipo)
  }
  return false
}

const invisible = new MeshBasicMaterial({ side: DoubleSide, visible: false })

/** An invisible mesh for rays, from quads of four corners in mm; two triangles each, in order. */
function mallaDeCuadros(cuadros: [Punto3, Punto3, Punto3, Punto3][]): Mesh {
  const pos = new Float32Array(cuadros.length * 12)
  const indice = new Uint32Array(cuadros.length * 6)
  cuadros.forEach((q, i) => {
    q.forEach((p, j) => {
      pos.set([p[0] * MM, p[1] * MM, p[2] * MM], i * 12 + j * 3)
    })
    const v = i * 4
    indice.set([v, v + 1, v + 2, v, v + 2, v + 3], i * 6)
  })
  const g = new BufferGeometry()
  g.setAttribute('position', new BufferAttribute(pos, 3))
  g.setIndex(new BufferAttribute(indice, 1))
  const m = new Mesh(g, invisible)
  // Rays skip materials with visible=false only while drawing; the object itself stays visible for them.
  m.userData = { propio: true, sinColision: true }
  m.matrixAutoUpdate = false
  return m
}

/** A vertical quad over a wall's foot. */
export const mallaDeParedes = (paredes: Pick<ParedZqc, 'a' | 'b' | 'alto'>[]): Mesh =>
  mallaDeCuadros(
    paredes.map(({ a, b, alto }) => [a, b, [b[0], b[1] + alto, b[2]], [a[0], a[1] + alto, a[2]]]),
  )

export function mallaDePisos(pisos: PisoZqc[]): Mesh {
  const m = mallaDeCuadros(pisos.map(p => p.puntos))
  m.userData.atr = pisos.map(p => p.atr)
  return m
}

/** Floors of the collision files alone; walkable things are added whenever the sets are gathered again. */
let pisosArchivos: Mesh[] = []

/** Builds walls, floors and trap boxes from the stage's collision files. */
export function construirColisiones(archivos: Zqc[]): void {
  pisosArchivos = []
  E.trampasZqc = []
  for (const z of archivos) {
    const paredes = z.grupos.flatMap(g => g.paredes).filter(p => !(p.flags & PARED.jugador))
    if (paredes.length) {
      const m = mallaDeParedes(paredes)
      m.userData.deArchivo = true
      mundo.add(m)
      E.colParedes.push(m)
    }
    const pisos = z.grupos.flatMap(g => g.pisos)
    if (pisos.length) {
      const m = mallaDePisos(pisos)
      m.userData.deArchivo = true
      mundo.add(m)
      pisosArchivos.push(m)
    }
    for (const g of z.grupos)
      for (const t of g.triggers) if (t.tipo === 'trap') E.trampasZqc.push({ nombre: t.nombre, caja: t.caja })
  }
}

/** A lamp's beam: it only adds light, and neither cameras nor bullets stop at it. */
const esLuz = ({ material }: Mesh) => [material].flat().every(m => m.blending === AdditiveBlending)

/** Gathers what collides after the stage's objects changed. */
export function recalcular(): void {
  E.colisiones.length = 0
  mundo.updateMatrixWorld(true)
  mundo.traverseVisible(o => {
    if (o instanceof Mesh && !(o instanceof SkinnedMesh) && !o.userData.sinColision && !esLuz(o))
      E.colisiones.push(o)
  })
  E.colPisos.length = 0
  if (pisosArchivos.length)
    E.colPisos.push(...pisosArchivos, ...E.colisiones.filter(esPisable), ...E.zakoPisos)
  else E.colPisos.push(...E.colisiones)
}

/** Takes an object out of the player's walls, if it is one of them. */
export function quitarPared(o: Object3D): void {
  const paredes: Object3D[] = E.colParedes
  const i = paredes.indexOf(o)
  if (i >= 0) paredes.splice(i, 1)
}

export function soltarColisiones(): void {
  pisosArchivos = []
  E.trampasZqc = []
  E.colParedes.length = 0
  E.colPisos.length = 0
  E.colisiones.length = 0
}
