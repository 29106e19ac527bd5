// Cost of one step of the game rules with 5, 20 and 60 guards in a large stage: 1,500 walls, 120 zones.
import type { Object3D } from 'three'
import { FPS } from '../visor/comun/unidades'
import { cuadriculaZonas, guardiaPrueba, juegoPrueba, pared, suelo, zqc } from '../visor/juego/maqueta'

const COLUMNAS = 12
const FILAS = 10
const LADO = 5
const PASOS = 3000

/** Rooms of short walls, with a gap in each side. */
function escenario() {
  const paredes = []
  for (let i = 0; paredes.length < 1500; i++) {
    const x = (i % COLUMNAS) * LADO
    const z = (Math.floor(i / COLUMNAS) % FILAS) * LADO
    const d = 0.2 * Math.floor(i / (COLUMNAS * FILAS))
    paredes.push(pared(x, z + d, x + 1.5, z + d), pared(x + d, z, x + d, z + 1.5, i % 3 ? 0 : 4))
  }
  const pisos = Array.from({ length: COLUMNAS * FILAS }, (_, i) => {
    const x = (i % COLUMNAS) * LADO
    const z = Math.floor(i / COLUMNAS) * LADO
    return suelo(x, z, x + LADO, z + LADO)
  })
  return zqc({ paredes, pisos, zonas: cuadriculaZonas(COLUMNAS, FILAS, LADO) })
}

/** The player runs in a wide loop through all rooms, 0.12 m a step. */
function correr({ position: p }: Object3D, n: number): void {
  const a = n * 0.006
  p.set(30 + 24 * Math.sin(a), 0, 25 + 19 * Math.sin(a * 0.7))
}

interface Medido {
  /** Mean of a step. */
  ms: number
  /** What a guard walks in a second. */
  metros: number
}

/** In the alert every guard hunts the player, who never stands still. */
function medirPaso(cuantos: number, alerta: boolean): Medido {
  const guardias = Array.from({ length: cuantos }, (_, i) => {
    const x = (i % COLUMNAS) * LADO + 3
    const z = (Math.floor(i / COLUMNAS) % FILAS) * LADO + 3
    return guardiaPrueba([{ p: [x, z] }, { p: [(x + 17) % 55, z] }, { p: [x, (z + 13) % 45] }])
  })
  const juego = juegoPrueba(escenario(), guardias)
  let metros = 0
  let paso = 0
  const antes = guardias.map(g => g.o.position.clone())
  const pasos = (n: number) => {
    for (let i = 0; i < n; i++) {
      correr(juego.ctx.rig, paso++)
      // He must live, or the hunt is over.
      juego.vida = 1
      if (alerta) juego.alertaExterna(255)
      juego.cuadro()
      guardias.forEach(({ o }, k) => {
        metros += o.position.distanceTo(antes[k])
        antes[k].copy(o.position)
      })
    }
  }
  pasos(300)
  metros = 0
  const t = performance.now()
  pasos(PASOS)
  return { ms: (performance.now() - t) / PASOS, metros: (metros / cuantos / PASOS) * FPS }
}

export async function medir(): Promise<Record<string, number | string>> {
  const r: Record<string, number | string> = {}
  // Once for the compiler.
  medirPaso(20, true)
  for (const n of [5, 20, 60]) {
    for (const [nombre, alerta] of [
      ['rounds', false],
      ['hunt', true],
    ] as const) {
      const { ms, metros } = medirPaso(n, alerta)
      r[`${nombre}, ${n} guards: a step (ms)`] = ms
      r[`${nombre}, ${n} guards: each walks (m/s)`] = metros
    }
  }
  return r
}
