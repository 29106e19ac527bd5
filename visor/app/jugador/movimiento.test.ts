/*
 * Runs the player's step, the duct check and the camera frame by frame on small stages built by
 * hand, and checks where he and the camera end up. A test normally builds a stage with
 * `escenario`, settles the player with `poner` and holds keys with `correr`, in that order, since
 * settling him needs the floor to be there. Stages are given in millimetres, while positions and
 * distances are read in metres. Game state lives in the shared `E`, so `beforeEach` resets much of
 * it, and a test that touches other fields puts them back itself.
 */
import {
  AdditiveBlending,
  BoxGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  Scene,
  Vector3,
} from 'three'
import { beforeEach, describe, expect, test, vi } from 'vitest'

// vitest lifts this above the imports, so the modules below receive these very objects. The camera
// hangs in `soporteVR` and that in `rig`: its own position is relative, and tests that need its
// place in the stage ask for the world position.
vi.mock('../escena_base', () => {
  const scene = new Scene()
  const mundo = new Group()
  const rig = new Group()
  const soporteVR = new Group()
  const cam = new PerspectiveCamera(70, 1.5, 0.03, 3000)
  scene.add(mundo, rig)
  rig.add(soporteVR)
  soporteVR.add(cam)
  const R = { xr: { isPresenting: false, getSession: () => null } }
  return { scene, mundo, rig, soporteVR, cam, R, enVR: () => false, ALTURA_OJOS: 1.6, FOV_NORMAL: 70 }
})
vi.mock('../avisos', () => ({ aviso: vi.fn() }))

import { CamaraJuego } from '../../camara_juego'
import { strcode } from '../../comun/hash'
import type { Actor, ParedZqc, PisoZqc, Punto3, TriggerZqc } from '../../comun/tipos_nivel'
import { ducto } from '../../ducto'
import { Jefes } from '../../jefes'
import { actorPrueba, JefePrueba } from '../../jefes/maqueta'
import { Juego } from '../../juego'
import { guardiaPrueba } from '../../juego/maqueta'
import { PadDemo } from '../../paddemo'
import { aviso } from '../avisos'
import { cam, mundo, rig } from '../escena_base'
import { E, type Vista } from '../estado'
import { ganchos } from '../ganchos'
import { construirColisiones, recalcular, soltarColisiones } from '../nivel/colisiones'
import { ubicarControl } from './control'
import { mover } from './movimiento'
import { alternarAgachado, golpearPared } from './posturas'
import { actualizarCamara, actualizarDucto, cambiarVista } from './vista'

const CUADRO = 1 / 60

/** A wall of 3 m between two points, mm; `y` and `alto` make ledges. */
const pared = (ax: number, az: number, bx: number, bz: number, y = 0, alto = 3000): ParedZqc => ({
  a: [ax, y, az],
  b: [bx, y, bz],
  alto,
  flags: 0,
})
/** A floor between two corners, mm. */
const piso = (x0: number, z0: number, x1: number, z1: number, y = 0, atr = 0): PisoZqc => {
  // The corners go round the rectangle so that, with x0 < x1 and z0 < z1, the right-hand normal
  // points up.
  const p = (x: number, z: number): Punto3 => [x, y, z]
  return { puntos: [p(x0, z0), p(x0, z1), p(x1, z1), p(x1, z0)], atr }
}
const llano = piso(-20000, -20000, 20000, 20000)

function escenario(paredes: ParedZqc[], pisos: PisoZqc[] = [llano], triggers: TriggerZqc[] = []): void {
  construirColisiones([{ grupos: [{ paredes, pisos, triggers }], zonas: [], rutas: [] }])
  recalcular()
  // The duct takes its zones from `E.trampasZqc`, so it is loaded last, once the stage has been
  // built with its triggers.
  ducto.cargar(E.trampasZqc)
}

/** Puts the player on the floor at a place in metres. Heading 0 looks along −z. */
function poner(x: number, z: number, rumbo = 0, y = 0): void {
  // He is placed by a point 1.1 m above the floor; the three idle frames at the end let him settle
  // on it before a test measures anything.
  ubicarControl({ x, y: y + 1.1, z }, rumbo)
  E.inicio.copy(rig.position)
  correr([], 0.05)
}

