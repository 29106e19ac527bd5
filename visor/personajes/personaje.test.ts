/*
 * Checks the base that scripted characters share: one step of movement against floor and walls,
 * the box for bullets, options and directions, then loading and removal. The movement tests set
 * fields on a character without a body and call `actControl` directly, so no game tick interferes.
 * The loading tests hold each file back until the test lets it through, which allows a removal at
 * any moment in between.
 */
import { Group, Object3D, type Vector3 } from 'three'
import { afterEach, expect, test, vi } from 'vitest'
import type { Opciones } from '../comun/tipos_nivel'
import type { Juego } from '../juego'
import { animsPrueba, juegoPrueba, pared, suelo, zqc } from '../juego/maqueta'
import { dirVec3, Personaje, SIN_SUELO } from './personaje'
import { Sistema } from './sistema'
import type { ContextoPersonajes } from './tipos'

const suyos: Juego[] = []
afterEach(() => {
  for (const J of suyos.splice(0)) J.destruir()
  vi.restoreAllMocks()
})

class Alguien extends Personaje {
  async iniciar() {}
}

/**
 * A floor at height 0 and one wall at x = 2 m. Without a body there is no motor, so his height
 * counts as 0 and `mov.y` is the level of his feet.
 */
function alguien(opts: Opciones = {}, ctx: ContextoPersonajes = {}) {
  const hz = zqc({ pisos: [suelo(-10, -10, 10, 10)], paredes: [pared(2, -5, 2, 5)] })
  const J = juegoPrueba(hz, [])
  suyos.push(J)
  const sis = Sistema.de(J, { vocesSimuladas: true, ...ctx })
  const p = new Alguien({ tipo: 'AMIGO', nombre: 1, p: [0, 0, 0], d: [0, 0, 0], opts }, sis.mgr, sis)
  sis.mgr.agregar(p)
  return { J, sis, p }
}

// The floor is looked for from 500 mm above the feet, so at −300 the search starts at 200 and
// still finds the floor at 0. `SIN_SUELO` returns before that search, and `grounded` stays 0.
test.each([
  { que: 'above it he stays where he is', y: 300, rSphere: -1, da: [300, 0] },
  { que: 'below it he is lifted', y: -300, rSphere: -1, da: [0, 1] },
  { que: 'he may do without', y: -300, rSphere: SIN_SUELO, da: [-300, 0] },
])('the floor lifts and never pulls: $que', ({ y, rSphere, da }) => {
  const { p } = alguien()
  p.mov.y = y
  p.rSphere = rSphere
  p.actControl()
  expect([p.mov.y, p.grounded]).toEqual(da)
})

test('he turns to his direction in four steps, and by quarters from then on', () => {
  const { p } = alguien()
  p.turn = 1000
  const v = Array.from({ length: 4 }, () => {
    p.actControl()
    return p.rot
  })
  // `interpCtrl` falls from 4 to 0 over these steps. From then on he takes a quarter of what is
  // left: 1000 − 799 = 201, a quarter is 50, which gives 849.
  expect(v).toEqual([199, 399, 599, 799])
  p.actControl()
  expect([p.rot, p.interpCtrl]).toEqual([849, 0])
})

test('with a radius he keeps off the walls, without one he passes', () => {
  const { p } = alguien()
  p.step.x = 1900
  p.rSphere = 300
  p.actControl()
  // The wall stands at 2000 mm and his radius is 300, so he is pushed back from 1900 to 1700.
  expect(p.mov.x).toBe(1700)
  // Only the position is reset: `actControl` doesn't clear `step`, so the second call walks the
  // same 1900 mm.
  p.mov.x = 0
  p.rSphere = -1
  p.actControl()
  expect(p.mov.x).toBe(1900)
})

test('where soldiers hit him', () => {
  const { p } = alguien()
  expect(p.cajaBlanco()).toBeNull()
  // `tamBlanco` holds half sides around `mov`: in y, 0.5 m ± 0.75 gives −0.25 to 1.25.
  p.mov.set(1000, 500, -2000)
  p.tamBlanco = [300, 750, 300]
  const c = p.cajaBlanco()
  const en = (v?: Vector3) => v?.toArray().map(n => Number(n.toFixed(3)))
  expect([en(c?.min), en(c?.max)]).toEqual([
    [0.7, -0.25, -2.3],
    [1.3, 1.25, -1.7],
  ])
})

