// The catalogue of missions as a tree: pages, groups, missions. Which of them are open depends on what was cleared.
import { entero, esRegistro, lista, listaDe, mapaDe, registro, rutaSegura, texto } from '../comun/leer'

export interface Mision {
  clave: string
  grupo: string
  jugable: boolean
  /** Ticks; 0 for none. */
  limite: number
  titulo: string[]
  texto: string[]
  sub: string
}

export interface Catalogo {
  misiones: Mision[]
  /** What must be cleared before a mission opens; null: everything is open. */
  menu: ReadonlyMap<string, string[]> | null
  voces: ReadonlyMap<string, string>
  paginas: { texto: string; grupos: { clave: string; texto: string }[] }[]
}

export interface Nodo {
  texto: string
  hijos: Nodo[]
  /** Missions below, and those of them that can be played now. */
  n: number
  jugables: number
  abierta: boolean
  superada: boolean
  mision: Mision | null
  /** The row that opens all, and the one that leads back. */
  que: 'rama' | 'mision' | 'todo' | 'volver'
}

const cadenas = (v: unknown) => listaDe(v, x => (typeof x === 'string' ? x : null))

const mision = (v: unknown): Mision | null => {
  const m = registro(v)
  if (typeof m.clave !== 'string' || !/^[\w-]{1,64}$/.test(m.clave)) return null
  return {
    clave: m.clave,
    grupo: texto(m.grupo),
    jugable: m.jugable === true,
    limite: entero(m.limite, 0, 0),
    titulo: cadenas(m.titulo),
    texto: cadenas(m.texto),
    sub: texto(m.sub),
  }
}

export function leerCatalogo(v: unknown): Catalogo | null {
  if (!esRegistro(v)) return null
  return {
    misiones: listaDe(v.misiones, mision),
    menu: esRegistro(v.menu) ? mapaDe(v.menu, x => cadenas(x)) : null,
    voces: mapaDe(v.voces, x => rutaSegura(x)),
    paginas: lista(v.paginas).map(p => ({
      texto: texto(registro(p).texto),
      grupos: lista(registro(p).grupos).map(g => {
        const { clave, texto: t } = registro(g)
        return { clave: texto(clave), texto: texto(t) }
      }),
    })),
  }
}

/** Every label and line: without quotes, and with single blanks. */
export const limpio = (s: string): string => s.replace(/["']/g, '').replace(/\s+/g, ' ').trim()

const nodo = (que: Nodo['que'], t: string, hijos: Nodo[] = []): Nodo => ({
  que,
  texto: t,
  hijos,
  n: hijos.reduce((n, h) => n + (h.mision ? 1 : h.n), 0),
  jugables: 0,
  abierta: true,
  superada: false,
  mision: null,
})

/** The panel beside the list has room for the title's second line. */
const hoja = (m: Mision): Nodo => ({ ...nodo('mision', limpio(m.titulo[0] ?? '') || m.clave), mision: m })

/** Without pages of its own a catalogue has one for each group, in the order of the missions. */
export function construirArbol({ misiones, paginas }: Catalogo): Nodo {
  const de = (grupo: string) => misiones.filter(m => m.grupo === grupo).map(hoja)
  const ramas = paginas.length
    ? paginas.map(p =>
        nodo(
          'rama',
          p.texto,
          // A page of one group needs no step of its own for it.
          p.grupos.length === 1
            ? de(p.grupos[0]?.clave ?? '')
            : p.grupos.map(g => nodo('rama', g.texto, de(g.clave))).filter(g => g.n > 0),
        ),
      )
    : [...new Set(misiones.map(m => m.grupo))].map(g => nodo('rama', g, de(g)))
  return nodo('rama', '', [...ramas.filter(r => r.n > 0), nodo('todo', ''), nodo('volver', 'EXIT')])
}

export interface Progreso {
  /** Missions that can be chosen. */
  abiertas: ReadonlySet<string>
  superadas: ReadonlySet<string>
  /** Cleared ones that the catalogue still has, and how many it has. */
  cuenta: number
  total: number
}

export function progresoDe({ misiones, menu }: Catalogo, hechas: readonly string[]): Progreso {
  const superadas = new Set(hechas)
  const abiertas = misiones.filter(m => (menu?.get(m.clave) ?? []).every(k => superadas.has(k)))
  // Nobody ever clears a photo session.
  const cuentan = misiones.filter(m => m.grupo !== 'photo')
  return {
    abiertas: new Set(abiertas.map(m => m.clave)),
    superadas,
    cuenta: cuentan.filter(m => superadas.has(m.clave)).length,
    total: cuentan.length,
  }
}
