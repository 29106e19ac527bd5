// What a stage shows of its own: the floor menu of a lift, and the credits of its script. Stages change, so both are
// asked for in every frame.
import { nombrarFallo } from '../fallos'
import { A_ASCENSOR } from '../tablas'
import type { Boton, Recorte } from '../tipos'
import type { VRPaneles } from '../vr_paneles'

type BotonAscensor = NonNullable<(typeof A_ASCENSOR)[Boton]>

/** Logical pixels of a picture 320 wide. */
interface MenuPisos {
  readonly visible: boolean
  readonly lienzo: HTMLCanvasElement | null
  firma(): unknown
  /** The plate. */
  caja(): { x: number; y: number; w: number; h: number } | null
  boton(b: BotonAscensor, abajo: boolean): void
  apuntar(x: number, y: number): void
  tocar(x: number, y: number): void
}
interface Creditos {
  readonly visible: boolean
  readonly lienzo: HTMLCanvasElement | null
  firma(): unknown
}
export interface ConNivel {
  /** The moving parts of the stage. */
  nivel?: (() => { ascensorUI?: MenuPisos | null; telopVR?: Creditos | null } | null | undefined) | null
  /** The lift's menu where there is no `nivel`. */
  ascensor?: MenuPisos | (() => MenuPisos | null) | null
}

/** Whatever fails shows nothing. */
function sinFallo<T>(f: () => T | null | undefined): T | null {
  try {
    return f() ?? null
  } catch (e) {
    nombrarFallo('nivel', e)
    return null
  }
}

const W = 320
const TODO = { x: 0, y: 0, w: W, h: 240 } as const
/** Larger than on the screen, so that its buttons can be aimed at. */
const AUMENTO = 1.6

export function conectarAscensor(vr: VRPaneles, { nivel, ascensor }: ConNivel): void {
  if (!(nivel ?? ascensor) || vr.panel('ascensor')) return
  const menu = () =>
    sinFallo(() => (nivel ? nivel()?.ascensorUI : typeof ascensor === 'function' ? ascensor() : ascensor))
  const corte = { x: 0, y: 0, w: 0, h: 0, lw: 0, lh: 0, e: 1, x0: 0, y0: 0 } satisfies Recorte
  const enMenu = (x: number, y: number) => [corte.x0 + x / AUMENTO, corte.y0 + y / AUMENTO] as const

  vr.agregar({
    id: 'ascensor',
    tipo: 'centro',
    prio: 85,
    exclusivo: true,
    pixel: false,
    visible: () => {
      const m = menu()
      return m?.visible && m.lienzo
    },
    captura: () => true,
    lienzo: () => menu()?.lienzo,
    recorte() {
      const m = menu()
      const s = (m?.lienzo?.width ?? 0) / W || 2
      const { x, y, w, h } = m?.caja() ?? TODO
      corte.x = x * s
      corte.y = y * s
      corte.w = w * s
      corte.h = h * s
      corte.lw = Math.round(w * AUMENTO)
      corte.lh = Math.round(h * AUMENTO)
      corte.e = Math.min(2, s)
      corte.x0 = x
      corte.y0 = y
      return corte
    },
    firma: () => menu()?.firma(),
    entrada: {
      boton(n, abajo) {
        const b = A_ASCENSOR[n]
        if (b) menu()?.boton(b, abajo)
      },
      apuntar: (x, y) => menu()?.apuntar(...enMenu(x, y)),
      tocar: (x, y) => menu()?.tocar(...enMenu(x, y)),
    },
  })
}

export function conectarCreditos(vr: VRPaneles, { nivel }: ConNivel): void {
  if (!nivel || vr.panel('telop')) return
  const telop = () => sinFallo(() => nivel()?.telopVR)
  vr.agregar({
    id: 'telop',
    tipo: 'centro',
    prio: 40,
    pixel: false,
    logico: { w: W, h: 240 },
    visible: () => {
      const t = telop()
      return t?.visible && t.lienzo
    },
    lienzo: () => telop()?.lienzo,
    firma: () => telop()?.firma(),
  })
}
