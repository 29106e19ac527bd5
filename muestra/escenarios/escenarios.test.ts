// Every stage must hold together: what its records say about places, ways and doors has to be true of its
// floors and walls.
import { describe, expect, test } from 'vitest'
import { CLASES as PROPS } from '../../visor/actores_extra'
import { strcode } from '../../visor/comun/hash'
import { numero, numeros, registro } from '../../visor/comun/leer'
import { alturaDe } from '../../visor/comun/suelos'
import type { Punto3 } from '../../visor/comun/tipos_nivel'
import { ALTO_CONTROL } from '../mundo/escenario'
import { cuadDe } from '../mundo/navegacion'
import { ESCENARIOS, escenario, type IdEscenario } from '.'

const IDS = Object.keys(ESCENARIOS) as IdEscenario[]
/**
 * Records keep positions in millimetres at control height; pies() below takes this off to get down
 * to the floor.
 */
const CONTROL = ALTO_CONTROL * 1000
/** Kinds that sound alike. */
const CHISPAS = ['FLR_SPA', 'WALLSPARK']
/** Where a low way lets nobody stand, guards don't go: those places are checked by their floor alone. */
const enDucto = (id: IdEscenario, p: Punto3) =>
  escenario(id).zqc.grupos[0]!.triggers.some(
    t => t.nombre === 'hidden' && p.every((v, i) => v >= t.caja[0][i]! - 1 && v <= t.caja[1][i]! + 1),
  )

/**
 * Finds the highest floor at or below the point, with 100 mm to spare for feet that sit slightly
 * under it. With floors at 0 and 3000, a point at height 0 gets 0, and one at 2950 already gets
 * 3000. Null means there is none.
 */
function piso(id: IdEscenario, p: Punto3): number | null {
  let alto: number | null = null
  for (const q of escenario(id).zqc.grupos[0]!.pisos) {
    const y = alturaDe(cuadDe(q), p[0], p[2])
    if (y <= p[1] + 100 && (alto === null || y > alto)) alto = y
  }
  return alto
}

/** Storeys that are maps of their own count from their own floor, mm. */
function baseDe(id: IdEscenario, mapa: number | undefined): number {
  const { nivel, datos } = escenario(id)
  const paso = registro(datos?.torvane).paso
  // A map that isn't found, or none given, makes findIndex return -1, which the 0 lifts back to
  // the lowest storey. With a step of 5000 the third map starts at 10000.
  return (
    numero(paso) *
    Math.max(
      0,
      nivel.mapas.findIndex(m => m.id === mapa),
    )
  )
}

/**
 * No floor counts as one a kilometre up, so the comparison fails with a number instead of
 * throwing.
 */
const lejos = (y: number | null, p: Punto3) => Math.abs((y ?? 1e6) - p[1])

/**
 * First zone around the point, or -1. w and h are half sizes: w 3000 reaches 3000 mm to either
 * side of the middle, edges included.
 */
const zonaDe = (id: IdEscenario, p: Punto3) =>
  escenario(id).zqc.zonas.findIndex(
    z => Math.abs(z.p[1] - p[1]) <= 2000 && Math.abs(z.p[0] - p[0]) <= z.w && Math.abs(z.p[2] - p[2]) <= z.h,
  )

