// A session without pictures: the doll is a stand-in, the set is real.
import {
  BufferGeometry,
  Group,
  Mesh,
  type MeshBasicMaterial,
  MeshLambertMaterial,
  Object3D,
  PlaneGeometry,
} from 'three'
import { expect, test, vi } from 'vitest'
import { leerBloque, SesionFoto } from '.'

/**
 * vi.mock is moved above the imports, so what its class writes to has to be hoisted as well.
 */
const muneca = vi.hoisted(() => ({ sueltas: 0, mira: [] as number[][] }))
vi.mock('./muneca', () => ({
  Muneca: class {
    async cargar() {}
    empezar() {}
    cuadro() {}
    mirar(modo: number, ticks: number) {
      // Keeps only mode and ticks; the place looked at is left out of the comparison.
      muneca.mira.push([modo, ticks])
    }
    soltar() {
      muneca.sueltas++
    }
  },
}))

/**
 * Ticks the way in takes; the clock and the door count only after them.
 */
const TODOS = 120
/**
 * In mm. The default start at z = 20 m lies outside the widest ring.
 */
const RADIOS = [1000, 3000, 5000, 7000, 9000, 11_000]

interface Montaje {
  foto?: object
  z?: number
  cargarGlb?: (url: string) => Promise<Object3D>
}

/**
 * Starts loading without waiting for it, so that a test can leave the session halfway. Level 5
 * keeps the rings from flashing, and their sounds out of the list, unless foto says otherwise.
 */
function crear({ foto = {}, z = 20, cargarGlb = async () => new Group() }: Montaje) {
  const jugador = new Object3D()
  jugador.position.z = z
  const sonidos: number[] = []
  const grupo = new Group()
  const bloque = { muneca: { movs: 'a.json', cuerpo: 'a.glb' }, radios: RADIOS, nivel: 5, ...foto }
  const s = new SesionFoto({
    grupo,
    cargarGlb,
    foto: leerBloque(bloque),
    sonar: id => void sonidos.push(id),
    jugador,
  })
  return { s, jugador, sonidos, grupo, cargando: s.cargar() }
}

async function montar(op: Montaje = {}) {
  const { cargando, ...m } = crear(op)
  const { s } = m
  await cargando
  // Stops at the first result that isn't null; t then tells how many ticks it took.
  const pasar = (n: number, juega = true) => {
    let fin: ReturnType<typeof s.cuadro> = null
    let t = 0
    while (t < n && !fin) {
      fin = s.cuadro(juega)
      t++
    }
    return { fin, t }
  }
  return { ...m, pasar }
}

// Thirty ticks make a second: 12 s are 360, and 10.05 s are 301.5, which count as 302.
test.each([
  { que: 'beeps through its last seconds', tiempo: 12, dura: 360, pitidos: 10 },
  { que: 'a fraction of a tick', tiempo: 10.05, dura: 302, pitidos: 10 },
  { que: 'shorter than its beeps', tiempo: 2, dura: 60, pitidos: 10 },
  { que: 'longer than an hour', tiempo: 3700, dura: 111_000, pitidos: 10 },
])('the clock runs out: $que', async ({ tiempo, dura, pitidos }) => {
  const { s, sonidos, jugador, pasar } = await montar({ foto: { tiempo } })
  // Neither the way in nor a pause costs time.
  expect(pasar(TODOS + 30, false).fin).toBeNull()
  // Drops what was heard on the way in, so that the list holds only the clock's sounds.
  sonidos.length = 0
  expect(pasar(dura - 1)).toEqual({ fin: null, t: dura - 1 })
  // On the last tick he is out of the door as well.
  jugador.position.set(0, 0, 25)
  // When both ends fall on the same tick, the time wins over the door.
  expect(pasar(1).fin).toBe('tiempo')
  expect(sonidos).toEqual([...Array.from({ length: pitidos }, () => 0xb8), 0xb9, 0xba])
  const escrito: unknown[][] = []
  // The empty context is enough because the text goes out through the callback, whose first
  // argument is dropped here.
  s.dibujar({} as CanvasRenderingContext2D, (_x, ...a) => escrito.push(a))
  expect(escrito).toEqual([['00:00:00', 130, 16, '255,255,255']])
})

test('without a time it lasts until he leaves by the door, and by no wall beside it', async () => {
  const { jugador, pasar } = await montar({ foto: { tiempo: 0 }, z: 25 })
  // He stands in the doorway from the start, yet can't leave before the way in is over.
  expect(pasar(TODOS - 1).fin).toBeNull()
  // The opening ends between 4.9 and 5.1 m from the middle, so 5.1 is wall however long he stands
  // there.
  jugador.position.x = 5.1
  expect(pasar(500).fin).toBeNull()
  jugador.position.x = -4.9
  expect(pasar(1).fin).toBe('salida')
})

// Six radii give at most five flashes, and each level takes one away: level 3 leaves two.
test.each([
  { nivel: 0, flashes: 5 },
  { nivel: 3, flashes: 2 },
  { nivel: 5, flashes: 0 },
])('above level $nivel each ring flashes once as he walks in', async ({ nivel, flashes }) => {
  const { s, jugador, sonidos, pasar } = await montar({ foto: { nivel } })
  pasar(TODOS)
  sonidos.length = 0
  // One leap from 20 m to the middle crosses all the rings at once, and the flashes still come one
  // by one.
  jugador.position.z = 0
  // He may come by leaps: still one ring a tick.
  for (let i = 1; i <= 8; i++) {
    pasar(1)
    expect(sonidos.length).toBe(Math.min(i, flashes))
  }
  // A flash fades over eight ticks. With five of them the last comes on tick 5 and has lost three
  // eighths by tick 8, which leaves 5/8.
  expect(s.blanco).toBe(flashes / 8)
  // Going out and in again must add no sound, as a ring that has flashed is spent.
  jugador.position.z = 20
  pasar(1)
  jugador.position.z = 0
  pasar(9)
  expect(sonidos.length).toBe(flashes)
})

