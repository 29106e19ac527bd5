// What moves on the status display, in ticks of 1/30 s: the trailing red part of LIFE, the bar that
// slides in and out, the console of the alert panel, the sweep that wipes it away.

export const MODO_RADAR = { normal: 0, jamming: 1, evasion: 2, alerta: 3 } as const
export type ModoRadar = (typeof MODO_RADAR)[keyof typeof MODO_RADAR]

export const BARRA = { OCULTA: 0, BAJA: 1, QUIETA: 2, SUBE: 3 } as const
type EstadoBarra = (typeof BARRA)[keyof typeof BARRA]

/** Frame places of the LIFE bar: at rest and out of sight. */
const REPOSO = 16
const FUERA = -48
const PASO_BARRA = 8
/** Ticks that LIFE stays after its last change. */
const ESPERA = 150
/** Ticks before the red part starts to fall, and how far it falls in each. */
const DEMORA = 10
const CAIDA = 64
/** Ticks of the red label after a hit. */
const DAÑO = 8
/** Ticks that O2 stays once it is full again, while LIFE is kept up. */
const MARCA_O2 = -106
const O2_LLENO = 1024
const BARRIDO = 93
/** Effects: radar jammed, radar back. */
const SE_JAMMING = 120
const SE_RADAR = 14

export interface Tic {
  /** Life, its maximum and oxygen, in points. */
  vida: number
  max: number
  o2: number
  modo: ModoRadar
  /** Somebody wants LIFE to stay: an open menu, an encounter's bars. */
  pedida: boolean
  /** The layout keeps LIFE always shown. */
  fija: boolean
  sonar?: ((id: number) => void) | undefined
}

export class Animacion {
  f = 0
  /** Drawn anew each tick: the panel's interference. */
  semilla = 1
  /** Life still shown; −1 before the first tick. */
  mostrada = -1
  demora = DEMORA
  dañoPedido = false
  dañoCuenta = 0
  readonly barra = { estado: BARRA.OCULTA as EstadoBarra, y: FUERA, espera: 0, o2: 0 }
  /** Cursor of the panel's console. */
  readonly cons = { x: 0, y: 0 }
  /** Length left of the green sweep. */
  barrido = 0
  modoAntes: ModoRadar = MODO_RADAR.normal

  paso(e: Tic): void {
    this.f++
    this.semilla = Math.floor(Math.random() * 2 ** 32)
    const cambio = this.seguirVida(e.vida) || e.o2 < O2_LLENO
    if (e.o2 < O2_LLENO) this.barra.o2 = MARCA_O2
    if (this.dañoPedido) this.dañoCuenta = DAÑO
    else if (this.dañoCuenta > 0) this.dañoCuenta--
    this.dañoPedido = false
    if (e.fija) {
      Object.assign(this.barra, { estado: BARRA.QUIETA, y: REPOSO, o2: e.o2 < O2_LLENO ? MARCA_O2 : 0 })
    } else this.moverBarra(cambio || e.pedida || e.max / 2 >= e.vida, e.o2 >= O2_LLENO)
    this.moverPanel(e.modo)
    if (e.modo === MODO_RADAR.normal && this.modoAntes !== MODO_RADAR.normal) this.barrido = BARRIDO
    if (e.modo === MODO_RADAR.jamming && this.modoAntes === MODO_RADAR.normal) e.sonar?.(SE_JAMMING)
    if (e.modo === MODO_RADAR.normal && this.modoAntes === MODO_RADAR.jamming) e.sonar?.(SE_RADAR)
    this.modoAntes = e.modo
  }

  /** The red part waits, then falls towards the life. Answers whether they differed. */
  private seguirVida(vida: number): boolean {
    if (this.mostrada < 0) this.mostrada = vida
    if (this.mostrada === vida) {
      this.demora = DEMORA
      return false
    }
    if (vida > this.mostrada) this.mostrada = vida
    else if (this.demora > 0) this.demora--
    else this.mostrada = Math.max(vida, this.mostrada - CAIDA)
    return true
  }

  private moverBarra(mostrar: boolean, o2Lleno: boolean): void {
    const b = this.barra
    switch (b.estado) {
      case BARRA.OCULTA:
      case BARRA.SUBE:
        if (mostrar) {
          if (b.estado === BARRA.OCULTA) b.y = FUERA
          b.estado = BARRA.BAJA
          this.dañoCuenta = 0
        } else if (b.estado === BARRA.SUBE) {
          b.y -= PASO_BARRA
          if (b.y <= FUERA) {
            b.y = FUERA
            b.estado = BARRA.OCULTA
          }
        }
        break
      case BARRA.BAJA:
        b.y += PASO_BARRA
        if (b.y >= REPOSO) {
          b.y = REPOSO
          b.estado = BARRA.QUIETA
          b.espera = ESPERA
        }
        break
      case BARRA.QUIETA:
        if (mostrar) {
          b.espera = ESPERA
          if (b.o2) b.o2++
        } else if (--b.espera <= 0) b.estado = BARRA.SUBE
    }
    if (b.estado === BARRA.OCULTA && o2Lleno) b.o2 = 0
  }

  private moverPanel(modo: ModoRadar): void {
    const c = this.cons
    if (modo === MODO_RADAR.normal) {
      if (this.barrido > 0) this.barrido -= 2
      if (this.barrido <= 0) {
        c.x = 0
        c.y = 0
      }
      return
    }
    c.x++
    if (modo === MODO_RADAR.jamming ? c.x < 57 : c.x <= 24) return
    c.x = 0
    c.y++
  }
}
