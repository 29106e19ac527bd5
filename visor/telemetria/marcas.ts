// Marks: what the player sees together with how the game stands, for faults that raise no error. A tester makes them by
// hand; others come by themselves at moments that are worth a look, and when the headset's picture stays black.
import { pulsar } from '../comun/pulso'
import { decir } from '../idioma'
import type { Pasadas } from './pasadas'
import type { Evento } from './sonda'
import { dos, type Mirador, posDe, progresoDe, trabasActivas } from './vista'
import { dibujarVista, revelar, type Vista } from './vistazo'

export const A_MANO = 'marca'

/**
 * Counts automatic marks over the life of one `Marcas`; marks by hand are not limited by it.
 */
const MAX_AUTO = 80
/** ms between two marks. */
const ENTRE = { mano: 2000, auto: 15_000, negro: 60_000 } as const
const ANCHO = { mano: 960, auto: 640, negro: 40 } as const
/** A view that takes longer disturbs whoever plays, ms. */
const CARO = 120
const VIGILIA = 20_000 // ms
export const CADA_NEGRO = 3000 // ms
const NEGRO = 3
/**
 * Dark samples in a row before a mark: at one check every 3000 ms, a single dark moment such as a
 * fade is not enough.
 */
const SEGUIDAS = 2
const AVISO = 1200 // ms
const PULSO = { fuerza: 0.9, ms: 120 } as const

/**
 * Turns a throw into undefined, so one unreadable value can't cost the whole mark.
 */
const quizas = <T>(f: () => T): T | undefined => {
  try {
    return f()
  } catch {
    return undefined
  }
}

export interface ParaMarcas {
  mirador: Mirador
  pasadas: Pasadas
  prendida(): boolean
  /** Sends one event at once, with its picture. */
  mandar(e: Evento, foto?: string): void
}

export class Marcas {
  n = 0
  private autos = 0
  private apagadas = false
  /**
   * Minus infinity lets the first mark of each kind pass without a wait.
   */
  private ultima = { mano: -Infinity, auto: -Infinity, negro: -Infinity }
  private readonly claves = new Set<string>()
  private oscuras = 0
  private vigilia = -Infinity

  constructor(private readonly p: ParaMarcas) {}

  /**
   * `prendida` and `mandar` are called detached from `p`, so what is handed in must not depend on
   * `this`. A mark that comes too early is dropped, not queued: after one by hand at 10,000 ms,
   * 11,500 is refused and 12,000 passes.
   */
  marcar(motivo: string, extra: Record<string, unknown> = {}): void {
    const { prendida, mandar, mirador, pasadas } = this.p
    const clase = motivo === A_MANO ? 'mano' : 'auto'
    const ahora = mirador.ahora()
    if (!prendida() || ahora - this.ultima[clase] < ENTRE[clase]) return
    if (clase === 'auto' && (this.apagadas || this.autos >= MAX_AUTO)) return
    // The wait and the quota are spent before drawing, so a mark without a picture uses them up
    // too.
    this.ultima[clase] = ahora
    if (clase === 'auto') this.autos++
    // If this drawing proves too slow, the mark itself is still sent; only later automatic ones
    // stop.
    const { vista, foto } = this.medir('marca', () => {
      const vista = dibujarVista(pasadas, ANCHO[clase])
      return { vista, foto: vista ? revelar(vista) : undefined }
    })
    const estado = this.estado()
    // `extra` is spread last, so its fields replace those of the same name from the state.
    mandar(
      {
        tipo: 'marca',
        motivo,
        n: ++this.n,
        ...estado,
        luz: vista?.luz,
        luzMax: vista?.max,
        sinFoto: vista ? undefined : true,
        ...extra,
      },
      foto,
    )
    if (clase === 'mano') quizas(() => this.confirmar())
  }

  /** The next automatic mark needn't wait. */
  urgente(motivo: string, extra?: Record<string, unknown>): void {
    // Lifts only the wait: the quota and the switch-off for slow devices still hold.
    this.ultima.auto = -Infinity
    this.marcar(motivo, extra)
  }

  marcarUnaVez(clave: string, motivo: string, demora: number): void {
    const { mirador } = this.p
    if (!mirador.xr() || this.claves.has(clave)) return
    // The key is spent on scheduling, so it stays used even if the headset has stopped presenting
    // when the delay ends. A call outside the headset spends nothing.
    this.claves.add(clave)
    setTimeout(() => mirador.xr() && this.marcar(motivo), demora)
  }

  vigilar(): void {
    this.vigilia = this.p.mirador.ahora() + VIGILIA
  }

  vista(ancho: number): Vista | null {
    return dibujarVista(this.p.pasadas, ancho)
  }

