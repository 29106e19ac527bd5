// How guards are hurt, fall, faint, die and come back.
import { Group, SpriteMaterial, Vector3 } from 'three'
import { registrar } from '../comun/registro'
import { DESMAYO } from './acciones'
import { A } from './codigos'
import { ABAJO } from './combate'
import { MODO } from './constantes'
import { pintar } from './dibujos'
import { LEJOS, nuevoPad, nuevoPensamiento } from './guardia'
import { hueso } from './huesos'
import type { Juego } from './juego'
import { hayAlguien, posar } from './lugares'
import { dibujo, esconderMarcas } from './marcas'
import { sonido } from './sonido'
import type { Accion, Guardia, OpcionesClip } from './tipos'

const UNA_VEZ: OpcionesClip = { loop: false }
const AL_INSTANTE: OpcionesClip = { loop: false, fundido: 0.05 }
/** Who lies or is about to can't be knocked down again. */
const CAIDO: ReadonlySet<Accion> = new Set(['piso', 'cae', 'soltado'])
/** A flash doesn't reach who is down, held or already blinded. */
const SIN_ATURDIR: ReadonlySet<Accion> = new Set([...ABAJO, 'agarrado', 'cubrirse'])
/** Suspects of a challenge room: faints into the pose clips; and still hides what he is. */
const CAE_EN_POSE = 2
const DISIMULA = 0x100

export function dañar(juego: Juego, g: Guardia, cuanto: number, modo: number): void {
  if (g.accion === 'muerto' || g.accion === 'cuelloRoto' || g.inactivo) return
  g.dañoFrame = juego.frame
  if (modo === MODO.bala) g.vital -= cuanto
  else g.faint -= cuanto
  const muere = g.vital <= 0

  if (g.accion === 'agarrado' || CAIDO.has(g.accion)) {
    if (muere) juego.morir(g)
    return
  }
  const herido = modo === MODO.bala && g.derriba && g.derriba.base - g.vital >= g.derriba.umbral
  if (muere || modo === MODO.patada || (modo !== MODO.bala && g.faint <= 0) || herido) caer(juego, g, modo)
  else sacudir(juego, g, modo)
}

function caer(juego: Juego, g: Guardia, modo: number): void {
  const patada = modo === MODO.patada
  juego.quitarSuperpuesta(g)
  g.durmiendo = false
  g.caida = patada ? 0 : 1
  g.caidaImpacto = patada ? 17 : 37
  g.caidaDur = patada ? 44 : 66
  let clip: number = patada ? A.CAE_RAPIDO : A.CAE
  if (g.myst && g.myst.k & CAE_EN_POSE && !patada && g.faint <= 0) {
    clip = A.POSE_I2
    g.poseMsj = true
    g.myst.k &= ~DISIMULA
  }
  juego.cambiar(g, 'cae', clip, UNA_VEZ)
  g.gritoMuerte = g.vital <= 0
  sonido(g.gritoMuerte ? 'v_muere' : 'v_piña', g.o.position)
}

const herida = new Vector3()

function sacudir(juego: Juego, g: Guardia, modo: number): void {
  const bala = modo === MODO.bala
  if (bala) {
    herida.copy(g.o.position).y += 1.2
    juego.sangre(herida, MODO.bala)
  }
  juego.quitarSuperpuesta(g)
  g.durmiendo = false
  juego.cambiar(g, 'sacudon', A.SACUDON, AL_INSTANTE)
  // Hit again while he flinches: the motion begins anew.
  if (g.clipAct) {
    g.clipAct.time = 0
    g.clipAct.paused = false
  }
  sonido(bala ? 'impacto' : 'golpe', g.o.position)
  sonido('v_piña', g.o.position)
}

/** Blinded by a flash: he collapses in a moment. False when it can't happen now. */
export function aturdir(juego: Juego, g: Guardia, normal: boolean): boolean {
  if (SIN_ATURDIR.has(g.accion) || g.inactivo) return false
  g.dañoFrame = juego.frame
  g.faint = normal ? 0 : g.faint - 5
  juego.quitarSuperpuesta(g)
  g.durmiendo = false
  juego.cambiar(g, 'cubrirse', A.CUBRIRSE, AL_INSTANTE)
  return true
}

export function morir(juego: Juego, g: Guardia): void {
  if (g.accion === 'muerto') return
  if (!g.gritoMuerte && g.accion !== 'cuelloRoto') sonido('v_muere', g.o.position)
  g.gritoMuerte = true
  juego.quitarSuperpuesta(g)
  juego.cambiar(g, 'muerto', g.clipIdx === A.CUELLO_ROTO ? null : clipMuerto(g))
  g.alertLevel = 0
  g.ovDis = LEJOS
  esconderMarcas(g)
  if (juego.agarrado === g) juego.agarrado = null
  if (juego.com.danbowl === g) juego.com.danbowl = null
  if (!g.borrado) g.reset = { estado: 1, t: g.num + 1 }
  juego.ctx.inventario?.soltarDeGuardia(g, juego.com.modo)
  registrar('juego', 'guardia muerto')
}

function clipMuerto({ caida, poseMsj }: Guardia): number {
  if (caida === 1) return poseMsj ? A.POSE_I : A.PISO_CARA
  return caida >= 3 ? A.PISO_ARRIBA : A.PISO_ABAJO
}

