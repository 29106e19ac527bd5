// A campaign on the page: how one begins, what it counts, and the menus through which it is saved and loaded.
import { numeros } from '../../comun/leer'
import { mensajeDe, registrar, registrarError } from '../../comun/registro'
import { cargarCadenas } from '../../demo'
import { GameOver } from '../../gameover'
import { decir } from '../../idioma'
import type { Guardia, Juego } from '../../juego'
import { cargarTablas, LV, Partida } from '../../partida'
import { type Inicio, PartidaUI } from '../../partida_ui'
import type { Vocast } from '../../vocast'
import { leerImagen } from '../../vocast_zsl'
import { aviso, pantallaCarga, telon } from '../avisos'
import { preguntarVR } from '../casco/listas'
import { enVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { OPCIONES } from '../menu_lateral'
import { alCambiarModo, menuAbierto, pantalla, ponerModo } from '../modos'
import { cargarEscenario, dejarEscenario } from '../nivel/cargador'
import { leerIndice } from '../nivel/indice'
import { PASOS, ponerComponente } from '../orden'
import { registrarEnPagina } from '../registro_pagina'
import { correrDemos } from './demo'
import { guion } from './guion_vivo'
import { alModo } from './juego'

const ui = new PartidaUI({ sonido: { se: id => ganchos.seEn?.(id) } })
const fin = new GameOver()

/** As long as the curtain takes to close. */
const TELON = 400 // ms
/** Nobody reads a notice below a menu. */
const LEER = 3000 // ms
/** Two sentences that matter. */
const LEER_BIEN = 9000 // ms
/** Real seconds that one frame may bring to the game-over screen. */
const CUADRO_MAX = 0.2

/** The browser refuses the automatic record: the player is told once, as soon as he can read it. */
let noGuarda: 'callado' | 'dicho' | null = null

const opciones = {
  registro: (texto: string) => registrar('partida', texto),
  alNoGuardar() {
    noGuarda ??= 'callado'
  },
}

function decirQueNoGuarda(): void {
  if (noGuarda !== 'callado' || pantalla() !== 'juego' || enVR() || !enJuegoReal()) return
  noGuarda = 'dicho'
  const frase = {
    en: 'This browser has no room for your progress. Menu, “Save game”, EXPORT: that keeps it as a file.',
    es: 'Este navegador no tiene lugar para tu avance. Menú, «Guardar partida», EXPORTAR: así queda en un archivo.',
  }
  aviso(decir(frase), LEER_BIEN, () => {
    noGuarda = 'callado'
  })
}

/** Without one of its own the radio saves by itself. */
let radio: Vocast | null = null

/** The radio's save page shows the session's slots; whoever builds the radio calls this once. */
export function ponerRadio(v: Vocast): void {
  radio = v
  PartidaUI.engancharVocast(v, { ui, partida: () => E.partida, usar: () => !enVR() })
  E.partida?.conectar({ vocast: v })
}

// ---------------------------------------------------------------- beginning and ending

/** Rows of the side menu that only a session has, or only play without one. */
function rotular(): void {
  const mostrar = (id: string, si: boolean) => {
    const b = document.getElementById(id)
    if (b) b.hidden = !si
  }
  mostrar('opt-guardar', E.partida !== null)
  mostrar('jugar-reiniciar', E.partida === null && !E.cendral?.activo)
  document.body.classList.toggle('con-partida', E.partida !== null)
}

export function soltarPartida(): void {
  E.partida?.desconectar()
  E.partida = null
  rotular()
}

/** Goes on in this campaign, whatever was played before. */
async function jugar(p: Partida): Promise<void> {
  // A room may have taken his things from the player: the campaign remembers what he carries.
  if (E.cendral?.activo) E.cendral.cerrar()
  E.cambiando = true
  if (E.nivel) {
    telon(1)
    await new Promise(si => setTimeout(si, TELON))
  } else if (E.modo !== 'galeria') {
    // Museum and catalogue aren't to be seen round the campaign's first scene.
    await dejarEscenario()
    ponerModo('galeria')
  }
  const prologo = p._pend?.tipo === 'nueva' ? (await cargarCadenas())?.partida_nueva.pasos : null
  if (prologo?.length) {
    pantallaCarga.ocultar()
    await correrDemos(prologo)
  }
  // Not before the old stage stands still: its script would write into the new memories.
  const carga = cargarEscenario(p.st, p.entradaDeVars)
  soltarPartida()
  E.partida = p.conectar({ guion, inventario: E.inventario, vocast: radio })
  rotular()
  await carga
}

/** False when there is no such campaign; the player reads why. */
async function seguirCon(i: Inicio): Promise<boolean> {
  try {
    const p =
      i.accion === 'nueva'
        ? await Partida.nueva(i.dificultad, opciones)
        : await Partida.desdeDatos(i.datos, opciones).completar()
    void jugar(p)
    return true
  } catch (e) {
    registrarError('partida', mensajeDe(e))
    // A pack may hold stages and no campaign.
    const st = i.accion === 'nueva' && (await leerIndice()).escenarios.find(e => e.jugable)?.id
    if (st) {
      soltarPartida()
      void cargarEscenario(st)
      return true
    }
    const motivo = mensajeDe(e)
    const texto = decir({ en: `Could not begin: ${motivo}`, es: `No se pudo empezar: ${motivo}` })
    if (!(await preguntarVR(texto, [{ texto: 'VOLVER', en: 'BACK', volver: true }]))) {
      aviso(texto, LEER)
      await new Promise(si => setTimeout(si, LEER))
    }
    return false
  }
}

/**
 * A campaign that begins in the middle: in this stage, with bytes of its script's two memories set beforehand, and as if
 * its script had asked for the load with `m` and `p`.
 */
export async function empezarEn({
  st,
  g,
  l,
  m,
  p: lugar,
}: Readonly<Record<string, unknown>>): Promise<boolean> {
  if (typeof st !== 'string') return false
  const p = await Partida.nueva(undefined, opciones)
  const bytes = leerImagen({ g, l })
  for (const [i, b] of bytes.g ?? []) p.vars.g[i] = b
  for (const [i, b] of bytes.l ?? []) p.vars.l[i] = b
  p.st = st
  p._pend = { tipo: 'carga', st, opts: { m: numeros(m), ...(Array.isArray(lugar) && { p: numeros(lugar) }) } }
  void jugar(p)
  return true
}

const plegar = () => {
  if (menuAbierto()) ganchos.alternarMenu?.()
}

/** PLAY, until something is played; false when the player goes back. Who has played before finds that selected. */
export async function menuInicio(): Promise<boolean> {
  const cursor = Partida.listar().some(r => r.datos) ? 2 : 0
  for (;;) {
    const i = await ui.inicio({ cursor })
    if (!i) return false
    if (await seguirCon(i)) return true
  }
}

// ---------------------------------------------------------------- stages

/** Kills count once for each guard. */
function contarMuertes(juego: Juego): void {
  const morir = juego.morir.bind(juego)
  juego.morir = (g: Guardia) => {
    const antes = g.accion
    morir(g)
    if (antes !== 'muerto' && g.accion === 'muerto') E.partida?.sumar(LV.EnemyKillCount)
  }
}

ponerComponente('partida', {
  construir(): void {
    if (!E.partida) return
    E.partida.aplicarInventario(E.inventario)
    if (E.juego) contarMuertes(E.juego)
  },
  empezar: rotular,
})

/** He goes on after his death: from the save point, and behind the black that is there already. */
async function continuar(): Promise<void> {
  const p = E.partida
  if (!p) {
    await ganchos.reempezar?.()
    return
  }
  E.cambiando = true
  const { st, entrada } = p.continuar()
  await cargarEscenario(st, entrada)
}

/** Asks the dead player whether he goes on. */
export function preguntarFin(): void {
  fin.iniciar({
    alSeguir: () => void continuar(),
    alSalir() {
      E.vocast?.pararVozJuego()
      ganchos.irAlTitulo?.()
    },
  })
}

// ---------------------------------------------------------------- once, when the page starts

export function conectarPartida(): void {
  void cargarTablas()
  registrarEnPagina('partida', () => E.partida)
  alCambiarModo.push(rotular)
  E.partidaUI = ui
  E.gameOver = fin
  fin.se = id => ganchos.seEn?.(id)
  PASOS.siempre.menusPartida = (_dt, dtReal) => ui.cuadro(dtReal)
  PASOS.siempre.gameOver = (_dt, dtReal) => fin.dibujar(Math.min(dtReal, CUADRO_MAX))
  PASOS.partida = dt => {
    E.partida?.tick(dt)
    if (dt > 0) decirQueNoGuarda()
  }
  // Whoever closes the page keeps his play time, and doesn't see the stage's opening once more. On the way to a stage
  // the campaign stands between two save points.
  addEventListener('pagehide', () => {
    if (!E.cargaNivel) E.partida?.alCerrarPagina()
  })
  alModo.push(m => {
    if (m === 1) E.partida?.sumar(LV.EnemyWatchCount)
  })

  // The session asks the script itself. What it doesn't know, such as a thing that the script made later, is the
  // script's alone.
  const { alTomarItem } = ganchos
  ganchos.alTomarItem = a => {
    if (!E.partida?.alTomarItem(a)) alTomarItem?.(a)
  }

  // Who picks a stage from the list plays it by itself.
  document.getElementById('esc-sel')?.addEventListener('change', soltarPartida, true)

  OPCIONES.push(
    {
      id: 'opt-nueva',
      rotulo: () => decir({ en: 'New game', es: 'Partida nueva' }),
      async alPulsar() {
        const dificultad = await ui.nivel(undefined, { muyFacil: false, nueva: true })
        if (dificultad === null) return
        plegar()
        await seguirCon({ accion: 'nueva', dificultad, respuestas: {} })
      },
    },
    {
      id: 'opt-cargar',
      rotulo: () => decir({ en: 'Load game', es: 'Cargar partida' }),
      async alPulsar() {
        const c = await ui.cargar()
        if (!c) return
        plegar()
        await seguirCon({ accion: 'cargar', ...c })
      },
    },
    {
      id: 'opt-guardar',
      rotulo: () => decir({ en: 'Save game', es: 'Guardar partida' }),
      alPulsar: () => void (E.partida && ui.guardar(E.partida)),
    },
  )
}
