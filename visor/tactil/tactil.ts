// The console pad on a phone's screen. It writes the same key flags and stick record as keyboard and pad,
// and works the equipment menus through the inventory's own pad word.

import { PAD } from '../comun/equipo'
import { limitar } from '../comun/unidades'
import { alCambiar, tactil, vibraActiva } from '../controles'
import { decir, type Frase, idioma } from '../idioma'
import { Gatillo } from './gatillo'
import { type Caja, cajasHud, type DisposicionHud, lugarGatillo, type Margenes, techo } from './lugar'
import { capturar, PalancaTactil, type RegistroPalanca } from './palanca'
import { oirToques } from './toques'

export interface InventarioTactil {
  /** A menu is open. */
  readonly abierto: boolean
  /** Which one: 0 items, 1 weapons. */
  readonly menu?: number
  /** Bits that are held through `botonVR`. */
  readonly toque?: number
  /** Bits whose menu never stays open after a tap. */
  readonly mascaraPad?: number
  /** The character without weapons is played. */
  readonly sinArmas?: boolean
  /** Holds or releases a button. */
  botonVR?(bit: number, abajo: boolean): void
}

const UTILES = ['saltar', 'vuelo', 'l1', 'r1', 'l2', 'r2'] as const
/** Buttons that aren't always of use. */
export type BotonUtil = (typeof UTILES)[number] | 'camara'

export interface ContextoTactil {
  tac: RegistroPalanca
  teclas: Record<string, boolean | undefined>
  /** Presses or releases a key, in whose place a button stands. */
  tecla(codigo: string, abajo: boolean): void
  /** Read at every use: it may arrive later than the page. */
  readonly inventario: InventarioTactil | null
  /** The player controls a stage. */
  jugando(): boolean
  /** 0 standing, 1 crouched, 2 prone. */
  postura(): number
  golpe(): void
  agachar(): void
  disparar(): void
  /** The fire button was let go. */
  soltar(): void
  saltar(): void
  /** Toggles flight and answers whether it is on. */
  vuelo(): boolean
  /** L1 (1) or R1 (2), which lean the eye round a corner, goes down or up. */
  asomar?(boton: 1 | 2, abajo: boolean): void
  /** The fire button would grab somebody now. */
  agarra?(): boolean
  /** He holds somebody: the same button chokes him. */
  ahorca?(): boolean
  /** The HUD's layout record; without one nothing has to be kept clear. */
  disposicion?(): DisposicionHud
  /** False hides a button that would do nothing now. Asked when the controller appears, and through `mostrarUtiles`. */
  sirve?(boton: BotonUtil): boolean
}

/** What the page is doing in this frame. */
export interface CuadroTactil {
  /** A scene or radio chain plays. */
  cine?: boolean
  radio?: boolean
  titulo?: boolean
  /** The radio screen is open. */
  vocast?: boolean
  gameOver?: boolean
  /** The headset presents. */
  xr?: boolean
  /** The save menus are open. */
  partida?: boolean
  /** The side menu is open. */
  menu?: boolean
  /** The free camera is on. */
  camara?: boolean
  catalogo?: boolean
  /** A stage is played. */
  juego?: boolean
  museo?: boolean
}

type Modo = 'juego' | 'camara' | 'museo' | 'explorar'
type Accion = (abajo: boolean, t: number) => void

interface Boton {
  el: HTMLElement
  rotulo: HTMLElement | null
  accion: Accion | undefined
  /** The finger that holds it. */
  puntero: number | null
}

/** On small circles: seven letters at most. */
const ROTULOS = {
  agachar: { en: 'CROUCH', es: 'AGACHAR' },
  parar: { en: 'STAND', es: 'PARAR' },
  arma: { en: 'FIRE', es: 'ARMA' },
  agarrar: { en: 'GRAB', es: 'AGARRAR' },
  ahorcar: { en: 'CHOKE', es: 'AHORCAR' },
  espada: { en: 'BLADE', es: 'ESPADA' },
  armas: { en: 'ARMS', es: 'ARMAS' },
  rayo: { en: 'RAY', es: 'RAYO' },
} as const
type Fuego = 'arma' | 'agarrar' | 'ahorcar' | 'espada'

const SIN_INVENTARIO: InventarioTactil = { abierto: false }

export class Tactil {
  private readonly raiz = elemento('tactil')
  private readonly joy = elemento('joy')
  private readonly rombo = elemento('rombo')
  private readonly btnCam = document.getElementById('btn-cam')
  private readonly palanca: PalancaTactil
  private readonly botones = new Map<string, Boton>()
  private readonly items = new Gatillo(0, PAD.L2)
  private readonly armas = new Gatillo(1, PAD.R2)
  private readonly radio = document.getElementsByClassName('vocast-boton')

