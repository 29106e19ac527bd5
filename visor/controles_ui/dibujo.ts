// The page elements of the controls screen: its fixed frame, and the rows of the tab that is shown.

import {
  ACCIONES,
  type Accion,
  botonDe,
  type Mando,
  mandoConectado,
  NOMBRE_BOTON,
  nombreAccionMando,
  nombreBotonMando,
  rotuloTecla,
  TACTIL,
  teclasDe,
  tipoMando,
} from '../controles'
import { decir, decirRotulo, enIngles } from '../idioma'
import { type Fila, filasQuest, nombreTipo, type Opcion, opcionesMando, opcionesTactil } from './opciones'

/**
 * The order here is the order of the tab buttons that crearCapa makes. `as const` keeps each id a
 * literal, so that Pestana is a union of the ids and not just string.
 */
export const PESTANAS = [
  { id: 'teclado', texto: 'Teclado', en: 'Keyboard' },
  { id: 'joystick', texto: 'Joystick', en: 'Pad' },
  { id: 'celular', texto: 'Celular', en: 'Phone' },
  { id: 'quest', texto: 'Quest (VR)', en: 'Quest (VR)' },
] as const
/**
 * A tab added to PESTANAS widens this union, and the compiler then asks for its entry in CONTENIDO
 * and in ESTADO.
 */
export type Pestana = (typeof PESTANAS)[number]['id']

/**
 * Both texts begin with their own separator, because the note is glued straight behind the pad's
 * id.
 */
const NO_ESTANDAR = {
  en: ' · unusual layout: if a button does not match, assign it again',
  es: ' · mapeo no estándar: si un botón no coincide, reasignalo',
}
/**
 * Empty for a standard layout, so that callers can append the result without a test of their own.
 */
export const notaMapeo = (g: Gamepad | Mando): string => (g.mapping === 'standard' ? '' : decir(NO_ESTANDAR))

/** A key or pad button that is being chosen. */
export interface Captura {
  /**
   * botonCaptura compares this by identity: it must be the very object from ACCIONES, since a copy
   * would never show its row as waiting.
   */
  accion: Accion
  /**
   * Says who ends the wait: teclaPantalla takes a key for 'tecla', and pasoMando a pad button for
   * 'boton', the only kind with a time limit. Escape cancels both.
   */
  tipo: 'tecla' | 'boton'
  /** `performance.now()` at the start. */
  desde: number
}

/**
 * The elements that stay while tabs change. estado, tabla and aviso leave crearCapa empty and are
 * filled later.
 */
export interface Capa {
  raiz: HTMLElement
  pestanas: HTMLElement[]
  estado: HTMLElement
  tabla: HTMLElement
  aviso: HTMLElement
  pie: HTMLElement[]
}

type Datos = Record<string, string>

/**
 * Strings among `dentro` are appended as text nodes, so a `<` in a pad's id or a label shows as
 * that character and isn't parsed as markup.
 */
function crear(etiqueta: string, clase: string, ...dentro: (Node | string)[]): HTMLElement {
  const el = document.createElement(etiqueta)
  el.className = clase
  el.append(...dentro)
  return el
}

/**
 * The explicit type matters: a button without one would submit a form that surrounds it. Every
 * entry of `datos` becomes a data- attribute, such as data-op, which tells what the button stands
 * for.
 */
function boton(clase: string, texto: string, datos: Datos): HTMLElement {
  const el = crear('button', clase, texto)
  el.setAttribute('type', 'button')
  Object.assign(el.dataset, datos)
  return el
}

/**
 * Builds the frame without attaching it to the document. Its texts are taken in the language of
 * the moment of the call, so a later change of language doesn't reach the tabs, title or footer of
 * a frame already built.
 */
export function crearCapa(): Capa {
  const pestanas = PESTANAS.map(p => {
    const { id } = p
    // `k` names a button the same way each time it is built, for example `pest:quest` here or
    // `o:tipo` in an option row, although the rows' elements themselves are replaced.
    const b = boton('cc-pestana', decirRotulo(p), { k: `pest:${id}`, pest: id })
    b.setAttribute('role', 'tab')
    return b
  })
  const lista = crear('div', 'cc-pestanas', ...pestanas)
  lista.setAttribute('role', 'tablist')
  const estado = crear('p', 'cc-estado')
  const tabla = crear('div', 'cc-tabla')
  // With the status role, screen readers announce a text that is put in here later, without the
  // focus moving.
  const aviso = crear('p', 'cc-aviso')
  aviso.setAttribute('role', 'status')
  const pie = [
    boton('', decir({ en: 'Restore defaults', es: 'Restaurar por defecto' }), {
      k: 'p:restaurar',
      hace: 'restaurar',
    }),
    boton('', decir({ en: 'Back', es: 'Volver' }), { k: 'p:volver', hace: 'cerrar' }),
  ]
  const nombre = decir({ en: 'Controls', es: 'Controles' })
  const titulo = crear('h1', '', nombre)
  const caja = crear('div', 'cc-caja', titulo, lista, estado, tabla, aviso, crear('div', 'cc-pie', ...pie))
  const raiz = crear('div', '', caja)
  raiz.id = 'controles-capa'
  // Starts out of sight; nothing in this function shows it.
  raiz.hidden = true
  raiz.setAttribute('role', 'dialog')
  raiz.setAttribute('aria-label', nombre)
  return { raiz, pestanas, estado, tabla, aviso, pie }
}

