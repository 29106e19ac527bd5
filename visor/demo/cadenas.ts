// Chains: scenes that play one after the other, with radio calls between them. The pack's chain file says which
// ones belong to an entry, an exit, the title and a new game.
import { entero, esNumero, lista, listaDe, mapaDe, nombreSeguro, numero, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Cadenas, PasoCadena } from './datos'
import type { Demo } from './demo'

// ---------------------------------------------------------------- the file

/** A step that names neither a scene nor a call is left out. */
export function leerPaso(v: unknown): PasoCadena | null {
  const p = registro(v)
  const [frecuencia, llamada, modo] = lista(p.radio_c)
  const paso: PasoCadena = { st: nombreSeguro(p.st), t: numero(p.t, 0, 0), pasada: entero(p.pasada, 0) }
  if (esNumero(p.demo)) paso.demo = p.demo
  if (esNumero(p.radio)) paso.radio = p.radio
  if (esNumero(frecuencia)) paso.radio_c = [frecuencia, entero(llamada, 0), entero(modo, 0)]
  return paso.demo === undefined && paso.radio === undefined ? null : paso
}

const cadena = (v: unknown) => ({ pasos: listaDe(registro(v).pasos, leerPaso) })

export function leerCadenas(v: unknown): Cadenas {
  const c = registro(v)
  return {
    entrada_cadena: mapaDe(c.entrada_cadena, e => ({
      ...cadena(e),
      destino: nombreSeguro(registro(e).destino),
    })),
    apertura: cadena(c.apertura),
    partida_nueva: cadena(c.partida_nueva),
    salidas: mapaDe(c.salidas, s =>
      listaDe(s, x => {
        const { zona, via } = registro(x)
        const por = nombreSeguro(via)
        return esNumero(zona) && por ? { zona, via: por, ...cadena(x) } : null
      }),
    ),
  }
}

let leidas: Promise<Cadenas | null> | null = null

/** The pack's chains, read once for the page; null without them. */
export function cargarCadenas(base = 'assets/'): Promise<Cadenas | null> {
  leidas ??= traer(`${base}demos/cadenas.json`)
  return leidas
}

async function traer(url: string): Promise<Cadenas | null> {
  try {
    const r = await fetch(url)
    return r.ok ? leerCadenas(await r.json()) : null
  } catch (e) {
    registrarError('demo', `${url}: ${mensajeDe(e)}`)
    return null
  }
}

// ---------------------------------------------------------------- playing

export interface OpcionesPasos {
  /** The stage is the one that the host has loaded: its scenes are drawn there. */
  enEscena?(st: string | undefined): boolean
  /** Plays a call and completes when it is over; without it calls are passed over. */
  alRadio?(frecuencia: number, paso: PasoCadena): Promise<unknown> | undefined
  /** Before each scene. */
  alPaso?(paso: PasoCadena): void
}

/** Plays the steps in order; a cut ends one scene only. Answers how many were cut. */
export async function reproducirPasos(
  demo: Demo,
  pasos: Iterable<PasoCadena>,
  op: OpcionesPasos = {},
): Promise<{ salteadas: number }> {
  let salteadas = 0
  demo._enCadena = true
  try {
    for (const paso of pasos) {
      const { st, demo: sector, radio } = paso
      try {
        if (typeof radio === 'number') {
          await op.alRadio?.(radio, paso)
          continue
        }
        if (sector === undefined) continue
        op.alPaso?.(paso)
        const aqui = op.enEscena?.(st) ?? false
        const fin = await demo.jugar(
          sector,
          aqui ? { contexto: null, mapas: false } : { contexto: st, mapas: true },
        )
        if (fin.salteada) salteadas++
      } catch (e) {
        // The others play.
        console.warn('demo', sector ?? radio, mensajeDe(e))
      }
    }
  } finally {
    demo._enCadena = false
    demo.destruir()
  }
  return { salteadas }
}
