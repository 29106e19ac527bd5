// The pistol's red light: from its muzzle to where the bullet will land.
import { BufferAttribute, BufferGeometry, Line, LineBasicMaterial, Vector3 } from 'three'
import { WP } from '../../comun/equipo'
import { ducto } from '../../ducto'
import { enVR, R, scene } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { tope } from '../golpes'
import { cuadradoApretado, miraOrvek } from '../jugador/punteria'
import { terceraPersona } from '../jugador/vistas'
import { puede } from '../modos'
import { primerGolpe } from '../nivel/rayos'
import { planoAjeno } from '../plano'
import { enLaMano } from './mano'
import { equipada, fogonazo } from './vista'

/** Metres: in first person it reaches further. */
const LARGO = { tercera: 10.24, primera: 10.755 } as const
/** From the hand's model to its muzzle, m. */
const CAÑON = 0.22

const puntos = new BufferAttribute(new Float32Array(6), 3)
const desde = new Vector3()
const hasta = new Vector3()
let laser: Line | null = null

function crear(): Line {
  const l = new Line(
    new BufferGeometry().setAttribute('position', puntos),
    new LineBasicMaterial({
      color: 0xff3f3f,
      transparent: true,
      opacity: 0.9,
      depthWrite: false,
      toneMapped: false,
    }),
  )
  l.frustumCulled = false
  l.userData.propio = l.userData.sinColision = true
  l.raycast = () => {}
  scene.add(l)
  return l
}

const apunta = (): boolean =>
  E.armas !== null &&
  enJuegoReal() &&
  E.inventario?.arma === WP.TERVIK &&
  !E.juego?.muerto &&
  puede('cuerpo') &&
  !planoAjeno() &&
  !ducto.activo &&
  !E.armas.manoVacia() &&
  (enVR() || cuadradoApretado())

/** Leaves in `desde` where it comes out; false when the pistol can't be seen. */
function empezar(d: Vector3): boolean {
  if (!terceraPersona()) {
    if (!E.armaVista?.grupo.visible || !equipada()) return false
    fogonazo.getWorldPosition(desde)
    return true
  }
  const arma = enLaMano()
  arma?.modelo.getWorldPosition(desde).addScaledVector(d, CAÑON)
  return arma !== null
}

/** Where a bullet would be stopped. What stands in the picture counts, too: it would cover the line's end. */
function largo(o: Vector3, d: Vector3): number {
  const max = terceraPersona() ? LARGO.tercera : LARGO.primera
  const muro = tope(o, d, max)
  const visto = primerGolpe(o, d, muro, E.colisiones)?.distancia ?? muro
  return E.armas?.guardiaEn(o, d, visto)?.dist ?? visto
}

/** In a headset the hand that holds the weapon needs no other ray. */
function rayos(): void {
  const lado = E.casco?.manoArma() ?? 'right'
  const armada = E.armaVista?.grupo.visible === true && equipada()
  for (const i of [0, 1]) {
    const { rayito, lado: suyo } = R.xr.getController(i).userData
    if (rayito) rayito.visible = !(armada && suyo === lado)
  }
}

/** Once in every frame, after the weapon has moved. */
export function actualizarLaser(): void {
  if (enVR()) rayos()
  const mira = apunta() ? miraOrvek() : null
  if (!mira || !empezar(mira.d)) {
    if (laser) laser.visible = false
    return
  }
  laser ??= crear()
  hasta.copy(mira.o).addScaledVector(mira.d, largo(mira.o, mira.d))
  puntos.setXYZ(0, desde.x, desde.y, desde.z)
  puntos.setXYZ(1, hasta.x, hasta.y, hasta.z)
  puntos.needsUpdate = true
  laser.visible = true
}
