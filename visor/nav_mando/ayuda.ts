// The side menu's help, written from the keys and buttons as they are now.
import {
  botonQuestDe,
  mandoConectado,
  NOMBRE_TIPO,
  nombreAccionMando,
  nombreTecla,
  quest,
  TACTIL,
  tactil,
  teclasDe,
  tipoMando,
} from '../controles'
import { ayudaEnIngles } from './ayuda_ingles'

/**
 * A field left out has a fallback: `tactil` takes the value of TACTIL, the other two count as
 * false.
 */
export interface OpcionesAyuda {
  tactil?: boolean
  catalogo?: boolean
  escenarios?: boolean
}

/**
 * Joins all keys of an action, as in "Shift izq./Shift der."; without keys the join is an empty
 * string, which becomes the dash.
 */
const teclas = (id: string) => teclasDe(id).map(nombreTecla).join('/') || '—'
/**
 * Takes just the first key, which keeps pairs such as Z/X and the row W A S D short.
 */
const tecla = (id: string) => nombreTecla(teclasDe(id)[0])
const boton = (accion: string) => botonQuestDe(accion) ?? '—'

function lineaCasco(escenarios: boolean): string {
  // One setting swaps both sticks together, so walking and turning can't end up on the same side.
  const [mueve, gira] = quest.zurdo ? ['der.', 'izq.'] : ['izq.', 'der.']
  // The angle matters only for turning in steps, as in "girar 30°"; smooth turning leaves it out.
  const giro = quest.giro === 'suave' ? 'girar suave' : `girar ${quest.angulo}°`
  const disparo = escenarios ? ` · ${boton('cuadrado')} = disparar / poner personaje` : ''
  return (
    `VR (Quest): palanca ${mueve} = caminar · palanca ${gira} = ${giro} · ` +
    `${boton('start')} = menú del casco${disparo}`
  )
}

/**
 * Always two lines. The button symbols are fixed text; only the stick's side and the note on
 * inversion follow the settings, and one inverted axis is enough for that note.
 */
function ayudaTactil(): string {
  const lado = tactil.zurdo ? 'derecha' : 'izquierda'
  const invertido = tactil.invertirX || tactil.invertirY ? ' (invertido)' : ''
  return (
    `Palanca (${lado}) = moverse · ○ golpe / acción · ✕ agacharse / cuerpo a tierra · ` +
    '□ arma (mantener = ráfaga; soltar = tirar la granada) · △ mantener = primera persona · ' +
    'ÍTEMS / ARMAS: mantener y elegir (un toque lo deja abierto) · VOCAST · MENÚ · CÁM · ' +
    `arrastrar el dedo = mirar${invertido}\n` +
    'Tamaño, zurdo, sensibilidad: MENÚ > CONTROLES > CELULAR'
  )
}

/**
 * Keys are looked up at each call, so a reassigned key shows the next time the text is built. O
 * and F are literals and don't pass through that lookup.
 */
function lineasTeclado(): string[] {
  const mover = ['adelante', 'izquierda', 'atras', 'derecha'].map(tecla).join(' ')
  return [
    `Clic = capturar mouse / DISPARAR (también ${teclas('cuadrado')}) · ${teclas('recargar')} = recargar · ` +
      `${tecla('l2')}/${tecla('r2')} = ítems/armas (mantener) · ${tecla('l1')}/${tecla('r1')} = sacar/poner · ` +
      `${mover} + mouse · ${teclas('caminar')} = caminar despacio · ${teclas('saltar')} = saltar · O = modo Cámara`,
    `${teclas('cruz')} = agacharse · ${teclas('circulo')} = golpe (tres veces, muy rápido: piña, piña, patada; ` +
      `si no hay nadie, a la pared) · ${teclas('cuadrado')} sin arma, pegado a un guardia = agarrarlo ` +
      `(una y otra vez: ahorcarlo) · ${teclas('triangulo')} = primera persona (mantener) · ` +
      `${teclas('select')} = vócast · ${teclas('vista')} = cambiar vista · F = vuelo · ${teclas('start')} = menú`,
  ]
}

function lineaMando(): string {
  const b = (id: string) => nombreAccionMando(id)
  return (
    `Joystick (${NOMBRE_TIPO[tipoMando()]}): palanca izq. = moverse · palanca der. = mirar · ` +
    `${b('circulo')} golpe / acción · ${b('cruz')} agacharse · ${b('cuadrado')} disparar · ` +
    `${b('triangulo')} primera persona · ${b('l2')}/${b('r2')} ítems/armas · ${b('l1')}/${b('r1')} sacar/poner · ` +
    `${b('start')} menú · ${b('select')} vócast`
  )
}

/** Plain text; lines are separated by line breaks. */
export function textoAyuda(op: OpcionesAyuda = {}, en = false): string {
  if (en) return ayudaEnIngles(op)
  // `??` lets an explicit false win over TACTIL, so a caller can ask for the keyboard help on a
  // touch device.
  if (op.tactil ?? TACTIL) return ayudaTactil()
  const casco = lineaCasco(op.escenarios ?? false)
  if (op.catalogo) {
    return `Arrastrá para girar · rueda = zoom · clic der. = mover\nL = luz · P = píxel · ${teclas('start')} = menú\n${casco}`
  }
  // Two keyboard lines, the pad's line only while one is connected, and the headset's last: three
  // or four in all.
  return [...lineasTeclado(), ...(mandoConectado() ? [lineaMando()] : []), casco].join('\n')
}