/**
 * An undefined or empty `sub` leaves out the small element altogether, so callers may pass on a
 * missing explanation as it is.
 */
function rotulo(texto: string, sub?: string): HTMLElement {
  return crear('div', 'cc-rotulo', texto, ...(sub ? [crear('small', '', sub)] : []))
}

const fila = (izq: HTMLElement, ...der: (Node | string)[]) =>
  crear('div', 'cc-fila', izq, crear('div', 'cc-control', ...der))

const separador = (a: string, b: string) =>
  crear('div', 'cc-fila cc-separador', crear('div', '', a), crear('div', '', b))

/**
 * The three buttons share data-op, the option's id. Only the arrows carry data-paso, '-1' or '1'
 * as text, and only the middle one has a `k`.
 */
function filaOpcion(o: Opcion): HTMLElement {
  const flecha = (signo: string, paso: string, nombre: string) => {
    const b = boton('cc-flecha', signo, { op: o.id, paso })
    // Takes the arrows out of the Tab order, so that each option is one stop there and not three.
    b.tabIndex = -1
    // The sign alone says nothing when read aloud; with the label it becomes, for example,
    // "Opacity: next".
    b.setAttribute('aria-label', `${o.texto}: ${nombre}`)
    return b
  }
  return fila(
    rotulo(o.texto, o.sub),
    flecha('‹', '-1', decir({ en: 'previous', es: 'anterior' })),
    boton('cc-valor', o.valor, { k: `o:${o.id}`, op: o.id }),
    flecha('›', '1', decir({ en: 'next', es: 'siguiente' })),
  )
}

const CUAL = { tecla: { en: 'key?', es: '¿tecla?' }, boton: { en: 'button?', es: '¿botón?' } }

/**
 * The question replaces the label only where both action and kind match, since one action can have
 * a key row and a pad row. With no capture running, `espera` is null and each button shows its own
 * text.
 */
function botonCaptura(a: Accion, tipo: Captura['tipo'], texto: string, espera: Captura | null): HTMLElement {
  const activa = espera?.accion === a && espera.tipo === tipo
  const clase = activa ? 'cc-captura espera' : 'cc-captura'
  return boton(clase, activa ? decir(CUAL[tipo]) : texto, {
    ...{ k: `${tipo}:${a.id}`, accion: a.id, tipo },
  })
}

/**
 * The dash stands in for undefined only, which is why filaTecla can pass a missing `extra`
 * directly; an empty string would stay empty.
 */
const fijo = (texto = '—') => crear('span', 'cc-fijo', texto)
/**
 * Tests for undefined and not for a falsy value, so that button number 0 keeps its line.
 */
const consola = (a: Accion) =>
  a.boton === undefined
    ? undefined
    : `${decir({ en: 'On the console', es: 'En la consola' })}: ${NOMBRE_BOTON[a.boton]}`

/**
 * An action without factory keys can't be reassigned and gets a fixed text. The test looks at the
 * factory list, not at the player's keys: an action whose keys were all taken away shows a dash
 * but can still be chosen.
 */
function filaTecla(a: Accion, espera: Captura | null): HTMLElement {
  if (!a.teclas.length) return fila(rotulo(decirRotulo(a), consola(a)), fijo(a.extra))
  const nombres = teclasDe(a.id).map(rotuloTecla).join(' / ') || '—'
  // The Spanish `extra` doubles as the mark to compare with, so changing that text in the action
  // would make this addition vanish.
  const aparte = a.extra === 'o clic' ? [fijo(decir({ en: 'or click', es: a.extra }))] : []
  return fila(rotulo(decirRotulo(a), consola(a)), botonCaptura(a, 'tecla', nombres, espera), ...aparte)
}

/**
 * An action without a console button shows a fixed text. For the others the line with the
 * console's button is left out when the pad counts as 'ps' or 'generico', and shown for other
 * families, whose buttons may bear other names.
 */
