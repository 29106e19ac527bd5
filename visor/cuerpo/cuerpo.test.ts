/*
 * Checks which motion the body plays in a situation, how torso and legs share the skeleton, and
 * which lamp a character's shadow follows. The motions are made up: each turns two bones by an
 * amount that grows with its number, so a test can read from the pose which one is at work. Most
 * body tests step a fresh body through frames of 1/30 s, the rate of the made-up set, so counts of
 * frames can be compared directly with the lengths in CUADROS. Speeds, gestures and lamps are
 * asked for directly, without a body.
 */
import { Bone, Group, Vector3 } from 'three'
import { describe, expect, it } from 'vitest'
import { animador, type Clip, type ConjuntoAnim } from '../anim'
import { WP } from '../comun/equipo'
import type { LuzNivel } from '../comun/tipos_nivel'
import { animarCuerpo, gestoArma, luzDePersonaje, nuevoCuerpo, packOrvek, type Situacion, velOrvek } from '.'

/**
 * Must be above 10: entry 30 of a frame's rotations is the x of bone 10, and entry 3 that of bone
 * 1.
 */
const HUESOS = 16
/** Turns the second bone and the first leg bone, so that a pose tells which motion it is from. */
const movimiento = (n: number, cuadros: number): Clip => ({
  n,
  cuadros,
  rot: Array.from({ length: cuadros }, () =>
    Array.from({ length: HUESOS * 3 }, (_, i) => (i === 3 || i === 30 ? n * 8 : 0)),
  ).flat(),
  altura: Array.from({ length: cuadros }, () => 1000),
  ciclo: true,
})

/** Frames of the motions that the set has; 24 lacks. */
// biome-ignore format: a table
const CUADROS: Record<number, number> = {
  0: 30, 2: 30, 3: 30, 6: 30, 8: 6, 10: 20, 12: 20, 15: 30, 16: 30, 17: 20, 20: 12, 22: 30, 23: 27, 25: 30,
  28: 24, 35: 34, 41: 18, 42: 30, 44: 30, 47: 5, 50: 20, 51: 36, 60: 10, 84: 14, 103: 6, 104: 20, 128: 60,
}

const datos = (): ConjuntoAnim => ({
  fps: 30,
  huesos: HUESOS,
  clips: Object.fromEntries(Object.entries(CUADROS).map(([n, c]) => [`anim ${n}`, movimiento(Number(n), c)])),
})

/**
 * Gives each test a body, motions and situation of its own, so nothing leaks from one test to the
 * next. The bones are all direct children of the group; turning one never turns another.
 */
function crear() {
  const obj = new Group()
  const huesos = Array.from({ length: HUESOS }, (_, i) => Object.assign(new Bone(), { name: `hueso_${i}` }))
  obj.add(...huesos)
  const conjunto = datos()
  const C = nuevoCuerpo(obj, animador(obj, conjunto), null, conjunto)
  const s: Situacion = { pos: new Vector3(), yaw: 0, vel: 0, dt: 1 / 30, visible: true }
  return {
    C,
    huesos,
    /** Lets frames pass in a situation and answers the clip at the end. */
    pasar(cuadros: number, cambia: Partial<Situacion> = {}): string | null {
      // The situation is kept between calls: what a test sets, such as a speed or a pressed
      // button, holds until a later call changes it.
      Object.assign(s, cambia)
      for (let i = 0; i < cuadros; i++) {
        // The body first chooses its motions, then the mixer moves on and writes the pose. Without
        // the second step the bones would stay unturned and no motion would advance.
        animarCuerpo(C, s)
        C.an.mx.update(s.dt)
      }
      return C.clip
    },
  }
}

// Every plain object inherits the name 'constructor', so a bare table lookup would find a function
// there. The last row wants the running speed instead.
it.each([
  [WP.TERVIK, 'correr', 3.45],
  [WP.TERVIK, 'arrancar', 0.72],
  [WP.NINGUNA, 'correr', 3.25],
  [WP.NINGUNA, 'paredI', 0.75],
  [WP.OSTRID, 'correr', 3.25],
  [WP.HARPOOL, 'agachado', 2.74],
  [99, 'reptar', 0.78],
  [WP.TERVIK, 'constructor', 3.45],
])('weapon %i moves by %s at %f m/s', (arma, clase, v) => {
  expect(velOrvek(arma, clase)).toBe(v)
})

