// The page elements of the controls screen: its fixed frame, and the rows of the tab that is shown.
import {
  ACCIONES,
  type Accion,
  botonDe,
  mandoConectado,
  NOMBRE_BOTON,
  NOMBRE_TIPO,
  nombreAccionMando,
  nombreBotonMando,
  nombreTecla,
  TACTIL,
  teclasDe,
  tipoMando,
} from '../controles'
import { type Fila, filasQuest, type Opcion, opcionesMando, opcionesTactil } from './opciones'

export const PESTANAS = [
  { id: 'teclado', texto: 'Teclado' },
  { id: 'joystick', texto: 'Joystick' },
  { id: 'celular', texto: 'Celular' },
  { id: 'quest', texto: 'Quest (VR)' },
] as const
export type Pestana = (typeof PESTANAS)[number]['id']

export const NO_ESTANDAR = ' · mapeo no estándar: si un botón no coincide, reasignalo'

/** A key or pad button that is being chosen. */
export interface Captura {
  accion: Accion
  tipo: 'tecla' | 'boton'
  /** `performance.now()` at the start. */
  desde: number
}

export interface Capa {
  raiz: HTMLElement
  pestanas: HTMLElement[]
  estado: HTMLElement
  tabla: HTMLElement
  aviso: HTMLElement
  pie: HTMLElement[]
}

type Datos = Record<string, string>

function crear(etiqueta: string, clase: string, ...dentro: (Node | string)[]): HTMLElement {
  const el = document.createElement(etiqueta)
  el.className = clase
  el.append(...dentro)
  return el
}

function boton(clase: string, texto: string, datos: Datos): HTMLElement {
  const el = crear('button', clase, texto)
  el.setAttribute('type', 'button')
  Object.assign(el.dataset, datos)
  return el
}

export function crearCapa(): Capa {
  const pestanas = PESTANAS.map(({ id, texto }) => {
    const b = boton('cc-pestana', texto, { k: `pest:${id}`, pest: id })
    b.setAttribute('role', 'tab')
    return b
  })
  const lista = crear('div', 'cc-pestanas', ...pestanas)
  lista.setAttribute('role', 'tablist')
  const estado = crear('p', 'cc-estado')
  const tabla = crear('div', 'cc-tabla')
  const aviso = crear('p', 'cc-aviso')
  aviso.setAttribute('role', 'status')
  const pie = [
    boton('', 'Restaurar por defecto', { k: 'p:restaurar', hace: 'restaurar' }),
    boton('', 'Volver', { k: 'p:volver', hace: 'cerrar' }),
  ]
  const titulo = crear('h1', '', 'Controles')
  const caja = crear('div', 'cc-caja', titulo, lista, estado, tabla, aviso, crear('div', 'cc-pie', ...pie))
  const raiz = crear('div', '', caja)
  raiz.id = 'controles-capa'
  raiz.hidden = true
  raiz.setAttribute('role', 'dialog')
  raiz.setAttribute('aria-label', 'Controles')
  return { raiz, pestanas, estado, tabla, aviso, pie }
}

function rotulo(texto: string, sub?: string): HTMLElement {
  return crear('div', 'cc-rotulo', texto, ...(sub ? [crear('small', '', sub)] : []))
}

const fila = (izq: HTMLElement, ...der: (Node | string)[]) =>
  crear('div', 'cc-fila', izq, crear('div', 'cc-control', ...der))

const separador = (a: string, b: string) =>
  crear('div', 'cc-fila cc-separador', crear('div', '', a), crear('div', '', b))

function filaOpcion(o: Opcion): HTMLElement {
  const flecha = (signo: string, paso: string, nombre: string) => {
    const b = boton('cc-flecha', signo, { op: o.id, paso })
    b.tabIndex = -1
    b.setAttribute('aria-label', `${o.texto}: ${nombre}`)
    return b
  }
  return fila(
    rotulo(o.texto, o.sub),
    flecha('‹', '-1', 'anterior'),
    boton('cc-valor', o.valor, { k: `o:${o.id}`, op: o.id }),
    flecha('›', '1', 'siguiente'),
  )
}

