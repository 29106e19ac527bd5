// What lies before the eyes of a player who watches a scene from inside: the black of cuts and fades, the colour of
// the water, and what is being said.
import {
  BackSide,
  CanvasTexture,
  Group,
  LinearFilter,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  MultiplyBlending,
  PlaneGeometry,
  Scene,
  SphereGeometry,
  SRGBColorSpace,
  Vector3,
} from 'three'
import { type Demo, fuerzaFundido } from '../../demo'
import { escribirRenglones, vecesQueCabe } from '../../vr_paneles'
import { zonaAguaDeDemo } from '../enlaces/agua'
import { cam, R } from '../escena_base'
import { cineVR, PARPADEO } from './cine_plano'

const PEGADO = {
  transparent: true,
  depthTest: false,
  depthWrite: false,
  fog: false,
  toneMapped: false,
} as const
/** Fainter black isn't seen. */
const MINIMO = 0.01

const capa = new Scene()
capa.name = 'vr_cine'
/** It goes with the head. */
const ancla = new Group()
// capaCineVR writes the matrix itself; an automatic update would overwrite it from position,
// rotation and scale.
ancla.matrixAutoUpdate = false
capa.add(ancla)

/**
 * The player is inside the sphere, so its back faces are drawn. Without a depth test it is `orden`
 * that decides what covers what, not the radius.
 */
function esfera(radio: number, orden: number, material: MeshBasicMaterialParameters) {
  const m = new Mesh(
    new SphereGeometry(radio, 16, 8),
    new MeshBasicMaterial({ ...PEGADO, side: BackSide, ...material }),
  )
  m.renderOrder = orden
  m.frustumCulled = false
  m.visible = false
  ancla.add(m)
  return m
}
/**
 * Multiplying tints the picture: white would leave it as it is. It is drawn before the veil, so a
 * fade covers the water as well.
 */
const agua = esfera(0.3, 0, { blending: MultiplyBlending, premultipliedAlpha: true })
const velo = esfera(0.25, 1, { color: 0, opacity: 0 })

// ---------------------------------------------------------------- subtitles

const W = 1024
/**
 * 1024 by 128 is 8 to 1, like the plane of 1.2 by 0.15, so letters aren't stretched.
 */
const H = 128
const DICHO = { w: 1000, h: 124 } as const
const LETRA = { letra: 38, entre: 44, borde: 6, x: W / 2 } as const

const subs = new Mesh(new PlaneGeometry(1.2, 0.15), new MeshBasicMaterial(PEGADO))
subs.position.set(0, -0.32, -1.3)
// Last of the three: words stay readable over a black picture.
subs.renderOrder = 2
subs.frustumCulled = false
subs.visible = false
ancla.add(subs)

let tex: CanvasTexture<HTMLCanvasElement> | null = null
/** Version of the line that stands there. */
let puesto = -1

/**
 * Visibility is followed every frame, but the canvas is drawn anew only when the line's version
 * changes. Texture and canvas are made with the first visible line and used again for later ones.
 */
function ponerDicho({ subtitulo }: Demo): void {
  subs.visible = subtitulo.visible
  if (!subs.visible || puesto === subtitulo.version) return
  puesto = subtitulo.version
  if (!tex) {
    const lienzo = document.createElement('canvas')
    lienzo.width = W
    lienzo.height = H
    tex = new CanvasTexture(lienzo)
    tex.colorSpace = SRGBColorSpace
    tex.generateMipmaps = false
    tex.minFilter = LinearFilter
    subs.material.map = tex
    subs.material.needsUpdate = true
  }
  const c = tex.image.getContext('2d')
  if (!c) return
  c.clearRect(0, 0, W, H)
  const { lienzo, texto } = subtitulo
  if (lienzo) {
    const k = vecesQueCabe(lienzo, DICHO.w, DICHO.h)
    const w = lienzo.width * k
    const h = lienzo.height * k
    c.imageSmoothingEnabled = false
    c.drawImage(lienzo, Math.round((W - w) / 2), Math.round((H - h) / 2), w, h)
  } else {
    const filas = texto.split('\n')
    // Two rows start at (128 - 44) / 2 = 42 and the second comes at 86, evenly about the middle,
    // 64.
    escribirRenglones(c, filas, { ...LETRA, y: (H - (filas.length - 1) * LETRA.entre) / 2 })
  }
  tex.needsUpdate = true
}

// ---------------------------------------------------------------- fades and water

function ponerVelo(demo: Demo, dt: number): void {
  // Full black lasts while more than 0.22 s remain, then it fades. A cut of 0.3 s is thus black
  // for 0.08 s first; a drift of 0.22 s begins to fade at once. The time is taken off only
  // afterwards, so the first frame gets the whole black.
  let negro = Math.min(1, cineVR.corte / PARPADEO.deriva)
  let blanco = 0
  cineVR.corte = Math.max(0, cineVR.corte - dt)
  for (const f of demo._fundidos) {
    if (!f.vivo) continue
    const s = fuerzaFundido(f)
    if (f.blanco) blanco = Math.max(blanco, s)
    else negro = Math.max(negro, s)
  }
  const { _salida: salida } = demo
  if (salida) negro = Math.max(negro, Math.min(1, salida.t / salida.dur))
  // One sphere has one colour, so the stronger fade wins, and black wins a tie.
  velo.material.color.setScalar(blanco > negro ? 1 : 0)
  velo.material.opacity = Math.max(blanco, negro)
  velo.visible = velo.material.opacity > MINIMO
}

const ojo = new Vector3()

function ponerAgua(demo: Demo): void {
  const zona = demo.activa ? zonaAguaDeDemo(demo, ojo.setFromMatrixPosition(cam.matrixWorld)) : null
  agua.visible = zona !== null
  if (!zona) return
  const [r, g, b] = zona.color
  // Parts above 1 would brighten the picture instead of tinting it.
  agua.material.color.setRGB(Math.min(1, r), Math.min(1, g), Math.min(1, b))
}

/** After the scene itself, over it. */
export function capaCineVR(demo: Demo, dt: number): void {
  // Must run before the early return below, as it also counts the black down.
  ponerVelo(demo, dt)
  ponerDicho(demo)
  ponerAgua(demo)
  if (!velo.visible && !subs.visible && !agua.visible) return
  ancla.matrix.copy(cam.matrixWorld)
  ancla.matrixWorldNeedsUpdate = true
  const { autoClear } = R
  // With autoClear on, this second render would wipe out the scene just drawn. It is put back even
  // if the render throws.
  R.autoClear = false
  try {
    R.render(capa, cam)
  } finally {
    R.autoClear = autoClear
  }
}