test('an option that names no procedure answers −1', () => {
  const { p } = alguien({ a: [5, { proc: 9 }] })
  // A plain number, an index past the end and a missing letter all give −1.
  expect([p.procDe('a'), p.procDe('a', 1), p.procDe('a', 2), p.procDe('b')]).toEqual([-1, 9, -1, -1])
  expect(p.execProc(-1)).toBe(false)
})

test('a direction of view as a vector', () => {
  // `toEqual` tells 0 from −0, which is why `dirVec3` subtracts from 0 instead of negating. A
  // positive `x` looks down.
  expect(dirVec3({ x: 0, y: 0 }, 1000).toArray()).toEqual([0, 0, 1000])
  expect(dirVec3({ x: 0, y: 1024 }, 1000).toArray()).toEqual([1000, 0, 0])
  expect(dirVec3({ x: 1024, y: 0 }, 1000).toArray()).toEqual([0, -1000, 0])
})

function cuerpo(): Object3D {
  const o = new Group()
  for (let i = 0; i < animsPrueba.huesos; i++) {
    const h = new Object3D()
    h.name = `hueso_${i}`
    o.add(h)
  }
  return o
}

/** Loads wait until the test lets them through. */
function conCuerpo() {
  // By url, the function that ends the load: an `Error` rejects it, anything else is the model. A
  // url has no entry until it has been asked for.
  const llegan = new Map<string, (o: Object3D | Error) => void>()
  const cargar = (url: string) =>
    new Promise<Object3D>((si, no) => llegan.set(url, o => (o instanceof Error ? no(o) : si(o))))
  const soltados: Object3D[] = []
  const e = alguien({}, { cargar, soltar: o => void soltados.push(o) })
  e.p.cargarCuerpo = async glb => {
    const o = await cargar(glb)
    if (!e.p.vivo) throw new Error('its stage has gone')
    return e.p.montarCuerpo(o, animsPrueba)
  }
  return { ...e, llegan, soltados }
}
/**
 * Lets waiting promise steps run. The weapon is asked for only after the body is mounted, so its
 * entry in `llegan` appears after this.
 */
const turno = () => new Promise(si => setTimeout(si))

test('without his weapon he comes all the same', async () => {
  const aviso = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { sis, p, llegan } = conCuerpo()
  const carga = p.cargarCon('a.glb', 'x', 'arma.glb')
  llegan.get('a.glb')?.(cuerpo())
  await turno()
  llegan.get('arma.glb')?.(new Error('no'))
  await carga
  expect(aviso.mock.calls[0][0]).toContain('arma.glb')
  expect(sis.personajes).toEqual([p])
  p.pose0(7)
  expect([p.motor?.altura, p.motor?.rots[2]]).toEqual([900, [7, 7, 7]])
})

test.each(['a.glb', 'arma.glb'])('removed while %s loads, he leaves nothing behind', async tarde => {
  const { sis, p, J, llegan } = conCuerpo()
  const antes = J.ctx.mundo.children.length
  const carga = p.cargarCon('a.glb', 'x', 'arma.glb')
  // Removed this early, `cargarCuerpo` throws, `cargarCon` swallows that because he is gone, and
  // the weapon is never asked for. The second `destruir` below then meets somebody already
  // removed.
  if (tarde === 'a.glb') p.destruir()
  llegan.get('a.glb')?.(cuerpo())
  await turno()
  p.destruir()
  llegan.get('arma.glb')?.(new Object3D())
  await carga
  expect([sis.personajes, J.ctx.mundo.children.length]).toEqual([[], antes])
})

test('what he holds is released with him', async () => {
  const { p, llegan, soltados } = conCuerpo()
  const [yo, arma] = [cuerpo(), new Object3D()]
  const carga = p.cargarCon('a.glb', 'x', 'arma.glb')
  llegan.get('a.glb')?.(yo)
  await turno()
  llegan.get('arma.glb')?.(arma)
  await carga
  p.destruir()
  // The body goes first, through the base class, and the weapon after it.
  expect(soltados).toEqual([yo, arma])
})

test('the player holds nobody when the one he held is gone', () => {
  const { J, p } = alguien()
  J.agarrado = p.proxy
  p.destruir()
  expect(J.agarrado).toBeNull()
})