function filaBoton(a: Accion, espera: Captura | null): HTMLElement {
  if (a.boton === undefined) return fila(rotulo(decirRotulo(a)), fijo(enIngles() ? a.mandoEn : a.mando))
  const familia = tipoMando()
  const igual = familia === 'ps' || familia === 'generico'
  return fila(
    rotulo(decirRotulo(a), igual ? undefined : consola(a)),
    botonCaptura(a, 'boton', nombreBotonMando(botonDe(a.id)), espera),
  )
}

/**
 * What a tab needs: elements to show and the options behind them. The `op` of a button in `filas`
 * is the id of an entry in `opciones`.
 */
export interface Contenido {
  filas: HTMLElement[]
  opciones: Opcion[]
}

/**
 * Separators become rows but no options. The two lists therefore differ in length and must be
 * matched by id, never by position.
 */
const deFilas = (filas: Fila[]): Contenido => ({
  filas: filas.map(f => ('separador' in f ? separador(...f.separador) : filaOpcion(f))),
  opciones: filas.filter((f): f is Opcion => 'id' in f),
})

/**
 * The test row and the action rows come after the options and aren't among `opciones`: they carry
 * data-hace or data-accion instead of data-op.
 */
function contenidoMando(espera: Captura | null): Contenido {
  const { filas, opciones } = deFilas(opcionesMando())
  const prueba = fila(
    rotulo(decir({ en: 'Test the rumble', es: 'Probar vibración' })),
    boton('cc-captura', decir({ en: 'Rumble', es: 'Vibrar' }), { k: 'p:probar', hace: 'probar' }),
  )
  const titulo = separador(
    decir({ en: 'Action', es: 'Acción' }),
    `${decir({ en: 'Button', es: 'Botón' })} (${nombreTipo(tipoMando())})`,
  )
  return { filas: [...filas, prueba, titulo, ...ACCIONES.map(a => filaBoton(a, espera))], opciones }
}

/** Builds the rows of a tab anew from the settings. */
export const CONTENIDO: Readonly<Record<Pestana, (espera: Captura | null) => Contenido>> = {
  // No row here steps through values, hence no options; `espera` marks the one key button that is
  // waiting.
  teclado: espera => ({
    filas: [
      separador(decir({ en: 'Action', es: 'Acción' }), decir({ en: 'Key', es: 'Tecla' })),
      ...ACCIONES.map(a => filaTecla(a, espera)),
    ],
    opciones: [],
  }),
  joystick: contenidoMando,
  // Nothing is captured on this tab or the next, so `espera` is not taken.
  celular: () => deFilas(opcionesTactil()),
  quest: () => deFilas(filasQuest()),
}

/**
 * Looks the pad up on each call, so the line has to be asked for again after one is plugged in or
 * out.
 */
function estadoMando(): string {
  const g = mandoConectado()
  const cual = g
    ? `${decir({ en: 'Pad', es: 'Joystick' })}: ${g.id}${notaMapeo(g)}`
    : decir({
        en: 'No pad connected (plug it in and press a button).',
        es: 'Sin joystick conectado (conectalo y apretá un botón).',
      })
  // These ids also stand in ACCION_DE in entrada.ts, through which pasoMando finds the buttons
  // that work this screen. The arrow function keeps map from passing its index as a second
  // argument.
  const [elegir, volver, antes, despues] = ['circulo', 'cruz', 'l1', 'r1'].map(a => nombreAccionMando(a))
  const teclas = decir({
    en: `D-pad/${elegir} to choose, ${volver} goes back, ${antes}/${despues} change the tab.`,
    es: `Cruceta/${elegir} para elegir, ${volver} vuelve, ${antes}/${despues} cambian de pestaña.`,
  })
  return `${cual} · ${teclas}`
}

/** The line that explains each tab. */
export const ESTADO: Readonly<Record<Pestana, () => string>> = {
  teclado: () =>
    decir({
      en: 'Choose an action and press its new key. Arrows/Enter to choose, Tab changes the tab, Esc goes back.',
      es: 'Elegí una acción y apretá la tecla nueva. Flechas/Enter para elegir, Tab cambia de pestaña, Esc vuelve.',
    }),
  joystick: estadoMando,
  celular: () =>
    decir({
      en: `The pad on a phone’s screen${TACTIL ? '' : ' (not seen on this computer: open the page on the phone or with ?tactil)'}. Changes count at once.`,
      es: `El mando en pantalla del celular${TACTIL ? '' : ' (en esta compu no se ve: abrí el visor en el celular o con ?tactil)'}. Los cambios se aplican al momento.`,
    }),
  quest: () =>
    decir({
      en: 'Touch controllers of the Meta Quest. In the headset the same is in START > CONTROLS. ← → or ‹ › change each value.',
      es: 'Controles Touch del Meta Quest. Adentro del casco está lo mismo en START > CONTROLES. ← → o ‹ › cambian cada valor.',
    }),
}
