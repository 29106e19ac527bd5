// The player's body on the page: built with its stage, and told in every frame what the player does.

import { type Object3D, type Sprite, Vector3 } from 'three'
import { animador, type ConjuntoAnim, cargarAnims } from '../../anim'
import { LUCES } from '../../armas'
import { IT, WP } from '../../comun/equipo'
import { HUESO } from '../../comun/huesos'
import { mensajeDe, registrar } from '../../comun/registro'
import { FPS } from '../../comun/unidades'
import {
  actualizarBrillos,
  animarCuerpo,
  type Brillo,
  crearBrillos,
  type GestoArma,
  nuevoCuerpo,
  precalentar,
  type Situacion,
  sombraU,
  templar,
  velOrvek,
} from '../../cuerpo'
import { ocultarCuerpo, prepararCuerpo } from '../../cuerpo_cerca'
import { ducto } from '../../ducto'
import { conSiNo } from '../../idioma'
import { cam, enVR, mundo, R, rig, scene } from '../escena_base'
import { E, postura } from '../estado'
import { ganchos } from '../ganchos'
import { actualizarStealth, alfaCuerpo, olvidarVelo, repintarCuerpo } from '../jugador/velo'
import { armaEnMano } from '../jugador/velocidad'
import {
  alCambiarVista,
  apuntaHombro,
  armaALaVista,
  camaraJuegoActiva,
  terceraPersona,
} from '../jugador/vistas'
import { OPCIONES } from '../menu_lateral'
import { type Carga, ponerCalentador } from '../nivel/cargador'
import { alCambiarLuz, teñir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import type { CuerpoOrvek } from '../piezas'
import { planoConOrvek } from '../plano'
import { registrarEnPagina } from '../registro_pagina'
import { dibujarSombras, olvidarSombras, ponerSombras, sombrasSi } from './sombras'

const MODELO = 'personajes/orvek.glb'
const PISTOLA = 'armas/tervik.glb'

/** Lamps with a glow. Stages give none yet: their light records don't stand where the lamps are seen. */
let brillos: Sprite[] = []

/** Lamps that somebody carries, at a part of him; they go with him. */
export function llevarBrillos(quien: Object3D, parte: Object3D, lista: readonly Brillo[]): void {
  const suyos = crearBrillos(lista, parte)
  brillos.push(...suyos)
  const soltar = () => {
    quien.removeEventListener('removed', soltar)
    brillos = brillos.filter(s => !suyos.includes(s))
    for (const s of suyos) s.material.dispose()
  }
  quien.addEventListener('removed', soltar)
}

/** For judging the body before weapons and items exist; changed through the page's registry. */
const prueba = { sigilo: false, pistola: true }

// ---------------------------------------------------------------- with the stage

interface OpcionesCuerpo {
  /** The set that he moves by, and one that takes the place of some of its motions. */
  anims?: string
  propias?: string | null
  /** He has the pistol where no weapons run. */
  armado?: boolean
}

/** A set with some motions in place of its own; both files stay as they are. */
function reemplazar(datos: ConjuntoAnim | null, otras: ConjuntoAnim | null): ConjuntoAnim | null {
  if (!datos || otras?.huesos !== datos.huesos) return datos
  return { ...datos, clips: { ...datos.clips, ...otras.clips } }
}

export async function construirCuerpo(
  modelo: string,
  { anims = 'orvek', propias = null, armado = true }: OpcionesCuerpo = {},
): Promise<CuerpoOrvek> {
  const [obj, suyas, otras, arma] = await Promise.all([
    cargar(modelo),
    // Without motions he stands in his rest pose; without a model his hand is empty. The log has the reason.
    cargarAnims(anims).catch(() => null),
    propias === null ? null : cargarAnims(propias).catch(() => null),
    armado ? cargar(PISTOLA).catch(() => null) : null,
  ])
  const datos = reemplazar(suyas, otras)
  if (arma) {
    arma.visible = false
    obj.getObjectByName(HUESO.mano)?.add(arma)
  }
  prepararCuerpo(obj)
  const an = animador(obj, datos ?? { huesos: 0, clips: {} })
  return nuevoCuerpo(obj, an, arma, datos)
}

let modeloActual = MODELO
/** File of the body that the player has now: a stage may give him other clothes. */
export const modeloOrvek = (): string => modeloActual

/** Puts a body where the player's is. Answers the one that he had: it waits outside the stage for its turn. */
export function cambiarCuerpo(cuerpo: CuerpoOrvek): CuerpoOrvek | null {
  const antes = E.cuerpo
  if (antes) {
    // It leaves as it came: whole, and to be seen.
    actualizarStealth(false)
    alfaCuerpo(null)
    antes.obj.removeFromParent()
    const i = E.mezcladores.indexOf(antes.an.mx)
    if (i >= 0) E.mezcladores.splice(i, 1)
    cuerpo.obj.position.copy(antes.obj.position)
    cuerpo.obj.rotation.copy(antes.obj.rotation)
  }
  E.mezcladores.push(cuerpo.an.mx)
  teñir(cuerpo.obj)
  mundo.add(cuerpo.obj)
  E.cuerpo = cuerpo
  ocultarCuerpo(cuerpo, !terceraPersona())
  return antes
}

ponerComponente('cuerpo', {
  async construir({ nivel, vigente }: Carga): Promise<void> {
    brillos = []
    modeloActual = nivel.actores.find(a => a.tipo === 'ORVEK')?.modelo ?? MODELO
    const cuerpo = await vigente(
      construirCuerpo(modeloActual).catch(e => {
        registrar('carga', `sin cuerpo de Orvek: ${mensajeDe(e)}`)
        return null
      }),
    )
    if (!cuerpo) return
    cambiarCuerpo(cuerpo)
    antes.copy(rig.position)
  },
  soltar(): void {
    E.cuerpo?.obj.removeFromParent()
    E.cuerpo = null
    olvidarVelo()
    olvidarSombras()
  },
})

// ---------------------------------------------------------------- in every frame

/** Faster than this he was put there, m/s. */
const SALTO = 20
const VAIVEN = { filtro: 10, quieto: 0.3 } as const
/** A punch without a combo in the rules is seen for its first moment only: seconds left of it. */
const GOLPE_SOLO = 28 / FPS
const PALANCA_ATRAS = -0.3

/** The head's horizontal velocity, freed of sway; m/s. Kept while the headset shows the player's own body. */
export const velVR = { x: 0, z: 0, v: 0 }

const antes = new Vector3()
const pos = new Vector3()
const mira = new Vector3()
/** Way since the last frame. */
const paso = new Vector3()
const sinGesto: GestoArma = {}
const pared = { lado: 0 }

const s: Situacion = { pos, yaw: 0, vel: 0, dt: 0, visible: false }

/** Where the player is, and where he looks: in the headset's first person, where his head is. */
function ubicar(tercera: boolean): number {
  pos.copy(rig.position)
  if (!enVR() || tercera) return E.yaw
  const ojo = R.xr.getCamera()
  pos.setFromMatrixPosition(ojo.matrixWorld).setY(rig.position.y)
  ojo.getWorldDirection(mira)
  return Math.atan2(-mira.x, -mira.z)
}

/** Speed over the floor; a headset's sway doesn't walk the legs. */
function medirVelocidad(dt: number, enCasco: boolean): number {
  paso.subVectors(pos, antes)
  antes.copy(pos)
  const x = paso.x / dt
  const z = paso.z / dt
  const v = Math.hypot(x, z)
  if (!enCasco || v > SALTO) return v > SALTO ? 0 : v
  const k = Math.min(1, dt * VAIVEN.filtro)
  velVR.x += (x - velVR.x) * k
  velVR.z += (z - velVR.z) * k
  velVR.v = Math.hypot(velVR.x, velVR.z)
  return velVR.v < VAIVEN.quieto ? 0 : velVR.v
}

/** Prone, he crawls backwards. Over the shoulder he turns about first, and then crawls ahead again. */
function haciaAtras(rumbo: number): boolean {
  if (!E.reptando) return false
  if (E.casco?.cuerpoVRAtras || E.giroOrvek.atras) return true
  if (E.vista === 'arriba' && !enVR()) return false
  const pide = !!E.teclas.KeyS || !!E.teclas.ArrowDown || E.tac.y < PALANCA_ATRAS
  return pide && paso.x * Math.sin(rumbo) + paso.z * Math.cos(rumbo) > 0
}

/** What his hands do; seen from outside only. */
function manos(tercera: boolean): void {
  const { juego, armas } = E
  const golpeVivo = E.tGolpe > 0 && (!juego || juego.ov.combo !== null || E.tGolpe > GOLPE_SOLO)
  s.apunta = tercera && (E.tApunta > 0 || apuntaHombro())
  s.disparo = tercera && E.tDisparo > 0
  s.recargando = tercera && ((armas ? armas.arma : juego?.arma)?.recargando ?? 0) > 0
  const otro = E.otroCuerpo?.activo ? E.otroCuerpo : null
  s.golpe = tercera && golpeVivo && !otro
  s.propio = otro?.gesto
  s.armaAnim = armas ? (armas.estadoAnim() ?? sinGesto) : null
}

let pintado = { oculto: false, cuerpo: null as CuerpoOrvek | null }

function actualizarCuerpo(C: CuerpoOrvek, dt: number): void {
  const { juego, inventario, casco } = E
  const enCasco = casco?.cuerpoVRActivo?.() ?? false
  const tercera = terceraPersona() || planoConOrvek()
  if (tercera !== C.tercera) {
    C.tercera = tercera
    if (E.armaVista) E.armaVista.grupo.visible = !tercera && armaALaVista()
  }
  for (const t of ['tGolpe', 'tGolpePared'] as const) E[t] = Math.max(0, E[t] - dt)

  // In a duct the view from above looks through his eyes, with or without a camera of the stage's own.
  const ojosDeJuego = camaraJuegoActiva() && (E.camJuego?.cuerpoOculto ?? ducto.activo)
  const visible = tercera && !ojosDeJuego
  const sinPistola = !E.armas && (E.desarmado || !prueba.pistola)
  const yaw = ubicar(tercera)
  s.yaw = tercera ? E.rumbo : yaw
  s.vel = medirVelocidad(dt, enCasco)
  s.dt = dt
  s.visible = visible || enCasco
  s.detras = tercera ? 0 : 0.08
  s.postura = postura()
  s.armaId = sinPistola ? WP.NINGUNA : armaEnMano()
  s.alerta = juego?.modo === 1
  s.pared = E.pared ? pared : null
  pared.lado = E.pared?.lado ?? 0
  s.golpePared = E.tGolpePared > 0 ? E.ladoGolpe : null
  s.muerte = E.muerteOrvek !== null
  s.forzado = E.orvekScript.motion?.clip ?? null
  s.atras = haciaAtras(s.yaw)
  s.reversa = casco?.cuerpoVRAtras ?? false
  s.reaccion = juego?.reaccionOrvek() ?? null
  // The blink of a wound stops where it is when he dies.
  s.parpadeo = !s.muerte && (juego?.ov.parpadeo ?? false)
  // Until its model has come he stands there himself.
  s.caja = inventario?.enCaja === true && (!E.armas || !!E.armas.caja?.children.length)
  manos(tercera)

  // Where the body isn't seen, neither is its weapon, but in a mirror. A headset's own hand holds another one.
  const enMano = (visible || !enCasco) && !sinPistola && !E.armas?.manoVacia()
  if (ganchos.armaEnManoTercera) ganchos.armaEnManoTercera(s.armaId, enMano)
  else if (C.arma) C.arma.visible = enMano && s.armaId === WP.TERVIK

  animarCuerpo(C, s)
  // Hiding and showing sets the materials' writes, and so does the veil.
  if (pintado.oculto !== C.oculto || pintado.cuerpo !== C) {
    pintado = { oculto: C.oculto, cuerpo: C }
    repintarCuerpo()
  }
  casco?.ajustarCuerpoVR?.(dt)
  casco?.torsoVR?.(C.obj, true)
}

/** After movement and camera, before the motions advance. */
export function actualizarCuerpoYSombras(dt: number): void {
  const C = E.cuerpo
  if (dt <= 0) return
  if (C) actualizarCuerpo(C, dt)
  dibujarSombras(dt)
  if (C && E.casco?.cuerpoVRActivo?.()) E.casco.torsoVR?.(C.obj, false)
  actualizarBrillos(brillos, cam)
}

// ---------------------------------------------------------------- with the page

async function calentar(): Promise<void> {
  // Shadow maps have a shader of their own.
  dibujarSombras(1)
  const r = await precalentar(R, scene, cam)
  registrar('carga', `shaders: ${r.programas} programas, ${r.texturas} texturas en ${r.ms} ms`)
}

/** Once, before the menu takes its rows. */
export function conectarCuerpo(): void {
  ganchos.velOrvek = velOrvek
  ganchos.alfaCuerpo = alfaCuerpo
  PASOS.escenario.cuerpo = actualizarCuerpoYSombras
  PASOS.reglas.sigilo = () => actualizarStealth(prueba.sigilo || E.inventario?.item === IT.STEALTH)
  // Explosions have theirs, and the weapon before his eyes.
  ponerCalentador(calentar, () => templar(R, scene, cam, LUCES + (E.armaVista ? 0 : 1)))
  // Chosen in a menu, while the game waits: nobody wants to look at it from inside his own head.
  alCambiarVista.push(() => {
    const C = E.cuerpo
    if (!C || C.oculto !== terceraPersona()) return
    ocultarCuerpo(C, !C.oculto)
    repintarCuerpo()
  })
  alCambiarLuz.push(() => {
    if (E.cuerpo) ocultarCuerpo(E.cuerpo, E.cuerpo.oculto)
    repintarCuerpo()
  })
  OPCIONES.push({
    id: 'opt-sombras',
    rotulo: () => conSiNo({ en: 'Shadows', es: 'Sombras' }, sombrasSi()),
    alPulsar: () => ponerSombras(!sombrasSi()),
  })
  registrarEnPagina('sombras', () => sombraU)
  registrarEnPagina('pruebaCuerpo', () => prueba)
}
