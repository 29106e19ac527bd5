// The harvest figure's own skeleton, and how its parts are written. Her bones are those of people in another order, with
// the head as number 12, and one more for the key in her back: so she is posed with the same words as they are.
import { glb, type PrimitivaGlb, type TexturaGlb } from '../glb'
import { HUESOS, type Hueso, REPOSO, type V3 } from '../personajes/esqueleto'
import { Pieza, personajeGlb } from '../personajes/piel'

/** The person's bone of each of hers. */
const DE_PERSONA: readonly number[] = [0, 1, 2, 3, 4, 7, 8, 9, 10, 11, 12, 5, 6, 13, 14, 15]
export const LLAVE = DE_PERSONA.length

/** She is smaller than people: a session's camera looks for her eyes at 1.5 m. */
export const TALLA = 0.9
const aTalla = ([x, y, z]: V3): V3 => [x * TALLA, y * TALLA, z * TALLA]

/** Her number of a person's bone. */
export const suyo = (hueso: number): number => DE_PERSONA.indexOf(hueso)

const ESPALDA: V3 = [0, 0.22, -0.105]

export const HUESOS_FIGURA: readonly Hueso[] = [
  ...DE_PERSONA.map(h => {
    const { padre, p } = HUESOS[h]
    return { padre: padre < 0 ? -1 : suyo(padre), p: aTalla(p) }
  }),
  { padre: 1, p: aTalla(ESPALDA) },
]

/** Her bones of a person's, for each bone's rotation. */
export const enSuOrden = <T>(porPersona: readonly T[]): T[] => DE_PERSONA.map(h => porPersona[h])

/** The session's light wants normals that point outwards; the writers of models turn them in. */
class HaciaFuera extends Pieza {
  override normales(): Float32Array {
    return super.normales().map(n => -n)
  }
}

function copiar(de: Pieza, a: Pieza): Pieza {
  a.posiciones.push(...de.posiciones)
  a.uv.push(...de.uv)
  a.huesos.push(...de.huesos)
  a.indices.push(...de.indices)
  return a
}

/** Her body, from parts that were made with the bones of people. */
export function cuerpoGlb(nombre: string, piezas: readonly Pieza[]): Uint8Array {
  const suyas = piezas.map(p => {
    const q = copiar(p, new HaciaFuera(p.textura))
    q.posiciones.forEach((v, i) => {
      q.posiciones[i] = v * TALLA
    })
    q.huesos.forEach((h, i) => {
      q.huesos[i] = suyo(h)
    })
    return q
  })
  return personajeGlb(nombre, suyas, HUESOS_FIGURA)
}

interface OpRigida {
  /** The place at rest that becomes its origin, in a person's measures. */
  en?: V3
  /** In place of its pictures. */
  con?: TexturaGlb
  talla?: number
}

/** A rigid model without light of its own. */
export function rigidaGlb(
  nombre: string,
  piezas: readonly Pieza[],
  { en = [0, 0, 0], con, talla = TALLA }: OpRigida = {},
): Uint8Array {
  return glb(
    nombre,
    piezas.map(
      (p): PrimitivaGlb => ({
        textura: con ?? p.textura,
        posiciones: p.posiciones.map((v, i) => (v - en[i % 3]) * talla),
        normales: [...p.normales()].map(n => -n),
        uv: p.uv,
        indices: p.indices,
      }),
    ),
  )
}

/** Where one of her bones is at rest, in a person's measures. */
export const reposo = (hueso: number): V3 => {
  if (hueso !== LLAVE) return REPOSO[DE_PERSONA[hueso]]
  const t = REPOSO[1]
  return [t[0] + ESPALDA[0], t[1] + ESPALDA[1], t[2] + ESPALDA[2]]
}

/** Each four-sided face with vertices of its own, as a shine needs them. The piece must have no others. */
export function porCaras(p: Pieza): Pieza {
  const q = new Pieza(p.textura)
  for (let i = 0; i < p.indices.length; i += 6) {
    const v = [0, 1, 2, 5].map(k => {
      const de = p.indices[i + k]
      return q.vertice(
        [p.posiciones[de * 3], p.posiciones[de * 3 + 1], p.posiciones[de * 3 + 2]],
        p.uv[de * 2],
        p.uv[de * 2 + 1],
        p.huesos[de],
      )
    })
    q.cuadro(v[0], v[1], v[2], v[3])
  }
  return q
}
