// The title's theme. Every call to the sound may fail: a silent title is still a title.
import { CODIGO } from '../comun/codigos_sonido'
import type { SonidoTitulo } from './tipos'

/** Key of the title's sound set. */
const JUEGO = 'title'

const intentar = (f: () => unknown): void => {
  try {
    const r = f()
    if (r instanceof Promise) r.catch(() => {})
  } catch {
    // See above.
  }
}

export class Musica {
  suena = false

  constructor(private readonly sonido: SonidoTitulo) {}

  empezar(): void {
    if (this.suena) return
    this.suena = true
    const { sonido: s } = this
    intentar(() => {
      if (!s.cargarEscenario || s.escenario === JUEGO) return s.cancion(1)
      return s.cargarEscenario(JUEGO).then(() => {
        // It was stopped while it loaded, and nothing else took its place.
        if (!this.suena && s.escenario === JUEGO) this.enviar(CODIGO.para)
      })
    })
  }

  /** `codigo` says how: at once, or fading out. */
  parar(codigo: number = CODIGO.para): void {
    if (!this.suena) return
    this.suena = false
    const { sonido: s } = this
    // The sound would begin with it at the first gesture.
    if (s.listo === false && s.escenario === JUEGO) s.escenario = null
    this.enviar(codigo)
  }

  /** The driver has ended it already. */
  olvidar(): void {
    this.suena = false
  }

  private enviar(codigo: number): void {
    const { sonido: s } = this
    intentar(() => (s.codigo ? s.codigo(codigo) : s.cancion(0)))
  }

  despertar(): void {
    intentar(() => this.sonido.iniciar?.())
  }

  se(id: number): void {
    intentar(() => this.sonido.se(id))
  }
}
