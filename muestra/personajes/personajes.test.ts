/*
 * Builds every character and animation set once, in memory, and checks the finished data instead
 * of the code that makes it. A skeleton of three.js bones is put into single frames, and from it
 * the tests read where feet touch the floor and where the hand points. That skeleton is shared and
 * keeps the last pose, so each measurement has to pose it first. The remaining tests compare
 * speeds, names of motions and the textures inside the models.
 */
import { Bone, Vector3 } from 'three'
import { describe, expect, it } from 'vitest'
import { avanceClip, type ConjuntoAnim } from '../../visor/anim'
import { ANG } from '../../visor/comun/unidades'
import { NOMBRES_TEXTURA, textura } from '../texturas'
import { personajes } from '.'
import { HUESOS, TOBILLO } from './esqueleto'

const archivos = new Map<string, Uint8Array>()
const conjuntos = new Map<string, ConjuntoAnim>()
// Runs while the file loads, not inside a test, because the tables given to it.each need the
// finished sets as soon as they are declared.
personajes({
  escribir: (ruta, datos) => void archivos.set(ruta, datos as Uint8Array),
  json: (ruta, valor) => void conjuntos.set(ruta, valor as ConjuntoAnim),
})
const orvek = conjuntos.get('anim/orvek.json')!
const guardias = conjuntos.get('anim/enemy.json')!

const huesos = HUESOS.map(h => {
  const b = new Bone()
  b.position.fromArray(h.p)
  return b
})
// A second pass, so that a parent exists whatever its place in the list. A negative padre marks a
// bone without a parent.
HUESOS.forEach((h, i) => {
  if (h.padre >= 0) huesos[h.padre].add(huesos[i])
})
/** Puts the skeleton into one frame of a motion. */
function posar(datos: ConjuntoAnim, n: number, f: number): void {
  const c = datos.clips[`anim ${n}`]
  huesos.forEach((b, h) => {
    // Angles lie in one flat list, 16 bones to a frame and three numbers to a bone: frame 2, bone
    // 3 starts at (32 + 3) * 3 = 105. The slice runs on to the end, but just its first three
    // values are taken.
    const [x, y, z] = c.rot.slice((f * 16 + h) * 3).map(a => a * ANG)
    // The order must be the one in which the angles were taken apart when the clip was made, or
    // the same numbers give another pose.
    b.rotation.set(x, y, z, 'ZYX')
  })
  huesos[0].position.y = c.altura[f] / 1000
  // Needed before world positions are read; the aiming test takes matrixWorld directly and would
  // otherwise see the previous pose.
  huesos[0].updateMatrixWorld(true)
}

/** Heel and ball of a foot on the floor, or null for each that is in the air. */
const apoyos = (pie: number) =>
  [-0.05, 0.12].map(z => {
    const p = huesos[pie].localToWorld(new Vector3(0, -TOBILLO, z))
    // Up to 8 mm above the floor still counts as standing.
    return p.y < 0.008 ? p : null
  })

