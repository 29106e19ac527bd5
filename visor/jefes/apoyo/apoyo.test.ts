/*
 * Checks the support object that `apoyo` attaches to an encounter's manager: messages, camera,
 * walls, locks, mines and bullets, each on a stage mounted by `montarJefes`. Calling `apoyo(mgr)`
 * is what wraps the manager's step, its `destruir` and the rules' `update`, so effects show only
 * after `mgr.cuadro()` or `juego.update()` has run. The support made last is kept in module state,
 * as is `enCasco.hook`, and both outlive a single test.
 */
import { Object3D, PerspectiveCamera, Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import { SE_ARMA } from '../../armas'
import { WP } from '../../comun/equipo'
import type { ValoresMensaje } from '../../comun/tipos_nivel'
import { GuionVivo, type InfoMensaje } from '../../guion_vivo'
import { guardiaPrueba, pared, suelo, zqc } from '../../juego/maqueta'
import { actorPrueba, montarJefes } from '../maqueta'
import { apoyo, apoyoActual, enCasco, HASH, idiv, isqrt, rcos, rsin, strcode } from '.'

const INFO: InfoMensaje = { trampa: false, entrada: false, origen: null }

// Angles count 4096 to a turn and results are scaled by 4096, so 1024 is a quarter turn with sine
// 4096. `isqrt` rounds down and gives 0 for negatives; `idiv` cuts towards zero, so −7 / 2 is −3,
// not −4.
test('fixed-point values', () => {
  expect([strcode('kill'), rsin(1024), rcos(2048), isqrt(-5), isqrt(17), idiv(-7, 2)]).toEqual([
    HASH.KILL,
    4096,
    -4096,
    0,
    4,
    -3,
  ])
})

test('script messages reach every listener of the name, and what they leave goes on', () => {
  const seguir = vi.fn((_d: number, _v: ValoresMensaje, _i: InfoMensaje) => false)
  const guion = new GuionVivo({ mensaje: seguir })
  const { mgr } = montarJefes({ ctx: { guion } })
  const a = apoyo(mgr)
  expect(apoyo(mgr)).toBe(a)
  const oidos: unknown[] = []
  // Names are compared by their low 16 bits: 0x10005 & 0xffff is 5, so this listener hears
  // messages to 5. `push` returns the new length, so it also takes them.
  const callar = a.escuchar(0x10005, v => oidos.push(v) > 0)
  a.escuchar(5, () => false)
  expect(guion.op.mensaje?.(5, [HASH.CRASH, 2], INFO)).toBe(true)
  expect([oidos, seguir.mock.calls.length]).toEqual([[[HASH.CRASH, 2]], 0])
  callar()
  const v = [HASH.KILL]
  // Only the listener that answers false is left, so the message goes on to `seguir` with the same
  // arguments. It still counts as heard, which is why `repetir` refuses this very array below.
  expect(guion.op.mensaje?.(5, v, INFO)).toBe(false)
  expect(seguir.mock.lastCall).toEqual([5, v, INFO])
  // What came before somebody was built is told to him afterwards, once.
  expect(a.repetir(5, v)).toBe(false)
  const tarde: ValoresMensaje = [HASH.DESTROY]
  // Nobody listens to 6 yet, so the array isn't marked as heard and `repetir` can deliver it
  // later. The mark belongs to the array object, not to its contents.
  guion.op.mensaje?.(6, tarde, INFO)
  a.escuchar(6, m => oidos.push(m) > 0)
  expect([a.repetir(6, tarde), oidos.at(-1)]).toEqual([true, tarde])

  // The next stage has a support of its own; the script is wrapped once.
  mgr.destruir()
  expect(apoyoActual()).toBeNull()
  // The same script with a new manager: its `op` is already hooked, and the hook looks up the
  // current support at each message. A second wrapping would call `oye` twice.
  const b = apoyo(montarJefes({ ctx: { guion } }).mgr)
  const oye = vi.fn(() => true)
  b.escuchar(6, oye)
  guion.op.mensaje?.(6, tarde, INFO)
  expect(oye).toHaveBeenCalledTimes(1)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  b.escuchar(7, () => {
    throw new Error('x')
  })
  // The exception is caught and counts as not taken, so the message falls through to `seguir`,
  // which answers false.
  expect(guion.op.mensaje?.(7, tarde, INFO)).toBe(false)
  // A stage is entered all the same.
  expect(b.repetir(7, [HASH.KILL])).toBe(false)
  vi.restoreAllMocks()
  // Whoever still asks for the old one doesn't take its messages.
  expect([apoyo(mgr), apoyoActual()]).toEqual([a, b])
})

// With no script, `proc` falls back to the page's `alProc` and hands it the number found in the
// option's first entry, here 9.
test('without a statement of its own an actor runs what the page has for it', () => {
  const alProc = vi.fn(() => true)
  const { mgr } = montarJefes({ ctx: { alProc } })
  const actor = actorPrueba('X', { opts: { e: [{ proc: 9 }] } })
  expect(apoyo(mgr).proc(actor, 'e')).toBe(true)
  expect(alProc).toHaveBeenCalledWith(actor, 'e', 9)
})

test('a scene has the camera until it lets go', () => {
  const { mgr, juego, rig } = montarJefes()
  const cam = new PerspectiveCamera(60)
  cam.position.y = 1.7
  rig.add(cam)
  rig.position.set(2, 0, 0)
  juego.ctx.cam = cam
  const a = apoyo(mgr)
  a.ponerCamara({ x: 0, y: 3000, z: 0 }, { x: 0, y: 3000, z: 5000 })
  juego.update(0)
  // The angle is 2·atan(120 / zoom): zoom 320 gives 41.112°, and 1220 further down gives 11.235°.
  // The rig stands at x = 2, so world x = 0 also proves the conversion into the rig's space.
  expect(cam.fov).toBeCloseTo(41.112, 3)
  expect(cam.getWorldPosition(new Vector3()).toArray()).toEqual([0, 3, 0])
  expect(cam.getWorldDirection(new Vector3()).z).toBeCloseTo(1)
  a.ponerCamara({ x: 0, y: 3000, z: 0 }, { x: 0, y: 3000, z: 5000 }, 1220)
  juego.update(0)
  expect(cam.fov).toBeCloseTo(11.235, 3)
  a.soltarCamara()
  // The place and angle were saved at the first applied frame and not overwritten by the second
  // shot, so the game's own values come back.
  expect([cam.fov, cam.position.toArray()]).toEqual([60, [0, 1.7, 0]])
  // While the hook answers true, the scene's camera is not applied and the place set by hand
  // stays. It must be reset to null, being shared by the whole module.
  enCasco.hook = () => true
  a.ponerCamara({ x: 0, y: 3000, z: 0 }, { x: 0, y: 3000, z: 5000 })
  cam.position.set(0, 1, 0)
  juego.update(0)
  enCasco.hook = null
  expect([cam.position.y, cam.fov]).toEqual([1, 60])
})

test('walls between two points', () => {
  const { mgr } = montarJefes({ hz: zqc({ paredes: [pared(2, -1, 2, 1)], pisos: [suelo(-9, -9, 9, 9)] }) })
  const a = apoyo(mgr)
  const p = (x: number, y: number) => ({ x, y, z: 0 })
  // The wall stands at x = 2 m: a line to 4000 mm crosses it, one to 1900 mm stops 100 mm short. A
  // line of no length hits nothing.
  expect([
    a.paredEntre(p(0, 1000), p(4000, 1000)),
    a.paredEntre(p(0, 1000), p(1900, 1000)),
    // Floors don't count.
    a.paredEntre(p(0, 1000), p(0, -1000)),
    a.paredEntre(p(0, 1000), p(0, 1000)),
  ]).toEqual([true, false, false, false])
})

/** The player looks along +x with the homing launcher; a box of 1 m stands there. */
function conMisil(lejos: number) {
  const guardia = guardiaPrueba([{ p: [20, 0] }])
  guardia.o.position.set(20, 0, 0)
  const m = montarJefes({ guardias: [guardia], armas: { [WP.HARPOOL]: 5 } })
  const a = apoyo(m.mgr)
  const caja = { c: new Vector3(lejos, 1500, 0), s: 500, fijable: true }
  const alPegar = vi.fn()
  const grande = a.agregarGrande({ jefe: null, activo: () => true, blancos: () => [caja], alPegar })
  const cam = new PerspectiveCamera(50, 1.5, 0.1, 200)
  cam.position.set(0, 1.5, 0)
  cam.lookAt(10, 1.5, 0)
  cam.updateMatrixWorld()
  return { ...m, a, caja, alPegar, grande, cam, guardia }
}

test('the homing launcher locks on to a box, says so once, and hits it', () => {
  const { armas, a, caja, alPegar, grande, cam, sonidos, mgr } = conMisil(12000)
  const fijados = () => sonidos.filter(s => s === SE_ARMA.FIJADO).length
  // `tFijado` is advanced by hand, as time would do it. Reaching 3 shows that repeated searches
  // keep the lock without restarting its count or its sound.
  for (let i = 0; i < 3; i++) {
    armas.actualizarFijado(cam)
    armas.tFijado++
  }
  expect([armas.fijado, fijados(), armas.tFijado]).toEqual([grande.pseudo, 1, 3])
  expect(Reflect.get(armas, 'blancosGrandes')()).toEqual([{ c: caja.c, alto: 0.5, fijado: true }])
  const bum = vi.spyOn(mgr, 'alExplotar')
  armas.lanzarHarpool(new Vector3(0.5, 1.5, 0), new Vector3(1, 0, 0))
  for (let i = 0; i < 60 && !alPegar.mock.calls.length; i++) armas.cuadroHarpool()
  const [i, p, arma] = alPegar.mock.lastCall ?? []
  expect([i, arma, armas.misilHarpool.length, bum.mock.calls.length]).toEqual([0, WP.HARPOOL, 0, 1])
  // `s` is half the side, so the near face lies 500 mm from the centre; 1 mm is left for rounding.
  expect(Math.abs(p.x - caja.c.x)).toBeLessThanOrEqual(501)
  a.quitarGrande(grande)
  expect([a.fijado, armas.actualizarFijado(cam) === grande.pseudo]).toEqual([null, false])
})

test.each([
  ['too near', 1700, 'guardia'],
  ['nearer than the guard', 5000, 'caja'],
  ['behind him', 30000, 'guardia'],
] as const)('a box %s', (_, lejos, quien) => {
  const { armas, cam, grande, guardia } = conMisil(lejos)
  cam.lookAt(20, 0.9, 0)
  cam.updateMatrixWorld()
  const espera = quien === 'caja' ? grande.pseudo : guardia
  expect(armas.actualizarFijado(cam) === espera).toBe(true)
})

test('what a mine does counts as its blast', async () => {
  const m = montarJefes({ armas: { [WP.FENNICK]: 1 } })
  const j = await m.poner()
  apoyo(m.mgr)
  j.o?.position.set(0.6, 0, 0)
  m.armas.dispararMina(m.armas.crearMina(new Vector3(), Math.PI / 2, true))
  expect(j.golpes.length).toBeGreaterThan(0)
  // `every` is true for an empty list, hence the check above that somebody was hit.
  expect(j.golpes.every(g => g.explosion !== null)).toBe(true)
  expect(m.mgr.explosionActual).toBeNull()
})

test('straight bullets hurt him once in a while, also through walls', () => {
  const { mgr, juego } = montarJefes({
    hz: zqc({ paredes: [pared(-2, -1, -2, 1)], pisos: [suelo(-9, -9, 9, 9)] }),
  })
  const a = apoyo(mgr)
  const tirar = (hzd: boolean) =>
    a.bala({
      origen: { x: -4000, y: 1000, z: 0 },
      dir: { x: 9, y: 0, z: 0 },
      daño: 64,
      largo: 9000,
      vel: 900,
      hzd,
    })
  const pasar = (n: number) => {
    for (let i = 0; i < n; i++) mgr.cuadro()
  }
  const chispa = vi.spyOn(mgr, 'chispa')
  tirar(true)
  // At 900 mm a step, five steps cover 4500 mm, enough to reach him from 4000 mm away. With `hzd`
  // the wall at −2 m stops the bullet first, with one spark.
  pasar(5)
  expect([juego.vida, chispa.mock.calls.length, a.balas.length]).toEqual([1, 1, 0])
  tirar(false)
  pasar(5)
  expect(juego.vida).toBe(0.75)
  // This one arrives within the 45 steps after the last hit and flies through him; its range of
  // 9000 mm is used up in ten steps. The 40 further steps below outlast that protection, so the
  // next bullet takes another quarter.
  tirar(false)
  pasar(12)
  expect([juego.vida, a.balas.length]).toEqual([0.75, 0])
  pasar(40)
  tirar(false)
  pasar(5)
  expect(juego.vida).toBe(0.5)
})

test('its bullets go with the stage', () => {
  const { mgr, mundo, juego } = montarJefes()
  juego.ctx.balaVisual = () => {
    const o = new Object3D()
    mundo.add(o)
    return o
  }
  const a = apoyo(mgr)
  const { mesh } = a.bala({
    origen: { x: 0, y: 0, z: 9 },
    dir: { x: 0, y: 1, z: 0 },
    daño: 1,
    largo: 9000,
    vel: 1,
  })
  expect(mesh?.parent).toBe(mundo)
  // Ending the game must also empty the support: the bullet's mesh leaves the world and no support
  // remains current.
  juego.destruir()
  expect([mesh?.parent, a.balas.length, apoyoActual()]).toEqual([null, 0, null])
})
