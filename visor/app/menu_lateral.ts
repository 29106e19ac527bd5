// The options of the side menu: what each button says and does.
import { GUARDADA } from '../comun/guardadas'
import { conSiNo, decir, traducirPagina } from '../idioma'
import { aviso } from './avisos'
import { E, modoDebug } from './estado'
import { ganchos } from './ganchos'
import { alCambiarModo } from './modos'
import { cargarEscenario } from './nivel/cargador'
import { alternarLuz, rotularLuz, rotuloLuz } from './nivel/materiales'
import { continuar } from './salidas'

const el = (id: string) => document.getElementById(id)

const SIGILO = {
  si: { en: 'Stealth rules: on', es: 'Reglas de sigilo: sí' },
  no: { en: 'Stealth rules: off', es: 'Reglas de sigilo: no' },
}

export interface OpcionMenu {
  id: string
  rotulo(): string
  alPulsar(): void
}

/** Rows of the menu; other rooms and components add their own before `conectarMenu` runs. */
export const OPCIONES: OpcionMenu[] = [
  {
    id: 'opt-luz',
    rotulo: rotuloLuz,
    alPulsar: alternarLuz,
  },
  {
    id: 'opt-debug',
    rotulo: () => conSiNo({ en: 'Debug mode', es: 'Modo debug' }, modoDebug()),
    alPulsar: () => GUARDADA.debug.guardar(!modoDebug()),
  },
  {
    id: 'jugar-reiniciar',
    rotulo: () => decir({ en: 'Restart the stage', es: 'Empezar de nuevo el escenario' }),
    alPulsar: () => {
      // It would pause the new beginning.
      ganchos.alternarMenu?.()
      void continuar()
    },
  },
]

export function rotularMenu(): void {
  for (const o of OPCIONES) {
    const b = el(o.id)
    if (b) b.textContent = o.rotulo()
  }
  traducirPagina()
}

/** Stages that the pack lists, for the selector. */
interface EscenarioListado {
  id: string
  nombre: string
}

let escenarios: readonly EscenarioListado[] = []
/** The stage that was played last: outside stages the selector shows none, so that any can be picked. */
let ultimo = ''

const selector = (): HTMLSelectElement | null => {
  const sel = el('esc-sel')
  return sel instanceof HTMLSelectElement ? sel : null
}

/** Keeps the stages whose name fits, and the one that is played. */
export function filtrarSelector(cumple: (nombre: string) => boolean): void {
  const sel = selector()
  if (!sel) return
  const { value } = sel
  const quedan = escenarios.filter(e => e.id === value || cumple(e.nombre))
  sel.replaceChildren(...quedan.map(e => new Option(e.nombre, e.id)))
  sel.value = value
}

export function llenarSelector(todos: readonly EscenarioListado[]): void {
  escenarios = todos
  filtrarSelector(() => true)
  const sel = selector()
  if (sel) sel.value = E.nivel?.id ?? ''
}

/** Stages that can be chosen. */
export const listados = (): readonly EscenarioListado[] => escenarios

/** As if the player had picked it there; what he searches the list for no longer hides it. */
export function elegirEscenario(id: string): void {
  const sel = selector()
  if (!sel) return
  filtrarSelector(() => true)
  sel.value = id
  sel.dispatchEvent(new Event('change'))
}

/** The stage that is played, or was played last. */
export const escenarioElegido = (): string | undefined => selector()?.value || ultimo || undefined

alCambiarModo.push(() => {
  const sel = selector()
  if (!sel || E.modo === 'escenarios') return
  ultimo = sel.value || ultimo
  sel.value = ''
})

export function conectarMenu(): void {
  ganchos.alternarLuz = alternarLuz
  for (const o of OPCIONES) {
    const b = el(o.id)
    if (!b) continue
    b.hidden = false
    b.addEventListener('click', () => {
      o.alPulsar()
      rotularMenu()
    })
  }
  rotularMenu()
  rotularLuz()

  const sel = selector()
  sel?.addEventListener('change', () => void cargarEscenario(sel.value, {}))
  const casilla = (id: string, fn: (si: boolean) => void) => {
    const c = el(id)
    c?.addEventListener('change', () => {
      if (c instanceof HTMLInputElement) fn(c.checked)
    })
  }
  casilla('modo-sigilo', si => {
    if (E.juego) E.juego.activo = si
    aviso(decir(si ? SIGILO.si : SIGILO.no))
  })
  casilla('modo-guardias', si => {
    E.guardiasMueven = si
  })
}
