// Keys and pads while the controls screen is open. Keys come here before any other reader; pads are read as
// the platform gives them, since the game's own pads stand still.

import {
  type Accion,
  ASIGNABLES,
  asignarBoton,
  asignarTecla,
  B,
  botonDe,
  mandoConectado,
  mandosCrudos,
  nombreBotonMando,
  rotuloTecla,
  tecla_reservada,
} from '../controles'
import { decir } from '../idioma'
import type { PantallaControles } from './pantalla'

/** Milliseconds in which a pad button must be chosen. */
const LIMITE = 6000

const NO_SIRVE = { en: 'That key can’t be used.', es: 'Esa tecla no se puede usar.' }
const asignada = ({ en, texto }: Accion, nombre: string): string =>
  decir({ en: `“${en}” = ${nombre}`, es: `«${texto}» = ${nombre}` })

/** Answers whether the event ends here. */
export function teclaPantalla(p: PantallaControles, e: KeyboardEvent): boolean {
  if (e.type === 'keyup') {
    // Some browsers press the focused button when the space bar comes up.
    e.preventDefault()
    return false
  }
  const espera = p.esperando
  if (espera) {
    if (e.code === 'Escape') p.cancelar()
    else if (espera.tipo === 'tecla' && !e.repeat && !tecla_reservada(e.code)) {
      const { accion } = espera
      p.esperando = null
      const puesta = asignarTecla(accion.id, e.code)
      p.terminar(puesta ? asignada(accion, rotuloTecla(e.code)) : decir(NO_SIRVE))
    }
    return true
  }
  switch (e.code) {
    case 'ArrowLeft':
      p._lado(-1)
      break
    case 'ArrowRight':
      p._lado(1)
      break
    case 'ArrowUp':
      p.nav.mover('arriba')
      break
    case 'ArrowDown':
      p.nav.mover('abajo')
      break
    case 'Tab':
      p._otraPestana(e.shiftKey ? -1 : 1)
      break
    case 'PageDown':
      p._otraPestana(1)
      break
    case 'PageUp':
      p._otraPestana(-1)
      break
    case 'Enter':
    case 'NumpadEnter':
    case 'Space':
      if (!e.repeat) p.nav.activar()
      break
    case 'Escape':
    case 'Backspace':
      // The key that cancelled a capture may still be down.
      if (!e.repeat) p.cerrar()
      break
    default:
      return !/^F\d+$/.test(e.code)
  }
  return true
}

/** Raw buttons that are down now, as "pad:button". */
export function apretados(): Set<string> {
  const lista = new Set<string>()
  for (const g of mandosCrudos()) {
    if (!g?.connected) continue
    g.buttons.forEach((b, i) => {
      if (b.pressed) lista.add(`${g.index}:${i}`)
    })
  }
  return lista
}

function capturarBoton(p: PantallaControles): void {
  const { accion, desde } = p.esperando!
  if (performance.now() - desde >= LIMITE) {
    p.terminar(
      decir({ en: 'Cancelled (no button was pressed).', es: 'Cancelado (no se apretó ningún botón).' }),
    )
    return
  }
  const ahora = apretados()
  const nuevo = [...ahora]
    .filter(b => !p.sostenidos.has(b))
    .map(b => Number(b.split(':')[1]))
    .find(b => ASIGNABLES.includes(b))
  p.sostenidos = ahora
  if (nuevo === undefined) return
  p.esperando = null
  asignarBoton(accion.id, nuevo)
  p.flancos.leer(null)
  p.terminar(asignada(accion, nombreBotonMando(nuevo)))
}

/** Where the player put the buttons that work the screen. */
const ACCION_DE = new Map<number, string>([
  [B.CIRCULO, 'circulo'],
  [B.CRUZ, 'cruz'],
  [B.START, 'start'],
  [B.SELECT, 'select'],
  [B.L1, 'l1'],
  [B.R1, 'r1'],
])
const fisico = (boton: number) => botonDe(ACCION_DE.get(boton) ?? '') ?? boton

/** Once a frame while the screen is open. */
export function pasoMando(p: PantallaControles): void {
  if (p.esperando?.tipo === 'boton') {
    capturarBoton(p)
    return
  }
  if (p.sostenidos.size) {
    const ahora = apretados()
    for (const b of p.sostenidos) if (!ahora.has(b)) p.sostenidos.delete(b)
    if (p.sostenidos.size) return
  }
  for (const flanco of p.flancos.leer(mandoConectado(), fisico)) {
    if (flanco === 'izq') p._lado(-1)
    else if (flanco === 'der') p._lado(1)
    else if (flanco === 'arriba' || flanco === 'abajo') p.nav.mover(flanco)
    else if (flanco === 'l1') p._otraPestana(-1)
    else if (flanco === 'r1') p._otraPestana(1)
    else if (flanco === 'ok') p.nav.activar()
    else if (flanco !== 'select') {
      if (p.esperando) p.cancelar()
      else p.cerrar()
    }
    // A press that closed the screen or began to wait for a button does nothing more.
    if (!p.abierta || p.sostenidos.size) return
  }
}