/** Holds keys for some seconds; `cada` sees every frame. */
function correr(teclas: string[], s: number, cada?: () => void, dt = CUADRO): void {
  for (const k of teclas) E.teclas[k] = true
  // The small margin keeps rounding from adding a frame: 0.05 s at 1/60 s is three frames, not
  // four. `cada` runs after the camera, so it sees the finished frame.
  for (let t = 0; t < s - 1e-9; t += dt) {
    actualizarDucto()
    mover(dt)
    actualizarCamara(dt)
    cada?.()
  }
  for (const k of teclas) E.teclas[k] = false
}

/**
 * Only the way over the ground counts; climbing or falling adds nothing.
 */
const andado = (desde: Vector3) => Math.hypot(rig.position.x - desde.x, rig.position.z - desde.z)

beforeEach(() => {
  soltarColisiones()
  mundo.clear()
  E.juego = new Juego({
    mundo,
    rig,
    guardias: [],
    hz: null,
    items: [],
    anims: null,
    comandante: {},
    enPantalla: () => false,
    vuelo: () => false,
  })
  // The mode matters: `mover` holds the player still in 'galeria' and lets him float without
  // collisions in 'catalogo'.
  Object.assign(E, {
    modo: 'escenarios',
    agachado: false,
    reptando: false,
    vuelo: false,
    pared: null,
    asioto: null,
  })
  // Timers, fall speed and wall contact outlive a test in `E`; left over, they would change the
  // first frames of the next one.
  Object.assign(E, {
    tTransPostura: 0,
    arranqueCarrera: 0,
    hayPisoSeguro: false,
    tAire: 0,
    vy: 0,
    contactoPared: 0,
    camJuego: null,
    armas: null,
  })
  E.tac.x = E.tac.y = 0
  cambiarVista('primera')
  vi.mocked(aviso).mockClear()
})

