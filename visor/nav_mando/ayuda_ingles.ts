// The side menu's help for whoever reads English, line by line as the Spanish one.
import {
  botonQuestDe,
  mandoConectado,
  NOMBRE_TIPO,
  NOMBRE_TIPO_EN,
  nombreAccionMando,
  quest,
  rotuloTecla,
  TACTIL,
  tactil,
  teclasDe,
  tipoMando,
} from '../controles'
import type { OpcionesAyuda } from './ayuda'

/**
 * Same rule as in Spanish, but the key labels come from `rotuloTecla`; an action without keys
 * shows the dash.
 */
const teclas = (id: string) => teclasDe(id).map(rotuloTecla).join('/') || '—'
const tecla = (id: string) => rotuloTecla(teclasDe(id)[0])
/**
 * The second argument is the only difference from the Spanish helper; the dash replaces just null
 * or undefined, not an empty name.
 */
const boton = (accion: string) => botonQuestDe(accion, true) ?? '—'

function lineaCasco(escenarios: boolean): string {
  // The order is walking, then turning. For a left-handed player the pair becomes right and left,
  // and the sentence below needs no other change.
  const [mueve, gira] = quest.zurdo ? ['right', 'left'] : ['left', 'right']
  const giro = quest.giro === 'suave' ? 'turn smoothly' : `turn ${quest.angulo}°`
  // The separator is part of this piece, so without scenarios the line ends cleanly after the
  // headset menu.
  const disparo = escenarios ? ` · ${boton('cuadrado')} = fire / place a character` : ''
  return `VR (Quest): ${mueve} stick = walk · ${gira} stick = ${giro} · ${boton('start')} = headset menu${disparo}`
}

/**
 * Holds the same two settings as the Spanish text: side of the stick, and inversion of either
 * axis. A change to the touch buttons has to be written in both languages.
 */
function ayudaTactil(): string {
  const lado = tactil.zurdo ? 'right' : 'left'
  const invertido = tactil.invertirX || tactil.invertirY ? ' (inverted)' : ''
  return (
    `Stick (${lado}) = move · ○ punch / action · ✕ crouch / lie down · ` +
    '□ weapon (hold = burst; let go = throw the grenade) · △ hold = first person · ' +
    'ITEMS / ARMS: hold and choose (a tap leaves them open) · VOCAST · MENU · CAM · ' +
    `drag a finger = look${invertido}\n` +
    'Size, left hand, sensitivity: MENU > CONTROLS > PHONE'
  )
}

function lineasTeclado(): string[] {
  // Forward, left, back, right: with the keys W, A, S and D this order gives "W A S D".
  const mover = ['adelante', 'izquierda', 'atras', 'derecha'].map(tecla).join(' ')
  return [
    `Click = capture the mouse / FIRE (also ${teclas('cuadrado')}) · ${teclas('recargar')} = reload · ` +
      `${tecla('l2')}/${tecla('r2')} = items/weapons (hold) · ${tecla('l1')}/${tecla('r1')} = take out/put away · ` +
      `${mover} + mouse · ${teclas('caminar')} = walk slowly · ${teclas('saltar')} = jump · O = camera mode`,
    `${teclas('cruz')} = crouch · ${teclas('circulo')} = hit (three times, very fast: punch, punch, kick; ` +
      `with nobody there, knock on the wall) · ${teclas('cuadrado')} with empty hands, close to a guard = grab him ` +
      `(again and again: choke him) · ${teclas('triangulo')} = first person (hold) · ` +
      `${teclas('select')} = vocast · ${teclas('vista')} = change view · F = fly · ${teclas('start')} = menu`,
  ]
}

function lineaMando(): string {
  const b = (id: string) => nombreAccionMando(id)
  // Kept because it may index two tables: a type without an English name falls back to its entry
  // in NOMBRE_TIPO.
  const tipo = tipoMando()
  return (
    `Pad (${NOMBRE_TIPO_EN[tipo] ?? NOMBRE_TIPO[tipo]}): left stick = move · right stick = look · ` +
    `${b('circulo')} punch / action · ${b('cruz')} crouch · ${b('cuadrado')} fire · ` +
    `${b('triangulo')} first person · ${b('l2')}/${b('r2')} items/weapons · ${b('l1')}/${b('r1')} take out/put away · ` +
    `${b('start')} menu · ${b('select')} vocast`
  )
}

/**
 * Repeats the order of choices in `textoAyuda`, which hands over its options untouched: touch
 * first, then catalogue, then keyboard. A new option needs a branch in both functions, or the
 * languages drift apart.
 */
export function ayudaEnIngles(op: OpcionesAyuda): string {
  if (op.tactil ?? TACTIL) return ayudaTactil()
  const casco = lineaCasco(op.escenarios ?? false)
  if (op.catalogo) {
    return `Drag to turn · wheel = zoom · right click = move\nL = light · P = pixels · ${teclas('start')} = menu\n${casco}`
  }
  return [...lineasTeclado(), ...(mandoConectado() ? [lineaMando()] : []), casco].join('\n')
}
