// Panels and their pictures: how a panel is built, and when its canvas goes to the graphics card.
import {
  CanvasTexture,
  Group,
  LinearFilter,
  type Material,
  type MaterialParameters,
  Mesh,
  MeshBasicMaterial,
  NearestFilter,
  PlaneGeometry,
  SRGBColorSpace,
} from 'three'
import type { DefinicionPanel, Panel } from './tipos'

/** Nothing in the world stands before a panel. */
export const SIN_FONDO = {
  depthTest: false,
  depthWrite: false,
  toneMapped: false,
  transparent: true,
} as const satisfies MaterialParameters

/** Panels are drawn in the order of their priority, between veils and rays. */
export const ORDEN = { velo: -10, veloPantalla: 7, panel: 10, rayo: 1000 } as const

const cuadrado = new PlaneGeometry(1, 1)
const UNO = { w: 1, h: 1 } as const
const LOGICO = { w: 320, h: 240 } as const

export function lienzoNuevo(w: number, h: number): HTMLCanvasElement {
  const l = document.createElement('canvas')
  l.width = w
  l.height = h
  return l
}

/** A font of the pack has arrived; true where nobody can tell. */
export function letraLista(letra: string): boolean {
  try {
    return document.fonts.check(letra)
  } catch {
    return true
  }
}

function texturaNueva(pixel: boolean): CanvasTexture {
  const t = new CanvasTexture(lienzoNuevo(2, 2))
  t.colorSpace = SRGBColorSpace
  t.generateMipmaps = false
  t.minFilter = LinearFilter
  t.magFilter = pixel ? NearestFilter : LinearFilter
  return t
}

const materiales = ({ material }: Mesh): readonly Material[] =>
  Array.isArray(material) ? material : [material]

/** The owner's plane leaves the place where it stood. */
function adoptar(malla: Mesh): { w: number; h: number } {
  malla.removeFromParent()
  malla.position.set(0, 0, 0)
  malla.rotation.set(0, 0, 0)
  for (const m of materiales(malla)) m.setValues(SIN_FONDO)
  malla.geometry.computeBoundingBox()
  const caja = malla.geometry.boundingBox
  return caja ? { w: caja.max.x - caja.min.x, h: caja.max.y - caja.min.y } : UNO
}

export function panelNuevo(def: DefinicionPanel): Panel {
  const { malla, pixel = true, prio = 0 } = def
  const tex = malla ? null : texturaNueva(pixel)
  const mesh = malla ?? new Mesh(cuadrado, new MeshBasicMaterial({ map: tex, ...SIN_FONDO }))
  const plano = malla ? adoptar(malla) : UNO
  const pivote = new Group()
  pivote.name = `panel_${def.id}`
  pivote.visible = false
  pivote.add(mesh)
  const logico =
    def.logico ?? (malla ? { w: LOGICO.w, h: Math.round((LOGICO.w * plano.h) / plano.w) } : LOGICO)
  const p: Panel = {
    exclusivo: false,
    escucha: [],
    solo: false,
    ...def,
    prio,
    pixel,
    pivote,
    mesh,
    plano,
    tex,
    lw: logico.w,
    lh: logico.h,
    subidas: 0,
    mostrado: false,
    alfa: 1,
    seg: null,
    corte: null,
    subida: { firma: undefined, lienzo: null, w: 2, h: 2, corte: null },
  }
  mesh.renderOrder = ORDEN.panel + prio
  mesh.frustumCulled = false
  mesh.userData.panel = p
  return p
}

export function opacar({ mesh }: Panel, alfa: number): void {
  for (const m of materiales(mesh)) m.opacity = alfa
}

/** The canvas to show now, after the panel has taken its size; null without one. */
export function medir(p: Panel): HTMLCanvasElement | null {
  const lienzo = p.lienzo?.()
  if (!lienzo?.width || !lienzo.height) return null
  if (p.recorte) {
    const c = p.recorte()
    if (!c || !(c.w >= 1 && c.h >= 1)) return null
    p.corte = c
    p.lw = c.lw
    p.lh = c.lh
  } else {
    p.lw = p.logico?.w ?? lienzo.width
    p.lh = p.logico?.h ?? lienzo.height
  }
  return lienzo
}

/** Cuts the part out that shows, at the size that the panel needs. */
function cortar(p: Panel, lienzo: HTMLCanvasElement): HTMLCanvasElement {
  const { corte: c, subida } = p
  if (!c) return lienzo
  const w = Math.max(1, Math.round(c.lw * c.e))
  const h = Math.max(1, Math.round(c.lh * c.e))
  subida.corte ??= lienzoNuevo(w, h)
  const { corte } = subida
  if (corte.width !== w || corte.height !== h) {
    corte.width = w
    corte.height = h
  }
  const x = corte.getContext('2d')
  if (!x) return corte
  x.clearRect(0, 0, w, h)
  // A canvas drawn at a whole multiple gives one pixel of each block; anything else would lose lines.
  const k = c.w / w
  x.imageSmoothingEnabled = !p.pixel || (k > 1 && Math.abs(k - Math.round(k)) > 0.001)
  x.imageSmoothingQuality = 'high'
  x.drawImage(lienzo, c.x, c.y, c.w, c.h, 0, 0, w, h)
  return corte
}

/** Takes the canvas over when it has changed. */
export function subir(p: Panel): void {
  const { tex, subida } = p
  if (!tex) return
  const lienzo = medir(p)
  if (!lienzo) return
  const firma = p.firma ? p.firma() : Number.NaN
  if (p.subidas && subida.lienzo === lienzo && subida.firma === firma) return
  subida.firma = firma
  subida.lienzo = lienzo
  p.preparar?.()
  const imagen = cortar(p, lienzo)
  if (imagen.width !== subida.w || imagen.height !== subida.h) {
    // Its storage on the graphics card can't grow.
    tex.dispose()
    subida.w = imagen.width
    subida.h = imagen.height
  }
  tex.image = imagen
  tex.needsUpdate = true
  p.subidas++
}
