// What the pack says of the room: its menus, its voices, and which scene a menu's line means.
import { esRegistro, listaDe, numero, registro, texto } from '../comun/leer'

export interface Nodo {
  tipo: string
  texto: string
  /** In English, where that differs. */
  en: string
  hijos: Nodo[]
  dmo: string
  /** For whoever starts the stage, as it came. */
  crudo: Readonly<Record<string, unknown>>
}

export interface Datos {
  raiz: Nodo[]
  sonido: { nombre: string; id: number }[]
}

export interface Escena {
  id: string
  st: string
}

const nodo = (v: unknown): Nodo | null =>
  esRegistro(v)
    ? {
        tipo: texto(v.tipo),
        texto: texto(v.texto),
        en: texto(v.en, texto(v.texto)),
        hijos: listaDe(v.hijos, nodo),
        dmo: texto(v.dmo).toLowerCase(),
        crudo: v,
      }
    : null

export function leerDatos(v: unknown): Datos {
  const { raiz, sonido } = registro(v)
  return {
    raiz: listaDe(raiz, nodo),
    sonido: listaDe(sonido, par => {
      const [nombre, id] = Array.isArray(par) ? par : []
      return typeof nombre === 'string' ? { nombre, id: numero(id) } : null
    }),
  }
}

/** By the name of the scene's file, in small letters. A later one of the same name counts. */
export function leerEscenas(v: unknown): Map<string, Escena> {
  const mapa = new Map<string, Escena>()
  for (const d of listaDe(registro(v).demos, x => (esRegistro(x) ? x : null))) {
    const [primero] = Array.isArray(d.stages) ? d.stages : []
    const escena = { id: String(d.id ?? ''), st: texto(d.contexto) || texto(primero) }
    for (const n of listaDe(d.dmo, x => (typeof x === 'string' ? x : null))) mapa.set(n.toLowerCase(), escena)
  }
  return mapa
}