  private oculto = true
  private modo: Modo | null = null
  /** Fire is held. */
  private tirando = false
  /** Direction bit that the stick holds in a menu. */
  private direccion = 0
  /** What the last layout was made from. */
  private readonly clave: unknown[] = []
  private seguro: Margenes = { t: 0, r: 0, b: 0, l: 0 }
  private posturaVista = 0
  /** What the fire button does, and in which language it was written. */
  private fuego: Fuego | null = null
  private lengua = ''

  constructor(private readonly ctx: ContextoTactil) {
    document.body.classList.add('tactil')
    this.raiz.hidden = true
    this.palanca = new PalancaTactil(this.joy, ctx.tac, () => this.vibrar(8))
    const acciones = this.acciones()
    for (const el of this.raiz.querySelectorAll<HTMLElement>('[data-b]')) {
      const nombre = el.dataset.b!
      const boton: Boton = { el, rotulo: el.querySelector('span'), accion: acciones[nombre], puntero: null }
      this.botones.set(nombre, boton)
      this.enganchar(boton, nombre !== 'cuadrado')
    }
    // The page itself changes the mode; here the button only answers the finger.
    if (this.btnCam) this.enganchar({ el: this.btnCam, rotulo: null, accion: undefined, puntero: null })
    oirToques()
    addEventListener('resize', () => this.medir())
    addEventListener('hud-modo', () => this.olvidarLugar())
    this.medir()
    this.aplicarConfig()
    alCambiar(() => this.aplicarConfig())
    Object.assign(window, { __tactil: this })
  }

  private get inv(): InventarioTactil {
    return this.ctx.inventario ?? SIN_INVENTARIO
  }

  /** What each button does when it goes down and up. */
  private acciones(): Record<string, Accion | undefined> {
    const { ctx } = this
    const hombrera =
      (bit: number, boton: 1 | 2): Accion =>
      abajo => {
        this.inv.botonVR?.(bit, abajo)
        ctx.asomar?.(boton, abajo)
      }
    const gatillo =
      (g: Gatillo): Accion =>
      (abajo, t) =>
        abajo ? g.apretar(this.inv, t) : g.soltar(this.inv, t)
    let usando = false
    return {
      circulo: abajo => {
        if (usando || (abajo && this.inv.abierto)) {
          usando = abajo
          this.inv.botonVR?.(PAD.CIR, abajo)
          return
        }
        ctx.tecla('KeyG', abajo)
        if (abajo && ctx.jugando()) ctx.golpe()
      },
      cruz: abajo => {
        ctx.tecla('KeyC', abajo)
        if (abajo && !this.inv.abierto) ctx.agachar()
      },
      cuadrado: abajo => {
        if (!abajo) this.soltarTiro()
        else if (ctx.jugando() && !this.inv.abierto) {
          this.tirando = true
          ctx.disparar()
        }
      },
      triangulo: abajo => {
        ctx.tecla('KeyE', abajo)
      },
      l2: gatillo(this.items),
      r2: gatillo(this.armas),
      l1: hombrera(PAD.L1, 1),
      r1: hombrera(PAD.R1, 2),
      saltar: abajo => {
        if (abajo) ctx.saltar()
      },
      vuelo: abajo => {
        if (abajo) this.botones.get('vuelo')?.el.classList.toggle('fijo', ctx.vuelo())
      },
    }
  }

  private enganchar(boton: Boton, vibra = true): void {
    const { el } = boton
    el.addEventListener('pointerdown', e => {
      e.preventDefault()
      if (boton.puntero !== null) return
      boton.puntero = e.pointerId
      capturar(el, e.pointerId)
      el.classList.add('apretado')
      if (vibra) this.vibrar()
      boton.accion?.(true, e.timeStamp)
    })
    const soltar = (e: PointerEvent) => {
      if (e.pointerId === boton.puntero) this.levantar(boton, e.timeStamp)
    }
    for (const tipo of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
      el.addEventListener(tipo, soltar)
    }
    el.addEventListener('contextmenu', e => e.preventDefault())
  }

  private levantar(boton: Boton, t: number): void {
    boton.puntero = null
    boton.el.classList.remove('apretado')
    boton.accion?.(false, t)
  }

  private soltarTiro(): void {
    if (!this.tirando) return
    this.tirando = false
    this.ctx.soltar()
  }

