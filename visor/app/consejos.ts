// Tells a newcomer his keys, once: a few quiet notices in the first calm seconds of his first stage, one when he comes
// near somebody whom he could grab, and one when somebody faces him.
import { guardar, leerSi } from '../comun/preferencias'
import { MM } from '../comun/unidades'
import { aparato, nombreDe, quest } from '../controles'
import { decir, type Frase } from '../idioma'
import { ABAJO } from '../juego'
import { aviso, hayAviso } from './avisos'
import { enVR, rig } from './escena_base'
import { E, enJuegoReal, miraGrabacion, type Vista } from './estado'
import { pantalla } from './modos'
import { leerIndice } from './nivel/indice'
import { PASOS } from './orden'
import { sinDisplay } from './pantalla'

const PREFERENCIA_AGARRE = 'hw_consejo_agarre'
const PREFERENCIA_GOLPES = 'hw_consejo_golpes'
/** Seconds: before the first one, from one to the next, and how long each stays. */
const TIEMPO = { espera: 1, cada: 6.5, dura: 5.5 } as const
/** So near to a guard he has a moment left to read how it's done, m. */
const CERCA = 5
/** So near to one who sees him he'd rather hit than run, m. */
const CARA_A_CARA = 4

/** How he looks round: from above only through his own eyes. Others use a stick, a finger, the mouse. */
function mirar(vista: Vista): Frase {
  const n = nombreDe('triangulo')
  if (vista === 'arriba')
    return { en: `hold ${n}: look through his eyes`, es: `mantener ${n}: mirar con sus ojos` }
  const a = aparato()
  if (a === 'mando') return { en: 'right stick: look', es: 'palanca derecha: mirar' }
  if (a === 'tactil') return { en: 'drag a finger: look', es: 'arrastrar el dedo: mirar' }
  if (a === 'casco')
    return quest.zurdo
      ? { en: 'left stick: turn', es: 'palanca izquierda: girar' }
      : { en: 'right stick: turn', es: 'palanca derecha: girar' }
  return { en: 'click: look with the mouse', es: 'clic: mirar con el mouse' }
}

/** What moves him. */
function mueve(): Frase {
  const a = aparato()
  if (a === 'casco' && quest.zurdo) return { en: 'Right stick', es: 'Palanca derecha' }
  if (a === 'mando' || a === 'casco') return { en: 'Left stick', es: 'Palanca izquierda' }
  if (a === 'tactil') return { en: 'Stick', es: 'Palanca' }
  const teclas = ['adelante', 'izquierda', 'atras', 'derecha'].map(nombreDe).join(' ')
  return { en: teclas, es: teclas }
}

function moverse(): Frase {
  const { en, es } = mueve()
  return { en: `${en}: move`, es: `${es}: moverse` }
}

/** How he lies down: whoever crouches does it by moving, in the headset by the same button. */
function tenderse(): Frase {
  const n = nombreDe('cruz')
  if (aparato() === 'casco') return { en: `${n} twice`, es: `${n} dos veces` }
  return { en: `${n}, then move`, es: `${n} y moverse` }
}

const PALABRAS: Readonly<Record<string, (() => Frase) | undefined>> = { mover: mueve, tenderse }

/** The phrase in the words of the player's device: {cruz} becomes the name of what does that, {mover} of what moves him. */
export const conTeclas = (f: Frase): string =>
  decir(f).replace(/\{(\w+)\}/g, (_, que: string) => {
    const palabra = PALABRAS[que]
    return palabra ? decir(palabra()) : nombreDe(que)
  })

const juntar = (a: Frase, b: Frase): Frase => ({ en: `${a.en} · ${b.en}`, es: `${a.es} · ${b.es}` })

/** Each fits on one line of a small window. */
function consejos(): Frase[] {
  const n = nombreDe
  const golpe = {
    en: `${n('circulo')} at a wall: knock, to lure a guard`,
    es: `${n('circulo')} en una pared: golpear atrae a un guardia`,
  }
  const agacharse = { en: `${n('cruz')}: crouch`, es: `${n('cruz')}: agacharse` }
  const primero = juntar(moverse(), mirar(E.vista))
  const menu = { en: `${n('start')}: menu`, es: `${n('start')}: menú` }
  if (aparato() === 'casco') return [primero, agacharse, golpe, menu]
  if (aparato() !== 'teclado') return [primero, agacharse, golpe]
  return [
    primero,
    juntar(agacharse, { en: `${n('caminar')}: walk slowly`, es: `${n('caminar')}: despacio` }),
    golpe,
    juntar({ en: `${n('vista')}: change the view`, es: `${n('vista')}: cambiar la vista` }, menu),
  ]
}

