// Guards are solid to each other, and still nobody is ever kept from where he has to go.
import { Vector3 } from 'three'
import { expect, it } from 'vitest'
import type { Juego } from './juego'
import { correr, cuadriculaZonas, guardiaPrueba, juegoPrueba, pared, suelo, zqc } from './maqueta'

/** Steps that the closest pair stood within 0.4 m, at a stretch. */
function juntos(juego: Juego): () => number {
  // The returned function counts calls, so it has to be called once a step. Near for 12 steps,
  // apart for one and near for 5 gives 12: a gap clears the pair's count, but the worst stretch
  // stays.
  const { guardias } = juego.ctx
  const cuenta = new Map<string, number>()
  let peor = 0
  return () => {
    guardias.forEach((a, i) => {
      for (const [k, b] of guardias.slice(i + 1).entries()) {
        const par = `${i}-${i + 1 + k}`
        const n = a.o.position.distanceTo(b.o.position) < 0.4 ? (cuenta.get(par) ?? 0) + 1 : 0
        cuenta.set(par, n)
        peor = Math.max(peor, n)
      }
    })
    return peor
  }
}

/** A yard with a blind alley in its north, `ancho` wide and 8 m long. */
const callejon = (ancho: number) => {
  const [x0, x1] = [6 - ancho / 2, 6 + ancho / 2]
  const patio = cuadriculaZonas(3, 2, 4)
  const fondo = patio.length
  // Zones are in millimetres and take half sizes. At z −2 with a half length of 2000 the zone
  // covers −4 to 0, and the one at −6 covers the rest down to −8.
  const p = (z: number) => ({ p: [6000, 0, z * 1000] as [number, number, number], w: ancho * 500, h: 2000 })
  // The new zones come after the yard's own, so the first of them gets the index `fondo`. The link
  // is entered on both sides, with its distance at the same place in `dist`.
  patio[1].vecinas.push(fondo)
  patio[1].dist.push(80)
  return zqc({
    zonas: [
      ...patio,
      { ...p(-2), vecinas: [1, fondo + 1], dist: [80, 80] },
      { ...p(-6), vecinas: [fondo], dist: [80] },
    ],
    pisos: [suelo(0, 0, 12, 8), suelo(x0, -8, x1, 0)],
    paredes: [
      pared(0, 0, x0, 0),
      pared(x1, 0, 12, 0),
      pared(12, 0, 12, 8),
      pared(12, 8, 0, 8),
      pared(0, 8, 0, 0),
      pared(x0, 0, x0, -8),
      pared(x1, 0, x1, -8),
      pared(x0, -8, x1, -8),
    ],
  })
}

it.each([1.2, 2.4])('five hunt into a blind alley %f m wide, search it and come out again', ancho => {
  const guardias = [1, 3, 6, 9, 11].map(x => guardiaPrueba([{ p: [x, 6] }]))
  const j = juegoPrueba(callejon(ancho), guardias)
  // `set` returns the position itself, so moving `orvek` later moves the player.
  const orvek = j.ctx.rig.position.set(6, 0, -7.5)
  j.activo = false
  const mirar = juntos(j)
  let peor = 0
  correr(j, 40)
  j.alertaExterna(255)
  for (let n = 0; n < 900; n++) {
    if (n < 300) j.alertaExterna(255)
    j.gopointOrvek()
    correr(j, 1)
    peor = mirar()
  }
  expect(peor).toBeLessThan(30)
  orvek.set(100, 0, 100)
  const enCasa = () => guardias.every(g => g.o.position.distanceTo(g.inicioPos) < 1 && g.accion === 'quieto')
  // A result of 2400 would mean that some guard never got back to his post and came to rest there.
  expect(correr(j, 2400, enCasa)).toBeLessThan(2400)
})

it.each([
  [0.8, 'meet'],
  [1.2, 'meet'],
  [2, 'meet'],
  [0.8, 'find one standing'],
  [1.4, 'find one standing'],
])('in a passage %f m wide two %s and get past each other', (ancho, que) => {
  const [z0, z1] = [4 - ancho / 2, 4 + ancho / 2]
  const quieto = que !== 'meet'
  // He waits for a message that never comes.
  const a = guardiaPrueba(quieto ? [{ p: [10, 4], cmd: 6 << 5 }] : [{ p: [18, 4] }, { p: [2, 4] }])
  const b = guardiaPrueba([{ p: [2, 4] }, { p: [18, 4] }])
  const j = juegoPrueba(
    zqc({ pisos: [suelo(0, z0, 20, z1)], paredes: [pared(0, z0, 20, z0), pared(20, z1, 0, z1)] }),
    [a, b],
  )
  j.ctx.rig.position.set(100, 0, 100)
  const mirar = juntos(j)
  const pasaron = () => b.o.position.x > 17 && (quieto || a.o.position.x < 3)
  // 320 steps for the way alone.
  expect(correr(j, 450, () => mirar() > 30 || pasaron())).toBeLessThan(450)
  // A touch of more than 30 steps also ends the run early and would satisfy the check above; this
  // one tells it from a real passing.
  expect(mirar()).toBeLessThanOrEqual(30)
})

it('nobody lands where somebody stands', () => {
  const lugares = [1, 2, 3, 4].map(x => guardiaPrueba([{ p: [x, 1] }]))
  const j = juegoPrueba(zqc({ zonas: cuadriculaZonas(12, 1, 5), pisos: [suelo(0, 0, 60, 5)] }), lugares, {
    enPantalla: p => p.x > 42,
  })
  j.ctx.rig.position.set(57, 0, 2.5)
  j.activo = false
  const v = new Vector3()
  let cerca = Infinity
  correr(j, 40)
  // The callback returns false so that the run isn't cut short, and the distance is taken all the
  // way.
  correr(j, 300, () => {
    j.alertaExterna(255)
    for (const a of lugares)
      for (const b of lugares)
        if (a !== b) cerca = Math.min(cerca, v.copy(a.o.position).distanceTo(b.o.position))
    return false
  })
  // They start at x 1 to 4, a metre apart. Without this check, guards who never left would pass
  // the next one.
  expect(Math.min(...lugares.map(g => g.o.position.x))).toBeGreaterThan(40)
  expect(cerca).toBeGreaterThan(0.4)
})
