// The room's screen: a picture at double size, a bar of buttons below it, and the keys while it is there.
import { mando } from '../controles'
import { BARRA, type Boton, botonDe, leerMando } from './botones'

export const W = 320
export const H = 224
/** Above the game, below the debug panel. */
const NIVEL = 46
/** Height that the bar keeps, px. */
const BARRA_PX = 64

export class Capa {
  readonly raiz = document.createElement('div')
  readonly x: CanvasRenderingContext2D
  private readonly teclas = new Set<Boton>()
  private readonly dedos = new Set<Boton>()
  private readonly pad = new Set<Boton>()
  private readonly padAntes = new Set<Boton>()
  private readonly todos = new Set<Boton>()
  private primera = true
  private readonly quitar = new AbortController()

  constructor(private readonly apretar: (b: Boton) => void) {
    const { raiz } = this
    raiz.id = 'desarrollo'
    raiz.style.cssText = `position:fixed;inset:0;z-index:${NIVEL};background:#000;display:flex;flex-direction:column;
      align-items:center;justify-content:center;user-select:none;-webkit-user-select:none;touch-action:none`
    const cv = document.createElement('canvas')
    cv.width = 2 * W
    cv.height = 2 * H
    const proporcion = W / H
    cv.style.cssText = `image-rendering:pixelated;width:min(100vw, (100vh - ${BARRA_PX}px) * ${proporcion});
      aspect-ratio:${W}/${H}`
    const x = cv.getContext('2d')
    if (!x) throw new Error('no 2D canvas')
    x.imageSmoothingEnabled = false
    this.x = x
    raiz.append(cv, this.barra())
    const { signal } = this.quitar
    // Before the page's own: nothing of the game below may hear a key.
    addEventListener('keydown', e => this.alApretar(e), { capture: true, signal })
    addEventListener('keyup', e => this.alSoltar(e), { capture: true, signal })
    document.body.append(raiz)
  }

  private barra(): HTMLElement {
    const barra = document.createElement('div')
    barra.style.cssText = 'display:flex;flex-wrap:wrap;justify-content:center;gap:4px;padding:8px 4px'
    for (const [b, signo] of BARRA) {
      const e = document.createElement('button')
      e.type = 'button'
      e.tabIndex = -1
      e.textContent = signo
      e.style.cssText = `min-width:40px;height:40px;font:14px QVR8,monospace;color:#cfe;background:#123;
        border:1px solid #375`
      e.addEventListener('pointerdown', ev => {
        ev.preventDefault()
        this.dedos.add(b)
        this.apretar(b)
      })
      for (const fin of ['pointerup', 'pointerleave', 'pointercancel'])
        e.addEventListener(fin, () => this.dedos.delete(b))
      barra.append(e)
    }
    return barra
  }

  private alApretar(e: KeyboardEvent): void {
    // Reloading, and the developers' own keys, go on working.
    if (e.ctrlKey || e.metaKey || /^F\d/.test(e.code)) return
    e.preventDefault()
    e.stopImmediatePropagation()
    const b = botonDe(e.code)
    if (!b || e.repeat || this.teclas.has(b)) return
    this.teclas.add(b)
    this.apretar(b)
  }

  private alSoltar(e: KeyboardEvent): void {
    const b = botonDe(e.code)
    if (!b) return
    e.stopImmediatePropagation()
    this.teclas.delete(b)
  }

  /** Once a tick: what is held, wherever it comes from. What the pad held before the screen came presses nothing. */
  leer(): ReadonlySet<Boton> {
    const { pad, padAntes, todos } = this
    padAntes.clear()
    for (const b of pad) padAntes.add(b)
    pad.clear()
    leerMando(mando(), pad)
    if (!this.primera) for (const b of pad) if (!padAntes.has(b)) this.apretar(b)
    this.primera = false
    todos.clear()
    for (const de of [this.teclas, this.dedos, pad]) for (const b of de) todos.add(b)
    return todos
  }

  cerrar(): void {
    this.quitar.abort()
    this.raiz.remove()
  }
}
