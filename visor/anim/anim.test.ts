/*
 * Checks how motion data becomes clips, how an animator blends from one clip to the next, and how
 * sets are fetched and remembered. Small made-up sets drive a skeleton of two bones, and most
 * checks read the second bone's turn about x, where 2048 units are 180 degrees. The project's own
 * mixer runs beside the one of three.js through the same script, and both must give the same pose
 * after every step. The loading tests replace `fetch` and use a new set name each time, because
 * sets and some failures stay remembered between tests.
 */
import {
  type AnimationAction,
  AnimationClip,
  AnimationMixer,
  Bone,
  Euler,
  Group,
  LoopOnce,
  Quaternion,
} from 'three'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { animador, avanceClip, type Clip, type ConjuntoAnim, cargarAnims, clip } from '.'
import { Mezclador } from './mezclador'

/** Two bones; in frame f the second one is turned by f × `giro` about x. */
const movimiento = (cuadros: number, giro: number, mas: Partial<Clip> = {}): Clip => ({
  n: 0,
  cuadros,
  rot: Array.from({ length: cuadros }, (_, f) => [0, 0, 0, f * giro, 0, 0]).flat(),
  altura: Array.from({ length: cuadros }, (_, f) => 1000 - f),
  ciclo: false,
  ...mas,
})
/**
 * At 30 frames a second, one frame of a clip lasts 1/30 s, which the time steps below count on.
 */
const conjunto = (clips: Record<string, Clip>): ConjuntoAnim => ({ fps: 30, huesos: 2, clips })

/**
 * Tracks find their bones by name, so these must be `hueso_0` and `hueso_1`. The first bone's
 * place is the base that the animator reads.
 */
const esqueleto = () => {
  const raiz = new Group()
  const huesos = [0, 1].map(i => Object.assign(new Bone(), { name: `hueso_${i}` }))
  huesos[0].position.set(0.2, 1, 0.1)
  raiz.add(huesos[0])
  huesos[0].add(huesos[1])
  return { raiz, huesos }
}
/**
 * Right only for a bone turned about x alone, which is why most motions here leave y and z at 0.
 */
const gradosX = (h: Bone) => (2 * Math.atan2(h.quaternion.x, h.quaternion.w) * 180) / Math.PI

describe('clip', () => {
  it.each([
    // frames, cyclic, keys, duration in frames
    [1, true, 1, 1],
    [1, false, 1, 1],
    [5, true, 6, 5],
    [5, false, 5, 5],
  ])('%i frames, cyclic %s: %i keys', (cuadros, ciclo, claves, dura) => {
    // The base height of 9 must not survive: the clip's own height of 1000 becomes 1, while x and
    // z stay as given.
    const c = clip(conjunto({ m: movimiento(cuadros, 100, { ciclo }) }), 'm', [0.2, 9, 0.1])!
    expect(c.duration).toBeCloseTo(dura / 30)
    for (const p of c.tracks) expect(p.times.length).toBe(claves)
    const cadera = c.tracks.find(p => p.name === 'hueso_0.position')!.values
    expect([...cadera.slice(0, 3)].map(v => +v.toFixed(4))).toEqual([0.2, 1, 0.1])
    // A cyclic clip of several frames has one key more, equal to the first, so that the loop
    // closes without a jump.
    if (claves > cuadros)
      for (const p of c.tracks) {
        const n = p.getValueSize()
        expect(p.values.slice(-n)).toEqual(p.values.slice(0, n))
      }
  })

  it('turns a bone about x first, then y, then z', () => {
    const m = movimiento(1, 0, { rot: [0, 0, 0, 512, 1024, 300] })
    const q = clip(conjunto({ m }), 'm')!.tracks[1].values
    // The three angles are 45, 90 and about 26.4 degrees, all different, so a wrong order of turns
    // would show.
    const [x, y, z] = [512, 1024, 300].map(a => (a / 2048) * Math.PI)
    const eje = (e: [number, number, number]) => new Quaternion().setFromEuler(new Euler(...e))
    // In a product of quaternions the rightmost turn acts first, hence z, y, x for x before y
    // before z.
    const esperado = eje([0, 0, z])
      .multiply(eje([0, y, 0]))
      .multiply(eje([x, 0, 0]))
    expect(new Quaternion().fromArray(q).angleTo(esperado)).toBeLessThan(1e-3)
  })

  it('has no clip for unknown names and for clips without frames', () => {
    const datos = conjunto({ vacio: movimiento(0, 0) })
    // `constructor` is inherited by every plain object, so a bare lookup in `clips` would find
    // something that is no clip.
    expect([clip(datos, 'constructor'), clip(datos, 'vacio'), avanceClip(datos, 'vacio')]).toEqual([
      null,
      null,
      null,
    ])
  })
})

it('measures the advance of the root', () => {
  // One pair for each frame: 28 + 26 × 26 = 704 in all. Taken as thousandths over 27/30 s, that is
  // 0.704 / 0.9 = 0.782 a second.
  const paso = Array.from({ length: 27 }, (_, f) => [0, f ? 26 : 28]).flat()
  const datos = conjunto({ gatear: movimiento(27, 0, { paso }), quieto: movimiento(3, 0) })
  expect(avanceClip(datos, 'gatear')).toBeCloseTo(0.782, 3)
  expect(avanceClip(datos, 'quieto')).toBeNull()
})

