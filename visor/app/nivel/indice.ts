// The pack's own list of stages: what they are called, which can be played, whose maps replace one another.

import { leerArchivo } from '../../comun/archivo'
import { esNumero, lista, listaDe, nombreSeguro, registro, texto } from '../../comun/leer'
import { idioma } from '../../idioma'

export interface Escenario {
  id: string
  /** In the player's language. */
  readonly nombre: string
  jugable: boolean
  /** Its maps replace one another, and its script makes every actor. */
  exclusivos: boolean
}

export interface Indice {
  escenarios: Escenario[]
  /** Beginnings of the ids of rooms that have no script. */
  sinGuion: string[]
  /** Ids of the motion archives with which route dolls walk. */
  munecos: string[]
  /** No stage: a load of it ends the game. */
  final: string | undefined
  /** What the title shows while nobody plays: a stage, and the number of its recorded pad. */
  paseo: { st: string; grabacion: number } | null
}

/** The menu has a line for each: no game has more, and a page with a hundred thousand would stand still. */
const MAXIMO = 2000

let leido: Promise<Indice> | null = null

function escenario(v: unknown): Escenario | null {
  const e = registro(v)
  const id = nombreSeguro(e.id)
  if (!id) return null
  return {
    id,
    get nombre() {
      return idioma.lugar(id) ?? texto(e.nombre, id)
    },
    jugable: e.jugable !== false,
    exclusivos: e.exclusivos === true,
  }
}

function paseo(v: unknown): Indice['paseo'] {
  const { st, grabacion } = registro(v)
  const id = nombreSeguro(st)
  return id && esNumero(grabacion) ? { st: id, grabacion } : null
}

export function leerIndice(): Promise<Indice> {
  leido ??= leerArchivo('niveles/indice.json').then(v => {
    const datos = registro(v)
    return {
      escenarios: listaDe(lista(datos.escenarios).slice(0, MAXIMO), escenario),
      sinGuion: lista(datos.sin_guion).filter(p => typeof p === 'string'),
      munecos: lista(datos.munecos).filter(id => typeof id === 'string'),
      final: nombreSeguro(datos.final),
      paseo: paseo(datos.paseo),
    }
  })
  return leido
}
