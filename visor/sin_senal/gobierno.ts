// While a dialog stands over the game, keys and pads work the dialog and nothing else. Loaded when the first
// dialog opens: the input component must not load before the game does.
import { soltarMouse } from '../comun/mouse'
import { apretadoCrudo, B, bloquearEntrada, bloquearMando, mandosCrudos } from '../controles'
import { type Direccion, NavMando } from '../nav_mando'

type Orden = Direccion | 'ok' | 'atras'

const BOTONES: readonly (readonly [boton: number, orden: Orden])[] = [
  [B.ARRIBA, 'arriba'],
  [B.ABAJO, 'abajo'],
  [B.IZQ, 'izq'],
  [B.DER, 'der'],
  [B.CIRCULO, 'ok'],
  [B.START, 'ok'],
  [B.CRUZ, 'atras'],
]
/** Throw of the stick that counts as a direction. */
const UMBRAL = 0.6

const TECLAS: Record<string, Orden> = {
  ArrowUp: 'arriba',
  ArrowDown: 'abajo',
  ArrowLeft: 'izq',
  ArrowRight: 'der',
  Tab: 'abajo',
  Enter: 'ok',
  NumpadEnter: 'ok',
  Space: 'ok',
  Escape: 'atras',
}

function ordenesMando(): Set<Orden> {
  const r = new Set<Orden>()
  for (const g of mandosCrudos()) {
    if (!g?.connected) continue
    for (const [boton, orden] of BOTONES) if (apretadoCrudo(g, boton)) r.add(orden)
    const [x = 0, y = 0] = g.axes
    if (Math.abs(x) > UMBRAL) r.add(x < 0 ? 'izq' : 'der')
    if (Math.abs(y) > UMBRAL) r.add(y < 0 ? 'arriba' : 'abajo')
  }
  return r
}

/** Takes over until the dialog closes. */
export function gobernar(ventana: HTMLDialogElement): void {
  const nav = new NavMando(() => Array.from(ventana.querySelectorAll('button'), b => [b]))
  const obedecer = (orden: Orden) => {
    if (orden === 'ok') {
      nav.ubicar()
      nav.activar()
    } else if (orden === 'atras') ventana.close()
    else nav.mover(orden === 'izq' ? 'arriba' : orden === 'der' ? 'abajo' : orden)
  }
  soltarMouse()
  bloquearMando(true)
  bloquearEntrada(e => {
    if (e.type === 'keyup') {
      // Some browsers press the focused button when the space bar comes up.
      e.preventDefault()
      return false
    }
    const orden = TECLAS[e.code]
    if (orden && (!e.repeat || orden !== 'ok')) obedecer(orden)
    return !/^F\d+$/.test(e.code)
  })
  // The button that opened the dialog must not work it.
  let antes = ordenesMando()
  let cuadro = requestAnimationFrame(function girar() {
    cuadro = requestAnimationFrame(girar)
    const ahora = ordenesMando()
    const nuevas = [...ahora].filter(o => !antes.has(o))
    antes = ahora
    nuevas.forEach(obedecer)
  })
  ventana.addEventListener(
    'close',
    () => {
      cancelAnimationFrame(cuadro)
      nav.limpiar()
      bloquearEntrada(null)
      bloquearMando(false)
    },
    { once: true },
  )
}