  /** How the game stands; what can't be read is left out. */
  private estado(): Record<string, unknown> {
    const { mirador: m, pasadas } = this.p
    const p = m.pagina()
    const xr = m.xr()
    // Each field is a function of its own, so that `quizas` can catch a failure in one without
    // losing the others.
    const leer: Record<string, () => unknown> = {
      esc: () => m.esc(),
      modo: () => m.modo(),
      progreso: () => progresoDe(m),
      xr: () => xr,
      titulo: () => p?.titulo?.visible || undefined,
      cine: () =>
        p?.demo && p.demo.estado !== 'vacia' ? { estado: p.demo.estado, id: p.demo.sector } : undefined,
      vocast: () => (p?.vocast?.abierto ? { freq: p.vocast.freq } : undefined),
      // Keeps the names of the locks that are set: { a: true, b: false } gives ['a'].
      trabas: () => Object.entries(p?.trabas ?? {}).flatMap(([k, v]) => (v ? k : [])),
      arma: () => p?.inventario && m.nombreArma(p.inventario.arma),
      item: () => p?.inventario && m.nombreItem(p.inventario.item),
      vida: () => p?.inventario?.getVida(),
      alerta: () => p?.juego?.modo || undefined,
      muerto: () => p?.juego?.muerto || undefined,
      pos: () => posDe(m),
      cend: () => (p?.vr && p.vr.estado !== 'off' ? p.vr.estado : undefined),
      ojos: () => {
        const o = xr ? p?.ojosVR?.() : null
        return o
          ? { ojos: dos(o.ojos), camY: dos(o.camY), vista: dos(o.vista), sentado: o.sentado }
          : undefined
      },
      // A plus sign marks the passes whose `auto` is not set.
      pasadas: () => pasadas.lista.map(q => `${q.escena.name || q.escena.type || '?'}${q.auto ? '' : '+'}`),
      ultimoError: () => m.ultimoError(),
    }
    return Object.fromEntries(Object.entries(leer).map(([k, f]) => [k, quizas(f) ?? undefined]))
  }

  /** Tells the tester that it is done. */
  private confirmar(): void {
    const { R } = this.p.pasadas
    if (R.xr.isPresenting) {
      for (const { gamepad } of R.xr.getSession()?.inputSources ?? []) {
        const [motor] = gamepad?.hapticActuators ?? []
        if (motor) pulsar(motor, PULSO.fuerza, PULSO.ms)
        else
          void gamepad?.vibrationActuator?.playEffect('dual-rumble', {
            duration: PULSO.ms,
            strongMagnitude: PULSO.fuerza,
          })
      }
      return
    }
    // The page's notice takes no pointer events, so it can't swallow a tap meant for the game
    // below it.
    const cartel = document.createElement('div')
    cartel.textContent = decir({ en: 'MARK SAVED', es: 'MARCA GUARDADA' })
    cartel.style.cssText =
      'position:fixed;top:12px;left:50%;transform:translateX(-50%);z-index:2147483647;pointer-events:none;' +
      'padding:6px 14px;background:#000c;color:#fff;font:14px sans-serif;border-radius:4px'
    document.body.append(cartel)
    setTimeout(() => cartel.remove(), AVISO)
  }

  /** On a slow device the marks that nobody asked for end. */
  private medir<T>(causa: string, f: () => T): T {
    // `f` must be synchronous, or only its start would be timed. Exactly 120 ms still passes; 121
    // ends the automatic marks for good, since nothing sets `apagadas` back. Slow marks by hand
    // count as well.
    const { mirador, pasadas } = this.p
    const antes = mirador.ahora()
    const r = f()
    const ms = Math.round(mirador.ahora() - antes)
    if (ms > CARO && !this.apagadas) {
      this.apagadas = true
      const msg = `marcas automáticas apagadas: volver a dibujar (${causa}) tardó ${ms} ms`
      mirador.poner({ tipo: 'info', msg, ms, pasadas: pasadas.lista.length })
    }
    return r
  }

  // ---------------------------------------------------------------- a black picture

  /** Every `CADA_NEGRO` ms. */
  mirarNegro(): void {
    if (!this.hayQueMirar()) {
      this.oscuras = 0
      return
    }
    const { mirador, pasadas } = this.p
    const sinPasadas = !pasadas.lista.length
    const vista = sinPasadas ? null : this.medir('control de negro', () => this.vista(ANCHO.negro))
    // No passes at all count as dark, but a view that could not be drawn does not, and it restarts
    // the count.
    const oscura = sinPasadas || (vista !== null && vista.luz < NEGRO)
    this.oscuras = oscura ? this.oscuras + 1 : 0
    const ahora = mirador.ahora()
    // With a picture dark from 0 ms on, the checks at 0 and 3000 make the first mark at 3000. At
    // 63,000 exactly 60,000 have passed, which is still refused, so the next comes at 66,000.
    if (this.oscuras < SEGUIDAS || ahora - this.ultima.negro <= ENTRE.negro) return
    this.ultima.negro = ahora
    this.urgente('pantalla negra', { sinPasadas: sinPasadas || undefined, muestras: this.oscuras })
  }

  private hayQueMirar(): boolean {
    const { mirador: m } = this.p
    const p = m.pagina()
    // The black check draws too, so it ends together with the automatic marks on a slow device.
    if (this.apagadas || !m.xr() || !p || p.titulo?.visible || !p.juego || p.trabas.misiones) return false
    if (p.vr && p.vr.estado !== 'off') return false
    // Looks during the 20 seconds after `vigilar`, and beyond them only while some lock other than
    // `misiones` is active.
    return m.ahora() < this.vigilia || trabasActivas(m).some(k => k !== 'misiones')
  }
}
