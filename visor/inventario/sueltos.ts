// Things that guards let fall: they drop, bounce, spin, lie a while, and blink out.
import { BoxGeometry, Group, Mesh, MeshLambertMaterial, type Object3D, type Vector3 } from 'three'
import { randU } from '../comun/azar'
import { IT, WP } from '../comun/equipo'
import type { Opciones } from '../comun/tipos_nivel'
import { ANG, GRAVEDAD } from '../comun/unidades'
import { ALTURA, memoria, recordar, sinUso } from './cosas'
import { NOMBRE_ARMA, NOMBRE_ITEM } from './datos'
import type { Inventario } from './inventario'
import { CLASE, SE } from './tablas'
import { type InfoSuelto, MODO_ITEM, type Suelto } from './tipos'

// Metres and ticks.
const SALTO = 0.16
/** Part of the speed that a bounce leaves. */
const REBOTE = 1 / 16
const VIDA = 450
/** It blinks for its last ticks. */
const PARPADEA = 90
const GIRO = { primero: 512, menos: 10, ultimo: 73 }
/** Above the thing: from there the floor is looked for. */
const SONDA = 0.5
/** Above a guard's feet. */
const MANO = 0.5
const MEDIDAS = [0.3, 0.2, 0.3] as const

const BALAS_TERVIK = 12
const BALAS_BRANNOC = 25

export interface GuardiaCaido {
  o: Object3D
  opts?: Opciones
}

export function soltarItem(inv: Inventario, info: InfoSuelto, pos: Vector3): Suelto | null {
  const { b = CLASE.racion, id, num = 1 } = info
  const esMunicion = b === CLASE.municion || b === CLASE.misiles
  const modo =
    info.modo ?? (b === CLASE.arma ? MODO_ITEM.arma : esMunicion ? MODO_ITEM.municion : MODO_ITEM.item)
  if (modo === MODO_ITEM.municion && sinUso(inv, id)) return null
  const padre = inv.o.escena ?? inv.juego?.ctx.mundo
  if (!padre) return null
  const nombres = modo === MODO_ITEM.item ? NOMBRE_ITEM : NOMBRE_ARMA
  const msg = info.msg ?? (nombres[id] ?? '') + (b === CLASE.municion ? '/BULLET' : '')
  const obj = new Group()
  obj.add(inv.o.crearModelo?.(b, id) ?? caja(b))
  obj.traverse(o => {
    o.userData.sinColision = true
  })
  obj.position.copy(pos)
  padre.add(obj)
  const s: Suelto = {
    obj,
    nombre: msg,
    // Standing, he would not reach the floor itself.
    tipo: { modo, id, num, msg, h: ALTURA, caja: b },
    suelto: { estado: 1, vy: SALTO, vida: VIDA, giro: GIRO.primero, piso: pos.y },
  }
  recordar(s, s.tipo)
  inv.sueltos.push(s)
  inv.o.se?.(SE.APARECE)
  return s
}

const forma = new BoxGeometry(...MEDIDAS).translate(0, MEDIDAS[1] / 2, 0)
const oliva = new MeshLambertMaterial({ color: 0x7a8a5a })
const gris = new MeshLambertMaterial({ color: 0x6a6a7a })
/** Where neither the stage nor the pack shows such a thing. */
const caja = (clase: number): Object3D => new Mesh(forma, clase === CLASE.racion ? oliva : gris)

/** One tick. */
export function cuadroSuelto(inv: Inventario, s: Suelto): void {
  const { obj, suelto } = s
  const p = obj.position
  if (suelto.giro > GIRO.ultimo) suelto.giro -= GIRO.menos
  obj.rotation.y += suelto.giro * ANG
  if (suelto.estado === 1) {
    p.y += suelto.vy
    const piso = inv.juego?.alturaPiso(p.x, p.z, p.y + SONDA) ?? suelto.piso
    if (suelto.vy < 0 && p.y <= piso) {
      p.y = piso
      suelto.vy *= -REBOTE
      if (suelto.vy < GRAVEDAD) {
        suelto.estado = 0
        memoria(inv, s).base?.copy(p)
      }
    } else suelto.vy -= GRAVEDAD
  }
  if (suelto.vida > 0) suelto.vida--
  if (suelto.vida < PARPADEA) obj.visible = suelto.vida > 0 && suelto.vida % 8 >= 2
}

/** Takes away what was picked up or has lain too long; `todos` takes away everything. */
export function quitarSueltos(inv: Inventario, todos = false): void {
  const { sueltos } = inv
  for (let i = sueltos.length - 1; i >= 0; i--) {
    const s = sueltos[i]
    if (!todos && s.suelto.vida > 0 && memoria(inv, s).estado === 0) continue
    s.obj.removeFromParent()
    inv.fijos.delete(s)
    sueltos.splice(i, 1)
  }
}

// ---------------------------------------------------------------- what a guard has on him

const racion: InfoSuelto = { b: CLASE.racion, id: IT.RATION }
const balas = (id: number, num: number): InfoSuelto => ({ b: CLASE.municion, id, num })

/** `que` and `cuanto`: the guard's option `h`. */
function botin(que: number, cuanto: unknown): InfoSuelto | null {
  if (que === 0) que = 1 + randU(4)
  if (que === 1) return null
  if (que === 2) return racion
  if (que === 3) return balas(WP.TERVIK, typeof cuanto === 'number' ? cuanto : BALAS_TERVIK)
  return balas(WP.BRANNOC, BALAS_BRANNOC)
}

/** A guard who falls in an alert leaves nothing behind. */
export function soltarDeGuardia(inv: Inventario, g: GuardiaCaido, modoAlerta: number): Suelto | null {
  if (modoAlerta !== 0) return null
  const [que, cuanto] = g.opts?.h ?? []
  const info = botin(typeof que === 'number' ? que : 0, cuanto)
  if (!info) return null
  const inutil = info.b === CLASE.municion && (inv.armas[info.id] < 0 || sinUso(inv, info.id))
  return inv.soltarItem(inutil ? racion : info, g.o.position.clone().setY(g.o.position.y + MANO))
}