describe('animador', () => {
  // In degrees, `a` holds 90, `b` 45 and `c` 0, while `una` goes through 0, 22.5, 45 and 67.5.
  const datos = conjunto({
    a: movimiento(1, 0, { rot: [0, 0, 0, 1024, 0, 0] }),
    b: movimiento(1, 0, { rot: [0, 0, 0, 512, 0, 0] }),
    c: movimiento(1, 0, { rot: [0, 0, 0, 0, 0, 0] }),
    una: movimiento(4, 256),
  })

  it('hands over from one pose to the next, also when a change comes in the middle of another', () => {
    const { raiz, huesos } = esqueleto()
    const an = animador(raiz, datos)
    an.tocar('a')
    // A step of no time still writes the pose. Nothing showed before `a`, so it has its full share
    // at once.
    an.mx.update(0)
    expect(gradosX(huesos[1])).toBeCloseTo(90)
    an.tocar('b', { fundido: 0.2 })
    // Half of the hand-over: equal shares of 90 and 45 degrees give 67.5.
    an.mx.update(0.1)
    const medio = gradosX(huesos[1])
    expect(medio).toBeCloseTo(67.5, 0)
    // Three more changes in one frame, back to a clip that still fades: nothing may jump.
    an.tocar('c', { fundido: 0.2 })
    an.tocar('a', { fundido: 0.2 })
    an.tocar('c', { fundido: 0.2 })
    // One two-hundredth of the new blend moves the bone by about a third of a degree, so a larger
    // change means a jump.
    an.mx.update(0.001)
    expect(Math.abs(gradosX(huesos[1]) - medio)).toBeLessThan(1)
    an.mx.update(0.3)
    expect(gradosX(huesos[1])).toBeCloseTo(0)
  })

  it('keeps the running clip, ignores a missing one and holds the end of one that plays once', () => {
    const { raiz, huesos } = esqueleto()
    const registrados: unknown[] = []
    const an = animador(raiz, datos, mx => registrados.push(mx))
    expect(registrados).toEqual([an.mx])
    // Starts at frame 1. One frame later the time is 2/30, and asking for the same clip again must
    // neither rewind it nor turn its loop on.
    const accion = an.tocar('una', { loop: false, offset: 1 / 30 })!
    expect(an.tocar('no hay')).toBeNull()
    an.mx.update(1 / 30)
    expect(an.tocar('una')).toBe(accion)
    expect(accion.time).toBeCloseTo(2 / 30)
    // Far past the end: the bone must stay at the last frame's 67.5 degrees and not fall back to
    // rest.
    an.mx.update(1)
    expect(gradosX(huesos[1])).toBeCloseTo(67.5)
    expect(an.actual).toBe('una')
  })
})

