// The stages of the sample game, and how they get into the pack.

import type { Construido, Escenario } from '../mundo/escenario'
import type { Paquete } from '../paquete'
import { bombas } from './bombas'
import { mudanza } from './mudanza'
import { prueba } from './prueba'
import { salina } from './salina'

export interface Ficha {
  /** Title as the player reads it. */
  nombre: string
  /** In the stage list of players; the others are for tests. */
  jugable: boolean
  hacer: () => Escenario | Construido
  /** Its maps replace one another. */
  exclusivos?: boolean
}

export const ESCENARIOS = {
  salina: { nombre: 'The salt works', jugable: true, hacer: salina },
  bombas: { nombre: 'The pump house', jugable: true, hacer: bombas },
  prueba: { nombre: 'Test yard', jugable: false, hacer: prueba },
  mudanza: { nombre: 'Test rooms in one place', jugable: false, hacer: mudanza, exclusivos: true },
} satisfies Record<string, Ficha>

export type IdEscenario = keyof typeof ESCENARIOS

const hechos = new Map<IdEscenario, Construido>()

/** The finished records of a stage; built once. */
export function escenario(id: IdEscenario): Construido {
  let c = hechos.get(id)
  if (!c) {
    const hecho: Escenario | Construido = ESCENARIOS[id].hacer()
    c = 'construir' in hecho ? hecho.construir() : hecho
    hechos.set(id, c)
  }
  return c
}

export function escribirEscenarios(paquete: Paquete): void {
  for (const id of Object.keys(ESCENARIOS) as IdEscenario[]) {
    const c = escenario(id)
    const carpeta = `niveles/${id}`
    paquete.json(`${carpeta}/nivel.json`, c.nivel)
    for (const [nombre, zqc] of Object.entries(c.suelos ?? { suelo: c.zqc }))
      paquete.json(`${carpeta}/${nombre}.json`, zqc)
    paquete.json(`${carpeta}/camaras.json`, c.camaras)
    paquete.json(`${carpeta}/puertas.json`, { puertas: c.puertas })
    const caras: Record<string, { primitivas: number; dobles: number[] }> = {}
    for (const m of c.modelos) {
      paquete.escribir(m.ruta, m.datos)
      caras[m.ruta.slice(m.ruta.lastIndexOf('/') + 1, -4)] = { primitivas: m.primitivas, dobles: m.dobles }
    }
    paquete.json(`${carpeta}/caras.json`, caras)
  }
  paquete.json('niveles/indice.json', {
    escenarios: Object.entries<Ficha>(ESCENARIOS).map(([id, f]) => ({
      id,
      nombre: f.nombre,
      jugable: f.jugable,
      exclusivos: f.exclusivos ?? false,
    })),
    sin_guion: ['vr'],
  })
}