describe('the whole body', () => {
  it.each<[string, Partial<Situacion>, string]>([
    ['stands', {}, 'anim 0'],
    ['sways a little and still stands', { vel: 0.1 }, 'anim 0'],
    ['is on his guard without a weapon', { armaId: -1, alerta: true }, 'anim 6'],
    ['crouches', { postura: 1 }, 'anim 15'],
    ['moves left along a wall', { pared: { lado: -1 }, vel: 0.6 }, 'anim 28'],
    ['knocks with the left hand', { pared: { lado: 0 }, golpePared: 'i' }, 'anim 41'],
    ['aims the long rifle', { armaId: WP.OSTRID, apunta: true }, 'anim 44'],
    ['punches', { golpe: true }, 'anim 35'],
    ['has no punch with the long rifle', { armaId: WP.OSTRID, golpe: true }, 'anim 2'],
    ['plays what the script asks', { forzado: 'anim 103', golpe: true }, 'anim 103'],
    ['is hit', { reaccion: { clip: 'anim 60', unaVez: true }, golpe: true }, 'anim 60'],
    ['dies, whatever else he does', { muerte: true, forzado: 'anim 103' }, 'anim 128'],
  ])('%s', (_, situacion, clip) => {
    // Two quiet frames first, so that the body has a last posture to compare with. The situation
    // then gets a single frame, so its motion has to win at once.
    const { pasar } = crear()
    pasar(2)
    expect(pasar(1, situacion)).toBe(clip)
  })

  it('starts to run, runs, and stops at once', () => {
    const { pasar, C } = crear()
    pasar(3)
    // Clip 8 has 6 frames: after 5 it still plays, after 8 the run has taken over.
    expect(pasar(5, { vel: 3.45 })).toBe('anim 8')
    expect(pasar(3)).toBe('anim 10')
    expect(C.accion?.getEffectiveTimeScale()).toBeCloseTo(1)
    pasar(1, { vel: 1 })
    // 1 / 3.45 is 0.29, further from 0.3 than the 0.005 that toBeCloseTo allows, so at low speed
    // the rate is not the bare quotient.
    expect(C.accion?.getEffectiveTimeScale()).toBeCloseTo(0.3)
    pasar(1, { vel: 3.45, reversa: true })
    expect(C.accion?.getEffectiveTimeScale()).toBeCloseTo(-1)
    expect(pasar(1, { vel: 0 })).toBe('anim 0')
  })

  it('lies down and gets up by motions of their own, but not from prone to a crouch', () => {
    const { pasar } = crear()
    pasar(2, { postura: 1 })
    // Clip 20 has 12 frames, so it still shows after 11 and has given way after 14.
    expect(pasar(11, { postura: 2 })).toBe('anim 20')
    expect(pasar(3)).toBe('anim 22')
    expect(pasar(1, { postura: 1 })).toBe('anim 15')
    // Long enough for lying down to end; getting up then starts from rest. Clip 84 has 14 frames,
    // and 16 have passed at the last check.
    pasar(20, { postura: 2 })
    expect(pasar(1, { postura: 0 })).toBe('anim 84')
    expect(pasar(15)).toBe('anim 0')
  })

  it('keeps the last motion where the set lacks one', () => {
    const { pasar, C } = crear()
    pasar(20, { postura: 2 })
    pasar(20, { vel: 0.78 })
    pasar(1, { atras: true })
    // The clip that was asked for is still recorded, without an action, while the animator stays
    // with the crawl forwards.
    expect([C.clip, C.accion, C.an.actual]).toEqual(['anim 24', null, 'anim 23'])
  })
})

