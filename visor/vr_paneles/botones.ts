// The controllers as one pad: what its fingers hold becomes logical buttons, and each goes to whoever has to hear it.
import { pulsar } from '../comun/pulso'
import { avisarFallo, LADOS, ladoDe, quedarseAqui } from './rayos'
import type { Boton, FuenteCasco, Lado, Panel, SesionCasco } from './tipos'
import type { VRPaneles } from './vr_paneles'

/** The stick counts as a direction beyond the first, until it comes back to the second. */
const PALANCA_ON = 0.6
const PALANCA_OFF = 0.35

const GATILLO = 0
const PULSO = { fuerza: 0.25, ms: 25 } as const
const SALTEA_CINE: ReadonlySet<Boton> = new Set(['circulo', 'cruz', 'start', 'triangulo', 'cuadrado'])
const DIRECCIONES: ReadonlySet<Boton> = new Set(['arriba', 'abajo', 'izq', 'der'])

/** Who hears of a button. */
export type Destino = Panel | 'cine' | 'juego'

// ---------------------------------------------------------------- what is held

/** Buttons with the hand that holds each, in the order in which they were found. */
export class Apretados {
  readonly botones: Boton[] = []
  readonly lados: Lado[] = []
  n = 0

  poner(b: Boton | undefined, lado: Lado, reemplaza = false): void {
    if (!b) return
    let i = this.lugar(b)
    if (i < 0) i = this.n++
    else if (!reemplaza) return
    this.botones[i] = b
    this.lados[i] = lado
  }

  tiene(b: Boton): boolean {
    return this.lugar(b) >= 0
  }

  private lugar(b: Boton): number {
    for (let i = 0; i < this.n; i++) if (this.botones[i] === b) return i
    return -1
  }
}

function palanca(antes: number, v: number): number {
  if (v > PALANCA_ON) return 1
  if (v < -PALANCA_ON) return -1
  return antes * v > PALANCA_OFF ? antes : 0
}

const gatillos: Record<Lado, boolean> = { left: false, right: false }

function leer(vr: VRPaneles, ahora: Apretados): void {
  ahora.n = 0
  gatillos.left = gatillos.right = false
  const fuentes = vr.xr.fuentes()
  for (let i = 0; i < fuentes.length; i++) {
    const f = fuentes[i]
    if (!f) continue
    const lado = ladoDe(f)
    const g = f.gamepad
    if (!g) {
      // A bare hand only pinches.
      if (vr.pellizcan.has(f)) gatillos[lado] = true
      continue
    }
    for (let k = 0; k < g.buttons.length; k++) {
      if (!g.buttons[k]?.pressed) continue
      if (k === GATILLO) gatillos[lado] = true
      else ahora.poner(vr.mapa[lado][k], lado, true)
    }
    const m = vr.manos[lado]
    const eje = g.axes.length >= 4 ? 2 : 0
    m.palancaX = palanca(m.palancaX, g.axes[eje] ?? 0)
    m.palancaY = palanca(m.palancaY, g.axes[eje + 1] ?? 0)
    if (m.palancaX) ahora.poner(m.palancaX < 0 ? 'izq' : 'der', lado)
    if (m.palancaY) ahora.poner(m.palancaY < 0 ? 'arriba' : 'abajo', lado)
  }
}

// ---------------------------------------------------------------- triggers

function vibrar(vr: VRPaneles, lado: Lado): void {
  if (!(vr.intensidadVibra > 0)) return
  const fuentes = vr.xr.fuentes()
  for (let i = 0; i < fuentes.length; i++) {
    const f = fuentes[i]
    if (f && ladoDe(f) === lado)
      pulsar(f.gamepad?.hapticActuators?.[0], PULSO.fuerza * vr.intensidadVibra, PULSO.ms)
  }
}

