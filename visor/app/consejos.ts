// Tells a newcomer his keys, once: a few quiet notices in the first calm seconds of his first stage.
import { guardar, leerSi } from '../comun/preferencias'
import { aviso } from './avisos'
import { enVR } from './escena_base'
import { E, enJuegoReal } from './estado'
import { aparato, nombreDe } from './jugador/aparato'
import { leerIndice } from './nivel/indice'
import { PASOS } from './orden'
import { menuGuion } from './pantalla'

const PREFERENCIA = 'hw_consejos'
/** Seconds: before the first one, from one to the next, and how long each stays. */
const TIEMPO = { espera: 1, cada: 6.5, dura: 5.5 } as const

/** Each fits on one line of a small window. */
function consejos(): string[] {
  const n = nombreDe
  const golpe = `${n('circulo')} junto a una pared: alguien viene a ver`
  const a = aparato()
  if (a === 'mando') return ['Palanca izquierda: moverse · derecha: mirar', `${n('cruz')}: agacharse`, golpe]
  if (a === 'tactil') return ['Palanca: moverse · arrastrar el dedo: mirar', `${n('cruz')}: agacharse`, golpe]
  const mover = ['adelante', 'izquierda', 'atras', 'derecha'].map(n).join(' ')
  return [
    `${mover}: moverse · clic: mirar con el mouse`,
    `${n('cruz')}: agacharse · ${n('caminar')}: despacio`,
    golpe,
    `${n('vista')}: cambiar la vista · ${n('start')}: menú`,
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
    const calma =
      enJuegoReal() && !enVR() && E.juego?.modo === 0 && !E.juego.muerto && !E.cargaNivel && !menuGuion.cine()
    if (!calma || !jugables.includes(E.nivel?.id ?? '')) return
    falta -= dt
    if (falta > 0) return
    const todos = consejos()
    if (dicho < todos.length) aviso(todos[dicho++], TIEMPO.dura * 1000)
    falta = dicho < todos.length ? TIEMPO.cada : Infinity
    if (falta === Infinity) guardar(PREFERENCIA, '0')
  }
}