describe('feet', () => {
  // Speeds by which the player's movement and the guards' steps carry the bodies.
  it.each([
    [3.45, orvek, [10, 11, 73, 75, 80, 92, 97, 104]],
    [3.25, orvek, [12]],
    [2.74, orvek, [17, 18, 19, 79, 93, 98]],
    [0.78, orvek, [23, 24, 82, 101]],
    [0.72, orvek, [8, 9, 96]],
    [0.75, orvek, [29, 30]],
    [0.68, orvek, [27, 28]],
    [1.5, guardias, [1]],
    [3, guardias, [2]],
  ])('advance at %d m/s', (velocidad, datos, lista) => {
    // Dividing first makes the tolerance relative: the ratio may miss 1 by less than 0.005, half a
    // percent, at a crawl as at a run.
    for (const n of lista) expect(avanceClip(datos, `anim ${n}`)! / velocidad, `anim ${n}`).toBeCloseTo(1, 2)
  })

  it.each([
    ['soldier walking', guardias, 1, 0.98],
    ['soldier running', guardias, 2, 0.6],
    ['running', orvek, 12, 0.6],
    ['crouched run', orvek, 19, 0.7],
    ['along a wall', orvek, 29, 0.98],
  ])('%s: what stands on the floor stays where it is', (_, datos, n, enSuelo) => {
    const c = datos.clips[`anim ${n}`]
    let apoyado = 0
    let peor = 0
    for (let f = 0; f < c.cuadros; f++) {
      // After the last frame comes the first again, so the join of the cycle is measured too.
      const g = (f + 1) % c.cuadros
      posar(datos, n, f)
      const antes = [12, 15].flatMap(apoyos)
      if (antes.some(p => p)) apoyado++
      posar(datos, n, g)
      const despues = [12, 15].flatMap(apoyos)
      antes.forEach((p, i) => {
        // Both lists hold heel and ball of bone 12, then of bone 15, so the same index is the same
        // point of the same foot.
        const q = despues[i]
        if (p && q)
          peor = Math.max(
            peor,
            Math.hypot(q.x - p.x + c.paso![f * 2] / 1000, q.z - p.z + c.paso![f * 2 + 1] / 1000),
          )
      })
    }
    // The share of frames with at least one point on the floor. Without it, a motion that floats
    // would pass, since it has nothing that could slide.
    expect(apoyado / c.cuadros).toBeGreaterThanOrEqual(enSuelo)
    // Metres a frame.
    expect(peor).toBeLessThan(0.02)
  })

  it('land at the frames at which the rules play a step', () => {
    const pisadas = (datos: ConjuntoAnim, n: number) => {
      const lista: number[] = []
      const c = datos.clips[`anim ${n}`]
      // Adding the length before the remainder turns frame -1 into the last one, so a landing at
      // frame 0 is found as well.
      const toca = (f: number, pie: number) => {
        posar(datos, n, (f + c.cuadros) % c.cuadros)
        return apoyos(pie).some(p => p)
      }
      for (let f = 0; f < c.cuadros; f++)
        for (const pie of [12, 15]) if (toca(f, pie) && !toca(f - 1, pie)) lista.push(f)
      return lista
    }
    const cerca = (lista: number[], esperado: number[]) => {
      // Exactly two landings in a cycle; a foot that flutters on the floor would add more and fail
      // here.
      expect(lista).toHaveLength(2)
      for (const [i, f] of lista.entries()) expect(Math.abs(f - esperado[i])).toBeLessThanOrEqual(1)
    }
    cerca(pisadas(guardias, 1), [11, 22])
    cerca(pisadas(guardias, 2), [8, 16])
    cerca(pisadas(orvek, 12), [8, 16])
  })
})

it('the soldiers have 49 motions: rooms add their own at positions 49 and 50', () => {
  // Compares the order of the keys too, not just their number.
  expect(Object.keys(guardias.clips)).toEqual(Array.from({ length: 49 }, (_, n) => `anim ${n}`))
})

it.each([
  ['soldier', guardias, 3],
  ['soldier on his knee', guardias, 5],
  ['rifle', orvek, 5],
  ['pistol', orvek, 42],
])('%s: the aiming hand points straight ahead, as bullets follow it', (_, datos, n) => {
  posar(datos, n, 0)
  // The hand's bone points along its own negative y. The limit of 0.04 radians below is about 2.3
  // degrees from straight ahead.
  const d = new Vector3(0, -1, 0).transformDirection(huesos[4].matrixWorld)
  expect(d.angleTo(new Vector3(0, 0, 1))).toBeLessThan(0.04)
})

it('textures have names of their own, as models share them by name', () => {
  // The common textures own their names from the start, so a model may use such a name only with
  // the very same picture.
  const duenos = new Map(
    NOMBRES_TEXTURA.map(n => [textura(n).nombre, Buffer.from(textura(n).png).toString('base64')]),
  )
  for (const [ruta, datos] of archivos) {
    const v = new DataView(datos.buffer, datos.byteOffset)
    // The layout of a GLB file: 12 bytes of header, then the length of the JSON, whose text starts
    // at byte 20. Another 8 bytes head the binary part, hence 28 + largo below.
    const largo = v.getUint32(12, true)
    const json = JSON.parse(new TextDecoder().decode(datos.subarray(20, 20 + largo)))
    for (const { name, bufferView } of json.images) {
      const { byteOffset, byteLength } = json.bufferViews[bufferView]
      const png = Buffer.from(datos.subarray(28 + largo + byteOffset).subarray(0, byteLength)).toString(
        'base64',
      )
      // A name seen for the first time is compared with itself and passes; the next line then
      // records its picture, and later models are held to it.
      expect(duenos.get(name) ?? png, `${ruta}: ${name}`).toBe(png)
      duenos.set(name, png)
    }
  }
})
