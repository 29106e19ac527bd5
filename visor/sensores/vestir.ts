// What shows of the devices: their models, lamps and alarm marks, and where all of it is in each tick.
import {
  AdditiveBlending,
  Group,
  type Object3D,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three'
import { mensajeDe, registrar } from '../comun/registro'
import { MM } from '../comun/unidades'
import { eulerDe, rotYXZ } from './angulos'
import type { Aparato } from './aparato'
import { Camara } from './camara'
import { MODELOS } from './constantes'
import { propio, quitarCartel } from './efectos'
import { Fennick } from './fennick'
import { GunCam } from './guncam'
import type { Sensores } from './sensores'

/** Where a camera's lamp sits in its body, and a gun's, mm. */
const LED = { camara: [50, 300, 350], guncam: [-90, 300, 350] } as const
/**
 * Metres, unlike the mm of the positions above, because it goes straight into the sprite's scale.
 */
const LADO_LED = 0.12
/** From the head back to the foot of the arm. */
const PIE_BRAZO = [0, -25, -450] as const
/** A gun jumps back so far when it fires. */
const RETRO = 80
/**
 * Metres as well: `dibujar` adds it after the position has been converted from mm.
 */
const SOBRE = 0.5

/**
 * Scratch vector for `ponerBrazo` and `dibujar`. Its value means nothing between calls, and
 * neither of them awaits while using it, so devices that are being dressed at the same time can't
 * mix their positions.
 */
const v = new Vector3()

/**
 * The group, mark and lamp are in the scene before the first await, so ticks can draw the device
 * while its models load. The models are hung in afterwards, and a second `S.dibujar` puts them in
 * place without waiting for the next tick.
 */
export async function vestir(S: Sensores, s: Aparato): Promise<void> {
  s.obj = propio(new Group())
  S.grupo.add(s.obj)
  s.marcaSpr = marca(S)
  s.obj.add(s.marcaSpr)
  if (s.led) {
    s.ledSpr = led(S)
    s.obj.add(s.ledSpr)
  }
  s.vestir()
  S.dibujar(s)
  const rutas = MODELOS[s.tipo]
  if (!rutas) return
  const modelos = await Promise.all(rutas.flatMap(r => (r ? S.cargar(r) : []))).catch((e: unknown) => {
    if (!S.suelta) registrar('aviso', `sensores: sin modelo ${rutas[0]} (${mensajeDe(e)})`)
    return []
  })
  const [cuerpo, brazo] = modelos
  // The stage has gone meanwhile, or the device.
  if (S.suelta || !s.obj) {
    // A null `s.obj` is the trace that `desvestir` leaves. It ran while `s.cuerpo` and `s.brazo`
    // were still empty, so these late copies have to be handed back here.
    for (const m of modelos) S.ctx.soltar?.(m)
    return
  }
  if (!cuerpo) return
  s.cuerpo = propio(cuerpo)
  s.obj.add(cuerpo)
  if (brazo) {
    s.brazo = propio(brazo)
    s.obj.add(brazo)
    // The arm is placed just this once; later `dibujar` only switches its visibility along with
    // the body's.
    ponerBrazo(s, brazo)
  }
  // `add` takes the lamp out of the group and hangs it in the body, so from here on it turns with
  // the head. A camera's lamp sits at (0.05, 0.3, 0.35) m in the body's own axes.
  if (s.ledSpr) {
    const [x, y, z] = s instanceof GunCam ? LED.guncam : LED.camara
    s.ledSpr.position.set(x * MM, y * MM, z * MM)
    cuerpo.add(s.ledSpr)
  }
  S.dibujar(s)
}

function ponerBrazo(s: Aparato, brazo: Object3D): void {
  if (s instanceof GunCam) {
    brazo.position.copy(s.armPos).multiplyScalar(MM)
    brazo.rotation.copy(eulerDe(s.armRot))
  } else if (s instanceof Camara) {
    // The offset is turned by the arm's own angles before the mount point is added, all still in
    // mm. The next line reads `v`, so `rotYXZ` has to work in place and return the same vector.
    rotYXZ(s.armRot, v.set(...PIE_BRAZO)).add(s.mov)
    brazo.position.copy(v).multiplyScalar(MM)
    brazo.rotation.copy(eulerDe(s.armRot))
  }
}

function led(S: Sensores): Sprite {
  const material = new SpriteMaterial({
    map: S.texLuz,
    color: 0x00ff00,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
  })
  const s = propio(new Sprite(material))
  s.raycast = () => {}
  s.scale.setScalar(LADO_LED)
  return s
}

function marca(S: Sensores): Sprite {
  const material = new SpriteMaterial({
    map: S.texMarca,
    color: 0xff3a2a,
    depthTest: false,
    depthWrite: false,
  })
  const s = propio(new Sprite(material))
  s.raycast = () => {}
  s.scale.setScalar(0.5)
  s.renderOrder = 999
  s.visible = false
  return s
}

/** Once a tick. */
export function dibujar(s: Aparato): void {
  const { cuerpo, mov, rot } = s
  if (mov && rot && s.obj && !(s instanceof Fennick)) {
    v.copy(mov)
    // The 80 mm are turned into the gun's own axes and taken away, so it recoils along its barrel
    // wherever it points. Unturned, its z drops by 0.08 m.
    if (s instanceof GunCam && s.retro) v.sub(rotYXZ(rot, retro.set(0, 0, RETRO)))
    v.multiplyScalar(MM)
    if (cuerpo) {
      cuerpo.position.copy(v)
      cuerpo.rotation.copy(eulerDe(rot))
      // A gun stays visible at `dest` 1, where other devices disappear; at any other value but 0
      // it goes as well.
      cuerpo.visible = s.dest === 0 || (s instanceof GunCam && s.dest === 1)
      if (s.brazo) s.brazo.visible = cuerpo.visible
    } else s.ledSpr?.position.copy(v)
  } else if (cuerpo && mov && rot) {
    cuerpo.position.copy(mov).multiplyScalar(MM)
    cuerpo.rotation.copy(eulerDe(rot))
  }
  dibujarLed(s)
  if (s.marcaSpr) {
    // Visibility is set before the count goes down, so a `marcaT` of 3 shows the mark for three
    // calls and hides it on the fourth.
    s.marcaSpr.visible = s.marcaT > 0 && mov !== null
    if (s.marcaT > 0) s.marcaT--
    if (mov) s.marcaSpr.position.copy(mov).multiplyScalar(MM).y += SOBRE
  }
  if (s.cartelSpr && --s.cartelT < 0) quitarCartel(s)
  s.dibujar()
}

const retro = new Vector3()

function dibujarLed({ ledSpr, led: c, activo }: Aparato): void {
  if (!ledSpr || !c) return
  // A lamp whose three channels are all 0 is hidden, since black adds nothing under additive
  // blending. Otherwise bytes become fractions, read as sRGB: 255, 128, 0 gives 1, 0.502, 0.
  ledSpr.visible = activo && c[0] + c[1] + c[2] > 0
  ledSpr.material.color.setRGB(c[0] / 255, c[1] / 255, c[2] / 255, SRGBColorSpace)
}

/** Takes all of a device out of the scene and frees what was made for it. Models belong to their cache. */
export function desvestir(S: Sensores, s: Aparato): void {
  // Only the sprite materials are disposed of. Their textures belong to `S` and are shared by the
  // other devices.
  quitarCartel(s)
  for (const o of [s.marcaSpr, s.ledSpr]) {
    o?.removeFromParent()
    o?.material.dispose()
  }
  for (const o of [s.cuerpo, s.brazo]) if (o) S.ctx.soltar?.(o)
  s.cuerpo = s.brazo = null
  s.soltar()
  s.obj?.removeFromParent()
  s.obj = null
}
