// Tells a newcomer his keys, once: a few quiet notices in the first calm seconds of his first stage.
import { guardar, leerSi } from '../comun/preferencias'
import { mandoConectado, nombreAccionMando, nombreTecla, TACTIL, teclasDe } from '../controles'
import { aviso } from './avisos'
import { enVR } from './escena_base'
import { E, enJuegoReal } from './estado'
import { leerIndice } from './nivel/indice'
import { PASOS } from './orden'
import { menuGuion } from './pantalla'

const PREFERENCIA = 'hw_consejos'
/** Seconds: before the first one, from one to the next, and how long each stays. */
const TIEMPO = { espera: 1, cada: 6.5, dura: 5.5 } as const

const tecla = (id: string) => nombreTecla(teclasDe(id)[0])

/** Each fits on one line of a small window. */
function consejos(): string[] {
  const golpe = 'junto a una pared: alguien viene a ver'
  if (mandoConectado()) {
    const b = nombreAccionMando
    return [
      'Palanca izquierda: moverse · derecha: mirar',
      `${b('cruz')}: agacharse`,
      `${b('circulo')} ${golpe}`,
    ]
  }
  if (TACTIL) return ['Palanca: moverse · arrastrar el dedo: mirar', '✕: agacharse', `○ ${golpe}`]
  const mover = ['adelante', 'izquierda', 'atras', 'derecha'].map(tecla).join(' ')
  return [
    `${mover}: moverse · clic: mirar con el mouse`,
    `${tecla('cruz')}: agacharse · ${tecla('caminar')}: despacio`,
    `${tecla('circulo')} ${golpe}`,
    `${tecla('vista')}: cambiar la vista · ${tecla('start')}: menú`,
  ]
}

export function conectarConsejos(): void {
  if (!leerSi(PREFERENCIA, true)) return
  let jugables: string[] = []
  void leerIndice().then(i => {
    jugables = i.escenarios.filter(e => e.jugable).map(e => e.id)
  })
  let dicho = 0
  let falta: number = TIEMPO.espera
  PASOS.pantalla.consejos = dt => {
    const calma = enJuegoReal() && !enVR() && E.juego?.modo === 0 && !E.cargaNivel && !menuGuion.cine()
    if (!calma || !jugables.includes(E.nivel?.id ?? '')) return
    falta -= dt
    if (falta > 0) return
    const todos = consejos()
    if (dicho < todos.length) aviso(todos[dicho++], TIEMPO.dura * 1000)
    falta = dicho < todos.length ? TIEMPO.cada : Infinity
    if (falta === Infinity) guardar(PREFERENCIA, '0')
  }
}