describe('weapon in hand', () => {
  it('shows a short shot for seven frames', () => {
    const { pasar } = crear()
    pasar(2)
    pasar(1, { disparo: true })
    // The shot is in its sixth frame here, though clip 47 has only 5, and three frames later it is
    // over.
    expect(pasar(5, { disparo: false })).toBe('anim 47')
    expect(pasar(3)).toBe('anim 0')
  })

  it('aims with the torso alone while the legs run, and makes the action once', () => {
    const { pasar, C, huesos } = crear()
    pasar(20, { vel: 3.45 })
    expect(pasar(10, { apunta: true })).toBe('anim 10')
    // Despite its name it answers in parts of 4096 to a turn, the unit of the made-up rotations.
    // Clip 42 turns a bone by 42 * 8 = 336, so dividing by 8 gives back the clip's number.
    const grados = (i: number) =>
      (2 * Math.atan2(huesos[i].quaternion.x, huesos[i].quaternion.w) * 4096) / (2 * Math.PI)
    // Ten frames are enough for the torso to go nearly all the way from 10, the run, to 42, while
    // leg bone 10 stays with the run.
    expect(grados(1) / 8).toBeGreaterThan(41)
    expect(grados(10) / 8).toBeCloseTo(10, 0)
    const accion = C.torso.get('anim 42')?.accion
    pasar(10, { apunta: false })
    expect(grados(1) / 8).toBeCloseTo(10, 0)
    pasar(5, { apunta: true })
    // The same object must come back: a new action for each aiming would pile up in the mixer.
    expect(C.torso.get('anim 42')?.accion).toBe(accion)
    expect(C.torso.size).toBe(1)
  })

  it('holds a live grenade: the arm goes back once, then he waits', () => {
    const { pasar, C } = crear()
    const g = { tipo: 'mantiene', t: 0 }
    expect(pasar(2, { armaId: WP.GRENADE, armaAnim: g })).toBe('anim 60')
    // The situation holds this very object, so changing `t` here reaches the body. Clip 60 lasts
    // 10 frames, a third of a second, and is over at 0.5 s.
    g.t = 0.5
    expect(pasar(1)).toBe('anim 3')
    g.t = 0
    pasar(20, { vel: 3.45 })
    expect([C.clip, C.torsoActual]).toEqual(['anim 104', 'anim 60'])
    // Its fire button is no shot.
    expect(pasar(2, { vel: 0, armaAnim: {}, disparo: true })).toBe('anim 3')
  })

  it.each([
    ['tira', WP.STUN, 0.1, 50],
    ['tira', WP.STUN, 1, null],
    ['tira', WP.TERVIK, 0.1, null],
    ['pone', WP.PLAXET, 0.1, 56],
    ['poneGuardia', WP.PLAXET, 0.1, 49],
    ['lanza', WP.HARPOOL, 0.1, 105],
    ['rafaga', WP.BRANNOC, 9, 48],
    ['otra', WP.BRANNOC, 0, null],
  ])('gesture %s of weapon %i after %f s: motion %s', (tipo, w, t, n) => {
    const { attack, still } = packOrvek(w)
    // The last argument answers 20 whatever it is asked, so no set of motions is needed. A throw
    // shows at 0.1 s and is gone at 1 s, but `rafaga` still has its motion after 9 s.
    expect(gestoArma({ tipo, t }, attack, still, w, () => 20)?.n ?? null).toBe(n)
  })
})

describe('the lamp of a shadow', () => {
  const centro = new Vector3(0, 1, 0)
  const base = new Vector3(0, -1, 0)
  const luz: LuzNivel = {
    amb: [0, 0, 0],
    main: null,
    luces: [
      [2000, 4000, 0, 3000, 6000, 128, 128, 128],
      [-2000, 1000, 0, 3000, 6000, 255, 255, 255],
      [0, 2000, 0, 3000, 500, 255, 255, 255],
    ],
  }
  // Starts without an earlier state, so the choice shows in full and isn't blended with a former
  // one.
  const elegir = (tapada: (l: Vector3) => boolean, l: LuzNivel | null = luz) =>
    luzDePersonaje(null, centro, l, base, 1, tapada)

  it('is the strongest in reach, and throws the shadow to the floor even from beside', () => {
    const { dir, fuerza } = elegir(() => false)
    // The second lamp wins, at x -2 and level with `centro`. Its straight ray would not fall at
    // all, so the direction has to be tilted down. The third is 1 m away, beyond its reach of 500.
    expect(dir.x).toBeGreaterThan(0.9)
    expect(dir.y).toBeLessThan(-0.28)
    expect(fuerza).toBeCloseTo(0.75)
  })

  it('is the next one when a wall hides it, and the stage itself when all are hidden', () => {
    // Hiding lamps with negative x leaves the first, at x 2 and 3 m above `centro`: -2 / 3.61 is
    // -0.55.
    expect(elegir(l => l.x < 0).dir.x).toBeLessThan(-0.5)
    for (const sin of [elegir(() => true), elegir(() => false, null)]) {
      expect(sin.dir).toEqual(base)
      expect(sin.fuerza).toBe(0.4)
    }
  })

  it('changes gently', () => {
    const estado = elegir(() => true)
    luzDePersonaje(estado, centro, luz, base, 0.05, () => false)
    // The state is changed in place. In 0.05 s it goes a fifth of the way from 0.4 to 0.75, which
    // makes 0.47, and the direction still points mostly down.
    expect(estado.fuerza).toBeCloseTo(0.4 + 0.35 * 0.2)
    expect(estado.dir.y).toBeLessThan(-0.9)
  })
})