describe('walking', () => {
  test('running starts slowly, and a diagonal is no faster than straight ahead', () => {
    escenario([])
    // Two keys give a direction 1.41 long, which `mover` shortens to 1. That is why both cases
    // share the same limits.
    for (const teclas of [['KeyW'], ['KeyW', 'KeyD']]) {
      poner(0, 0)
      correr(teclas, 0.5)
      const desde = rig.position.clone()
      correr(teclas, 1)
      // A short stop between the two runs starts the run anew: 0.2 s at its slow pace.
      expect(andado(desde)).toBeGreaterThan(2.8)
      expect(andado(desde)).toBeLessThan(3.46)
    }
    // A step of no length must run through without moving him, as it does while the controls are
    // locked.
    const desde = rig.position.clone()
    mover(0)
    expect(andado(desde)).toBe(0)
  })

  test.each([10, 30, 45, 60, 85])(
    'a wall met at %i degrees turns the way along it, without a stop or a jump',
    a => {
      escenario([pared(-15000, -1500, 15000, -1500)])
      // `a` is the angle between his way and the wall, and heading 0 meets it head on. At a = 60
      // the heading is 30 degrees, so half of his speed points along the wall.
      const rumbo = ((90 - a) * Math.PI) / 180
      poner(5, -0.5, rumbo)
      let antes = rig.position.clone()
      let maxPaso = 0
      correr(['KeyW', 'ShiftLeft'], 2.5, () => {
        maxPaso = Math.max(maxPaso, andado(antes))
        antes = rig.position.clone()
        expect(rig.position.z).toBeGreaterThan(-1.5 + 0.19)
      })
      // A walking frame covers 1.5 / 60 = 0.025 m; with the 30 percent of leeway no frame may
      // cover 0.0325 m or more.
      expect(maxPaso).toBeLessThan(1.5 * CUADRO * 1.3)
      const desde = rig.position.clone()
      // Near head on he may end with his back to the wall, where another speed holds and the check
      // below would mean nothing.
      if (E.pared) return
      correr(['KeyW', 'ShiftLeft'], 1)
      // For a = 60 that is 1.5 × 0.5 × 0.85, so at least 0.64 m in the second.
      expect(andado(desde)).toBeGreaterThan(1.5 * Math.sin(rumbo) * 0.85)
    },
  )

  test('the corner of a wall is rounded, and a doorway is passed off its middle', () => {
    // Two walls with a gap of 1 m between x = 0 and 1.
    escenario([pared(-5000, -2000, 0, -2000), pared(1000, -2000, 5000, -2000)])
    for (const x of [0.05, 0.3, 0.5, 0.9, 0.97]) {
      poner(x, 0)
      let lejos = 1
      correr(['KeyW', 'ShiftLeft'], 3, () => {
        // The nearer end of the two walls, at x = 0 or x = 1, is the one he could cut into.
        // Starting at 0.05 or 0.97 he has to be pushed aside to get through.
        const dx = Math.min(Math.abs(rig.position.x), Math.abs(rig.position.x - 1))
        lejos = Math.min(lejos, Math.hypot(dx, rig.position.z + 2))
      })
      // Three seconds of walking are 4.5 m at most, so reaching 3.5 m leaves one metre for what
      // the corner costs.
      expect(rig.position.z, `from x = ${x}`).toBeLessThan(-3.5)
      expect(lejos).toBeGreaterThan(0.15)
    }
  })

  test('no corner lets the player out, however sharp and however slow the frames', () => {
    // A room with a sharp inner corner at its end.
    const sala = [pared(-3000, 3000, 3000, 3000), pared(-3000, 3000, 0, -4000), pared(0, -4000, 3000, 3000)]
    escenario(sala)
    // Long frames make long steps, the likeliest to jump over a wall; 24 headings, 15 degrees
    // apart, try the sides and the corners.
    for (const dt of [1 / 120, 1 / 60, 1 / 20, 0.1])
      for (let a = 0; a < 24; a++) {
        poner(0, 1, (a / 24) * Math.PI * 2)
        E.teclas.KeyW = true
        for (let t = 0; t < 4; t += dt) {
          // Staggering along the wall, as a hand on the stick would.
          E.yaw += Math.sin(t * 3 + a) * dt
          mover(dt)
        }
        E.teclas.KeyW = false
        const { x, z } = rig.position
        // The room is a triangle with its tip at z = −4. Its half width grows from 0 there to 3 m
        // at z = 3; at z = −0.5 it is 1.5 m.
        const dentro = z < 3 && z > -4 && Math.abs(x) < ((z + 4) * 3) / 7
        expect(dentro, `heading ${a}, ${dt} s: ${x.toFixed(2)}, ${z.toFixed(2)}`).toBe(true)
      }
  })
})

