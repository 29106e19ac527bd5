// The weapons in a small stage without pictures, for their tests and their benchmark.
import { Group, Object3D, Vector3 } from 'three'
import type { Zqc } from '../comun/tipos_nivel'
import type { ContextoJuego, Guardia, Juego } from '../juego'
import { juegoPrueba, suelo, zqc } from '../juego/maqueta'
import { Armas } from './armas'
import type { ContextoArmas, InventarioArmas } from './tipos'

/** What the inventory works out by itself is set by hand here. */
type Equipo = { -readonly [K in keyof InventarioArmas]: InventarioArmas[K] }

/** He has `armas` by weapon id, and the first of them in his hand. */
export function inventarioPrueba(armas: Record<number, number> = {}): Equipo {
  const ids = Object.keys(armas).map(Number)
  return {
    arma: ids[0] ?? -1,
    item: -1,
    armas: Array.from({ length: 10 }, (_, i) => armas[i] ?? -1),
    armasMax: Array<number>(10).fill(99),
    items: Array<number>(24).fill(-1),
    cargador: 0,
    cargadorMax: 0,
    abierto: false,
    padExterno: null,
    filtro: null,
    calvedin: 0,
    nivelJuego: 1,
    extras: [],
    base: [
      [16, 184],
      [256, 184],
    ],
    letra: () => 0,
    chaff: false,
    misilEnVuelo: false,
  }
}

export interface Montaje {
  armas: Armas
  juego: Juego
  inv: Equipo
  rig: Object3D
  mundo: Group
  /** Sounds so far, and bullets that left after the press. */
  sonidos: number[]
  ctx: ContextoArmas & { mira: () => { o: Vector3; d: Vector3 } }
}

/** A wide floor, the player at its middle, looking along +x. */
export function montar(
  guardias: Guardia[],
  armas: Record<number, number>,
  op: { hz?: Zqc; ctx?: ContextoArmas; juego?: Partial<ContextoJuego> } = {},
): Montaje {
  const rig = new Object3D()
  const mundo = new Group()
  const hz = op.hz ?? zqc({ pisos: [suelo(-50, -50, 50, 50)] })
  const juego = juegoPrueba(hz, guardias, { rig, mundo, ...op.juego })
  for (const g of guardias) mundo.add(g.o)
  const inv = inventarioPrueba(armas)
  const sonidos: number[] = []
  const ctx = {
    rig,
    mira: () => ({ o: rig.position.clone().setY(1.25), d: new Vector3(1, 0, 0) }),
    se: (id: number) => void sonidos.push(id),
    ...op.ctx,
  }
  const a = new Armas(juego, inv, ctx)
  a.cuadro()
  return { armas: a, juego, inv, rig, mundo, sonidos, ctx }
}
