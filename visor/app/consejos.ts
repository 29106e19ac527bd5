// Tells a newcomer his keys, once: a few quiet notices in the first calm seconds of his first stage.
import { guardar, leerSi } from '../comun/preferencias'
import { decir, type Frase } from '../idioma'
import { aviso, hayAviso } from './avisos'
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
function consejos(): Frase[] {
  const n = nombreDe
  const golpe = {
    en: `${n('circulo')} at a wall: knock, to lure a guard`,
    es: `${n('circulo')} en una pared: golpear atrae a un guardia`,
  }
  const agacharse = { en: `${n('cruz')}: crouch`, es: `${n('cruz')}: agacharse` }
  const a = aparato()
  if (a === 'mando') {
    const palancas = {
      en: 'Left stick: move · right stick: look',
      es: 'Palanca izquierda: moverse · derecha: mirar',
    }
    return [palancas, agacharse, golpe]
  }
  if (a === 'tactil') {
    const dedos = {
      en: 'Stick: move · drag a finger: look',
      es: 'Palanca: moverse · arrastrar el dedo: mirar',
    }
    return [dedos, agacharse, golpe]
  }
  const mover = ['adelante', 'izquierda', 'atras', 'derecha'].map(n).join(' ')
  return [
    { en: `${mover}: move · click: look with the mouse`, es: `${mover}: moverse · clic: mirar con el mouse` },
    {
      en: `${n('cruz')}: crouch · ${n('caminar')}: walk slowly`,
      es: `${n('cruz')}: agacharse · ${n('caminar')}: despacio`,
    },
    golpe,
    {
      en: `${n('vista')}: change the view · ${n('start')}: menu`,
      es: `${n('vista')}: cambiar la vista · ${n('start')}: menú`,
    },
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
      // Whoever watches a recording presses nothing.
      !E.padDemo?.activo &&
      enJuegoReal() &&
      !enVR() &&
      E.juego?.modo === 0 &&
      // In a fight other things matter.
      !E.jefes?.lista.some(j => j.pelea) &&
      !E.juego.muerto &&
      !E.cargaNivel &&
      !menuGuion.cine()
    if (!calma || !jugables.includes(E.nivel?.id ?? '')) return
    falta -= dt
    if (falta > 0 || hayAviso()) return
    const todos = consejos()
    if (dicho < todos.length) aviso(decir(todos[dicho++]), TIEMPO.dura * 1000)
    falta = dicho < todos.length ? TIEMPO.cada : Infinity
    if (falta === Infinity) guardar(PREFERENCIA, '0')
  }
}