test('a shorter flash is lost in a longer one', async () => {
  const { s, pasar } = await montar()
  s.destellar(10)
  pasar(5)
  s.destellar(4)
  // Five of ten ticks are left, so a flash of 4 changes nothing. One of 5 is no shorter than the
  // rest, and starts again from full white.
  expect(s.blanco).toBe(0.5)
  s.destellar(5)
  expect(s.blanco).toBe(1)
})

test.each([0, 1, 2] as const)('way in %i: her face, then on to where he plays', async intro => {
  // The list is shared by all the tests, so looks from earlier ones have to go first.
  muneca.mira.length = 0
  const { s, pasar } = await montar({ foto: { intro } })
  pasar(31)
  // Way 1 looks four times and way 2 twice, over 4 ticks each; way 0 goes straight to the final
  // look.
  expect(muneca.mira).toEqual([...Array.from({ length: [0, 4, 2][intro] ?? 0 }, () => [1, 4]), [1, 2]])
  const cerca = s.camaraIntro()
  expect(cerca.pos.length()).toBeLessThan(1.6)
  expect(cerca.fov).toBeLessThan(1)
  pasar(29)
  expect(s.camaraIntro().fov).toBeCloseTo(42.2)
  pasar(60)
  expect(s.estado).toBe('juego')
  const { ojo, mira } = s.camJuego()
  const fin = s.camaraIntro()
  // The way in ends exactly where the camera of play stands, so the picture doesn't jump. One is
  // in metres, the other in mm.
  expect([...fin.pos, ...fin.mira]).toEqual([...ojo, ...mira].map(v => expect.closeTo(v / 1000)))
})

test('its camera is near in the middle, high at the edge, and lets him run half a metre ahead', async () => {
  const { s, jugador } = await montar({ z: 0 })
  expect(s.camJuego()).toEqual({ ojo: [0, 3000, 4000], mira: [0, 1500, 0] })
  jugador.position.z = 0.5
  expect(s.camJuego().mira[2]).toBe(0)
  // The camera trails by 512 mm: 20,512 gives 20,000, while the 500 above don't move it yet.
  jugador.position.z = 20.512
  const { ojo, mira } = s.camJuego()
  expect(mira[2]).toBeCloseTo(20_000)
  expect(ojo[1]).toBeGreaterThan(14_000)
})

test('what shines has colours of its own, in either light; the rest keeps what the page gave it', async () => {
  const comun = new MeshLambertMaterial()
  // Each load gives a new mesh, but all of them share one material, as models of a page may.
  const cargarGlb = async () => new Group().add(new Mesh(new PlaneGeometry(), comun))
  const en = (mas: object) => ({ modelo: 'a.glb', pos: [0, 0, 0], ...mas })
  const { s, grupo, pasar } = await montar({
    foto: {
      escenario: {
        anillos: [{ modelo: 'a.glb' }],
        modelos: [en({ tipo: 'rango' }), en({ color: [64, 0, 0] }), en({})],
      },
    },
    cargarGlb,
  })
  pasar(1)
  const materiales = grupo.children.map(o => (o.children[0] as Mesh).material)
  const [anillo, rango, rojo, otro] = materiales
  expect([anillo, otro]).toEqual([comun, comun])
  // A colour of 64 comes out as 0.5, so 128 stands for full strength.
  expect([rango, rojo].map(m => (m as MeshBasicMaterial).color.toArray())).toEqual([
    [0, 0, 1],
    [0.5, 0, 0],
  ])
  let libres = 0
  for (const m of [rango, rojo, comun]) (m as MeshBasicMaterial).addEventListener('dispose', () => libres++)
  s.soltar()
  // Only the two materials that the session made are freed. The shared one belongs to the page,
  // which may still draw with it.
  expect(libres).toBe(2)
})

test('doors open, and are gone', async () => {
  const set1 = {
    piezas: [{ modelo: 'a.glb', de: [0, 0, 0], a: [2000, 0, 0] }],
    ticks: 10,
    sucesos: [[5, 20, 77]],
  }
  const { s, grupo, sonidos, pasar } = await montar({ foto: { escenario: { set1 } } })
  const [puerta] = grupo.children
  pasar(5)
  // Halfway through its ten ticks the eased way is also half done: 1 of 2 m. The event of tick 5
  // comes with the sixth call, because ticks count from 0.
  expect([puerta?.position.x, sonidos.length]).toEqual([1, 0])
  pasar(1)
  // The flash of 20 already loses one tick in the call that sets it off.
  expect([sonidos, s.blanco]).toEqual([[77], 19 / 20])
  pasar(4)
  expect(grupo.children).toEqual([])
})

test('left while it loads, it frees what comes after that', async () => {
  // Filled in as soon as the promise is made, since its function runs at once; the test then
  // decides when the model arrives.
  let llega = (_o: Object3D) => {}
  const modelo = new Promise<Object3D>(si => {
    llega = si
  })
  const { s, cargando } = crear({
    foto: { escenario: { anillos: [{ modelo: 'a.glb' }], hex: [9, 9, 9] } },
    cargarGlb: () => modelo,
  })
  s.soltar()
  // Watched only from here on, so that nothing freed by soltar itself is counted.
  const libres = vi.spyOn(BufferGeometry.prototype, 'dispose')
  llega(new Group())
  await cargando
  // The empty group brings no geometry, so the one freed is the session's own, made after it was
  // left.
  expect(libres).toHaveBeenCalledTimes(1)
})
