// Squads: gives them the page's models, maps and weapons, and brings them in with the stage and with its script.
import { HUESO } from '../../comun/huesos'
import type { Actor } from '../../comun/tipos_nivel'
import type { Brillo } from '../../cuerpo'
import { IT } from '../../inventario'
import {
  type ContextoZako,
  crearZako,
  esZako,
  mensajeZako,
  PIEZAS,
  TIPOS_COMANDANTE,
  Zako,
  Zakos,
  zakosAlEntrar,
  zakosDe,
} from '../../zako'
import { mundo } from '../escena_base'
import { E } from '../estado'
import { FILAS } from '../nivel/actores'
import { zqc } from '../nivel/cargador'
import { mallaDeParedes, mallaDePisos, recalcular } from '../nivel/colisiones'
import { mapaVisible } from '../nivel/mapas_exclusivos'
import { teñir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { ponerComponente } from '../orden'
import { registrarEnPagina } from '../registro_pagina'
import { llevarBrillos } from './cuerpo'
import { CADENA, guion } from './guion_vivo'
import { alCambiarSeccion, torre } from './torres'

/** The lamp below a rifle's barrel, as the hand holds it: place in mm, colour, size in mm. */
const LAMPARA: Brillo = [0, -400, 60, 255, 232, 190, 220]

/**
 * Null while no stage is loaded, which makes callers skip their work. Floors, walls and stage are
 * read from `E` at this moment and stay as they were in the object given out; the functions look
 * at `E`, the script or the tower again on each call.
 */
function contexto(): ContextoZako | null {
  const { nivel } = E
  if (!nivel) return null
  return {
    nivel,
    mundo,
    cargar,
    teñir,
    zqc,
    correrProc: proc => void guion.correrProc(proc),
    // Only numbers pass. An unset or non-numeric variable gives null, so a stored 0 stays distinct
    // from nothing.
    variable: nombre => {
      const v = guion.vars.get(nombre)
      return typeof v === 'number' ? v : null
    },
    torre: () => torre.torvane,
    // The answer says whether there are weapons, not whether a blast was shown: it is true even
    // where they have no `explosion` method.
    explosion: p => {
      E.armas?.explosion?.(p)
      return E.armas !== null
    },
    termicas: () => E.inventario?.item === IT.THERMG,
    luzArma(o) {
      const mano = o.getObjectByName(HUESO.mano)
      if (mano) llevarBrillos(o, mano, [LAMPARA])
    },
    mapaVisible,
    pisos: E.zakoPisos,
    paredes: E.colParedes,
    recalcular,
    mallaDePisos,
    mallaDeParedes,
  }
}

async function crear(a: Actor): Promise<boolean> {
  const { juego } = E
  const ctx = contexto()
  // Those of the record come in when the rules are there.
  if (!juego || !ctx) return true
  if (PIEZAS.has(a.tipo)) return Zakos.de(juego, ctx).agregarPieza(a)
  const z = crearZako(a, juego, ctx)
  // A `Zako` counts as made once its loading has ended with something other than null; any other
  // result is judged at once.
  return z instanceof Zako ? (await z.cargando) !== null : z !== null
}

ponerComponente('zako', {
  async entrar({ vigente }): Promise<void> {
    const ctx = contexto()
    if (E.juego && ctx) await vigente(zakosAlEntrar(E.juego, ctx))
  },
  soltar(): void {
    zakosDe(E.juego)?.destruir()
  },
})

/**
 * To be run once: a second run would add another row to `FILAS` and wrap `destruirActor` again.
 */
export function conectarZako(): void {
  registrarEnPagina('zako', () => zakosDe(E.juego))
  FILAS.push({ tipos: a => esZako(a) || PIEZAS.has(a.tipo), crear })
  CADENA.tropas = (destino, v, info) => {
    if (info.entrada && !info.reenviado) return false
    return mensajeZako(E.juego, destino, v)
  }
  alCambiarSeccion.push(cambio => zakosDe(E.juego)?.cambioSeccion(cambio))
  guion.op.tiposComandante = TIPOS_COMANDANTE
  // The script doesn't wait for him to load, and the outcome is dropped.
  guion.op.comandante = a => void crear(a)
  // Taken before it is replaced, so that the new handler can pass each actor on, soldier or not.
  const { destruirActor } = guion.op
  guion.op.destruirActor = a => {
    // Also one who is still on his way.
    zakosDe(E.juego)
      ?.soldados.find(z => z.actor === a)
      ?.destruir()
    destruirActor?.(a)
  }
}
