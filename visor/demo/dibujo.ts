// Draws a frame of a scene into its box on the screen, and leaves the renderer as it found it.
import {
  BackSide,
  type Camera,
  Color,
  DoubleSide,
  type Material,
  Mesh,
  type Object3D,
  type Scene,
  ShaderMaterial,
  SkinnedMesh,
  Vector4,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import { type Retoque, retoques } from '../comun/retoques'
import type { Demo } from './demo'
import { estela, fuerza } from './efectos'
import { ajustar } from './encuadre'
import { dibujarEstela } from './estela'
import { dibujarFundido } from './fundido'
import type { Caja } from './tipos'

const NEGRO = new Color(0)

/** What the host had set. */
const antes = {
  autoClear: true,
  recorta: false,
  color: new Color(),
  alfa: 1,
  vista: new Vector4(),
  tijera: new Vector4(),
  destino: null as WebGLRenderTarget | null,
}

function guardar(R: WebGLRenderer): void {
  antes.autoClear = R.autoClear
  antes.recorta = R.getScissorTest()
  antes.alfa = R.getClearAlpha()
  antes.destino = R.getRenderTarget()
  R.getClearColor(antes.color)
  R.getViewport(antes.vista)
  R.getScissor(antes.tijera)
}

function reponer(R: WebGLRenderer): void {
  R.autoClear = antes.autoClear
  R.setClearColor(antes.color, antes.alfa)
  R.setViewport(antes.vista)
  R.setScissor(antes.tijera)
  R.setScissorTest(antes.recorta)
  // Last: a target has a viewport of its own.
  R.setRenderTarget(antes.destino)
  antes.destino = null
}

function borrar(R: WebGLRenderer, W: number, H: number): void {
  R.setScissorTest(false)
  R.setViewport(0, 0, W, H)
  R.setClearColor(NEGRO, 1)
  R.clear()
}

/** The scene in its box, then whatever lies over it. */
function dibujar(demo: Demo, escena: Scene, R: WebGLRenderer, caja: Caja, H: number): void {
  const y = H - caja.y - caja.h
  R.setViewport(caja.x, y, caja.w, caja.h)
  R.setScissor(caja.x, y, caja.w, caja.h)
  R.setScissorTest(true)
  R.autoClear = false
  const fondo = escena.background instanceof Color ? escena.background : NEGRO
  const queda = estela(demo._conm)
  if (queda) dibujarEstela(demo, R, demo._destino, caja, fondo, queda)
  else {
    demo._rtListo = false
    R.setClearColor(fondo, 1)
    R.clear()
    demo._dibujarEscena(R)
  }
  demo._dibujarFundidos(R)
}

/** Over whatever has been drawn in the bound target. */
export function dibujarFundidos(demo: Demo, R: WebGLRenderer): void {
  for (const f of demo._fundidos) if (f.vivo) dibujarFundido(demo, R, f.blanco, fuerza(f))
  const { _salida: salida } = demo
  if (salida) dibujarFundido(demo, R, false, Math.min(1, salida.t / salida.dur))
}

export function render(demo: Demo, R: WebGLRenderer): void {
  const { domElement: lienzo } = R
  const W = lienzo.clientWidth || innerWidth
  const H = lienzo.clientHeight || innerHeight
  const { escena } = demo
  demo.lienzo = lienzo
  guardar(R)
  try {
    R.setRenderTarget(demo._destino)
    borrar(R, W, H)
    // While a scene loads, and between two of them, the screen stays black.
    if (!escena || !demo.activa || !demo.grupo) return
    demo._caja = demo.caja(W, H, demo._caja)
    ajustar(demo, demo._caja.w / demo._caja.h)
    dibujar(demo, escena, R, demo._caja, H)
  } finally {
    reponer(R)
  }
}

const vueltas: Material[] = []
let personajes = false

function volver(m: Material): void {
  if (m.side !== DoubleSide || m instanceof ShaderMaterial) return
  m.side = BackSide
  vueltas.push(m)
}

function volverMalla(o: Object3D): void {
  if (!(o instanceof Mesh) || (o instanceof SkinnedMesh && !personajes)) return
  const m: Material | Material[] = o.material
  if (Array.isArray(m)) m.forEach(volver)
  else volver(m)
}

let dada: Demo | null = null

function enderezar(): void {
  for (const m of vueltas) m.side = DoubleSide
  vueltas.length = 0
}

const porDentro: Retoque = () => {
  personajes = dada?.unaCaraPersonajes ?? false
  dada?.escena?.traverseVisible(volverMalla)
  return enderezar
}

/**
 * Draws the 3D scene with every wall open to the side that it turns away from the viewer: scene cameras stand
 * behind walls and above ceilings. The pack's polygons show their backs.
 */
export function dibujarEscena(demo: Demo, R: WebGLRenderer, camara: Camera): void {
  if (!demo.escena) return
  if (!demo.unaCara) {
    R.render(demo.escena, camara)
    return
  }
  dada = demo
  porDentro()
  retoques.add(porDentro)
  try {
    R.render(demo.escena, camara)
  } finally {
    retoques.delete(porDentro)
    enderezar()
  }
}
