// A small stage without pictures, for the tests and the benchmark of the rules.
import { Group, Object3D, Vector3 } from 'three'
import { animador, type ConjuntoAnim } from '../anim'
import type { NodoRuta, Opciones, ParedZqc, PisoZqc, Punto3, ZonaZqc, Zqc } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { crearGuardia } from './guardia'
import { Juego } from './juego'
import type { ContextoJuego, Guardia } from './tipos'

const HUESOS = 10
const CUADROS = 30

/** 51 motions of one second each. */
export const animsPrueba: ConjuntoAnim = {
  fps: 30,
  huesos: HUESOS,
  clips: Object.fromEntries(
    Array.from({ length: 51 }, (_, n) => [
      `anim ${n}`,
      {
        n,
        cuadros: CUADROS,
        rot: new Array<number>(CUADROS * HUESOS * 3).fill(n),
        altura: new Array<number>(CUADROS).fill(900),
        paso: new Array<number>(CUADROS * 2).fill(0),
        ciclo: n < 4,
      },
    ]),
  ),
}

/** All in metres here; the record itself is in mm. */
const mm = (...p: number[]): Punto3 => [p[0] / MM, p[1] / MM, p[2] / MM]

export const pared = (x0: number, z0: number, x1: number, z1: number, flags = 0, alto = 3): ParedZqc => ({
  a: mm(x0, 0, z0),
  b: mm(x1, 0, z1),
  alto: alto / MM,
  flags,
})

export const suelo = (x0: number, z0: number, x1: number, z1: number, y = 0): PisoZqc => ({
  puntos: [mm(x0, y, z0), mm(x1, y, z0), mm(x1, y, z1), mm(x0, y, z1)],
  atr: 0,
})

/** Square zones in rows, each a neighbour of those beside it; `abierta` may close a way. */
export function cuadriculaZonas(
  columnas: number,
  filas: number,
  lado: number,
  abierta: (a: number, b: number) => boolean = () => true,
): ZonaZqc[] {
  return Array.from({ length: columnas * filas }, (_, i) => {
    const x = i % columnas
    const z = Math.floor(i / columnas)
    const vecinas: number[] = []
    if (x > 0) vecinas.push(i - 1)
    if (x < columnas - 1) vecinas.push(i + 1)
    if (z > 0) vecinas.push(i - columnas)
    if (z < filas - 1) vecinas.push(i + columnas)
    const abiertas = vecinas.filter(v => abierta(Math.min(i, v), Math.max(i, v)))
    return {
      p: mm((x + 0.5) * lado, 0, (z + 0.5) * lado),
      w: lado / 2 / MM,
      h: lado / 2 / MM,
      vecinas: abiertas,
      dist: abiertas.map(() => (lado * 1000) / 50),
    }
  })
}

export const zqc = (partes: Partial<Zqc['grupos'][0]> & Partial<Pick<Zqc, 'zonas'>>): Zqc => ({
  grupos: [{ paredes: partes.paredes ?? [], pisos: partes.pisos ?? [], triggers: partes.triggers ?? [] }],
  zonas: partes.zonas ?? [],
  rutas: [],
})

/** A guard with a chain of bare bones. Route points in metres, each with its node word. */
export function guardiaPrueba(ruta: { p: [number, number]; cmd?: number }[], opts: Opciones = {}): Guardia {
  const o = new Group()
  let padre: Object3D = o
  for (let n = 0; n < HUESOS; n++) {
    const h = new Object3D()
    h.name = `hueso_${n}`
    h.position.y = n === 0 ? 0.9 : 0.1
    padre.add(h)
    padre = h
  }
  const nodos: NodoRuta[] = ruta.map(({ p, cmd = 0 }) => ({ p: mm(p[0], 0, p[1]), cmd }))
  return crearGuardia({
    o,
    an: animador(o, animsPrueba),
    pts: nodos.map(n => new Vector3(...n.p).multiplyScalar(MM)),
    puntosCmd: nodos.map(n => n.cmd),
    nombre: 1,
    opts,
  })
}

export function juegoPrueba(hz: Zqc | null, guardias: Guardia[], mas: Partial<ContextoJuego> = {}): Juego {
  return new Juego({
    mundo: new Group(),
    rig: new Object3D(),
    guardias,
    hz,
    items: [],
    anims: animsPrueba,
    comandante: {},
    enPantalla: () => true,
    vuelo: () => false,
    ...mas,
  })
}

/** Runs steps as the page does, rules and then animations, until `cada` says stop. */
export function correr(juego: Juego, pasos: number, cada?: (n: number) => boolean): number {
  for (let n = 1; n <= pasos; n++) {
    juego.cuadro()
    for (const g of juego.ctx.guardias) g.an.mx.update(1 / 30)
    if (cada?.(n)) return n
  }
  return pasos
}
