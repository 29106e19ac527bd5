// Scripted characters: gives them what they ask of the page beside what encounters get, and makes them when a stage
// or its script asks for one.
import { strcode } from '../../comun/hash'
import type { Actor, ValoresMensaje } from '../../comun/tipos_nivel'
import { H } from '../../guion_vivo'
import {
  type ContextoPersonajes,
  crearIdria,
  destruirIdria,
  engancharGuion,
  esIdria,
  MOV_DOLL,
  olvidarPendientes,
  personajesDe,
  Sistema,
} from '../../personajes'
import { R } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { estatico, FILAS } from '../nivel/actores'
import { type Carga, ganchosCarga } from '../nivel/cargador'
import { recalcular } from '../nivel/colisiones'
import { leerIndice } from '../nivel/indice'
import { ponerComponente } from '../orden'
import { registrarEnPagina } from '../registro_pagina'
import { contexto as deExtras } from './actores_extra'
import { guion, mensajesGuion } from './guion_vivo'

/** The bars are a screen effect of the script under this name, and stay until they are taken away. */
const CINE = { nombre: strcode('personajes'), ticks: 30000 } as const

/** Past the interpreter, where characters are asked first: they have heard it already. */
const mensaje = (destino: number, v: ValoresMensaje): boolean =>
  mensajesGuion(destino, v, { trampa: false, entrada: false, origen: { tipo: 'actor' } })

/** The dolls that can walk. */
const munecos = leerIndice().then(i => {
  for (const id of i.munecos) MOV_DOLL.add(id)
})

const propio: ContextoPersonajes = {
  proc: (pid, args) => void guion.correrProc(pid, args),
  mensaje,
  estadoOrvek: () => guion.orvek?.estado ?? 0,
  cine(si) {
    if (!si) mensaje(CINE.nombre, [H.CINE_FIN])
    else
      void guion.op.efecto?.({
        ...{ tipo: 'CINEMA', nombre: CINE.nombre, p: [0, 0, 0], d: [0, 0, 0], k: -1, guion: true },
        opts: { t: [CINE.ticks] },
      })
  },
  lienzo: () => R.domElement,
  mirada: deExtras.mirada,
  ponerMirada: deExtras.ponerMirada,
}

/** Completes with false when there is nobody in the end. */
async function crear(a: Actor): Promise<boolean> {
  const p = E.jefes && crearIdria(a, E.jefes.ctx)
  return p !== null && (await p.cargando) !== null
}

ponerComponente('personajes', {
  async construir({ nivel, actores, vigente }: Carga): Promise<void> {
    await vigente(munecos)
    if (!E.jefes) return
    Object.assign(E.jefes.ctx, propio, { nivel })
    const suyos = ganchosCarga.filtrar(nivel.id, actores).filter(a => !(a.t && a.t > 0) && esIdria(a))
    await vigente(Promise.all(suyos.map(crear)))
    // The models that stood for them are gone.
    if (suyos.length) recalcular()
  },
  soltar: olvidarPendientes,
})

export function conectarPersonajes(): void {
  registrarEnPagina('personajes', () => personajesDe(E.juego))
  // The entry of the first stage may speak to characters already.
  engancharGuion(guion, () => Sistema.actual)
  ganchos.crearIdria = a => (esIdria(a) ? crear(a) : null)
  // While a stage is built, a model stands for each of them: it stays where a character can't start.
  FILAS.unshift({ tipos: esIdria, crear: a => (E.cargaNivel ? estatico(a).then(() => true) : crear(a)) })
  const { destruirActor } = guion.op
  guion.op.destruirActor = a => {
    destruirIdria(a)
    destruirActor?.(a)
  }
}