describe('Mezclador', () => {
  /** What the rules and the player's body do with motions: blends, a torso over them, one that ends, a halt. */
  function mover(mx: AnimationMixer, datos: ConjuntoAnim, cuadro: number): void {
    // Only the second bone's rotation track, so that this clip covers part of the body while
    // another moves the rest. It is a new clip on each call, so its action has to be kept in
    // `torso`.
    const deTorso = (nombre: string) => {
      const { name, duration, tracks } = clip(datos, nombre)!
      return new AnimationClip(`${name} torso`, duration, tracks.slice(1, 2))
    }
    // Looked up again at every step. The script relies on getting the same clips back, since a
    // mixer keeps one action for each clip and so finds those it started earlier.
    const [anda, corre, una] = ['anda', 'corre', 'una'].map(n =>
      mx.clipAction(clip(datos, n, [0.2, 1, 0.1])!),
    )
    if (cuadro === 0) anda.play()
    if (cuadro === 5) anda.crossFadeTo(corre.reset().play(), 0.2)
    // Shares are relative: once faded in, 50 against 1 leaves the torso about 98% of that bone.
    if (cuadro === 9) torso.set(mx, mx.clipAction(deTorso('una')).setEffectiveWeight(50).fadeIn(0.1).play())
    if (cuadro === 20) torso.get(mx)?.fadeOut(0.1)
    // `una` lasts 0.3 s and so ends during step 44. The flag set at step 45 therefore meets an
    // action that is already over, and nothing plays until step 60.
    if (cuadro === 30) {
      corre.stop()
      una.reset().setLoop(LoopOnce, 1).play()
    }
    if (cuadro === 45) una.clampWhenFinished = true
    // With a total weight below 1 the rest pose fills the other 0.6.
    if (cuadro === 60) anda.reset().setEffectiveWeight(0.4).play()
  }
  // One entry for each mixer, as both run the same script with actions of their own.
  const torso = new Map<AnimationMixer, AnimationAction>()

  it('turns bones as the mixer of the scene library does', () => {
    // The 54 numbers of `una` are 9 frames of 2 bones with 3 angles each, scattered but the same
    // on every run, so that large turns on all axes get compared.
    const datos = conjunto({
      anda: movimiento(12, 700, { ciclo: true }),
      corre: movimiento(7, -300, { ciclo: true }),
      una: movimiento(9, 150, { rot: Array.from({ length: 54 }, (_, i) => (i * 977) % 4096) }),
    })
    const [suyo, nuestro] = [esqueleto(), esqueleto()]
    const mezcladores = [new AnimationMixer(suyo.raiz), new Mezclador(nuestro.raiz)]
    for (let f = 0; f < 80; f++) {
      for (const mx of mezcladores) {
        mover(mx, datos, f)
        // Not a multiple of 1/30, so that most steps fall between two keys.
        mx.update(0.021)
      }
      suyo.huesos.forEach((h, i) => {
        expect(nuestro.huesos[i].quaternion.angleTo(h.quaternion), `bone ${i}, frame ${f}`).toBeLessThan(1e-3)
        expect(nuestro.huesos[i].position.distanceTo(h.position), `bone ${i}, frame ${f}`).toBeLessThan(1e-6)
      })
    }
  })

  it('plays to and fro', () => {
    const { raiz, huesos } = esqueleto()
    const an = animador(raiz, conjunto({ m: movimiento(5, 128) }))
    an.tocar('m', { idaVuelta: true })
    const vistos = Array.from({ length: 12 }, () => {
      an.mx.update(1 / 30)
      // One frame turns the bone by 11.25 degrees, so this gives the frame number.
      return Math.round(gradosX(huesos[1]) / 11.25)
    })
    // Frame 4 is seen three times: at its own key, at the clip's end one frame later, and at that
    // key again on the way back.
    expect(vistos).toEqual([1, 2, 3, 4, 4, 4, 3, 2, 1, 0, 1, 2])
  })

  it('leaves a bone that keeps its turn to whoever turned it since', () => {
    const { raiz, huesos } = esqueleto()
    const an = animador(raiz, conjunto({ m: movimiento(1, 0) }))
    an.tocar('m')
    an.mx.update(0.1)
    // Half a turn about x, set from outside. The clip's value hasn't changed since the last step,
    // so the mixer must not write it again.
    huesos[1].quaternion.set(1, 0, 0, 0)
    an.mx.update(0.1)
    expect(gradosX(huesos[1])).toBeCloseTo(180)
  })
})

describe('cargarAnims', () => {
  afterEach(() => vi.unstubAllGlobals())
  const servir = (cuerpo: string, status = 200) => {
    // Builds a new response for each call, because a body can be read only once.
    const pedir = vi.fn(async () => new Response(cuerpo, { status }))
    vi.stubGlobal('fetch', pedir)
    return pedir
  }

  it('asks once for a set and gives everybody the same object', async () => {
    const pedir = servir(JSON.stringify(conjunto({ 'anim 7': movimiento(2, 1), 'anim 3': movimiento(1, 1) })))
    // The second request comes before the first is answered, so the pending one must be shared
    // too.
    const [a, b] = await Promise.all([cargarAnims('gente'), cargarAnims('gente')])
    expect(a).toBe(b)
    expect(pedir.mock.calls).toEqual([['assets/anim/gente.json']])
    // The order of the file is kept, not sorted by number.
    expect(Object.keys(a.clips)).toEqual(['anim 7', 'anim 3'])
  })

  // The last column tells whether a later call fetches again: a 404 is remembered and a bad name
  // is refused, but a busy server or a broken body may be better next time.
  it.each([
    ['falta', '', 404, false],
    ['../otro', '{}', 200, false],
    ['ocupado', '', 503, true],
    ['roto', '{"huesos":', 200, true],
    ['enorme', '{"huesos": 1000000000, "clips": {}}', 200, true],
  ])('%s fails; whether the next one asks again', async (nombre, cuerpo, status, otraVez) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    servir(cuerpo, status)
    await expect(cargarAnims(nombre)).rejects.toThrow()
    // From here on the answer is good, so a second failure shows that it wasn't used.
    servir(JSON.stringify(conjunto({})))
    if (otraVez) await expect(cargarAnims(nombre)).resolves.toMatchObject({ huesos: 2 })
    else await expect(cargarAnims(nombre)).rejects.toThrow()
  })

  it('keeps the place of a broken clip, as motions are found by position', async () => {
    const aviso = vi.spyOn(console, 'warn').mockImplementation(() => {})
    // Three angles where 3 frames of 2 bones need 18.
    const corto = { ...movimiento(3, 1), rot: [1, 2, 3] }
    const lejos = { ...movimiento(1, 1), altura: [7e7] }
    // JSON reads the number as Infinity.
    servir(JSON.stringify(conjunto({ x: corto, lejos, y: movimiento(1, 1) })).replace('70000000', '1e999'))
    const datos = await cargarAnims('corto')
    expect(Object.keys(datos.clips)).toEqual(['x', 'lejos', 'y'])
    // Broken clips keep their key but give no clip, so `y` remains the third.
    expect(['x', 'lejos', 'y'].map(n => clip(datos, n)?.name)).toEqual([undefined, undefined, 'y'])
    expect(String(aviso.mock.calls)).toContain('"x"')
  })
})