/** A trigger went down or up: it clicks what its ray points at. */
function clic(vr: VRPaneles, lado: Lado, abajo: boolean): void {
  const m = vr.manos[lado]
  if (!abajo) {
    const p = m.pulsado
    m.pulsado = null
    try {
      p?.entrada?.soltar?.(lado)
    } catch (e) {
      if (p) avisarFallo(p, e)
    }
    return
  }
  vr.manoActiva = lado
  if (vr.cineActivo) {
    vr.saltear()
    return
  }
  const { panel } = m
  if (!panel?.entrada?.tocar) return
  m.pulsado = panel
  try {
    panel.entrada.tocar(m.x, m.y, lado)
  } catch (e) {
    avisarFallo(panel, e)
  }
  vibrar(vr, lado)
}

// ---------------------------------------------------------------- routing

function destino(vr: VRPaneles, n: Boton): Destino {
  if (vr.cineActivo) return 'cine'
  if (vr.captura) return vr.captura
  for (const p of vr.mostrados) if (p.escucha.includes(n)) return p
  return 'juego'
}

function alJuego(vr: VRPaneles, n: Boton, abajo: boolean, lado: Lado): void {
  // The menu has the press now, and gets the release.
  const menu = abajo && n === 'start' && vr.abrirMenu() ? vr.panel('menu') : null
  if (menu) vr.receptores.set(n, menu)
  else vr.emit('boton', n, abajo, lado)
}

/** A release goes to whoever had the press, whatever shows by now. */
function encaminar(vr: VRPaneles, n: Boton, abajo: boolean, lado: Lado): void {
  const { receptores } = vr
  if (abajo && DIRECCIONES.has(n)) quedarseAqui(vr)
  const d = (abajo ? null : receptores.get(n)) ?? destino(vr, n)
  if (abajo) receptores.set(n, d)
  else receptores.delete(n)
  if (d === 'cine') {
    if (abajo && SALTEA_CINE.has(n)) vr.saltear()
  } else if (d === 'juego') alJuego(vr, n, abajo, lado)
  else
    try {
      d.entrada?.boton?.(n, abajo, lado)
    } catch (e) {
      avisarFallo(d, e)
    }
}

function cambiar(vr: VRPaneles, antes: Apretados, ahora: Apretados): void {
  for (let i = 0; i < antes.n; i++) {
    const b = antes.botones[i]
    if (b && !ahora.tiene(b)) encaminar(vr, b, false, antes.lados[i] ?? 'right')
  }
  for (let i = 0; i < ahora.n; i++) {
    const b = ahora.botones[i]
    if (b && !antes.tiene(b)) encaminar(vr, b, true, ahora.lados[i] ?? 'right')
  }
}

/** Once a frame, after the rays. */
export function leerBotones(vr: VRPaneles): void {
  const { apretados: antes, otros: ahora } = vr
  leer(vr, ahora)
  for (const lado of LADOS) {
    const m = vr.manos[lado]
    const abajo = gatillos[lado]
    const accion = vr.mapa[lado][GATILLO]
    if (abajo !== m.gatillo) {
      m.gatillo = abajo
      m.delJuego = abajo && !!accion && !m.panel && !vr.captura && !vr.cineActivo
      clic(vr, lado, abajo)
    }
    if (m.delJuego) ahora.poner(accion, lado)
  }
  vr.apretados = ahora
  vr.otros = antes
  cambiar(vr, antes, ahora)
}

/** The player takes the headset off: nothing stays held. */
export function soltarTodo(vr: VRPaneles): void {
  const { apretados, otros } = vr
  otros.n = 0
  vr.apretados = otros
  vr.otros = apretados
  cambiar(vr, apretados, otros)
  for (const lado of LADOS) {
    const m = vr.manos[lado]
    if (m.gatillo) clic(vr, lado, false)
    m.gatillo = m.delJuego = false
    m.palancaX = m.palancaY = 0
    m.ocultar()
  }
  vr.receptores.clear()
  vr.pellizcan.clear()
  vr.sobre.panel = null
}

/** A session's pinches: between two frames they only leave a mark. */
export function escucharPellizcos(sesion: SesionCasco, pellizcan: Set<FuenteCasco>): void {
  sesion.addEventListener('selectstart', e => pellizcan.add(e.inputSource))
  sesion.addEventListener('selectend', e => pellizcan.delete(e.inputSource))
}