  vibrar(ms = 12): void {
    if (tactil.vibraToque && vibraActiva()) navigator.vibrate?.(ms)
  }

  /** Takes over the touch settings. */
  aplicarConfig(): void {
    document.documentElement.style.setProperty('--tk', String(limitar(tactil.tam, 0.5, 2)))
    this.raiz.style.setProperty('--top', String(limitar(tactil.opacidad, 0.2, 1)))
    this.raiz.classList.toggle('zurdo', tactil.zurdo)
    document.body.classList.toggle('tac-zurdo', tactil.zurdo)
    this.olvidarLugar()
  }

  /** Once a display frame, before any early exit of the main loop. */
  cuadro(e: CuadroTactil): void {
    const oculto = !!(
      e.titulo ||
      e.partida ||
      e.xr ||
      e.vocast ||
      e.gameOver ||
      e.menu ||
      e.catalogo ||
      (e.cine && !e.camara)
    )
    if (oculto !== this.oculto) {
      this.oculto = oculto
      if (oculto) this.soltarTodo()
      else this.mostrarUtiles()
      this.raiz.hidden = oculto
    }
    this.ponerModo(e.camara ? 'camara' : e.juego ? 'juego' : e.museo ? 'museo' : 'explorar')
    this.mostrarCamara(e)
    if (oculto) return

    const { inv } = this
    this.items.cuadro(inv)
    this.armas.cuadro(inv)
    this.marcar('l2', this.items.fijo)
    this.marcar('r2', this.armas.fijo)
    this.ponerDireccion(inv.abierto && this.ctx.tac.joy !== null ? this.direccionPalanca() : 0)
    this.rotular(inv.sinArmas ?? false)
    this.ubicar()
  }

  private ponerModo(modo: Modo): void {
    if (modo === this.modo) return
    if (this.modo === 'juego') this.soltarTodo(true)
    this.modo = modo
    this.raiz.dataset.modo = modo
    document.body.classList.toggle('tac-juego', modo === 'juego')
    this.mostrarUtiles()
  }

  /** Asks again which buttons are of use. */
  mostrarUtiles(): void {
    for (const b of UTILES) {
      const el = this.botones.get(b)?.el
      if (el) el.hidden = this.ctx.sirve?.(b) === false
    }
  }

  private mostrarCamara(e: CuadroTactil): void {
    if (!this.btnCam) return
    const sirve = this.ctx.sirve?.('camara') !== false
    const fuera = !sirve || e.xr || e.titulo || e.partida || !(e.camara || e.cine || e.juego)
    const oculto = !!(fuera || (!e.camara && (e.vocast || e.radio || e.gameOver)))
    if (this.btnCam.hidden !== oculto) this.btnCam.hidden = oculto
  }

  private marcar(nombre: string, fijo: boolean): void {
    const el = this.botones.get(nombre)?.el
    if (el && el.classList.contains('fijo') !== fijo) el.classList.toggle('fijo', fijo)
  }

  private direccionPalanca(): number {
    const { x, y } = this.ctx.tac
    if (Math.max(Math.abs(x), Math.abs(y)) <= 0.5) return 0
    if (Math.abs(x) > Math.abs(y)) return x > 0 ? PAD.DER : PAD.IZQ
    return y > 0 ? PAD.ARRIBA : PAD.ABAJO
  }

  private ponerDireccion(bit: number): void {
    if (bit === this.direccion) return
    if (this.direccion) this.inv.botonVR?.(this.direccion, false)
    if (bit) this.inv.botonVR?.(bit, true)
    this.direccion = bit
  }

  private escribir(nombre: string, frase: Frase): void {
    const rotulo = this.botones.get(nombre)?.rotulo
    if (rotulo) rotulo.textContent = decir(frase)
  }

  private rotular(sinArmas: boolean): void {
    const postura = this.ctx.postura()
    const traduce = this.lengua !== idioma.texto
    this.lengua = idioma.texto
    if (postura !== this.posturaVista || traduce) {
      this.posturaVista = postura
      this.marcar('cruz', postura > 0)
      this.escribir('cruz', postura > 0 ? ROTULOS.parar : ROTULOS.agachar)
    }
    const fuego = sinArmas
      ? 'espada'
      : this.ctx.ahorca?.()
        ? 'ahorcar'
        : this.ctx.agarra?.()
          ? 'agarrar'
          : 'arma'
    if (fuego === this.fuego && !traduce) return
    this.fuego = fuego
    this.escribir('cuadrado', ROTULOS[fuego])
    this.raiz.classList.toggle('vessik', sinArmas)
    this.escribir('r2', sinArmas ? ROTULOS.rayo : ROTULOS.armas)
  }

