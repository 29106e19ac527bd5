// The stages of the sample game, and how they get into the pack.
import { strcode } from '../../visor/comun/hash'
import type { Construido } from '../mundo/escenario'
import { escribirModelos } from '../mundo/modelos'
import { escribirObjeto } from '../mundo/objeto'
import type { Paquete } from '../paquete'
import type { Etapa } from './aporte'
import { bombas } from './bombas'
import { camino } from './camino'
import { cima } from './cima'
import { ENTRADAS } from './entradas'
import { mudanza } from './mudanza'
import { prueba } from './prueba'
import { salina } from './salina'
import { PASEO } from './salina/paseo'
import { torre } from './torre'
import { valle } from './valle'
import { FIN } from './valle/final'
import { vivero } from './vivero'

export interface Ficha {
  /** Title as the player reads it. */
  nombre: string
  /** In the stage list of players; the others are for tests. */
  jugable: boolean
  /**
   * Its construir() gives the records, its aportes the objects and files that are packed along
   * with them.
   */
  etapa: Etapa
  /** Its maps replace one another. */
  exclusivos?: boolean
}

/**
 * Each key is also the folder under niveles/ and the name exits lead to. satisfies checks the
 * entries yet keeps the exact keys, from which IdEscenario is made.
 */
export const ESCENARIOS = {
  salina: { nombre: 'The salt works', jugable: true, etapa: salina },
  bombas: { nombre: 'The pump house', jugable: true, etapa: bombas },
  vivero: { nombre: 'The glasshouse', jugable: true, etapa: vivero },
  torre: { nombre: 'The water tower', jugable: true, etapa: torre },
  cima: { nombre: "The foreman's hall", jugable: true, etapa: cima },
  camino: { nombre: 'The truck road', jugable: true, etapa: camino },
  prueba: { nombre: 'Test yard', jugable: false, etapa: prueba },
  mudanza: { nombre: 'Test rooms in one place', jugable: false, etapa: mudanza, exclusivos: true },
  valle: { nombre: 'The valley', jugable: false, etapa: valle },
} satisfies Record<string, Ficha>

export type IdEscenario = keyof typeof ESCENARIOS

const hechos = new Map<IdEscenario, Construido>()

/** The finished records of a stage; built once. */
export function escenario(id: IdEscenario): Construido {
  let c = hechos.get(id)
  if (!c) {
    c = ESCENARIOS[id].etapa.construir()
    // Stored only once building has succeeded, so a stage that throws is tried again at the next
    // call. Callers all get the same object.
    hechos.set(id, c)
  }
  return c
}

export function escribirEscenarios(paquete: Paquete): void {
  for (const id of Object.keys(ESCENARIOS) as IdEscenario[]) {
    const c = escenario(id)
    const carpeta = `niveles/${id}`
    paquete.json(`${carpeta}/nivel.json`, c.nivel)
    // A stage whose maps exclude each other brings a floor file for each, as mudanza does with
    // suelo_a and suelo_b, the paths its maps name. Others get a single suelo.json.
    for (const [nombre, zqc] of Object.entries(c.suelos ?? { suelo: c.zqc }))
      paquete.json(`${carpeta}/${nombre}.json`, zqc)
    // These land in the same folder as the stage's other records, so a name such as nivel or
    // camaras would clash.
    for (const [nombre, datos] of Object.entries(c.datos ?? {}))
      paquete.json(`${carpeta}/${nombre}.json`, datos)
    paquete.json(`${carpeta}/camaras.json`, c.camaras)
    // Stages missing from ENTRADAS, such as valle and mudanza, have undefined here.
    paquete.json(`${carpeta}/puertas.json`, { puertas: c.puertas, estado_entrada: ENTRADAS[id] })
    escribirModelos(paquete, carpeta, c)
    for (const a of ESCENARIOS[id].etapa.aportes) {
      for (const [nombre, dibujar] of Object.entries(a.objetos ?? {}))
        escribirObjeto(paquete, nombre, dibujar)
      if (a.archivos) paquete.incluir(a.archivos)
    }
  }
  // Comes last because munecos is gathered from the routes the pack has by now:
  // anim/doll_0a1f.json gives 0a1f. Dolls added later would be missing from the index.
  paquete.json('niveles/indice.json', {
    escenarios: Object.entries<Ficha>(ESCENARIOS).map(([id, f]) => ({
      id,
      nombre: f.nombre,
      jugable: f.jugable,
      exclusivos: f.exclusivos ?? false,
    })),
    sin_guion: ['vr'],
    final: FIN,
    paseo: { st: 'salina', grabacion: strcode(PASEO) },
    munecos: paquete.rutas.flatMap(r => /^anim\/doll_([0-9a-f]{4})\.json$/.exec(r)?.[1] ?? []),
  })
}
