// The pack's own list of stages: what they are called, which can be played, whose maps replace one another.
import { idEscenario, leerArchivo } from './leer_nivel'

export interface Escenario {
  id: string
  nombre: string
  jugable: boolean
  /** Its maps replace one another, and its script makes every actor. */
  exclusivos: boolean
}

export interface Indice {
  escenarios: Escenario[]
  /** Beginnings of the ids of rooms that have no script. */
  sinGuion: string[]
}

let leido: Promise<Indice> | null = null

export function leerIndice(): Promise<Indice> {
  leido ??= leerArchivo('niveles/indice.json').then(v => {
    const datos = v && typeof v === 'object' ? (v as { escenarios?: unknown; sin_guion?: unknown }) : {}
    const lista = Array.isArray(datos.escenarios) ? (datos.escenarios as unknown[]) : []
    return {
      escenarios: lista.flatMap(e => {
        const r = e && typeof e === 'object' ? (e as Record<string, unknown>) : {}
        const id = idEscenario(r.id)
        if (!id) return []
        return [
          {
            id,
            nombre: typeof r.nombre === 'string' ? r.nombre : id,
            jugable: r.jugable !== false,
            exclusivos: r.exclusivos === true,
          },
        ]
      }),
      sinGuion: Array.isArray(datos.sin_guion) ? datos.sin_guion.filter(p => typeof p === 'string') : [],
    }
  })
  return leido
}