describe('floors', () => {
  test('stairs are climbed and descended without leaving the ground, and the eye glides', () => {
    // Six steps, each 0.3 m deep and 0.2 m high: the last lies at 1.2 m and ends at z = −4.8,
    // where the upper floor begins.
    const escalones = Array.from({ length: 6 }, (_, i) =>
      piso(-2000, -3000 - (i + 1) * 300, 2000, -3000 - i * 300, (i + 1) * 200),
    )
    escenario([], [piso(-9000, -3000, 9000, 15000), ...escalones, piso(-2000, -15000, 2000, -4800, 1200)])
    poner(0, -1)
    let ojo = cam.getWorldPosition(new Vector3()).y
    let salto = 0
    const mirar = () => {
      const y = cam.getWorldPosition(new Vector3()).y
      salto = Math.max(salto, Math.abs(y - ojo))
      ojo = y
      expect(E.enSuelo).toBe(true)
    }
    correr(['KeyW'], 2.5, mirar)
    expect(rig.position.y).toBeCloseTo(1.2)
    correr(['KeyS'], 2.5, mirar)
    expect(rig.position.y).toBeCloseTo(0)
    // The eye may move less than half of a step's 0.2 m in one frame, so it can't simply copy the
    // height of the floor.
    expect(salto).toBeLessThan(0.09)
  })

  test('a step of 0.9 m is climbed standing and stops who crawls', () => {
    const alto = piso(-2000, -9000, 2000, -2000, 900, 2)
    // The wall is the front of the step. It ends at 0.7 m, below the upper floor at 0.9 m, whose
    // attribute 2 later tells which floor he stands on.
    escenario([pared(-2000, -2000, 2000, -2000, 0, 700)], [llano, alto])
    poner(0, 0)
    correr(['KeyW'], 1.5)
    expect([rig.position.y, E.atrPiso]).toEqual([expect.closeTo(0.9), 2])
    poner(0, 0)
    alternarAgachado()
    correr(['KeyW'], 6)
    expect(rig.position.z).toBeGreaterThan(-2)
    expect(rig.position.y).toBeCloseTo(0)
  })

  test('a tap that is over before the next frame cuts a recorded pad, and he stays on his feet', () => {
    const pad = new PadDemo({ cargarJSON: async () => ({}) })
    const alTerminar = vi.fn()
    E.padDemo = pad
    pad.iniciar({ nombre: 1, opts: { d: [5], c: [] } }, { st: 'x', alTerminar })
    // No frame runs before the checks, so the call itself must end the recording. That uses up the
    // press: he doesn't crouch as well.
    alternarAgachado()
    E.padDemo = null
    expect([alTerminar.mock.lastCall?.[0], pad.activo, E.agachado]).toEqual([1, false, false])
  })

  test('a blow that pushes him over an edge leaves him on the floor there, up and down', () => {
    escenario([], [piso(-5000, -5000, 0, 5000, -400), piso(0, -5000, 5000, 5000)])
    poner(-0.4, 0, 0, -0.4)
    const { juego } = E
    // This reaction makes `mover` take the branch for somebody knocked down, where only the fall
    // is worked out. KeyW must therefore leave z at 0.
    juego!.ov.reac = { tipo: 'piso', t: 0, dur: 0, k: 0, lado: 1, empuje: { x: 0, z: 0 } }
    for (const [x, y] of [
      [0.4, 0],
      [-0.4, -0.4],
    ] as const) {
      // Setting x directly stands for the push of the blow: first on to the floor 0.4 m higher,
      // then back to the lower one.
      rig.position.x = x
      correr(['KeyW'], 0.5)
      expect(rig.position.toArray().map(v => Number(v.toFixed(2)))).toEqual([x, y, 0])
    }
  })

  test('who falls out of the stage comes back to firm ground', () => {
    escenario([], [piso(-1000, -1000, 1000, 1000)])
    poner(0, 0)
    correr(['KeyW'], 1)
    expect(rig.position.y).toBeLessThan(-1)
    // No key is held, so the return needs nothing from the player. It brings him back near the
    // edge where he ran off, at z = −1.
    correr([], 3)
    expect(rig.position.y).toBeCloseTo(0)
    expect(rig.position.z).toBeGreaterThan(-1.1)
  })
})

describe('footsteps', () => {
  // `t` holds the hash of the zone's name, which has to match the trigger in the stage below.
  const asioto: Actor = {
    tipo: 'ASIOTOKUN',
    nombre: 1,
    p: [0, 0, 0],
    d: [0, 0, 0],
    opts: { t: [strcode('charco')], s: [21, 20], n: [1], f: [169, 168, 171, 170] },
  }

  test('sound by floor and zone, at the pace of the way really walked', () => {
    const se = vi.fn()
    ganchos.seEn = se
    escenario(
      [],
      [piso(-20000, -20000, 20000, 20000, 0, 1)],
      [
        {
          tipo: 'trap',
          nombre: 'charco',
          caja: [
            [-2000, 0, -9000],
            [2000, 1000, -5000],
          ],
        },
      ],
    )
    E.asioto = asioto
    const ruido = vi.spyOn(E.juego!, 'setRuido')
    poner(0, 0)
    // Walking for 3 s ends near z = −4.5, just short of the zone that starts at −5. The run
    // further down enters it, and then sound 21 from `s` is heard.
    correr(['KeyW', 'ShiftLeft'], 3)
    const lentos = se.mock.calls.length
    // 4.5 m: a cycle of two steps is 1.96 m long.
    expect(lentos).toBeGreaterThanOrEqual(4)
    expect(lentos).toBeLessThanOrEqual(5)
    expect(new Set(se.mock.calls.map(c => c[0]))).toEqual(new Set([171, 170]))
    // Walking must raise no noise in the game; the run below does.
    expect(ruido).not.toHaveBeenCalled()
    se.mockClear()
    correr(['KeyW'], 1)
    expect(new Set(se.mock.calls.map(c => c[0]))).toContain(21)
    expect(ruido).toHaveBeenCalledWith(100, 4, rig.position)
    E.asioto = null
    se.mockClear()
    correr(['KeyS'], 1)
    expect(se).not.toHaveBeenCalled()
  })
})

