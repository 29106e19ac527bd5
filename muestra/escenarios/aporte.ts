// A stage is a folder, and what it holds is a list of contributions in its `index.ts`: first its ground, then
// one file a feature. To add a feature, write `muestra/escenarios/<stage>/<feature>.ts` and put its name at
// the end of that list; nothing else changes. A contribution brings, all in one object:
//
// - `mundo`: shapes, lamps, actors, guards, trap boxes, through the words of `Escenario`, and of `utileria` and
//   `mecanismos` beside it. The list's order counts only where shapes overlap: the later one wins.
// - `guion`: its piece of the story, through the words of `Libreto`. Every piece may name every actor and zone
//   of the stage, whoever placed it.
// - `objetos`: models of its own, drawn by program. An actor shows one with `modelo: 'actores/<name>.glb'`.
// - `archivos`: any other file for the pack, such as a radio call or a scene. `enCadaIdioma` writes one that
//   carries texts, in English and in Spanish.
//
// Flags are found by name, so a saved game keeps them whatever is added or moved later. `l.bandera('abierto')`
// is the contribution's own; `'corriente.paradas'` belongs to another one of the same stage, and
// `'bombas.corriente.paradas'` to one of another stage. Don't rename them lightly.
//
// Names that tests or several features need stand in the stage's `nombres.ts`; what only one file uses stays in
// that file. Names of actors are unique in the stage, those of trap boxes have at most 12 letters.
//
// What a stage asks for and nobody has, be it a kind of actor, a model, an effect, a voice or a scene, stops the build
// with the line that asked: see `muestra/revisar`.
import type { Historia } from '../guion/libreto'
import { type Construido, Escenario, type OpcionesEscenario } from '../mundo/escenario'
import type { Malla } from '../mundo/malla'
import type { Paquete } from '../paquete'

export interface Aporte {
  /** Unique in the stage: flags are filed under it. */
  nombre: string
  mundo?: (e: Escenario) => void
  guion?: Historia
  /** Models by their file name, in metres about their origin. */
  objetos?: Record<string, (m: Malla) => void>
  archivos?: (p: Paquete) => void
}

export interface Etapa {
  construir(): Construido
  aportes: readonly Aporte[]
}

/**
 * By stage, what its shape was made of, and what came out. Who builds again in the same process loads only what has
 * changed: as long as these are the same functions, nothing about its shape has.
 */
const hechas = new Map<string, { de: readonly unknown[]; construido: Construido }>()

export function etapa(id: string, op: OpcionesEscenario, aportes: readonly Aporte[]): Etapa {
  return {
    aportes,
    construir() {
      const de = [JSON.stringify(op), op.pieza, ...aportes.map(a => a.mundo)]
      const antes = hechas.get(id)
      if (antes?.de.length === de.length && antes.de.every((x, i) => x === de[i])) return antes.construido
      const e = new Escenario(id, op)
      for (const a of aportes) a.mundo?.(e)
      const construido = e.construir()
      hechas.set(id, { de, construido })
      return construido
    },
  }
}

/** What somebody reads, in both languages of the game. */
export interface Texto {
  en: string
  es: string
}

/** Writes a file that carries texts once a language, each where the engine looks for it. */
export function enCadaIdioma(
  p: Paquete,
  ruta: string,
  hacer: (decir: (t: Texto) => string) => unknown,
): void {
  p.json(
    ruta,
    hacer(t => t.en),
  )
  p.json(
    `idiomas/es/${ruta}`,
    hacer(t => t.es),
  )
}
