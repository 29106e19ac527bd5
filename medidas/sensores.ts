// What the security devices cost: a tick with 40 of them, 40 bullets and 16 pieces of shrapnel among 600 walls, then
// among ten times as many; how often the walls are asked and built; and what a searchlight draws.
import { Line, Mesh, type Object3D, Sprite, Vector3 } from 'three'
import type { Zqc } from '../visor/comun/tipos_nivel'
import { guardiaPrueba, pared, suelo, zqc } from '../visor/juego/maqueta'
import type { Sensores } from '../visor/sensores'
import { actor, montar as armar, type Montaje } from '../visor/sensores/maqueta'
import { media } from './comun/reglas'

const LADO = 60
const TICKS = 3000

function sala(muros: number): Zqc {
  // The side of a square grid, rounded up: 600 walls give 25 to a row, 2.4 m apart, and 6,000 give
  // 78, about 0.77 m apart. The floor stays the same, so more walls means denser walls.
  const fila = Math.ceil(Math.sqrt(muros))
  const paredes = Array.from({ length: muros }, (_, i) => {
    const x = ((i % fila) / fila) * LADO
    const z = (Math.floor(i / fila) / fila) * LADO
    // Half a metre long each, in turn along x and along z, so that rays in either direction have
    // something to meet.
    return i % 2 ? pared(x, z, x + 0.5, z) : pared(x, z, x, z + 0.5)
  })
  return zqc({ paredes, pisos: [suelo(0, 0, LADO, LADO)] })
}

/** Eight of each kind, spread over the floor, and twelve guards. */
function montar(muros: number, aparatos = 40): Montaje {
  const guardias = Array.from({ length: 12 }, (_, i) => guardiaPrueba([{ p: [i * 4 + 1, 55] }]))
  const m = armar([30, 0, 30], { hz: sala(muros), guardias })
  for (const [i, g] of guardias.entries()) g.o.position.set(i * 4 + 1, 0, 55)
  for (let i = 0; i < aparatos; i++) {
    // Eight to a row, 7.2 m apart, with rows 12 m apart, given in thousandths: device 9 is at x
    // 10.2 m and z 16 m. Forty devices fill five rows, up to z 52, short of the guards at 55.
    const p = [(3 + (i % 8) * 7.2) * 1000, 2600, (4 + Math.floor(i / 8) * 12) * 1000]
    const d = [260, (i * 700) % 4096, 0]
    // The kinds take turns, so 40 devices are eight of each and 10 are two of each, and both
    // counts have the same mix.
    const tipo = ['CAMERA', 'CAMERAGUN', 'SEARCHLIGHT', 'FENNICK', 'CENSOR'][i % 5]
    const propio = {
      CAMERA: { l: [20000], w: [512], x: [900], h: [1] },
      CAMERAGUN: { l: [20000], w: [512], m: [1] },
      SEARCHLIGHT: { t: [400, 600, 500, 4] },
      FENNICK: {},
      CENSOR: { m: [0, 0, 3000], b: [30, 30] },
    }[tipo]
    m.poner(actor(tipo, { p, d, ...propio }))
  }
  return m
}

const ESTE = new Vector3(1, 0, 0)
/**
 * One vector is refilled for each shot, so that the measuring itself allocates none for the start
 * points.
 */
const o = new Vector3()

/** Keeps so many in the air. */
function llenar({ S }: Montaje): void {
  // The current count sets the start, so bullets filled in from none begin at z 0, 1,500, 3,000
  // and so on up to 58,500. The loop relies on each call adding to the list.
  while (S.balas.length < 40) S.bala(o.set(1000, 2900, 1500 * S.balas.length), ESTE, 80, 50000, 2000)
  while (S.esq.length < 16) S.esquirlas(o.set(30000, 1000, 5000), ESTE, 1)
}

const medirTick = (m: Montaje, vuelan: boolean): number =>
  media(TICKS, () => {
    if (vuelan) llenar(m)
    // Life is set back before each tick, so that hits don't add up over thousands of ticks and
    // change what is being timed.
    m.juego.vida = 1
    m.S.paso()
  })

function dibujos(S: Sensores): number {
  let n = 0
  const contar = (x: Object3D): void => {
    // A hidden object ends the descent, since three.js doesn't draw the children of an invisible
    // parent either.
    if (!x.visible) return
    if (x instanceof Mesh || x instanceof Sprite || x instanceof Line) n++
    x.children.forEach(contar)
  }
  contar(S.grupo)
  return n
}

/** Rays of a bullet's whole flight. */
function rayos(m: Montaje): number {
  const { S } = m
  // The original is bound before it is replaced, otherwise the counter would call itself without
  // end. The count covers calls that go through S.rayo.
  const rayo = S.rayo.bind(S)
  let n = 0
  S.rayo = (...a) => {
    n++
    return rayo(...a)
  }
  S.bala(o.set(1000, 2900, 500), ESTE, 80, 50000, 2000)
  // Steps until the bullet has left the list, so the rays of its whole flight are counted and not
  // those of one tick.
  while (S.balas.length) S.paso()
  return n
}

export async function medir(): Promise<Record<string, number | string>> {
  const lleno = montar(600)
  const grande = montar(6000)
  const luz = armar([0, 0, 8])
  luz.poner(actor('SEARCHLIGHT', { p: [0, 8000, 0], d: [512, 0, 0], t: [400, 600, 512, 4], haz: [1] }))
  luz.ticks(1)
  // The fields are worked out from top to bottom, so the wall meshes of the full room are counted
  // after its ticks have run.
  return {
    'tick con 40 aparatos, 40 balas y 16 esquirlas (ms)': medirTick(lleno, true),
    'lo mismo entre 6000 muros en vez de 600 (ms)': medirTick(grande, true),
    'tick con 40 aparatos (ms)': medirTick(montar(600), false),
    'tick con 10 aparatos (ms)': medirTick(montar(600, 10), false),
    'mallas de muros construidas': lleno.S.mallas.size,
    'rayos a los muros en el vuelo de una bala': rayos(armar([0, 0, -30], { hz: sala(600) })),
    'dibujos de un reflector que alumbra a alguien': dibujos(luz.S),
  }
}