test('nobody walks through a guard, and nobody stays stuck at him', () => {
  escenario([])
  poner(0, 0)
  const g = guardiaPrueba([])
  // Ten centimetres off his line, so that one side is the shorter way round.
  g.o.position.set(0.1, 0, -1.5)
  E.juego!.vivos = [g]
  let cerca = Infinity
  correr(['KeyW'], 2, () => {
    cerca = Math.min(cerca, rig.position.distanceTo(g.o.position))
  })
  expect(cerca).toBeGreaterThan(0.45)
  expect(rig.position.z).toBeLessThan(-3)
  poner(0, 0)
  // A dead guard is no obstacle: the way stays straight, with x at 0.
  g.accion = 'muerto'
  correr(['KeyW'], 1)
  expect(rig.position.x).toBeCloseTo(0)
})

test('nor through an encounter with a body of its own', () => {
  escenario([])
  poner(0, 0)
  const mgr = Jefes.de(E.juego!, {})
  E.jefes = mgr
  const j = mgr.agregar(new JefePrueba(actorPrueba('PRUEBA'), mgr))
  j.o = new Group()
  j.o.position.set(0.1, 0, -1.5)
  j.solido = 0.7
  let cerca = Infinity
  correr(['KeyW'], 2, () => {
    cerca = Math.min(cerca, rig.position.distanceTo(j.o!.position))
  })
  // `beforeEach` doesn't clear this field. It is emptied before the checks, so that a failing one
  // leaves no body behind for later tests.
  E.jefes = null
  expect(cerca).toBeGreaterThan(0.65)
  expect(rig.position.z).toBeLessThan(-3)
})

describe('walls as cover', () => {
  const muro = () => {
    escenario([pared(-3000, -2000, 3000, -2000)])
    poner(0, -1)
    correr(['KeyW'], 1)
  }

  test('pushing into a wall presses the back to it, moving along it is slow, pulling away leaves it', () => {
    const sonido = vi.fn()
    ganchos.sonido = sonido
    muro()
    // The normal points out of the wall towards the player, here along +z.
    expect(E.pared?.n.z).toBeCloseTo(1)
    expect(E.pared?.lado).toBe(0)
    // He pushes for a whole second, yet the sound belongs to the first contact and may come only
    // once.
    expect(sonido).toHaveBeenCalledExactlyOnceWith('pegar', rig.position)
    const desde = rig.position.clone()
    correr(['KeyD'], 1)
    expect(andado(desde)).toBeCloseTo(0.68, 1)
    // He faces out of the wall: the view's right is his left.
    expect(E.pared?.lado).toBe(-1)
    correr(['KeyS'], 0.1)
    expect(E.pared).toBeNull()
  })

  test('a dozen frames a second are enough to lean on a wall, from wherever he runs', () => {
    const CADA = 0.08
    for (let i = 0; i < 20; i++) {
      escenario([pared(-3000, -2000, 3000, -2000)])
      // Starts 2 cm apart shift where the long steps fall before the wall; he must still come to
      // rest 0.3 m from it each time.
      poner(0, -0.5 - i * 0.02)
      E.vista = 'hombro'
      correr(['KeyW'], 1, undefined, CADA)
      expect(rig.position.z).toBeCloseTo(-1.7, 2)
      correr(['KeyD'], 0.5, undefined, CADA)
      expect(E.pared, `from ${-0.5 - i * 0.02}`).not.toBeNull()
    }
  })

  test('nobody is pushed through a wall by what stands close to it, and he gets out again', () => {
    for (const cada of [CUADRO, 0.08, 0.1])
      for (let i = 0; i < 24; i++) {
        // A drum with eight sides, 20 cm from the wall.
        const lados = [250, 500, 500, 250, -250, -500, -500, -250]
        // The same list read six places on gives z, moved by −700: corner 0 is (250, −1200) and
        // corner 3 is (250, −200). The drum is thus one metre wide, and the wall stands at z = 0.
        const borde = lados.map((x, k) => [x, lados[(k + 6) % 8] - 700] as const)
        const tambor = borde.map(([x, z], k) => pared(x, z, ...borde[(k + 1) % 8]))
        escenario([pared(-3000, 0, 3000, 0), ...tambor])
        // He starts left of the drum and faces it; each round turns him 0.1 rad further towards
        // the wall.
        poner(-1.2, -0.3 - (i % 3) * 0.2, -Math.PI / 2 - 0.1 * i)
        E.vista = 'hombro'
        correr(['KeyW'], 2, () => expect(rig.position.z).toBeLessThan(0), cada)
        const { x } = rig.position
        // Having ended up beside the drum on the side he came from, he turns to −x and must get at
        // least half a metre away.
        if (x > -1 && x < 0) {
          E.yaw = Math.PI / 2
          correr(['KeyW'], 1, undefined, cada)
          expect(rig.position.x).toBeLessThan(x - 0.5)
        }
      }
  })

  test('in first person a little steering away is enough to come off the wall', () => {
    muro()
    // A quarter turn looks along the wall; the 15 degrees more point away from it.
    E.yaw = Math.PI / 2 + (15 * Math.PI) / 180
    correr(['KeyW'], 2)
    expect(E.pared).toBeNull()
  })

  test('knocks alternate the hand and are heard at the wall', () => {
    muro()
    const ruido = vi.spyOn(E.juego!, 'ruidoPared')
    const antes = E.ladoGolpe
    golpearPared()
    expect(E.ladoGolpe).not.toBe(antes)
    golpearPared()
    expect(E.ladoGolpe).toBe(antes)
    // The noise belongs at the wall, z = −2, and not where the player stands.
    expect(ruido.mock.lastCall![0].z).toBeLessThan(-1.9)
  })

  test('the dead do nothing, or its notice would hide why they died', () => {
    muro()
    const lado = E.ladoGolpe
    E.muerteOrvek = { t: 0 }
    alternarAgachado()
    golpearPared()
    E.muerteOrvek = null
    expect(E.agachado).toBe(false)
    expect(E.ladoGolpe).toBe(lado)
    expect(aviso).not.toHaveBeenCalled()
  })
})

