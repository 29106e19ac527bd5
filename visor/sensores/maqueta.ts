// Devices in a small stage without pictures, for their tests and their benchmark.
import { Object3D } from 'three'
import type { Actor, Opciones, Punto3, Zqc } from '../comun/tipos_nivel'
import { type ContextoJuego, type Guardia, type Juego, sfx } from '../juego'
import { juegoPrueba, suelo, zqc } from '../juego/maqueta'
import type { Aparato } from './aparato'
import { Sensores } from './sensores'
import type { ContextoSensores, OrvekAjeno } from './tipos'

let numeros = 0

/** Places in mm, as the record has them. */
export const actor = (tipo: string, opts: Opciones, op: Partial<Actor> = {}): Actor => ({
  tipo,
  nombre: ++numeros,
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts,
  ...op,
})

export interface Montaje {
  S: Sensores
  juego: Juego
  rig: Object3D
  /** Numbers and names of the sounds so far. */
  sonidos: (string | number)[]
  /** How devices see him; his place is that of `rig`. */
  orvek: OrvekAjeno
  poner(a: Actor): Aparato
  /** Rules, then devices, as the page does it. */
  ticks(n: number, cada?: (n: number) => boolean | undefined): number
}

/** An open floor, the player at `pies` in metres. */
export function montar(
  pies: Punto3,
  op: {
    hz?: Zqc
    guardias?: Guardia[]
    actores?: Actor[]
    juego?: Partial<ContextoJuego>
    ctx?: Partial<ContextoSensores>
  } = {},
): Montaje {
  const rig = new Object3D()
  rig.position.set(...pies)
  const orvek = {
    pos: rig.position,
    postura: 0,
    caja: false,
    sigilo: false,
    ducto: false,
    visible: true,
    yaw: 0,
  }
  const juego = juegoPrueba(op.hz ?? zqc({ pisos: [suelo(-60, -60, 60, 60)] }), op.guardias ?? [], {
    rig,
    postura: () => orvek.postura,
    ...op.juego,
  })
  const sonidos: (string | number)[] = []
  sfx.hook = tipo => sonidos.push(tipo)
  const S = new Sensores({
    mundo: juego.ctx.mundo,
    juego,
    nivel: { actores: op.actores ?? [], visibles: [], principal: 0 },
    cargar: async () => new Object3D(),
    orvek,
    ...op.ctx,
  })
  return {
    S,
    juego,
    rig,
    sonidos,
    orvek,
    poner(a) {
      const s = S.agregar(a)
      if (!s) throw new Error(`nobody builds ${a.tipo}`)
      return s
    },
    ticks(n, cada) {
      for (let i = 1; i <= n; i++) {
        juego.cuadro()
        S.paso()
        if (cada?.(i)) return i
      }
      return n
    },
  }
}
