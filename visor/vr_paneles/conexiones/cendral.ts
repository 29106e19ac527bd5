// The challenge rooms: one panel for their menus and results, and one for the clock while a room is played.
import type { Mesh, Object3D } from 'three'
import { limitar } from '../../comun/unidades'
import { ORDEN } from '../lienzos'
import { A_TECLA } from '../tablas'
import type { Panel, Recorte } from '../tipos'
import type { VRPaneles } from '../vr_paneles'

/** A list over the moving backdrop. */
interface MenuSalas {
  readonly activo: boolean
  /** Somebody else shows the backdrop: its place stays clear. */
  fondoAparte?: (() => boolean) | null
}
/** The bonus title, made of many small pictures. */
interface TituloSalas {
  readonly activo: boolean
  /** The screen that it shows. */
  readonly pant: string
  gpuAparte?: (() => boolean) | null
  /** Null until its pictures have come. */
  mallaPanel(): Object3D | null
  pintarGPU(orden: number): void
}
interface Salas {
  /** It covers the window: `s` pixels for a logical one, `ox` logical pixels beside the frame. */
  readonly cv: HTMLCanvasElement | null
  escala(): { s: number; ox: number }
  readonly estado: string
  /** Ticks of 1/30 s. */
  readonly f: number
  /** Which menu, its choice, and what else changes its picture. */
  readonly menu: { nivel: number; i: number; j: unknown }
  /** All rooms are open. */
  readonly todo: boolean
  readonly aviso: { texto: string } | null
  /** Pictures that have come. */
  readonly img: { readonly size: number }
  entrada(codigo: string): unknown
  /** Its menus repeat a held direction. */
  soltar?(codigo: string): void
  /** A point of the page. */
  clic(px: number, py: number): void
  /** Strength of the black bars of a room's scene, 0..1. */
  readonly barrasCine?: number
  readonly menuD?: MenuSalas | null
  readonly menuVR?: MenuSalas | null
  readonly fondoMenu?: { mallaPanel(): Mesh | null } | null
  readonly tituloD?: TituloSalas | null
}
export interface ConCendral {
  cendral?: Salas | null
}

/** While a room is played it shows in the world, and only its clock stands before the eyes. */
export const ESTADOS_VR_CENTRO: ReadonlySet<string> = new Set([
  'menu',
  'cargando',
  'ventana',
  'pausa',
  'clear',
  'derrota',
])
const JUEGA: ReadonlySet<string> = new Set(['juego', 'intro'])

const W = 320

/** The upper `alto` lines of the frame, at most `max` times as large; null while it has no scale. */
function recorteDe(c: Salas, alto: number, max: number): () => Recorte | null {
  const corte: Recorte = { x: 0, y: 0, w: 0, h: 0, lw: W, lh: alto, e: 1 }
  return () => {
    const { s, ox } = c.escala()
    if (!(s > 0)) return null
    corte.x = ox * s
    corte.w = W * s
    corte.h = alto * s
    corte.e = limitar(Math.round(s), 1, max)
    return corte
  }
}

function firmaMenu({ menu: { nivel, i, j }, todo, aviso, img }: Salas): string {
  return `m|${nivel},${i},${j}|${todo}|${aviso?.texto ?? ''}|${img.size}`
}

export function conectarCendral(vr: VRPaneles, { cendral: c }: ConCendral): void {
  if (!c || vr.panel('vr')) return
  vr.barrasCine = () => c.barrasCine ?? 0
  const enPanel = animado(vr, c)

  const p = vr.agregar({
    id: 'vr',
    tipo: 'centro',
    prio: 70,
    exclusivo: true,
    pixel: false,
    logico: { w: W, h: 240 },
    visible() {
      const si = ESTADOS_VR_CENTRO.has(c.estado)
      enPanel(p, si && vr.activo && c.estado === 'menu')
      return si
    },
    captura: () => true,
    lienzo: () => c.cv,
    recorte: recorteDe(c, 240, 2),
    firma: () => (c.estado === 'menu' ? firmaMenu(c) : `${c.estado}|${c.f}`),
    entrada: {
      boton(n, abajo) {
        const codigo = A_TECLA[n]
        if (!codigo) return
        if (abajo) c.entrada(codigo)
        else c.soltar?.(codigo)
      },
      tocar(x, y) {
        const { s, ox } = c.escala()
        c.clic((x + ox) * s, y * s)
      },
    },
  })

  vr.agregar({
    id: 'vr_reloj',
    tipo: 'arriba',
    prio: 52,
    pixel: false,
    logico: { w: W, h: 76 },
    visible: () => JUEGA.has(c.estado),
    escucha: ['start'],
    lienzo: () => c.cv,
    recorte: recorteDe(c, 76, 3),
    firma: () => `${c.estado}|${c.f}`,
    entrada: {
      boton(n, abajo) {
        if (abajo && n === 'start') c.entrada(A_TECLA.start ?? '')
      },
    },
  })
}

/**
 * What moves all the time is drawn by the graphics card, behind the panel's own picture or in its place: that picture
 * is taken over only when a menu changes. Called in every frame; what isn't ready yet is tried again in the next.
 */
function animado(vr: VRPaneles, c: Salas): (p: Panel, enMenu: boolean) => void {
  let fondo: Mesh | null = null
  let titulo: Object3D | null = null
  const conFondo = () => vr.activo && !!fondo?.visible
  const conTitulo = () => vr.activo && !!titulo?.visible

  return (p, enMenu) => {
    const { menuD, menuVR, tituloD: t } = c
    if (menuD) {
      if (!fondo && (fondo = c.fondoMenu?.mallaPanel() ?? null)) {
        p.mesh.add(fondo)
        fondo.renderOrder = ORDEN.panel + p.prio - 0.5
      }
      menuD.fondoAparte ??= conFondo
      if (menuVR) menuVR.fondoAparte ??= conFondo
      if (fondo) fondo.visible = enMenu && !t?.activo && (menuD.activo || !!menuVR?.activo)
    }
    if (!t) return
    if (!titulo && (titulo = t.mallaPanel())) p.mesh.add(titulo)
    t.gpuAparte ??= conTitulo
    if (!titulo) return
    titulo.visible = enMenu && t.activo && t.pant !== 'album'
    if (titulo.visible) t.pintarGPU(ORDEN.panel + p.prio - 1)
  }
}
