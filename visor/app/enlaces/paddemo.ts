// What the script plays over the running game: recorded pads, the way out of a scene, life refills, videos, credits
// and a look around. Its actors are started here; each ends in its own procedure.

import { PAD } from '../../comun/equipo'
import { strcode } from '../../comun/hash'
import type { Actor } from '../../comun/tipos_nivel'
import { camaraEscena, Despertar, EscenaPendiente, LifeUp, Movie } from '../../paddemo'
import { telon } from '../avisos'
import { enVR } from '../escena_base'
import { actualizarPadDemo, cortarPadDemo, demoCancel, finPadDemo, padDemo } from '../escenas/pad_grabado'
import { actualizarVistaCine } from '../escenas/vista_cine'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { FILAS } from '../nivel/actores'
import { PASOS, ponerComponente } from '../orden'
import { enPausa } from '../pausa'
import { registrarEnPagina } from '../registro_pagina'
import { cine, guion } from './guion_vivo'

const lifeUp = new LifeUp()
/** Scenes that a pack names and the engine doesn't play, with their length in frames. */
const DURACIONES: Readonly<Record<string, number>> = {}
const pendientes = new EscenaPendiente(DURACIONES)
const despertar = new Despertar(() => guion)
export const movie = new Movie({}, { guion: () => guion, vocast: () => E.vocast })

const vozSuelta = () => !!E.vocast?.vozJuego
const fin = (a: Actor, letra: string) => () => void guion.eventoActor(a, letra)

/** The page's curtain. */
export const negro = (si: boolean): void => telon(si ? 1 : 0)

/** How each type starts; false where the record lacks what it needs. */
const ACTORES: Record<string, (a: Actor, st: string) => boolean> = {
  PADDEMO: (a, st) =>
    padDemo.iniciar(a, {
      st,
      vozLista: vozSuelta,
      alTerminar: arg => {
        E.padGuion.suelto = false
        finPadDemo(a, arg)
      },
    }),
  PADCONTROL: (a, st) =>
    padDemo.iniciarControl(a, {
      st,
      alTerminar: () => {
        finPadDemo()
        guion.eventoActor(a, 'p')
      },
    }),
  DEMOCANCEL: a =>
    demoCancel.iniciar(a, {
      cancelar: () => guion.cancelarVoz(),
      fundido: cuadros => void cine.efecto({ tipo: 'FADEIO', nombre: FUNDIDO, opts: { s: [cuadros] } }),
      vozSonando: vozSuelta,
      alTerminar: fin(a, 'p'),
    }),
  LIFEUP: a => {
    const { inventario } = E
    if (!inventario) return false
    return lifeUp.iniciar(a, {
      vida: () => inventario.getVida(),
      setVida: v => inventario.setVida(v),
      max: () => inventario.vidaMax,
      setMax: v => {
        const vida = inventario.getVida()
        inventario.vidaMax = v
        inventario.setVida(vida)
      },
      se: id => ganchos.seEn?.(id),
      alTerminar: () => {
        guion.eventoActor(a, 'e')
        E.padGuion.suelto = false
      },
    })
  },
  WAKE: a => despertar.iniciar(a),
  ...Object.fromEntries(
    ['MOVIE', 'ED_TELOP', 'ENDINGROLL'].map(t => [
      t,
      (a: Actor) => movie.iniciar(a, { negro, alTerminar: fin(a, 'p') }),
    ]),
  ),
  ...Object.fromEntries(
    Object.keys(DURACIONES).map(t => [t, (a: Actor) => pendientes.iniciar(a, { alTerminar: fin(a, 'p') })]),
  ),
}
const FUNDIDO = strcode('democancel')

const mirarAlrededor = () => camaraEscena(despertar)

const cortar = () => {
  cortarPadDemo()
  demoCancel.cortar()
  lifeUp.cortar()
  movie.cortar()
  pendientes.cortar()
}

const BOTONES = [
  ['KeyC', PAD.CRU],
  ['KeyG', PAD.CIR],
  ['Enter', PAD.START],
] as const

function botones(): number {
  let n = E.botonesCineVR
  for (const [tecla, bit] of BOTONES) if (E.teclas[tecla]) n |= bit
  return n
}

export function conectarPadDemo(): void {
  E.padDemo = padDemo
  E.movie = movie
  registrarEnPagina('movie', () => movie)
  registrarEnPagina('padDemo', () => padDemo)
  registrarEnPagina('demoCancel', () => demoCancel)
  FILAS.push({
    tipos: a => Object.hasOwn(ACTORES, a.tipo),
    crear: a => ACTORES[a.tipo]?.(a, E.nivel?.id ?? '') ?? false,
  })
  const { reinicio } = guion.op
  guion.op.reinicio = () => {
    cortar()
    reinicio?.()
  }
  Object.assign(PASOS.actores, {
    demoCancel: (dt: number) => demoCancel.actualizar(dt, botones()),
    lifeUp: (dt: number) => lifeUp.actualizar(dt),
    // An open radio doesn't stop it.
    movie: (_: number, dtReal: number) => {
      movie.actualizar(enPausa() ? 0 : dtReal)
      E.congela = movie.congela
    },
    escenaPendiente: (dt: number) => pendientes.actualizar(dt),
    vistaCine: actualizarVistaCine,
    padDemo: (dt: number) => {
      const { activo } = padDemo
      actualizarPadDemo(dt)
      // Under bars that stay there is no frame of his own view in between.
      if (activo && !padDemo.activo) actualizarVistaCine()
    },
    despertar: (dt: number) => {
      despertar.actualizar(dt)
      if (despertar.activo) E.camaraActor = mirarAlrededor
      else if (E.camaraActor === mirarAlrededor) E.camaraActor = null
    },
  })
  // In another window it waits for whoever watches it, as the game does.
  document.addEventListener('visibilitychange', () => {
    if (document.hidden && !enVR()) movie.actualizar(0)
  })
  ponerComponente('padDemo', {
    soltar() {
      cortar()
      despertar.cortar()
      E.congela = false
    },
  })
}