// ---------------------------------------------------------------- coming back

const SIN_LIMITE = 255
/** A guard comes back at least this far from the player, m; and as far along the way, steps of 50 mm. */
const LEJOS_DE_ORVEK = 10
const CAMINO = 200

export function refuerzos(juego: Juego): void {
  const { com } = juego
  for (const g of juego.ctx.guardias) {
    if (!g.reset || g.borrado) continue
    if (g.reset.estado === 1) {
      if (--g.reset.t > 0) continue
      if (g.resets === 0) g.reset = null
      else {
        g.reset.estado = 2
        com.resetNum++
      }
      continue
    }
    // Not before his body has vanished.
    if (!g.faseout || !com.puntosReset.length) continue
    const enAlerta = com.modo === 1 && (com.resetMax === SIN_LIMITE || com.resetNum <= com.resetMax)
    if (enAlerta || com.reponerSiempre) juego.reaparecer(g)
  }
}

export function reaparecer(juego: Juego, g: Guardia): void {
  const zona = zonaDeVuelta(juego)
  const lugar = juego.zonas[zona]?.p ?? g.inicioPos
  // He waits until whoever came before him has gone on.
  if (hayAlguien(juego, lugar, g)) return
  posar(juego, g, lugar)
  juego.vivos.push(g)
  juego.ctx.inventario?.olvidarCaja(g)
  g.reset = null
  if (g.resets !== SIN_LIMITE) g.resets--
  g.o.visible = true
  g.inactivo = g.faseout = g.gritoMuerte = g.capturado = g.durmiendo = g.poseMsj = false
  g.vital = g.vitalMax
  g.faint = g.faintMax
  g.alertLevel = 0
  g.tirado = g.tiroVR = g.empujeVR = g.yCae = null
  g.vyCae = 0

  g.think = nuevoPensamiento()
  g.think.nodo = g.nodos.length - 1
  g.think.objetivo.copy(g.nodos[0].p)
  g.pad = nuevoPad()
  g.pad.mode = 1
  g.rot = g.turn = g.facedir = 0
  juego.cambiar(g, 'quieto', A.PARADO, { fundido: 0 })
  registrar('juego', `refuerzo: guardia ${g.num} en la zona ${zona}`)
}

/** Out of the player's sight, on the way from him to one of the stage's places for reinforcements. */
function zonaDeVuelta(juego: Juego): number {
  const { puntosReset } = juego.com
  const pies = juego.ctx.rig.position
  const n = puntosReset.length
  if (!n) return -1
  const d0 = juego.gvTime % n
  let hacia = puntosReset[d0]
  for (let i = 0; i < n; i++) {
    const z = puntosReset[(d0 + i) % n]
    const { p } = juego.zonas[z]
    if (Math.hypot(p.x - pies.x, p.z - pies.z) <= LEJOS_DE_ORVEK) continue
    hacia = z
    break
  }
  const z = juego.boundOutZone(juego.zonaOCercana(pies), hacia, CAMINO)
  return z < 0 ? hacia : z
}

// ---------------------------------------------------------------- stars

const PUNTAS = 5
let material: SpriteMaterial | null = null

function materialEstrella(): SpriteMaterial {
  if (material) return material
  const vuelta = (2 * Math.PI) / PUNTAS
  const [punta, hueco] = [7.5, 3]
  const qx = hueco * Math.cos(vuelta / 2) - punta
  const qy = hueco * Math.sin(vuelta / 2)
  const map = pintar(16, (x, y) => {
    // Folded into the half of one point: inside is left of its edge.
    const a = Math.atan2(x, y)
    const b = Math.abs(a - vuelta * Math.round(a / vuelta))
    const r = Math.hypot(x, y)
    return [0xff, 0xe2, 0x4a, qx * r * Math.sin(b) - qy * (r * Math.cos(b) - punta) >= 0 ? 255 : 0]
  })
  return (material = new SpriteMaterial({ map, depthTest: false, depthWrite: false }))
}

function nuevasEstrellas(g: Guardia): Group {
  const grupo = new Group()
  for (let i = 0; i < 3; i++) grupo.add(dibujo(materialEstrella(), 0.12, 0.12, 999))
  g.o.add(grupo)
  return grupo
}

/** They circle over the head of a guard in a long faint. */
export function estrellas(juego: Juego, g: Guardia): void {
  const ve = g.accion === 'piso' && g.tPiso >= DESMAYO && g.o.visible
  if (g.estrellas) g.estrellas.visible = ve
  if (!ve) return
  const grupo = (g.estrellas ??= nuevasEstrellas(g))
  const cabeza = hueso(g, 6)
  if (cabeza) cabeza.getWorldPosition(grupo.position).y += 0.18
  else grupo.position.copy(g.o.position).y += 0.3
  g.o.worldToLocal(grupo.position)
  grupo.children.forEach((s, i) => {
    const a = juego.frame * 0.15 + (i * 2 * Math.PI) / 3
    s.position.set(0.2 * Math.cos(a), 0.03 * Math.sin(2 * a), 0.2 * Math.sin(a))
  })
}

export function quitarEstrellas(juego: Juego): void {
  for (const g of juego.ctx.guardias) {
    g.estrellas?.removeFromParent()
    g.estrellas = null
  }
}