/** True in whatever posture it is read: who crouches can't grab. */
const agarre = (): Frase => ({
  en: `Stand behind him, unarmed: ${nombreDe('cuadrado')} again and again chokes him`,
  es: `De pie a su espalda, sin arma: ${nombreDe('cuadrado')} varias veces lo ahorca`,
})

/** In whatever rhythm: three very fast blows end in a kick, slower ones wear him out. */
const golpes = (): Frase => ({
  en: `Up close, ${nombreDe('circulo')} again and again knocks him down`,
  es: `De cerca, ${nombreDe('circulo')} varias veces lo tumba`,
})

/** Somebody who suspects nothing is near, on the same floor. */
const hayGuardiaCerca = (): boolean =>
  E.guardias.some(g => {
    const { x, y, z } = g.o.position
    const p = rig.position
    return !g.inactivo && g.vital > 0 && Math.abs(y - p.y) < 1 && Math.hypot(x - p.x, z - p.z) < CERCA
  })

/** Somebody near sees him, or is being hit. */
const loTieneEnfrente = (): boolean =>
  E.guardias.some(
    g =>
      !g.inactivo &&
      !ABAJO.has(g.accion) &&
      g.ovDis * MM < CARA_A_CARA &&
      (g.vision.b92 > 0 || !!E.juego?.ov.combo),
  )

/** He plays in a practice room, and not for a picture. */
const enSala = (): boolean => {
  const c = E.cendral
  return c?.estado === 'juego' && !c.demoActiva && !c.conCamara
}

/** The first hint, for places that have no others. */
export const comoMoverse = (): string => decir(consejos()[0])

/** What he knows of his keys doesn't help him with a headset's controllers. */
const serie = (clave: string) => ({
  clave,
  dicho: 0,
  falta: leerSi(clave, true) ? TIEMPO.espera : Infinity,
})

export function conectarConsejos(): void {
  let jugables: string[] = []
  void leerIndice().then(i => {
    jugables = i.escenarios.filter(e => e.jugable).map(e => e.id)
  })
  const enPagina = serie('hw_consejos')
  const enCasco = serie('hw_consejos_casco')
  let faltaAgarre = leerSi(PREFERENCIA_AGARRE, true)
  let faltanGolpes = leerSi(PREFERENCIA_GOLPES, true)
  PASOS.pantalla.consejos = dt => {
    const s = enVR() ? enCasco : enPagina
    if (s.falta === Infinity && !faltaAgarre && !faltanGolpes) return
    const juega =
      dt > 0 &&
      // Under anything else nobody would read it.
      pantalla() === 'juego' &&
      !miraGrabacion() &&
      enJuegoReal() &&
      // In a fight other things matter.
      !E.jefes?.lista.some(j => j.pelea) &&
      !E.juego?.muerto &&
      !sinDisplay()
    const sala = enSala()
    if (!juega || !(sala || jugables.includes(E.nivel?.id ?? ''))) return
    const sinArma = (E.inventario?.arma ?? -1) < 0
    // It can't wait for calm, nor until another one has been read.
    if (!sala && faltanGolpes && sinArma && !E.juego?.agarrado && loTieneEnfrente()) {
      faltanGolpes = false
      guardar(PREFERENCIA_GOLPES, '0')
      aviso(decir(golpes()), TIEMPO.dura * 1000, () => {
        faltanGolpes = true
        guardar(PREFERENCIA_GOLPES, '1')
      })
      return
    }
    if (E.juego?.modo !== 0) return
    s.falta -= dt
    if (hayAviso()) return
    if (!sala && faltaAgarre && sinArma && hayGuardiaCerca()) {
      faltaAgarre = false
      guardar(PREFERENCIA_AGARRE, '0')
      aviso(decir(agarre()), TIEMPO.dura * 1000, () => {
        faltaAgarre = true
        guardar(PREFERENCIA_AGARRE, '1')
      })
      s.falta = Math.max(s.falta, TIEMPO.cada)
      return
    }
    if (s.falta > 0) return
    const todos = consejos()
    const n = s.dicho++
    if (n < todos.length)
      aviso(decir(todos[n]), TIEMPO.dura * 1000, () => {
        s.dicho = n
        s.falta = TIEMPO.cada
        guardar(s.clave, '1')
      })
    s.falta = s.dicho < todos.length ? TIEMPO.cada : Infinity
    if (s.falta === Infinity) guardar(s.clave, '0')
  }
}
