// What shows over a guard's head: "!", "?", and the flash of his eyes when he finds the player.
import {
  AdditiveBlending,
  NearestFilter,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  type Texture,
  TextureLoader,
} from 'three'
import { MARCA } from './codigos'
import { hueso } from './huesos'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Guardia } from './tipos'

/** Steps a mark stays. */
const DURA = 30
/** Steps between two "!" sounds, however many guards are startled. */
const SILENCIO = 32
const VIDA_DESTELLO = 6
const ALTURA = 2.25

const texturas = new Map<string, Texture>()

/** A picture of the HUD folder, loaded once and shared; null where there is no page. */
export function textura(archivo: string): Texture | null {
  if (typeof document === 'undefined') return null
  let t = texturas.get(archivo)
  if (!t) {
    t = new TextureLoader().load(`assets/hud/${archivo}`)
    t.colorSpace = SRGBColorSpace
    t.magFilter = t.minFilter = NearestFilter
    t.generateMipmaps = false
    texturas.set(archivo, t)
  }
  return t
}

/** A sprite that no ray of the game meets. */
export function dibujo(material: SpriteMaterial, ancho: number, alto: number, orden: number): Sprite {
  const s = new Sprite(material)
  s.scale.set(ancho, alto, 1)
  s.renderOrder = orden
  s.userData.propio = true
  s.userData.sinColision = true
  s.raycast = () => {}
  return s
}

function marca(archivo: string, color: number): Sprite {
  const material = new SpriteMaterial({ map: textura(archivo), color, depthTest: false, depthWrite: false })
  const s = dibujo(material, 0.5, 0.5, 999)
  s.position.y = ALTURA
  return s
}

/** Both marks, hidden. A guard that is set up again keeps his. */
export function prepararMarcas(g: Guardia): void {
  g.marca ??= marca('b_mark.png', 0xff3a2a)
  g.marcaQ ??= marca('q_mark.png', 0xffffff)
  g.marca.visible = g.marcaQ.visible = false
  g.o.add(g.marca, g.marcaQ)
  // Asked for now, so that the first flash has its picture.
  textura('kirari.png')
}

/** `k`: one of `MARCA`, anything else none. */
export function ponerMarca(juego: Juego, g: Guardia, k: number): void {
  if (g.marca) g.marca.visible = k === MARCA.DESCUBRE || k === MARCA.ATIENDE
  if (g.marcaQ) g.marcaQ.visible = k === MARCA.DUDA
  g.marcaT = DURA
  if (k !== MARCA.DESCUBRE || juego.com.bikkuri > 0) return
  juego.com.bikkuri = SILENCIO
  sonido('!')
}

export function cuadroMarca(g: Guardia): void {
  if (g.marcaT > 0 && --g.marcaT === 0) esconderMarcas(g)
}

export function esconderMarcas(g: Guardia): void {
  if (g.marca) g.marca.visible = false
  if (g.marcaQ) g.marcaQ.visible = false
}

/** The eyes of a guard who finds the player light up. */
export function destellar(juego: Juego, g: Guardia): void {
  const base = textura('kirari.png')
  const map = base?.clone() ?? null
  if (map) {
    map.repeat.x = 1 / 3
    if (map.image) map.needsUpdate = true
  }
  const gris = 100 / 128
  const material = new SpriteMaterial({ map, blending: AdditiveBlending, depthWrite: false })
  material.color.setRGB(gris, gris, gris)
  const s = dibujo(material, 0.35, 0.2, 998)
  const cabeza = hueso(g, 6)
  if (cabeza) s.position.set(0, 0.08, 0.05)
  else s.position.set(0, 1.7, 0.05)
  ;(cabeza ?? g.o).add(s)
  juego.destellos.push({ s, n: VIDA_DESTELLO })
}

export function cuadroDestellos(juego: Juego): void {
  const { destellos } = juego
  for (let i = destellos.length - 1; i >= 0; i--) {
    const d = destellos[i]
    if (--d.n > 0) {
      const { map } = d.s.material
      if (map) map.offset.x = ((VIDA_DESTELLO - 1 - d.n) % 3) / 3
      continue
    }
    soltar(d.s)
    destellos.splice(i, 1)
  }
}

function soltar(s: Sprite): void {
  s.removeFromParent()
  s.material.map?.dispose()
  s.material.dispose()
}

/** Marks and flashes leave the stage; the shared pictures stay for the next one. */
export function quitarMarcas(juego: Juego): void {
  for (const d of juego.destellos) soltar(d.s)
  juego.destellos.length = 0
  for (const g of juego.ctx.guardias) {
    for (const s of [g.marca, g.marcaQ]) {
      s?.removeFromParent()
      s?.material.dispose()
    }
    g.marca = g.marcaQ = null
  }
}
