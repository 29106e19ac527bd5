// What the practice rooms cost: a tick with 30 trap zones and 20 people, one bullet on its way past 30 targets, and
// whether ten rooms one after the other leave anything on the weapons.
import { Box3, Group, Object3D, Vector3 } from 'three'
import { montar } from '../visor/armas/maqueta'
import { Blancos } from '../visor/blancos_vr'
import type { Cendral } from '../visor/cendral'
import { cuadroTrampas } from '../visor/cendral/guion'
import { WP } from '../visor/comun/equipo'
import { guardiaPrueba } from '../visor/juego/maqueta'
import { media, patio } from './comun/reglas'

const PASOS = 20_000
const ZONAS = 30
const GENTE = 20
const BLANCOS = 30
const SALAS = 10
const OJO = new Vector3(1, 1.25, 30.5)
const ESTE = new Vector3(1, 0, 0)

/** Zones of 2 m that lie half over one another, and everybody walks through them. */
function trampas(): { ms: number; porTick: number } {
  // One guard fewer than GENTE, because the player is the last of the 20. The names start at 1.
  const guardias = Array.from({ length: GENTE - 1 }, (_, i) =>
    Object.assign(guardiaPrueba([{ p: [i % 8, i % 5] }]), { nombre: i + 1 }),
  )
  const jugador = new Object3D()
  let oidas = 0
  let ticks = 0
  // Just enough of a room for cuadroTrampas, forced through a cast: the compiler won't tell when
  // that function starts to read another field, so it has to be added here by hand.
  const sala = {
    estado: 'juego',
    blancos: null,
    ctx: { jugador },
    guardias,
    dentro: new Map<number, boolean>(),
    guion: { trampa: () => ++oidas },
    zonasT: Array.from({ length: ZONAS }, (_, i) => {
      // Six columns by five rows, one metre apart, with boxes two metres wide: zone 7 starts at x
      // 1, z 1 and ends at 3, 3. Together they reach from x 0 to 7.
      const [x, z] = [i % 6, Math.floor(i / 6)]
      return { nombre: i, cajas: [new Box3(new Vector3(x, 0, z), new Vector3(x + 2, 2, z + 2))] }
    }),
  }
  const gente = [jugador, ...guardias.map(g => g.o)]
  const ms = media(PASOS, () => {
    // Everybody moves 0.1 m a tick and starts over at 8. The zones end at x 7, so on each lap
    // people leave the last of them before they enter the first ones again.
    for (const { position: p } of gente) p.x = (p.x + 0.1) % 8
    cuadroTrampas(sala as unknown as Cendral)
    ticks++
  })
  // Both counters run inside the timed function, so their ratio holds however many calls media
  // makes.
  return { ms, porTick: oidas / ticks }
}

const conArmas = () => montar([], { [WP.TERVIK]: 90 }, { hz: patio() })

/** They hang beside the bullet's way: it asks each of them. */
async function poner({ armas }: ReturnType<typeof conArmas>, cuantos: number): Promise<Blancos> {
  // The targets stand in thousandths of a metre, from x 2 to 4.9 at the bullet's height of 1.25,
  // but at z 32 while the bullet flies along z 30.5. They are 1.5 m off its line.
  const b = new Blancos({
    grupo: new Group(),
    cargarGlb: async () => new Group(),
    actores: Array.from({ length: cuantos }, (_, i) => ({
      tipo: 'VRBOX',
      nombre: i,
      puntos: [{ p: [2000 + i * 100, 1250, 32_000] }],
      opts: {},
    })),
    armas: () => armas,
    sensores: () => null,
    sonar() {},
    paredes: () => [],
    alRomperProc() {},
    alRomper() {},
  })
  await b.cargar()
  b.cuadro()
  return b
}

/**
 * A wrapper shows up as a property of the weapons object itself, while a method inherited from its
 * class doesn't, so counting own properties under these names tells what is still wrapped.
 */
const OPERACIONES = ['bala', 'pared', 'explosion'] as const

export async function medir(): Promise<Record<string, number | string>> {
  const bala = (m: ReturnType<typeof conArmas>) => media(PASOS, () => m.armas.bala(OJO, ESTE, 1, 64))
  const sola = conArmas()
  // For the compiler.
  bala(sola)
  const entre = conArmas()
  await poner(entre, BLANCOS)
  const muchas = conArmas()
  // All ten rooms are loaded and released on the same weapons, one after the other, so a wrapper
  // left by each would pile up and slow the bullet timed below.
  for (let i = 0; i < SALAS; i++) (await poner(muchas, BLANCOS)).soltar()
  const { ms, porTick } = trampas()
  return {
    [`tick with ${ZONAS} trap zones and ${GENTE} people (ms)`]: ms,
    'who walked in or out in a tick': porTick,
    'a bullet without targets (ms)': bala(sola),
    [`the same past ${BLANCOS} targets (ms)`]: bala(entre),
    [`the same after ${SALAS} rooms (ms)`]: bala(muchas),
    [`operations still wrapped after ${SALAS} rooms`]: OPERACIONES.filter(k => Object.hasOwn(muchas.armas, k))
      .length,
  }
}