describe('low places', () => {
  /** A wall whose lower edge hangs at 0.6 m, and behind it a duct zone; the stage's camera knows of it, too. */
  const conDucto = () => {
    const caja: [Punto3, Punto3] = [
      [-500, 0, -4000],
      [500, 500, -2000],
    ]
    E.camJuego = new CamaraJuego({})
    E.camJuego.usarDatos({ ductos: [caja] })
    escenario(
      [pared(-500, -2000, 500, -2000, 600), pared(-500, 0, -500, -6000), pared(500, 0, 500, -6000)],
      [llano],
      [{ tipo: 'trap', nombre: 'hidden', caja }],
    )
    // Nothing is drawn here, so no renderer brings the matrices up to date; a ray cast at the
    // walls would meet them in their old places.
    for (const m of E.colParedes) m.updateMatrixWorld()
    poner(0, -1)
  }

  test('a crouched player who moves lies down, passes below the edge, and sees through his eyes inside', () => {
    conDucto()
    cambiarVista('hombro')
    correr(['KeyW'], 1)
    expect(rig.position.z).toBeGreaterThan(-2)
    alternarAgachado()
    correr(['KeyW'], 0.3)
    expect(E.reptando).toBe(true)
    const vistas = new Set<Vista>()
    correr(['KeyW'], 4.5, () => {
      if (ducto.activo) vistas.add(E.vista)
    })
    expect([...vistas]).toEqual(['primera'])
    expect(ducto.activo).toBe(false)
    expect(E.vista).toBe('hombro')
    expect(rig.position.z).toBeLessThan(-4)
  })

  /** Stick: right and ahead. */
  test.each<[Vista, string | [number, number], lleva: number, apoyado?: boolean]>([
    ['primera', 'KeyS', Math.PI],
    ['hombro', 'KeyW', 0],
    ['hombro', 'KeyS', Math.PI],
    ['hombro', 'KeyD', Math.PI / 2],
    ['hombro', [0.3, 0.954], 0],
    ['arriba', 'KeyW', 0],
    ['arriba', 'KeyW', 0, true],
    ['arriba', [-0.34, 0.94], 0],
  ])('through a duct and out of it with one push: %s, %s', (vista, que, mira, apoyado) => {
    conDucto()
    cambiarVista('primera')
    // Heading and push together lead along −z into the duct: at π, KeyS goes there backwards, and
    // at π/2, KeyD does so sideways.
    E.yaw = mira
    cambiarVista(vista)
    const empujar = (s: number) => {
      if (typeof que !== 'string') [E.tac.x, E.tac.y] = que
      correr(typeof que === 'string' ? [que] : [], s)
      E.tac.x = E.tac.y = 0
    }
    if (apoyado) {
      empujar(0.8)
      expect(E.pared).not.toBeNull()
    }
    alternarAgachado()
    const { entradas } = ducto
    empujar(6.5)
    // Exactly one entry: the change of view on the way in must not turn the same push round and
    // send him out and in again.
    expect([ducto.entradas - entradas, ducto.activo, E.vista]).toEqual([1, false, vista])
    expect(rig.position.z).toBeLessThan(-4.3)
  })

  test('inside, what is let go and pressed again counts from his body: he turns, and comes out where he came in', () => {
    conDucto()
    cambiarVista('arriba')
    alternarAgachado()
    correr(['KeyW'], 2.5)
    expect(ducto.activo).toBe(true)
    // Short taps turn him until he faces within about 8 degrees of +z, the way he came. Should he
    // stop turning, this loop would not end.
    while (Math.cos(E.rumbo) > -0.99) correr(['KeyD'], 0.05)
    correr(['KeyW'], 2.5)
    expect(ducto.activo).toBe(false)
    expect(rig.position.z).toBeGreaterThan(-1.8)
  })

  test("a ledge at the height of the head stops who walks, and isn't a wall to lean on", () => {
    escenario([pared(-2000, -2000, 2000, -2000, 900, 600)])
    poner(0, 0)
    correr(['KeyW'], 1.5, () => expect(E.pared).toBeNull())
    expect(rig.position.z).toBeGreaterThan(-1.75)
    alternarAgachado()
    correr(['KeyW'], 3)
    expect(rig.position.z).toBeLessThan(-2.5)
  })

  test('there is no standing up below a ceiling', () => {
    escenario([])
    poner(0, 0)
    alternarAgachado()
    const estante = new Mesh(new BoxGeometry(2, 0.1, 2), new MeshBasicMaterial())
    estante.position.y = 1
    mundo.add(estante)
    // Collisions don't follow changes in `mundo` by themselves in these tests, so the shelf is
    // announced here and its removal further down.
    recalcular()
    alternarAgachado()
    expect(aviso).toHaveBeenLastCalledWith('Crouching (no room to stand up)')
    expect(E.agachado).toBe(true)
    estante.removeFromParent()
    recalcular()
    alternarAgachado()
    expect(E.agachado).toBe(false)
  })
})