// The stage is built while tests are being collected, and its cached records are shared by all of
// them, so no test may change what it reads here.
describe.each(IDS)('%s', id => {
  const { nivel, zqc, navegacion, modelos, puertas } = escenario(id)
  const pies = (p: Punto3): Punto3 => [p[0], p[1] - CONTROL, p[2]]

  test('no number of an effect stands for two kinds of things', () => {
    const de = new Map<number, string>()
    for (const { tipo, opts } of nivel.actores) {
      const quien = CHISPAS.includes(tipo) ? 'sparks' : tipo
      const suyos = PROPS.get(tipo)?.efectos ?? []
      // An actor's own X replaces the numbers of its class, but only where the class has some to
      // begin with.
      for (const n of suyos.length && opts.X ? numeros(opts.X) : suyos) {
        // The first kind to use a number claims it; more actors of the same kind may share it.
        expect(de.get(n) ?? quien, `effect ${n}`).toBe(quien)
        de.set(n, quien)
      }
    }
  })

  test('the player starts on a floor, inside a zone', () => {
    const orvek = nivel.actores.find(a => a.tipo === 'ORVEK')!
    const p = pies(orvek.p)
    expect(lejos(piso(id, p), p)).toBeLessThan(30)
    expect(zonaDe(id, p)).toBeGreaterThanOrEqual(0)
  })

  test('all zones can be reached from one another, and no number needs more than a byte', () => {
    const { zonas } = zqc
    expect(zonas.length).toBeLessThan(255)
    // Flood fill from zone 0. Marking a zone as it is queued keeps it from being queued twice, so
    // loops among neighbours come to an end.
    const visto = new Set([0])
    const cola = [0]
    while (cola.length)
      for (const v of zonas[cola.pop()!]!.vecinas)
        if (!visto.has(v)) {
          visto.add(v)
          cola.push(v)
        }
    const solas = zonas.map((z, i) => ({ i, z })).filter(({ i }) => !visto.has(i))
    // Comparing positions rather than a count makes a failure print where the cut-off zones lie.
    expect(solas.map(({ z }) => z.p)).toEqual([])
    zonas.forEach((z, i) => {
      expect(z.dist).toHaveLength(z.vecinas.length)
      // Links must run both ways. Without this, reaching everything from zone 0 wouldn't prove
      // that one can also get back.
      for (const v of z.vecinas) expect(zonas[v]!.vecinas).toContain(i)
    })
  })

  test('guards walk their rounds straight from node to node, without a wall between', () => {
    const malas: string[] = []
    for (const a of nivel.actores.filter(x => x.tipo === 'WATCHER')) {
      const n = a.puntos!
      n.forEach((q, i) => {
        // The remainder closes the round: with three nodes the last leg checked goes from node 2
        // to node 0.
        const r = n[(i + 1) % n.length]!
        if (!navegacion.recto(q.p, r.p)) malas.push(`${a.nombre}: ${q.p} → ${r.p}`)
        if (zonaDe(id, q.p) < 0) malas.push(`${a.nombre}: ${q.p} in no zone`)
      })
    }
    // A flat list of x, y, z, three numbers to a place; a stage without a commander has nothing to
    // check.
    const v = (nivel.actores.find(a => a.tipo === 'COMMANDER')?.opts.v ?? []) as number[]
    for (let i = 0; i < v.length; i += 3)
      if (!navegacion.nodoEn(v[i]!, v[i + 1]!, v[i + 2]!))
        malas.push(`no room for help at ${v.slice(i, i + 3)}`)
    expect(malas).toEqual([])
  })

  test('exits stand on a floor, lead to a stage that exists, and not into its own exit', () => {
    for (const s of nivel.salidas) {
      const [min, max] = s.cajas[0]!
      const medio: Punto3 = [(min[0] + max[0]) / 2, min[1], (min[2] + max[2]) / 2]
      expect(lejos(piso(id, medio), medio), `floor of exit to ${s.destino}`).toBeLessThan(30)
      expect(IDS).toContain(s.destino)
      const otro = s.destino as IdEscenario
      const p = pies(s.p!)
      // Arrival heights count from the floor of their own storey, so its base is added before
      // looking for a floor. pies() made a new array, which leaves the exit's record as it was.
      p[1] += baseDe(otro, s.m)
      expect(lejos(piso(otro, p), p), `arrival in ${otro}`).toBeLessThan(30)
      // In a duct nobody can stand, so there the floor check above has to do.
      expect(
        enDucto(otro, p) || escenario(otro).navegacion.nodoEn(...p),
        `room to stand in ${otro}`,
      ).toBeTruthy()
      // Whoever arrives inside an exit, or within 100 mm of one, could be sent straight on again.
      for (const t of escenario(otro).nivel.salidas)
        for (const [a, b] of t.cajas)
          expect(s.p!.every((v, i) => v >= a[i]! - 100 && v <= b[i]! + 100)).toBe(false)
    }
  })

  test('doors are listed with their level and slide clear; lifts stop at floors', () => {
    for (const a of nivel.actores) {
      if (a.modelo?.startsWith('niveles/')) expect(modelos.map(m => m.ruta)).toContain(a.modelo)
      if (a.tipo === 'DOOR' || a.tipo === 'SHUTTER') {
        expect(puertas.some(p => p.nombre === a.nombre)).toBe(true)
        // As far as the gap is wide, or high, but for what stays in sight.
        const b = a.opts.b as number[]
        // b holds the lower corner, then the upper one, and m the travel along the same axes. A
        // gap 1400 mm wide asks for at least 1300 mm of sliding on that axis, in either direction.
        const viaje = (a.opts.m as number[]).map(Math.abs)
        expect(viaje.some((v, i) => v > 500 && v >= b[i + 3]! - b[i]! - 100)).toBe(true)
      }
      if (a.tipo === 'ELEVATOR') {
        const { s, e } = a.elevador!
        // Both stops are probed 1.5 m out on four sides, past the platform itself. One side with a
        // floor within 30 mm is enough to step off.
        for (const p of [s, e]) {
          const cerca = [-1, 1].flatMap(k => [
            piso(id, [p[0] + k * 1500, p[1], p[2]]),
            piso(id, [p[0], p[1], p[2] + k * 1500]),
          ])
          expect(
            cerca.some(y => y !== null && Math.abs(y - p[1]) < 30),
            `a floor beside ${p}`,
          ).toBe(true)
        }
      }
    }
  })

  test('names are different, and short enough for trap boxes', () => {
    const nombres = nivel.actores.map(a => a.nombre)
    expect(new Set(nombres).size).toBe(nombres.length)
    for (const t of zqc.grupos[0]!.triggers) expect(t.nombre.length).toBeLessThanOrEqual(12)
    // Trap boxes may share a name, so doubles are dropped first; what must not happen is two
    // different names with the same hash.
    const zonas = [...new Set(zqc.grupos[0]!.triggers.map(t => t.nombre))]
    expect(new Set(zonas.map(strcode)).size).toBe(zonas.length)
  })

  test('models keep the rules of the pack: reversed winding, textures inside their edges', () => {
    for (const m of modelos) {
      // The bytes may be a window into a larger buffer, hence the offset.
      const v = new DataView(m.datos.buffer, m.datos.byteOffset)
      const largo = v.getUint32(12, true)
      const g = JSON.parse(new TextDecoder().decode(m.datos.subarray(20, 20 + largo)))
      const leer = (i: number) => {
        const a = g.accessors[i]
        // The binary part begins after 20 bytes of headers, the JSON and 8 more bytes of chunk
        // header. Values are read as tightly packed from the start of their buffer view.
        const o = 28 + largo + g.bufferViews[a.bufferView].byteOffset
        const n = a.count * ({ SCALAR: 1, VEC2: 2, VEC3: 3 }[a.type as string] ?? 0)
        return Array.from({ length: n }, (_, k) =>
          a.componentType === 5123
            ? v.getUint16(o + k * 2, true)
            : a.componentType === 5125
              ? v.getUint32(o + k * 4, true)
              : v.getFloat32(o + k * 4, true),
        )
      }
      let mal = 0
      for (const p of g.meshes[0].primitives) {
        const [pos, nor, uv, idx] = [
          leer(p.attributes.POSITION),
          leer(p.attributes.NORMAL),
          leer(p.attributes.TEXCOORD_0),
          leer(p.indices),
        ]
        for (const c of uv) if (c < -0.0001 || c > 1.0001) mal++
        for (let t = 0; t < idx.length; t += 3) {
          const q = [0, 1, 2].map(k => pos.slice(idx[t + k]! * 3, idx[t + k]! * 3 + 3)) as [
            number[],
            number[],
            number[],
          ]
          const [a, b] = [q[1].map((c, i) => c - q[0][i]!), q[2].map((c, i) => c - q[0][i]!)] as [
            number[],
            number[],
          ]
          // Cross product of the two edges. Corners 0,0,0, then 1,0,0, then 0,1,0 give 0,0,1; a
          // stored normal of 0,0,-1 makes the product below -1 and counts as wrong. Triangles
          // without area give 0 and pass.
          const n = [
            a[1]! * b[2]! - a[2]! * b[1]!,
            a[2]! * b[0]! - a[0]! * b[2]!,
            a[0]! * b[1]! - a[1]! * b[0]!,
          ]
          const s = nor.slice(idx[t]! * 3, idx[t]! * 3 + 3)
          if (n[0]! * s[0]! + n[1]! * s[1]! + n[2]! * s[2]! < -1e-7) mal++
        }
      }
      expect(mal, m.ruta).toBe(0)
    }
  })
})
