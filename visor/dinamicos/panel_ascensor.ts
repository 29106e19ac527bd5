// The floor menu of a lift with a panel: a plate of buttons on a small canvas, worked by keys, pad, pointer
// and touch. The page shows the canvas and hands the input over; so does the headset.
import type { Object3D, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { type Ascensor, encima } from './ascensores'
import type { Dinamicos } from './dinamicos'
import { nombreDe, numero, procDe } from './opciones'
import type { LucesPanel } from './tipos'

/**
 * Options of an `ELEVPANEL`: `-n` number of floors, `-l` name of the lift (else the nearest one), `-e` procedure
 * that gets the chosen floor, counted from 1 at the bottom. Without it the lift itself goes to that end.
 */
const PISOS = 2
const MAX_PISOS = 6
/** The panel is in reach from its own place, too, m. */
const ALCANCE = 1.2

/** Logical picture, and how much larger it is drawn. */
const ANCHO = 320
const ALTO = 240
const ESCALA = 2
const PLACA = { x: 100, ancho: 120, arriba: 16, abajo: 32 } as const
const BOTON = { alto: 18, paso: 26 } as const
const COLOR = {
  placa: '#39443f',
  borde: '#8d9a8c',
  boton: '#1b211f',
  luz: '#7dffa0',
  letra: '#c9d2c4',
  aqui: '#ffb454',
}
const SE = { abre: 21, mueve: 96 } as const
/** Ticks before the menu listens: the press that opened it isn't a choice. */
const ESPERA = 6

export type BotonMenu = 'circulo' | 'cruz' | 'arriba' | 'abajo'

export interface PanelAscensor {
  actor: Actor
  /** A script that hides it takes the menu away, too. */
  o: Object3D
  ascensor: Ascensor | null
  pisos: number
  luces: LucesPanel | null
}

export function crearPanel(din: Dinamicos, actor: Actor, o: Object3D): PanelAscensor {
  const p: PanelAscensor = {
    actor,
    o,
    ascensor: null,
    pisos: Math.min(MAX_PISOS, Math.max(2, numero(actor, 'n', PISOS))),
    luces: null,
  }
  void din.extras?.lucesPanel(actor).then(l => {
    p.luces = l
  })
  return p
}

/** Lift and panel may be built in any order. */
function ascensorDe(din: Dinamicos, p: PanelAscensor): Ascensor | null {
  if (p.ascensor) return p.ascensor
  const nombre = nombreDe(p.actor, 'l')
  const [x, y, z] = p.actor.p
  let mejor = Infinity
  for (const a of din.elevadores) {
    if (nombre !== null && a.actor.nombre !== nombre) continue
    const d = Math.hypot(a.o.position.x - x * MM, a.o.position.y - y * MM, a.o.position.z - z * MM)
    if (d >= mejor) continue
    mejor = d
    p.ascensor = a
  }
  if (p.ascensor) p.ascensor.panel = true
  return p.ascensor
}

/** The floor at which the lift stands. */
const pisoActual = (p: PanelAscensor): number => {
  const a = p.ascensor
  if (!a?.via) return 0
  const alto = a.via.e.y >= a.via.s.y ? a.f : 1 - a.f
  return Math.round(alto * (p.pisos - 1)) + 1
}

export class MenuAscensor {
  private panel: PanelAscensor | null = null
  /** Counted from the top. */
  private elegido = 0
  private ticks = 0
  private cambios = 0
  private dibujado = -1
  private cv: HTMLCanvasElement | null = null

  constructor(private readonly din: Dinamicos) {}

  get visible(): boolean {
    return this.panel !== null
  }

  /** Made when a menu first opens; absent where there is no page. */
  get lienzo(): HTMLCanvasElement | null {
    return this.cv
  }

  /** Changes when there is something new to see. */
  firma(): number {
    return this.cambios
  }

  private y(i: number): number {
    const n = this.panel?.pisos ?? 0
    return Math.round((ALTO - (n - 1) * BOTON.paso - BOTON.alto) / 2) + i * BOTON.paso
  }

  /** The plate in logical pixels; null while the menu is closed. */
  caja(): { x: number; y: number; w: number; h: number } | null {
    if (!this.panel) return null
    const y = Math.max(0, this.y(0) - PLACA.arriba)
    const fin = Math.min(ALTO, this.y(this.panel.pisos - 1) + PLACA.abajo)
    return { x: PLACA.x, y, w: PLACA.ancho, h: fin - y }
  }

  /** The panel that a player standing there can work now. */
  alcance(pos: Vector3): PanelAscensor | null {
    for (const p of this.din.paneles) {
      const a = ascensorDe(this.din, p)
      if (!p.o.visible || !a?.o.visible || a.marcha || a.destino !== null) continue
      const [x, y, z] = p.actor.p
      const cerca = Math.hypot(pos.x - x * MM, pos.z - z * MM) < ALCANCE && Math.abs(pos.y - y * MM) < 2
      if (cerca || encima(a, pos)) return p
    }
    return null
  }

  /** The player pressed the action button. Answers whether a panel was in his reach. */
  llamar(pos: Vector3): boolean {
    const p = this.panel ? null : this.alcance(pos)
    if (!p) return false
    this.panel = p
    this.elegido = p.pisos - pisoActual(p)
    this.ticks = 0
    this.cambios++
    this.din.sonido?.(SE.abre)
    this.dibujar()
    return true
  }

  cerrar(): void {
    if (!this.panel) return
    this.panel = null
    this.cambios++
  }

  tic(): void {
    if (this.panel) this.ticks++
    for (const p of this.din.paneles) ascensorDe(this.din, p)
  }

  private get escucha(): boolean {
    return this.panel !== null && this.ticks >= ESPERA
  }

  boton(b: BotonMenu, abajo: boolean): void {
    if (!abajo || !this.escucha) return
    if (b === 'arriba') this.mover(this.elegido - 1)
    else if (b === 'abajo') this.mover(this.elegido + 1)
    else if (b === 'cruz') this.cerrar()
    else this.confirmar()
  }

  private mover(i: number): void {
    if (!this.panel || i < 0 || i >= this.panel.pisos || i === this.elegido) return
    this.elegido = i
    this.cambios++
    this.din.sonido?.(SE.mueve)
    this.dibujar()
  }

  private en(x: number, y: number): number {
    if (!this.panel || x < PLACA.x || x > PLACA.x + PLACA.ancho) return -1
    for (let i = 0; i < this.panel.pisos; i++)
      if (y >= this.y(i) - 4 && y < this.y(i) + BOTON.alto + 4) return i
    return -1
  }

  /** Selects the button under a point in logical pixels. */
  apuntar(x: number, y: number): void {
    if (this.escucha) this.mover(this.en(x, y))
  }

  /** A button is chosen; beside all of them the menu is left. */
  tocar(x: number, y: number): void {
    if (!this.escucha) return
    const i = this.en(x, y)
    if (i < 0) {
      this.cerrar()
      return
    }
    this.mover(i)
    this.confirmar()
  }

  private confirmar(): void {
    const p = this.panel
    if (!p) return
    const piso = p.pisos - this.elegido
    const a = p.ascensor
    const aqui = piso === pisoActual(p)
    this.cerrar()
    if (aqui || !a) return
    const proc = procDe(p.actor, 'e')
    if (proc !== null) this.din.correrProc?.(proc, [piso])
    else if (a.via) {
      const arriba = piso > p.pisos / 2
      a.destino = arriba === a.via.e.y >= a.via.s.y ? 1 : 0
    }
  }

  /** Lights of the panels in the world follow the menu. */
  alumbrar(): void {
    for (const p of this.din.paneles) {
      if (!p.luces) continue
      p.luces.panel(p === this.panel, p === this.panel ? this.elegido : -1)
      // It moves and nobody rides it: it was called.
      const { marcha = false, conOrvek = false } = p.ascensor ?? {}
      p.luces.luz(marcha, marcha && !conOrvek)
    }
  }

  private dibujar(): void {
    const { panel } = this
    if (!panel || typeof document === 'undefined' || this.dibujado === this.cambios) return
    this.dibujado = this.cambios
    this.cv ??= Object.assign(document.createElement('canvas'), {
      width: ANCHO * ESCALA,
      height: ALTO * ESCALA,
    })
    const c = this.cv.getContext('2d')
    const r = this.caja()
    if (!c || !r) return
    c.setTransform(ESCALA, 0, 0, ESCALA, 0, 0)
    c.clearRect(0, 0, ANCHO, ALTO)
    c.fillStyle = COLOR.placa
    c.fillRect(r.x, r.y, r.w, r.h)
    c.strokeStyle = COLOR.borde
    c.strokeRect(r.x + 1.5, r.y + 1.5, r.w - 3, r.h - 3)
    c.fillStyle = COLOR.borde
    for (const [x, y] of [
      [5, 5],
      [r.w - 7, 5],
      [5, r.h - 7],
      [r.w - 7, r.h - 7],
    ])
      c.fillRect(r.x + x, r.y + y, 2, 2)
    c.font = 'bold 13px "QVR8", monospace'
    c.textAlign = 'center'
    c.textBaseline = 'middle'
    const aqui = pisoActual(panel)
    for (let i = 0; i < panel.pisos; i++) {
      const piso = panel.pisos - i
      const y = this.y(i)
      const luz = i === this.elegido
      c.fillStyle = luz ? COLOR.luz : COLOR.boton
      c.fillRect(r.x + 28, y, r.w - 56, BOTON.alto)
      c.strokeStyle = luz ? COLOR.letra : COLOR.borde
      c.strokeRect(r.x + 28.5, y + 0.5, r.w - 57, BOTON.alto - 1)
      c.fillStyle = luz ? COLOR.boton : COLOR.letra
      c.fillText(String(piso), r.x + r.w / 2, y + BOTON.alto / 2 + 1)
      c.fillStyle = piso === aqui ? COLOR.aqui : COLOR.boton
      c.fillRect(r.x + 15, y + BOTON.alto / 2 - 2, 5, 5)
    }
  }
}
