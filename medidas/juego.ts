// Cost of one step of the game rules with 5, 20 and 60 guards in a large stage: 1,500 walls, 120 zones.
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

/** Mean of a step in ms. In the alert every guard hunts the player. */
function medirPaso(cuantos: number, alerta: boolean): number {
  const guardias = Array.from({ length: cuantos }, (_, i) => {
    const x = (i % COLUMNAS) * LADO + 3
    const z = (Math.floor(i / COLUMNAS) % FILAS) * LADO + 3
    return guardiaPrueba([{ p: [x, z] }, { p: [(x + 17) % 55, z] }, { p: [x, (z + 13) % 45] }])
  })
  const juego = juegoPrueba(escenario(), guardias)
  juego.ctx.rig.position.set(32, 0, 27)
  const pasos = (n: number) => {
    for (let i = 0; i < n; i++) {
      if (alerta) juego.alertaExterna(255)
      juego.cuadro()
    }
  }
  pasos(300)
  const t = performance.now()
  pasos(PASOS)
  return (performance.now() - t) / PASOS
}

export async function medir(): Promise<Record<string, number | string>> {
  const r: Record<string, number | string> = {}
  // Once for the compiler.
  medirPaso(20, true)
  for (const n of [5, 20, 60]) {
    r[`ronda, ${n} guardias (ms)`] = Number(medirPaso(n, false).toFixed(4))
    r[`alerta, ${n} guardias (ms)`] = Number(medirPaso(n, true).toFixed(4))
  }
  return r
}
