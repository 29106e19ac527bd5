// Plastic charges: on a wall, on a guard's back or on the floor, and all of them off at once.
import { BoxGeometry, Mesh, Vector3 } from 'three'
import { WP } from '../comun/equipo'
import type { Guardia } from '../juego'
import type { Armas } from './armas'
import { BLAST, SE_ARMA } from './constantes'
import { tendido } from './fuego'
import { hacer } from './gatillo'
import { llano, normalDe } from './lugar'
import { adosar, color, propio } from './modelos'
import type { Carga, Resultado } from './tipos'

const MAX = 16
/** Reach of the hand towards a guard and a wall, and where on the floor it lays one; m. */
const ALCANCE = { guardia: 0.9, pared: 0.8, piso: 0.3 } as const
/** A guard counts as in front up to this cosine. */
const DELANTE = 0.7
const PECHO = 0.9
/** Steps for which the hand is empty; from the button to the blast. */
const T = { mano: 16, detona: 3 } as const
/** On a guard: between his shoulders, and when he lies. */
const ESPALDA = new Vector3(0, 1.1, -0.2)
const TENDIDO = 0.25
const COTA = 0.07

const forma = new BoxGeometry(0.12, 0.18, 0.05)

const f = new Vector3()
const v = new Vector3()
const n = new Vector3()

export function ponerPlaxet(armas: Armas, _o: Vector3, d: Vector3): Resultado | null {
  const { inv } = armas
  if (inv.armas[WP.PLAXET] <= 0 || armas.plaxet.length >= MAX) return null
  llano(d, f)
  const pos = new Vector3()
  const normal = new Vector3(0, 1, 0)
  const guardia = alcanzado(armas)
  const enPared = !guardia && enLaPared(armas, pos, normal)
  if (!guardia && !enPared) {
    pos.copy(armas.posOrvek()).addScaledVector(f, ALCANCE.piso)
    pos.y = armas.piso(pos) + 0.02
  }
  const obj = armas.modelo('PLAXET', () => propio(new Mesh(forma, color(0x8a7a50))), adosar)
  const carga: Carga = { pos, normal, guardia, local: ESPALDA.clone(), obj, perdida: false }
  if (guardia) seguir(carga, guardia)
  else {
    obj.position.copy(pos)
    obj.lookAt(v.copy(pos).add(normal))
  }
  armas.plaxet.push(carga)
  inv.armas[WP.PLAXET]--
  armas.se(SE_ARMA.PLAXET_PONER, armas.posOrvek())
  hacer(armas, guardia ? 'poneGuardia' : 'pone', WP.PLAXET)
  armas.tManoVacia = T.mano
  return { plaxet: carga, enGuardia: guardia !== null, enPared }
}

/** The guard within reach ahead. */
function alcanzado(armas: Armas): Guardia | null {
  const p = armas.posOrvek()
  for (const g of armas.guardias()) {
    v.subVectors(g.o.position, p).setY(0)
    const lejos = v.length()
    if (lejos < ALCANCE.guardia && v.dot(f) > DELANTE * lejos) return g
  }
  return null
}

function enLaPared(armas: Armas, pos: Vector3, normal: Vector3): boolean {
  v.copy(armas.posOrvek()).y += PECHO
  const golpe = armas.pared(v, f, ALCANCE.pared, armas.juego?.paredCol)
  if (!golpe || !normalDe(golpe, f, n)) return false
  normal.copy(n)
  pos.copy(golpe.point).addScaledVector(n, 0.03)
  return true
}

/** Through the guard's own frame. */
function seguir({ pos, local, obj }: Carga, g: Guardia): void {
  v.copy(local)
  if (tendido(g)) v.y = TENDIDO
  g.o.updateWorldMatrix(true, false)
  obj.position.copy(pos.copy(g.o.localToWorld(v)))
  g.o.getWorldQuaternion(obj.quaternion)
  // It looks out of his back, through his coat.
  obj.rotateY(Math.PI).translateZ(COTA)
}

export function detonar(armas: Armas): boolean {
  if (!armas.plaxet.length || armas.detonando > 0) return false
  armas.se(SE_ARMA.PLAXET_BOTON, armas.posOrvek())
  armas.detonando = T.detona
  return true
}

export function cuadroPlaxet(armas: Armas): void {
  const { plaxet } = armas
  for (let i = 0; i < plaxet.length; ) {
    const c = plaxet[i]
    if (c.guardia) {
      c.perdida = c.guardia.inactivo || c.guardia.faseout
      if (!c.perdida) seguir(c, c.guardia)
    }
    if (!c.perdida) i++
    else {
      c.obj.removeFromParent()
      plaxet.splice(i, 1)
    }
  }
  if (armas.detonando <= 0 || --armas.detonando > 0) return
  for (const c of plaxet.splice(0)) {
    c.obj.removeFromParent()
    armas.explosion(c.pos, BLAST.normal, WP.PLAXET)
  }
}