  /** Lets go of all that fingers hold, as when the controller disappears under them. */
  private soltarTodo(menosPalanca = false): void {
    const { teclas } = this.ctx
    for (const boton of this.botones.values()) {
      if (boton.puntero !== null) this.levantar(boton, performance.now())
    }
    teclas.KeyE = false
    teclas.KeyG = false
    teclas.KeyC = false
    this.items.soltarTodo(this.inv)
    this.armas.soltarTodo(this.inv)
    this.ponerDireccion(0)
    if (!menosPalanca) this.palanca.soltar()
  }

  /** Insets of the screen's notches and bars: the styles give them to the root as its padding. */
  private medir(): void {
    const e = getComputedStyle(this.raiz)
    const px = (v: string) => Number.parseFloat(v) || 0
    this.seguro = { t: px(e.paddingTop), r: px(e.paddingRight), b: px(e.paddingBottom), l: px(e.paddingLeft) }
    this.olvidarLugar()
  }

  private olvidarLugar(): void {
    this.clave.length = 0
  }

  private cambio(i: number, v: unknown): boolean {
    if (this.clave[i] === v && i in this.clave) return false
    this.clave[i] = v
    return true
  }

  /** What the triggers must keep clear, in CSS pixels. */
  rectsHud(): Caja[] {
    const d = this.ctx.disposicion?.()
    const cajas = d ? cajasHud(d, true) : []
    for (const el of [document.getElementById('mostrar'), this.radio[0]]) {
      const r = el?.getBoundingClientRect()
      if (r?.width) cajas.push({ x: r.left, y: r.top, w: r.width, h: r.height })
    }
    return cajas
  }

  /** The diamond grows up to what the HUD has above it. */
  private dejarTecho(deLado: boolean): void {
    const d = deLado ? this.ctx.disposicion?.() : undefined
    const w = this.rombo.offsetWidth
    const ventana = { w: innerWidth, h: innerHeight }
    const alto = d ? techo(tactil.zurdo, w, cajasHud(d, false), ventana, this.seguro) : 0
    document.body.style.setProperty('--techo', `${Math.round(alto)}px`)
  }

  /** Places the menu triggers around the HUD. Only work when something changed. */
  ubicar(): void {
    const radio = this.radio[0]
    let cambio = this.cambio(0, this.ctx.disposicion?.().clave)
    cambio = this.cambio(1, innerWidth) || cambio
    cambio = this.cambio(2, innerHeight) || cambio
    cambio = this.cambio(3, radio instanceof HTMLElement && radio.offsetWidth > 0) || cambio
    cambio = this.cambio(4, this.modo) || cambio
    // Other modes have no triggers; in portrait the styles place them.
    if (!cambio || this.modo !== 'juego') return
    const deLado = innerWidth > innerHeight
    this.dejarTecho(deLado)
    const joy = caja(this.joy)
    const rombo = caja(this.rombo)
    if (!joy.w || !rombo.w) {
      this.olvidarLugar()
      return
    }
    const hud = deLado ? this.rectsHud() : []
    const ventana = { w: innerWidth, h: innerHeight }
    for (const nombre of ['l2', 'r2']) {
      const el = this.botones.get(nombre)?.el
      if (!el) continue
      const izquierda = nombre === 'l2'
      const tam = { w: el.offsetWidth || 112, h: el.offsetHeight || 48 }
      const debajo = izquierda === tactil.zurdo ? rombo : joy
      const p = deLado ? lugarGatillo(izquierda, tam, debajo, hud, ventana, this.seguro) : null
      el.style.left = p ? `${p.x}px` : ''
      el.style.top = p ? `${p.y}px` : ''
    }
  }

  /** For diagnostics. */
  estado(): { x: number; y: number; correr: boolean; joy: boolean } {
    const { x, y, correr, joy } = this.ctx.tac
    return { x: Math.round(x * 100) / 100, y: Math.round(y * 100) / 100, correr, joy: joy !== null }
  }

  teclaE(): boolean {
    return this.ctx.teclas.KeyE ?? false
  }
}

function elemento(id: string): HTMLElement {
  const el = document.getElementById(id)
  if (!el) throw new Error(`The page lacks #${id}`)
  return el
}

function caja(el: HTMLElement): Caja {
  const r = el.getBoundingClientRect()
  return { x: r.left, y: r.top, w: r.width, h: r.height }
}
