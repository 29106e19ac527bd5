// The player's weapons: built on the rules of each stage, and given the page's aim, sounds and pictures.
import { Object3D, Vector3 } from 'three'
import { Armas, type Golpe } from '../../armas'
import { nombreDe, vibrar, vibrarSE } from '../../controles'
import { decir } from '../../idioma'
import { aviso, destello } from '../avisos'
import { AJ } from '../casco/ajustes'
import { cam, enVR, mundo, rig } from '../escena_base'
import { E, miraGrabacion, postura } from '../estado'
import { capturarFoto, codigoFantasma } from '../foto/item'
import { ganchos } from '../ganchos'
import { avisarExplosion, TOPES, tope } from '../golpes'
import { paredes } from '../jugador/colision'
import { alRafaga } from '../jugador/disparo'
import { cambiarModeloArma, cuadradoApretado, miraOrvek } from '../jugador/punteria'
import { camaraEnMisil, miraPorAlgo } from '../jugador/vistas'
import { alCambiarLuz } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { primerGolpe } from '../nivel/rayos'
import { PASOS, ponerComponente } from '../orden'
import { balaVisual } from './juego'

/** Pistol and rifle reach further where the player aims by himself. */
const ALCANCE = { tercera: 1, primera: 3 } as const

/** Another button than the one that lays them sets them off: he is told with each charge, until he has done it. */
let sabeDetonar = false
function enseñarDetonar(): void {
  if (sabeDetonar || miraGrabacion()) return
  const b = nombreDe('circulo')
  aviso(decir({ en: `${b} sets the charges off`, es: `${b} hace estallar las cargas` }), 5000)
}

function construir(): void {
  const { juego, inventario } = E
  if (!juego || !inventario) return
  const armas = new Armas(juego, inventario, {
    escena: mundo,
    cargar,
    rig,
    se(id, pos) {
      ganchos.seEn?.(id, pos)
      vibrarSE(id, inventario.arma, pos?.distanceTo(rig.position))
    },
    balaVisual,
    mira: miraOrvek,
    tope,
    alcanceX: () => (miraPorAlgo() ? ALCANCE.primera : ALCANCE.tercera),
    aviso,
    cuadrado: cuadradoApretado,
    alRafaga,
    postura,
    primeraPersona: miraPorAlgo,
    vibrar: () => void vibrar(inventario.calvedin > 0 ? 'latidoCalmo' : 'latido'),
    foto() {
      void inventario.foto(capturarFoto, codigoFantasma())
      return true
    },
    destello,
    alEquipar: (_id, _previo, arma) => void cambiarModeloArma(arma),
  })
  // Devices and moving parts hear of each blast before people do.
  const explosion = armas.explosion.bind(armas)
  armas.explosion = (p, daño, arma = -1) => {
    avisarExplosion(p, arma)
    return explosion(p, daño, arma)
  }
  const poner = armas.ponerPlaxet.bind(armas)
  armas.ponerPlaxet = (o, d) => {
    const puesta = poner(o, d)
    if (puesta) enseñarDetonar()
    return puesta
  }
  const detonar = armas.detonar.bind(armas)
  armas.detonar = () => {
    const si = detonar()
    sabeDetonar ||= si && !miraGrabacion()
    return si
  }
  // The rules know the stage's own walls only: what is thrown would fly through doors, glass and towers.
  const pared = armas.pared.bind(armas)
  armas.pared = (o, d, lejos, malla) =>
    malla === juego.paredCol ? muroOrvek(o, d, lejos) : pared(o, d, lejos, malla)
  E.armas = armas
}

const muro = { distance: 0, point: new Vector3(), face: { normal: new Vector3() }, object: new Object3D() }

/** What would stop the player's body. The answer is reused. */
function muroOrvek(o: Vector3, d: Vector3, lejos: number): Golpe | null {
  const g = primerGolpe(o, d, lejos, paredes())
  if (!g) return null
  muro.distance = g.distancia
  muro.point.copy(g.punto)
  muro.face.normal.copy(g.normal)
  return muro
}

ponerComponente('armas', {
  construir,
  soltar(): void {
    E.armas?.destruir()
    E.armas = null
  },
})

function cuadro(dt: number): void {
  const { armas, sensores } = E
  if (!armas) return
  armas.update(dt)
  armas.holguraFijado = enVR() ? AJ.harpool : 1
  armas.actualizarFijado(cam)
  if (armas.chaff > 0) sensores?.chaff?.(armas.chaff)
  // The eye rides on it.
  if (armas.misil) armas.misil.obj.visible = !camaraEnMisil()
}

export function conectarArmas(): void {
  PASOS.reglas.armas = cuadro
  // The rules' walls stand upright: floors stop shots, too.
  TOPES.push((o, d, lejos) => primerGolpe(o, d, lejos, E.colPisos)?.distancia ?? null)
  // Copies made from now on take the other light.
  alCambiarLuz.push(() => E.armas?.modelos.clear())
}