function botonCaptura(a: Accion, tipo: Captura['tipo'], texto: string, espera: Captura | null): HTMLElement {
  const activa = espera?.accion === a && espera.tipo === tipo
  const clase = activa ? 'cc-captura espera' : 'cc-captura'
  return boton(clase, activa ? `¿${tipo === 'tecla' ? 'tecla' : 'botón'}?` : texto, {
    ...{ k: `${tipo}:${a.id}`, accion: a.id, tipo },
  })
}

const fijo = (texto = '—') => crear('span', 'cc-fijo', texto)
const consola = (a: Accion) => (a.boton === undefined ? undefined : `En la consola: ${NOMBRE_BOTON[a.boton]}`)

function filaTecla(a: Accion, espera: Captura | null): HTMLElement {
  if (!a.teclas.length) return fila(rotulo(a.texto, consola(a)), fijo(a.extra))
  const nombres = teclasDe(a.id).map(nombreTecla).join(' / ') || '—'
  const aparte = a.extra === 'o clic' ? [fijo(a.extra)] : []
  return fila(rotulo(a.texto, consola(a)), botonCaptura(a, 'tecla', nombres, espera), ...aparte)
}

function filaBoton(a: Accion, espera: Captura | null): HTMLElement {
  if (a.boton === undefined) return fila(rotulo(a.texto), fijo(a.mando))
  const familia = tipoMando()
  const igual = familia === 'ps' || familia === 'generico'
  return fila(
    rotulo(a.texto, igual ? undefined : consola(a)),
    botonCaptura(a, 'boton', nombreBotonMando(botonDe(a.id)), espera),
  )
}

export interface Contenido {
  filas: HTMLElement[]
  opciones: Opcion[]
}

const deFilas = (filas: Fila[]): Contenido => ({
  filas: filas.map(f => ('separador' in f ? separador(...f.separador) : filaOpcion(f))),
  opciones: filas.filter((f): f is Opcion => 'id' in f),
})

function contenidoMando(espera: Captura | null): Contenido {
  const { filas, opciones } = deFilas(opcionesMando())
  const prueba = fila(
    rotulo('Probar vibración'),
    boton('cc-captura', 'Vibrar', { k: 'p:probar', hace: 'probar' }),
  )
  const titulo = separador('Acción', `Botón (${NOMBRE_TIPO[tipoMando()]})`)
  return { filas: [...filas, prueba, titulo, ...ACCIONES.map(a => filaBoton(a, espera))], opciones }
}

/** Builds the rows of a tab anew from the settings. */
export const CONTENIDO: Readonly<Record<Pestana, (espera: Captura | null) => Contenido>> = {
  teclado: espera => ({
    filas: [separador('Acción', 'Tecla'), ...ACCIONES.map(a => filaTecla(a, espera))],
    opciones: [],
  }),
  joystick: contenidoMando,
  celular: () => deFilas(opcionesTactil()),
  quest: () => deFilas(filasQuest()),
}

function estadoMando(): string {
  const g = mandoConectado()
  const cual = g
    ? `Joystick: ${g.id}${g.mapping === 'standard' ? '' : NO_ESTANDAR}`
    : 'Sin joystick conectado (conectalo y apretá un botón).'
  const [elegir, volver, antes, despues] = ['circulo', 'cruz', 'l1', 'r1'].map(a => nombreAccionMando(a))
  return `${cual} · Cruceta/${elegir} para elegir, ${volver} vuelve, ${antes}/${despues} cambian de pestaña.`
}

/** The line that explains each tab. */
export const ESTADO: Readonly<Record<Pestana, () => string>> = {
  teclado: () =>
    'Elegí una acción y apretá la tecla nueva. Flechas/Enter para elegir, Tab cambia de pestaña, Esc vuelve.',
  joystick: estadoMando,
  celular: () =>
    `El mando en pantalla del celular${TACTIL ? '' : ' (en esta compu no se ve: abrí el visor en el celular o con ?tactil)'}` +
    '. Los cambios se aplican al momento.',
  quest: () =>
    'Controles Touch del Meta Quest. Adentro del casco está lo mismo en START > CONTROLES. ' +
    '← → o ‹ › cambian cada valor.',
}
