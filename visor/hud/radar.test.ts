/*
 * Draws the radar map into small rasters and checks single pixels for blending, cones, walls and a
 * turned map. The last test runs radarNormal and verRadar side by side on the same data: whenever
 * the signature reports no change, the repainted picture must equal the last one accepted.
 */
import { expect, test } from 'vitest'
import { Firma } from './firma'
import { largoCono, type PuntoRadar, radarNormal, verRadar } from './radar'
import { MEZCLA, Raster } from './raster'

const color = (R: Raster, x: number, y: number) =>
  Array.from(R.c.subarray((y * R.w + x) * 3, (y * R.w + x) * 3 + 3), Math.round)
const salida = (R: Raster, x: number, y: number) => {
  const d = new Uint8ClampedArray(R.w * R.h * 4)
  R.pintarEn(d)
  return Array.from(d.subarray((y * R.w + x) * 4, (y * R.w + x) * 4 + 4))
}

test('blending keeps how much of the picture below shows', () => {
  const R = new Raster(4, 1)
  R.pix(0, 0, 0, 24, 24, MEZCLA.media)
  R.pix(1, 0, 137, 37, 24, MEZCLA.resta)
  R.pix(2, 0, 0, 100, 0, MEZCLA.suma)
  expect(salida(R, 0, 0)).toEqual([0, 24, 24, 128])
  // A subtracted tint covers what is below by the sum of its channels: 198 / 330 leaves 0.4
  // showing.
  expect(R.a[1]).toBeCloseTo(1 - (137 + 37 + 24) / 330)
  expect(salida(R, 2, 0)).toEqual([0, 255, 0, 100])
  expect(salida(R, 3, 0)).toEqual([0, 0, 0, 0])
})

const yo = { x: 0, y: 0, z: 0 }
const pintar = (guardias: PuntoRadar[], mas = {}) => {
  const R = new Raster(69, 52)
  radarNormal({ yo, primeraPersona: false, guardias, ...mas }, R, true)
  return R
}
/** Colour that a guard's cone adds just in front of him. */
const frente = (g: PuntoRadar) => {
  const R = pintar([{ p: { x: 0, y: 0, z: 3 }, r: 0, ...g }])
  // Three metres are 9.52 pixels, cut to 9, so the dot is on row 35 and this pixel three rows in
  // front of it.
  const [r = 0, g1 = 0, b = 0] = color(R, 34, 26 + 9 + 3)
  return r > 60 && g1 > 60 ? 'amarillo' : r > 60 ? 'rojo' : b > 40 ? 'celeste' : 'nada'
}

// `estado` outranks `alerta`, and `color` outranks both. At 2.5 m up the guard is outside the band
// of 2 m and gets a dot without a cone.
test.each<[PuntoRadar, string]>([
  [{}, 'celeste'],
  [{ estado: 'sospecha' }, 'rojo'],
  [{ alerta: true }, 'rojo'],
  [{ alerta: true, estado: 'normal' }, 'celeste'],
  [{ color: 'celeste', estado: 'alerta' }, 'celeste'],
  [{ tipo: 'CAMERA2' }, 'amarillo'],
  [{ dis: 0 }, 'nada'],
  [{ p: { x: 0, y: 2.5, z: 3 } }, 'nada'],
])('the cone of %j is %s', (g, esperado) => {
  expect(frente(g)).toBe(esperado)
})

test('a cone of four metres is 18 pixels long and points where the guard looks', () => {
  // 4 m × 3.174 is 12.69, cut to 12; half as much again gives 18.
  expect(largoCono(4)).toBe(18)
  const R = pintar([{ p: { x: 0, y: 0, z: 0 }, r: Math.PI / 2 }])
  expect(color(R, 34 + 12, 26)[2]).toBeGreaterThan(12)
  expect(color(R, 34 - 3, 26)).toEqual([0, 12, 12])
})

test('walls: bright at the height of the player, dim elsewhere, never with bit 0x80', () => {
  const muro = (x: number, y: number, flags = 1) => ({ a: [x, y, -2], b: [x, y, 2], h: 0.1, flags })
  // In order: level with the player, too high at 1.5 m and so dim, hidden by bit 0x80, and off the
  // map at column 160.
  const R = pintar([], { segs: [muro(1, 0), muro(2, 1.5), muro(3, 0, 0x81), muro(40, 0)] })
  expect([1, 2, 3].map(x => color(R, 34 + Math.trunc(x * 3.174), 26))).toEqual([
    [0, 160, 72],
    [0, 64, 0],
    [0, 12, 12],
  ])
})

test('with the map turned, what lies ahead is up', () => {
  // Looking along +x: yaw −π/2 on the view, the map turned by the same.
  const R = pintar([{ p: { x: 3, y: 0, z: 0 }, dis: 0 }], { giroRadar: -Math.PI / 2 })
  expect(color(R, 34, 26 - 9)).toEqual([255, 100, 0])
})

test('the map is drawn anew only when it would show something new, and always then', () => {
  const firma = new Firma()
  const p = { x: 0, y: 0, z: 0 }
  // The guard holds `p` itself, so writing `p.x` later moves him.
  const guardias: PuntoRadar[] = [{ p, r: 1, dis: 6 }]
  const d = { yo: { x: 0, y: 0, z: 0 }, primeraPersona: false, guardias, minas: [] as PuntoRadar[] }
  let puesto = new Raster(69, 52).c
  let veces = 0
  const mirar = () => {
    const R = new Raster(69, 52)
    radarNormal(d, R, true)
    verRadar(d, firma, true)
    const nueva = firma.cambio()
    if (nueva) puesto = R.c
    expect(R.c.every((v, i) => v === puesto[i])).toBe(true)
    veces += Number(nueva)
  }
  // Across the whole map and out of it, in steps of a fifth of a pixel.
  for (let x = -30; x < 30; x += 0.06) {
    p.x = x
    mirar()
  }
  expect(veces).toBeGreaterThan(60)
  expect(veces).toBeLessThan(130)
  p.x = 2
  mirar()
  veces = 0
  const cambios: (() => void)[] = [
    () => (guardias[0].r = 2),
    () => (guardias[0].alerta = true),
    () => (p.y = 5),
    () => (d.yo.x = 1),
    () => guardias.push({ p: { x: 3, y: 0, z: 3 } }),
    () => guardias.pop(),
    () => d.minas.push({ p: { x: 3, y: 0, z: 3 }, dis: 0 }),
  ]
  for (const cambiar of cambios) {
    cambiar()
    mirar()
    // This second look must report nothing new, or the count would exceed the number of changes.
    mirar()
  }
  expect(veces).toBe(cambios.length)
  // Round the map, now nearer and now farther off, looking everywhere.
  p.y = 0
  for (let n = 0; n < 700; n++) {
    // From 5 to 13 m, about 16 to 41 pixels, so he crosses the map's edges while his cone turns.
    const lejos = 9 + 4 * Math.sin(n / 7)
    p.x = Math.sin(n / 50) * lejos
    p.z = Math.cos(n / 50) * lejos
    guardias[0].r = n / 3
    mirar()
  }
  // Past it, with his eyes on his way.
  Object.assign(guardias[0], { r: Math.PI / 2, dis: 10 })
  p.z = -11
  veces = 0
  // He starts at column 69, just past the last one, on row −8, and looks along +x. His cone never
  // reaches the map, so his steps must not count; the one change allowed is his leaving the
  // signature.
  for (p.x = 12; p.x < 15; p.x += 0.2) mirar()
  expect(veces).toBeLessThan(2)
})
