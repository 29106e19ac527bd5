// Where the player arrives in a stage, and the wait until a floor carries him.

import { Vector3 } from 'three'
import { ALT_ORVEK } from '../../comun/posturas'
import { registrarError } from '../../comun/registro'
import type { Entrada, Nivel, Punto3 } from '../../comun/tipos_nivel'
import { ANG, MM } from '../../comun/unidades'
import { ducto } from '../../ducto'
import { rig } from '../escena_base'
import { E } from '../estado'
import { ALTO_CONTROL, moverControl, pisoBajo, ubicarControl } from '../jugador/control'
import { ponerComponente } from '../orden'
import { FILAS } from './actores'
import type { Carga } from './cargador'

const ESPERA_PISO = 1500 // ms
const CAIDA = 80 // m

/** The entry's place, else the player actor's, else the origin. */
function lugar(nivel: Nivel, entrada: Entrada): { p: Punto3; rot: number } {
  const actor = nivel.actores.find(a => a.tipo === 'ORVEK')
  const p = entrada.p?.some(v => v !== 0) ? entrada.p : (actor?.p ?? [0, ALT_ORVEK[0], 0])
  return { p, rot: entrada.rot ?? actor?.d[1] ?? 0 }
}

const punto = new Vector3()
const centro = new Vector3()

/** A start with nothing below it: the player begins on the nearest floor. Without one there is no stage. */
function salirDelVacio(nivel: Nivel): void {
  const archivo = `niveles/${nivel.id}/nivel.json`
  const p = rig.position
  // A long fall onto a floor is one that the data may want.
  if (pisoBajo(p.x, p.y + 0.5, p.z, CAIDA) !== null) return
  let mejor: Vector3 | null = null
  for (const { puntos } of E.hz?.grupos.flatMap(g => g.pisos) ?? []) {
    centro.set(0, 0, 0)
    for (const [x, y, z] of puntos) centro.add(punto.set(x, y, z).multiplyScalar(MM / puntos.length))
    if (!mejor || centro.distanceToSquared(p) < mejor.distanceToSquared(p)) mejor = centro.clone()
  }
  const lugar = p.toArray().map(v => v.toFixed(1))
  const dicho = `${archivo}: no floor under the start at ${lugar.join(', ')} m`
  if (!mejor) throw new Error(`${dicho}, nor anywhere else`)
  registrarError('carga', dicho)
  moverControl(mejor.x, mejor.y + ALTO_CONTROL[0], mejor.z)
  E.inicio.copy(p)
}

// Those that the script makes later, too.
FILAS.push(
  { tipos: ['INTRUDECAM'], crear: a => ducto.camaraIntrusa(a) },
  {
    tipos: ['ASIOTOKUN'],
    crear(a) {
      E.asioto = a
    },
  },
)

ponerComponente('llegada', {
  construir({ nivel, entrada, actores }: Carga): void {
    ducto.cargar(E.trampasZqc)
    ducto.cargarCamaras(actores)
    E.asioto = actores.find(a => a.tipo === 'ASIOTOKUN') ?? null
    const postura = entrada.postura ?? 0
    E.agachado = postura >= 1
    // In a duct he lies.
    E.reptando = postura >= 2
    const { p, rot } = lugar(nivel, entrada)
    ubicarControl({ x: p[0] * MM, y: p[1] * MM, z: p[2] * MM }, rot * ANG + Math.PI)
    E.inicio.copy(rig.position)
  },
  /** Floors that a script still has to make may come a moment later. */
  async entrar({ nivel, vigente }: Carga): Promise<void> {
    const limite = performance.now() + ESPERA_PISO
    const { x, y, z } = rig.position
    while (pisoBajo(x, y + 0.5, z, 4) === null) {
      if (performance.now() > limite) {
        salirDelVacio(nivel)
        return
      }
      await vigente(new Promise(si => setTimeout(si, 50)))
    }
  },
})