describe('the camera', () => {
  /** A room of 4 × 4 × 2.6 m: floor and ceiling are only seen. */
  const cuarto = () => {
    escenario([
      pared(-2000, -2000, 2000, -2000),
      pared(2000, -2000, 2000, 2000),
      pared(2000, 2000, -2000, 2000),
      pared(-2000, 2000, -2000, -2000),
    ])
    for (const y of [-0.1, 2.7]) {
      // Slabs 0.2 m thick, centred at −0.1 and 2.7, put their inner faces at 0 and 2.6 m.
      const losa = new Mesh(new BoxGeometry(4, 0.2, 4), new MeshBasicMaterial())
      losa.position.y = y
      mundo.add(losa)
    }
    recalcular()
  }
  const p = new Vector3()

  test.each<Vista>(['primera', 'hombro', 'arriba'])(
    'stays in the room and never jumps outwards: %s',
    vista => {
      cuarto()
      cambiarVista(vista)
      poner(0.5, 0.3)
      const antes = new Vector3()
      let distancia = 0
      for (const teclas of [['KeyW'], ['KeyW', 'KeyD'], ['KeyA'], ['KeyS'], ['KeyD']])
        correr(teclas, 2, () => {
          E.yaw += 0.03
          E.pitch = Math.sin(E.yaw * 0.7)
          cam.getWorldPosition(p)
          // The camera must keep 5 cm from walls, floor and ceiling, or the near side of them
          // could be cut open.
          const fuera = Math.max(Math.abs(p.x), Math.abs(p.z)) > 1.95 || p.y > 2.55 || p.y < 0.05
          expect(fuera, `camera at ${p.toArray()}`).toBe(false)
          const d = p.distanceTo(rig.position)
          // Coming in may be sudden; going out is not.
          if (antes.lengthSq() > 0) expect(d - distancia).toBeLessThan(0.4)
          distancia = d
          antes.copy(p)
        })
    },
  )

  test("a lamp's beam doesn't bring the shoulder camera in", () => {
    escenario([])
    const luz = new MeshBasicMaterial({ blending: AdditiveBlending })
    const haz = new Mesh(new BoxGeometry(4, 3, 0.1), luz)
    haz.position.set(0, 1.5, 1.2)
    mundo.add(haz)
    recalcular()
    cambiarVista('hombro')
    poner(0, 0)
    correr([], 1)
    haz.removeFromParent()
    expect(cam.getWorldPosition(p).z).toBeGreaterThan(2.8)
  })

  test('a wall that comes between brings the shoulder camera in at once; it eases back behind it', () => {
    escenario([])
    cambiarVista('hombro')
    poner(0, 0)
    correr([], 1)
    const lejos = cam.getWorldPosition(p).z
    expect(lejos).toBeGreaterThan(2.8)
    const puerta = new Mesh(new BoxGeometry(4, 3, 0.1), new MeshBasicMaterial())
    puerta.position.set(0, 1.5, 1.2)
    mundo.add(puerta)
    recalcular()
    correr([], CUADRO)
    // The door's near face is at 1.2 − 0.05 = 1.15 m, and a single frame must bring the camera in
    // front of it.
    expect(cam.getWorldPosition(p).z).toBeLessThan(1.15)
    puerta.removeFromParent()
    recalcular()
    correr([], CUADRO)
    expect(cam.getWorldPosition(p).z).toBeLessThan(lejos - 1)
    correr([], 1)
    expect(cam.getWorldPosition(p).z).toBeCloseTo(lejos, 2)
  })
})

