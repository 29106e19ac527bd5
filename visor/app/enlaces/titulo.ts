// The title on the page: what it offers, what the page does with a choice, and the one way back to it from play.
import { CODIGO } from '../../comun/codigos_sonido'
import { decir } from '../../idioma'
import { Partida, RANURA_AUTO } from '../../partida'
import { sonido } from '../../sonido'
import { type Desde, ENTRADAS, type EntradaMenu, Titulo } from '../../titulo'
import { pantallaCarga, telon } from '../avisos'
import { enVR, R } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { OPCIONES } from '../menu_lateral'
import { ponerModo } from '../modos'
import { dejarEscenario } from '../nivel/cargador'
import { leerIndice } from '../nivel/indice'
import { adelantarEscenario } from '../nivel/precarga'
import { PASOS } from '../orden'
import { fotos } from './fotos'
import { aplicarOpciones } from './opciones'
import { menuInicio, soltarPartida } from './partida'

/**
 * What the page does with each entry; an entry without a row isn't offered. Answers true when play has begun, and
 * false when the player comes back to the title.
 */
export const alElegir: Record<string, (() => Promise<boolean>) | undefined> = {
  jugar: menuInicio,
}

/** Entries that need something of the pack: whether it is there. */
export const OFRECE: Record<string, (() => Promise<boolean>) | undefined> = {}

async function ofrecidas(): Promise<EntradaMenu[]> {
  const hay = await Promise.all(
    ENTRADAS.map(async e => e.dentro || (!!alElegir[e.id] && ((await OFRECE[e.id]?.()) ?? true))),
  )
  return ENTRADAS.filter((_, i) => hay[i])
}

/** As long as the curtain takes to close. */
const TELON = 400 // ms
/** The title's own files come first. */
const LEE_DESPUES = 2000 // ms

/**
 * The one way out of a mode: session, rooms, stage and sound first, and only then the mode, in which the rules would go
 * on. `negro`: the stage wasn't to be seen, and doesn't come into view now.
 */
export async function dejarDeJugar(negro = E.juego?.muerto ?? false): Promise<void> {
  // First of all: what a room has taken from the player is his again before anything of him is kept.
  if (E.cendral?.activo) E.cendral.cerrar()
  E.cambiando = true
  telon(1, negro)
  if (!negro) await new Promise(si => setTimeout(si, TELON))
  // What he has reached stays, as when he closes the page.
  if (!E.cargaNivel) E.partida?.alCerrarPagina()
  soltarPartida()
  await dejarEscenario()
  sonido.codigo(CODIGO.para)
  sonido.callar()
  ponerModo('galeria')
  // Nothing of it shines through the menus that follow.
  PASOS.pantalla.hud?.(0, 0)
  if (!enVR()) R.clear()
}

/** Shows the title until something is played. */
export async function mostrarTitulo(desde: Desde = 'logos', cursor?: string): Promise<void> {
  const t = E.titulo
  if (!t) return
  ponerModo('galeria')
  setTimeout(() => void adelantar(), LEE_DESPUES)
  for (;;) {
    pantallaCarga.ocultar()
    const e = await t.mostrar({ desde, ...(cursor ? { cursor } : {}) })
    // Somebody else shows it now.
    if (!e && t.visible) return
    if (e) aplicarOpciones(e.opciones)
    // A pack without a title can be played all the same.
    if (await (e ? alElegir[e.entrada]?.() : menuInicio())) return
    desde = 'menu'
    cursor = e?.entrada
  }
}

/** The title's entry for each mode that one can choose. */
export const ENTRADA_DE: Readonly<Record<string, string | undefined>> = {
  escenarios: 'escenarios',
  museo: 'museo',
  catalogo: 'objetos',
}
/** Where the title's wheel stands for somebody who comes back to it: a campaign was begun at the top. */
const entradaDeAhora = () => (E.partida ? undefined : E.cendral?.activo ? 'vr' : ENTRADA_DE[E.modo])

/** Opens an entry of the title without the title, which comes when there is nothing to open. */
export async function abrirEntrada(entrada: string): Promise<void> {
  ponerModo('galeria')
  pantallaCarga.ocultar()
  if (!(await alElegir[entrada]?.())) await mostrarTitulo('menu', entrada)
}

let cambios = 0

/** From whatever runs to an entry of the title, else to the title itself. The last one that is asked for counts. */
export async function cambiarModo(entrada?: string): Promise<void> {
  const mio = ++cambios
  const cursor = entradaDeAhora()
  await dejarDeJugar()
  if (mio !== cambios) return
  await (entrada ? abrirEntrada(entrada) : mostrarTitulo('menu', cursor))
}

/** What will most likely be played, while the player looks at the title. */
async function adelantar(): Promise<void> {
  const primero = async () => (await leerIndice()).escenarios.find(e => e.jugable)?.id
  const st = Partida.leerRanura(RANURA_AUTO)?.punto.st ?? (await primero())
  if (st && !E.nivel && !E.cargaNivel) await adelantarEscenario(st)
}

/** After all who add a row to `alElegir`. */
export function conectarTitulo(): void {
  const t = new Titulo({ sonido, entradas: ofrecidas })
  t.fotosAlbum = () => fotos
  E.titulo = t
  ganchos.irAlTitulo = () => void cambiarModo()
  OPCIONES.push({
    id: 'opt-titulo',
    rotulo: () => decir({ en: 'Back to the title', es: 'Volver al título' }),
    alPulsar() {
      ganchos.alternarMenu?.()
      ganchos.irAlTitulo?.()
    },
  })
}
