// Spheres on the doll's bones that keep the hair out of its shoulders and neck.
import { Matrix3, Vector3 } from 'three'
import { enGrupo, porInversa } from './angulos'
import type { Portador } from './tipos'

const MAX = 8
const POR_ESFERA = 5
const PASO = 8
const MAX_PASOS = 400
/** Longer than any hair. */
const LEJOS = 30000

const lejos = new Vector3()
const cerca = new Vector3()
const camino = new Vector3()
const intento = new Vector3()

/**
 * Moves `p` to where the way to it from outside, at `q`, meets the sphere. Answers how far that is from the way's outer
 * end.
 */
export function afuera(p: Vector3, q: Vector3, centro: Vector3, radio: number): number {
  lejos.copy(q)
  if (lejos.distanceTo(centro) < p.distanceTo(centro)) {
    lejos.copy(p)
    p.copy(q)
  }
  if (lejos.distanceTo(centro) <= radio) {
    camino.subVectors(lejos, p)
    if (camino.lengthSq() === 0) camino.z = lejos.z < centro.z ? -PASO : PASO
    for (let i = 0; i < MAX_PASOS && lejos.distanceTo(centro) <= radio + 16; i++) {
      camino.setLength(camino.length() + PASO)
      lejos.addVectors(p, camino)
    }
  }
  camino.subVectors(p, lejos)
  const largo = camino.length()
  cerca.copy(p)
  let hecho = largo
  let paso = PASO
  for (let i = 0; i < MAX_PASOS && largo > 0; i++) {
    intento.copy(lejos).addScaledVector(camino, paso / largo)
    const ahora = paso
    paso += PASO
    if (intento.distanceTo(centro) <= radio || largo <= paso) break
    cerca.copy(intento)
    hecho = ahora
  }
  p.copy(cerca)
  return hecho
}

interface Esfera {
  hueso: number
  local: Vector3
  radio: number
  /** Where the bone is in this tick; without one the sphere doesn't count. */
  hay: boolean
  giro: Matrix3
  lugar: Vector3
  centro: Vector3
  /** The hair's rings as they lay on the bone in the last tick. */
  anillos: Vector3[] | null
}

/** Where a segment's tip goes. */
export interface Choque {
  /** The sphere that it ran into; −1 for none. */
  esfera: number
  /** In the group, mm. */
  punta: Vector3
}

export class Esferas {
  private readonly todas: readonly Esfera[]
  private readonly prueba = new Vector3()
  private readonly q = new Vector3()
  private readonly enReposo = new Vector3()

  /** `h`: how many, then for each one its bone, its centre there and its radius. */
  constructor(
    h: readonly number[],
    private readonly anillos: number,
  ) {
    const n = Math.min(MAX, h[0] ?? 0, Math.floor((h.length - 1) / POR_ESFERA))
    this.todas = Array.from({ length: Math.max(0, Math.trunc(n)) }, (_, i) => {
      const [hueso, x, y, z, radio] = h.slice(1 + i * POR_ESFERA)
      return {
        hueso,
        local: new Vector3(x, y, z),
        radio,
        hay: false,
        giro: new Matrix3(),
        lugar: new Vector3(),
        centro: new Vector3(),
        anillos: null,
      }
    })
  }

  mover(de: Portador): void {
    for (const e of this.todas) {
      const hueso = de.huesos[e.hueso]
      e.hay = hueso !== undefined
      if (!hueso) continue
      enGrupo(hueso, de.grupo, e.giro, e.lugar)
      e.centro.copy(e.local).applyMatrix3(e.giro).add(e.lugar)
    }
  }

  /** Keeps the rings' places, given in the group, for the next tick. */
  recordar(centros: readonly Vector3[]): void {
    for (const e of this.todas) {
      if (!e.hay) continue
      e.anillos ??= Array.from({ length: this.anillos }, () => new Vector3())
      for (let i = 0; i < centros.length; i++)
        porInversa(e.anillos[i].subVectors(centros[i], e.lugar), e.giro)
    }
  }

  /**
   * Looks for the sphere out of which the tip comes by the shortest way. One that stays in the sphere of the last tick
   * lies still on it.
   */
  buscar(tip: Vector3, anillo: number, ultima: number, choque: Choque): void {
    const { prueba, q, enReposo } = this
    choque.esfera = -1
    choque.punta.copy(tip)
    let mejor = LEJOS
    for (let j = 0; j < this.todas.length; j++) {
      const e = this.todas[j]
      if (!e.hay || !e.anillos || choque.punta.distanceTo(e.centro) >= e.radio) continue
      q.copy(e.anillos[anillo]).applyMatrix3(e.giro).add(e.lugar)
      prueba.copy(choque.punta)
      const largo = afuera(prueba, q, e.centro, e.radio)
      if (largo >= mejor) continue
      mejor = largo
      choque.esfera = j
      choque.punta.copy(prueba)
      enReposo.copy(q)
    }
    if (choque.esfera >= 0 && choque.esfera === ultima) choque.punta.copy(enReposo)
  }
}
