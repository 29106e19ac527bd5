// Encounters: gives them the page's models, voices and sounds, makes them when a stage or its script asks for
// them, and shows what follows a won fight.

import { interruptores } from '../../comun/preferencias'
import type { Actor, Nivel } from '../../comun/tipos_nivel'
import {
  type ContextoJefes,
  crearJefe,
  crearJefesEntrada,
  esJefe,
  forzarJefes,
  type Jefe,
  Jefes,
  type Victoria,
} from '../../jefes'
import { aviso } from '../avisos'
import { AJ } from '../casco/ajustes'
import { enVR, mundo } from '../escena_base'
import { E, postura } from '../estado'
import { ganchos } from '../ganchos'
import { sujetar } from '../jugador/acciones'
import { ALTO_CONTROL, ubicarControl } from '../jugador/control'
import { FILAS } from '../nivel/actores'
import type { Carga } from '../nivel/cargador'
import { soltarTintes, teñir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import { registrarEnPagina } from '../registro_pagina'
import { irA } from '../salidas'
import { agregarAgua } from './agua'
import { correrDemos } from './demo'
import { guion } from './guion_vivo'

/** Full, as the effects of the stage are. */
const VOLUMEN = 0x3f
/** Steps until the picture is back after a fight. */
const VUELVE = 30
/** A hint stays this long, ms. */
const LEER = 5000

/** The fight is won, and the picture black: the scene that belongs to it, then the next stage or this one. */
async function vencer({ demos, siguiente }: Victoria): Promise<void> {
  const { nivel, jefes } = E
  if (!nivel || !jefes) return
  const [demo] = demos
  if (demo !== undefined) await correrDemos([{ st: nivel.id, demo }], { enEscena: st => st === nivel.id })
  if (E.jefes !== jefes) return
  if (siguiente) {
    await irA(siguiente, { desde: nivel.id })
    return
  }
  sujetar('jefe', false)
  jefes.efecto(VUELVE, t => {
    jefes.hud.negro = 1 - t / VUELVE
  })
}

const contexto = (): ContextoJefes => ({
  juego: E.juego ?? undefined,
  armas: E.armas,
  cargar,
  mundo,
  agua: agregarAgua,
  teñir,
  soltar: o => soltarTintes(new Set([o])),
  paredes: E.colParedes,
  se: (id, pos, modo) => ganchos.seEn?.(id, pos, VOLUMEN, modo ?? undefined),
  voces: E.vocast?.voces,
  vozSuelta: () => !!E.vocast?.vozJuego,
  musica: codigo => ganchos.codigoSonido?.(codigo),
  dificultad: () => E.partida?.dificultad ?? null,
  ubicar: (x, y, z, yaw) => ubicarControl({ x, y: y + ALTO_CONTROL[postura()], z }, yaw),
  congelar: (si, quien = 'jefe') => sujetar(quien, si),
  gameOver(motivo) {
    ganchos.gameOver?.(motivo)
    // He has lost, not died: he stands there.
    E.muerteOrvek = null
    sujetar('jefe', true)
  },
  alVencer: v => void vencer(v),
  // In the headset hands are slower than eyes.
  aguante: () => (enVR() ? AJ.cruce : 0),
  pista: texto => void (AJ.halvard && aviso(texto, LEER)),
  alProc: (a, letra) => E.cendral?.procActor(a, letra) || guion.eventoActor(a, letra),
  guion,
})

async function crear(a: Actor): Promise<boolean> {
  const x = E.jefes && crearJefe(a, E.jefes.ctx)
  return x !== null && (await x.cargando) !== null
}

/** Made at the stage's entry from its record. */
let deEntrada: Jefe[] = []

/** Nothing stands in the stage for these statements any more: whenever the script reaches one, it makes its actor. */
function dejarAlGuion({ actores }: Nivel): void {
  for (const a of actores) {
    if (!esJefe(a) || a._k === undefined) continue
    guion.presupuesto.delete(a._k)
    guion.presupuestoBase.delete(a._k)
  }
}

ponerComponente('jefes', {
  construir(): void {
    if (E.juego) E.jefes = Jefes.de(E.juego, contexto())
  },
  async entrar({ nivel, vigente }: Carga): Promise<void> {
    if (!E.jefes) return
    const hechos = crearJefesEntrada(nivel, E.jefes.ctx, guion)
    dejarAlGuion(nivel)
    deEntrada = await vigente(hechos)
  },
  soltar(): void {
    E.jefes?.destruir()
    E.jefes = null
    deEntrada = []
  },
})

ponerComponente('jefesForzados', {
  entrar({ nivel }: Carga): void {
    // Nobody waits: the script builds the fight while it is played.
    if (E.jefes && interruptores.has('jefes')) void forzarJefes(nivel, E.jefes.ctx)
  },
})

export function conectarJefes(): void {
  registrarEnPagina('jefes', () => E.jefes)
  PASOS.reglas.jefes = () => E.jefes?.suavizar()
  ganchos.cambioDeMano = () => E.jefes?.cambioDeMano()
  ganchos.crearJefe = a => (esJefe(a) ? crear(a) : null)
  // Those of the level record come in when its script has asked for them.
  FILAS.push({ tipos: esJefe, crear: a => E.cargaNivel !== null || crear(a) })
  const { destruirActor, reinicio } = guion.op
  guion.op.destruirActor = a => {
    if (esJefe(a)) for (const j of E.jefes?.lista ?? []) if (j.actor === a) j.destruir()
    destruirActor?.(a)
  }
  guion.op.reinicio = () => {
    for (const j of deEntrada.splice(0)) if (!j.__sinCrear) j.destruir()
    // Whoever held him may have gone with them.
    if (!E.juego?.muerto) E.sujetan.clear()
    reinicio?.()
  }
}