test('a stick steers the missile once it is pushed to the side; who loses his pad steers no more', () => {
  escenario([])
  poner(0, 0)
  const armas = { misil: { perdido: false }, mandoMisil: 0 }
  Object.assign(E, { armas })
  // Direction counts, not force: 0.2 beside 0.98 is still straight ahead, while −0.2 alone is
  // fully to the left.
  const mando = [
    [0.2, 0.98],
    [0.5, 0.87],
    [-0.2, 0],
  ].map(([x, y]) => {
    Object.assign(E.tac, { x, y })
    mover(CUADRO)
    return armas.mandoMisil
  })
  expect(mando).toEqual([0, 1, -1])
  // The last turn was −1. `mover` sets it to 0 before it finds out that he has no control, so the
  // missile doesn't go on turning.
  E.orvekScript.sinPad = true
  mover(CUADRO)
  E.orvekScript.sinPad = false
  expect(armas.mandoMisil).toBe(0)
})

test('whoever is held, as while he is shown something, chooses no view, now or later', () => {
  cambiarVista('primera')
  E.sujetan.add('personajes')
  cambiarVista('arriba')
  expect(E.vista).toBe('primera')
  E.sujetan.clear()
  // The refused view isn't kept for later; only a new call changes it.
  expect(E.vista).toBe('primera')
  cambiarVista('hombro')
  expect(E.vista).toBe('hombro')
})

test('whoever leans round a corner as the radio opens walks on after it, though nobody heard him let go', () => {
  escenario([])
  poner(0, 0)
  E.teclas.Digit2 = true
  correr(['KeyW'], 1)
  const desde = rig.position.clone()
  expect([cam.position.x > 0.7, andado(desde)]).toEqual([true, 0])
  // The keys are emptied directly, with no event for letting go, so the lean has to end by what
  // the frames read.
  for (const k of Object.keys(E.teclas)) E.teclas[k] = false
  correr([], 0.5)
  correr(['KeyW'], 1)
  expect(andado(desde)).toBeGreaterThan(1)
})
