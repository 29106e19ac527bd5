// The level script's hand on the player: it stops him, takes his pad, puts him somewhere, makes him run to a
// point, or plays one of his motions.
import { Vector3 } from 'three'
import { type Clip, type ConjuntoAnim, cargarAnims } from '../../anim'
import { hex4 } from '../../comun/hash'
import { PALABRA } from '../../comun/palabras'
import { mensajeDe, registrar } from '../../comun/registro'
import type { Actor } from '../../comun/tipos_nivel'
import { ANG, FPS, MM } from '../../comun/unidades'
import { ducto } from '../../ducto'
import { cuadroMotion, finMotion, iniciarMotion, moverMotion } from '../../escaleras'
import { dirDesdeYaw } from '../../guion_vivo'
import { enVR, rig } from '../escena_base'
import { E, postura, type Vista } from '../estado'
import { ganchos } from '../ganchos'
import type { Carga } from '../nivel/cargador'
import { PASOS, ponerComponente } from '../orden'
import { deslizar } from './colision'
import { moverControl, pisoBajo, ubicarControl } from './control'
import { ponerVista, terceraPersona } from './vistas'

/** Sets that no pack holds, or that belong to another character: never asked for. */
export const CONJUNTOS_AUSENTES = new Set<string>()

/** Bits of a motion's flags: the common clip, also where the stage has one of its own. */
const COMUN = 0x80
/** Seconds for which a motion waits for the stage's own clip. */
const ESPERA_CLIP = 3
/** A motion whose clip is missing holds him so long. */
const SIN_CLIP = 1
/** Run-to: speed in m/s, how near is there, and after how many seconds he gives up. */
const CARRERA = { vel: 3.45, llega: 0.25, limite: 8 } as const
/** The control point of a placement counts until he has moved so far from it. */
const HOLGURA_CTL = 0.05

let anims: ConjuntoAnim | null = null
/** The extra set of this stage, or null. */
let keshOrvek: string | null = null
/** The view to go back to after a ladder. */
let escVista: Vista | null = null

// ---------------------------------------------------------------- messages

type Valores = readonly number[]
type Mensaje = (v: Valores) => unknown

/** Runs `f` with the point of the message, when there is one. */
const conPunto =
  (f: (x: number, y: number, z: number) => unknown): Mensaje =>
  v => {
    if (v.length >= 4) f(v[1] * MM, v[2] * MM, v[3] * MM)
  }

const mover2 = conPunto((x, y, z) => {
  const m = E.orvekScript.motion
  if (!m?.fis) {
    moverControl(x, y, z)
    return
  }
  // The motion keeps its frame and its height.
  moverMotion(m.fis, m.t, x, z)
  cuadroMotion(m.fis, m.t, rig.position)
})

const motion: Mensaje = v => {
  if (v.length < 2) return
  cortarMotionOrvek()
  const propio = keshOrvek && !((v[5] ?? 0) & COMUN) ? `${keshOrvek}:${v[1]}` : null
  E.orvekScript.motion = {
    n: v[1],
    propio,
    v: [...v],
    clip: null,
    t: 0,
    dur: SIN_CLIP,
    espera: 0,
    fis: null,
    escalera: false,
  }
  armarMotionOrvek()
}

/** What a message to the player does, by its hash. Those without effect are taken all the same. */
const MENSAJES = new Map<number, Mensaje>([
  // Stops him, and lets him go.
  [PALABRA.STOP, () => (E.orvekScript.frenado = true)],
  [PALABRA.START, () => (E.orvekScript.frenado = false)],
  // The pad, taken and given back.
  [
    PALABRA.PADOFF,
    () => {
      E.orvekScript.sinPad = true
      // Whatever he held is let go.
      ganchos.soltarDisparo?.()
    },
  ],
  [PALABRA.PADON, () => (E.orvekScript.sinPad = false)],
  // Feet to a point.
  [
    PALABRA.POSITION,
    conPunto((x, y, z) => {
      rig.position.set(x, y, z)
      E.vy = 0
    }),
  ],
  // Control point to a point.
  [PALABRA.PUNTO_CONTROL, mover2],
  [PALABRA.STANCE, v => v.length >= 2 && ponerPostura(v[1])],
  [PALABRA.MOTION, motion],
  [PALABRA.GO_MOTION, motion],
  // Runs to a point.
  [PALABRA.RUN_MOVE, conPunto((x, y, z) => (E.orvekScript.destino = { p: new Vector3(x, y, z), t: 0 }))],
  ...[PALABRA.MAPA, PALABRA.SLOW, PALABRA.KILL, PALABRA.TABAKO].map((h): [number, Mensaje] => [h, () => {}]),
])
/** While the stage is entered, the player is only placed and moved; a position is his control point's. */
const DE_ENTRADA = new Map<number, Mensaje>([
  [PALABRA.POSITION, mover2],
  [PALABRA.PUNTO_CONTROL, mover2],
  [PALABRA.MOTION, motion],
  [PALABRA.GO_MOTION, motion],
])

/** Takes every message to the player. */
export function mensajeOrvek(v: Valores, info: { entrada: boolean }): true {
  const hash = v[0] & 0xffff
  const f = (info.entrada ? DE_ENTRADA : MENSAJES).get(hash)
  if (f) f(v)
  else if (!info.entrada)
    registrar('guion', `Orvek no entiende ${hash.toString(16)} (${v.slice(1).join(', ')})`)
  return true
}

function ponerPostura(p: number): void {
  E.agachado = p >= 1
  // A duct is crawled through, too.
  E.reptando = p >= 2
}

// ---------------------------------------------------------------- motions

const alejado = (ctl: Vector3) => Math.hypot(rig.position.x - ctl.x, rig.position.z - ctl.z) > HOLGURA_CTL

const clipDe = (nombre: string | null): Clip | undefined =>
  nombre && anims && Object.hasOwn(anims.clips, nombre) ? anims.clips[nombre] : undefined

/** Starts the motion that waits, as soon as it has its clip. */
export function armarMotionOrvek(): void {
  const s = E.orvekScript
  const m = s.motion
  if (!m || m.clip || !anims) return
  const suyo = clipDe(m.propio)
  if (!suyo && m.propio && keshOrvek && m.espera < ESPERA_CLIP) return

  const ctlY = s.ctl && !alejado(s.ctl) ? s.ctl.y : null
  s.ctl = null
  const [, , dir = -1, , fin = -1, flags = 0, y6] = m.v
  if (dir >= 0) {
    E.rumbo = dir * ANG + Math.PI
    if (!terceraPersona()) E.yaw = E.rumbo
  }
  m.clip = suyo && m.propio ? m.propio : `anim ${m.n}`
  const clip = clipDe(m.clip)
  m.dur = clip ? clip.cuadros / (anims.fps ?? FPS) : SIN_CLIP
  if (!clip) return

  const fis = iniciarMotion({
    clip,
    dir: dirDesdeYaw(E.rumbo),
    pos: rig.position,
    ctlY,
    postura: ducto.activo ? 3 : postura(),
    posturaFin: fin,
    flags,
    y6,
    piso: pisoBajo,
  })
  m.fis = fis
  m.escalera = fis.escalera
  const antes = rig.position.y
  cuadroMotion(fis, 0, rig.position)
  E.vy = 0
  if (fis.escalera) compensarOjosVR(rig.position.y - antes)
  ponerPostura(fis.posturaFin)
  if (fis.escalera && E.camJuego && !enVR() && E.vista !== 'arriba') {
    escVista = E.vista
    // The view takes its heading from where he looked; the ladder knows better.
    const { rumbo } = E
    ponerVista('arriba')
    E.rumbo = rumbo
  }
}

/** Ends the motion; with `terminar` in its last pose, else where he is. */
export function cortarMotionOrvek(terminar = false): void {
  const m = E.orvekScript.motion
  E.orvekScript.motion = null
  if (terminar && m?.fis) {
    const antes = rig.position.y
    finMotion(m.fis, rig.position, pisoBajo)
    E.vy = 0
    ponerPostura(m.fis.posturaFin)
    if (m.escalera) compensarOjosVR(rig.position.y - antes)
  }
  const vista = escVista
  escVista = null
  if (!vista || enVR() || vista === E.vista) return
  ponerVista(vista)
  E.pitch = 0
}

/** In the headset the eyes stay where they are while the feet jump. */
function compensarOjosVR(dy: number): void {
  if (!enVR() || Math.abs(dy) <= 0.05) return
  if (E.ojosOrvek.y !== null) E.ojosOrvek.y -= dy
  E.casco?.compensarOjos?.(dy)
}

// ---------------------------------------------------------------- in every frame

const paso = new Vector3()

function correrHacia(dt: number, d: { p: Vector3; t: number }): void {
  d.t += dt
  paso.subVectors(d.p, rig.position).setY(0)
  const largo = paso.length()
  if (largo < CARRERA.llega || d.t > CARRERA.limite) {
    E.orvekScript.destino = null
    return
  }
  E.rumbo = Math.atan2(-paso.x, -paso.z)
  if (!terceraPersona()) E.yaw = E.rumbo
  deslizar(rig.position, paso.multiplyScalar(Math.min(largo, CARRERA.vel * dt) / largo))
  rig.position.x += paso.x
  rig.position.z += paso.z
}

/** After the script's own step. */
export function actualizarOrvekGuion(dt: number): void {
  const m = E.orvekScript.motion
  if (m && E.cargaNivel) {
    m.t = 0
    if (m.fis) cuadroMotion(m.fis, 0, rig.position)
  } else if (m && !m.clip) {
    m.espera += dt
    armarMotionOrvek()
  } else if (m) {
    m.t += dt
    if (m.t >= m.dur) cortarMotionOrvek(true)
    else if (m.fis) {
      cuadroMotion(m.fis, m.t, rig.position)
      E.vy = 0
    }
  }
  const { destino } = E.orvekScript
  if (destino && dt > 0) correrHacia(dt, destino)
}

// ---------------------------------------------------------------- with the stage

/** The player's own set; without one his motions only take their time. */
const cargarPropios = async (): Promise<ConjuntoAnim> =>
  (anims ??= await cargarAnims('orvek').catch(() => null)) ?? { huesos: 0, clips: {} }

/** Names the stage's extra motions by the 16-bit id of their set; null for none. */
export function ponerKeshOrvek(id: number | null): void {
  const nombre = id === null ? null : `orvek_${hex4(id)}`
  const conjunto = nombre && !CONJUNTOS_AUSENTES.has(nombre) ? nombre : null
  if (conjunto === keshOrvek) return
  keshOrvek = conjunto
  if (!conjunto) return
  Promise.all([cargarPropios(), cargarAnims(conjunto)]).then(
    ([propios, extra]) => {
      for (const c of Object.values(extra.clips)) propios.clips[`${conjunto}:${c.n}`] = c
    },
    e => {
      registrar('guion', `sin movimientos ${conjunto}: ${mensajeDe(e)}`)
      if (keshOrvek === conjunto) keshOrvek = null
    },
  )
}

/** The set that the player's actor names. */
function conjuntoDe(a: Actor | undefined): number | null {
  const v = a?.opts.o?.[0]
  if (typeof v === 'number') return v
  return typeof v === 'object' && v && 'id' in v ? v.id : null
}

ponerComponente('orvek', {
  async construir({ nivel, vigente }: Carga): Promise<void> {
    ponerKeshOrvek(conjuntoDe(nivel.actores.find(a => a.tipo === 'ORVEK')))
    await vigente(cargarPropios())
  },
  soltar: () => cortarMotionOrvek(),
})

export function conectarOrvekGuion(): void {
  ganchos.mensajeOrvek = mensajeOrvek
  ganchos.cortarMotion = cortarMotionOrvek
  ganchos.keshOrvek = ponerKeshOrvek
  ganchos.colocarOrvek = ({ p, d }, post) => {
    if (post >= 0 && post <= 3) ponerPostura(post)
    ubicarControl({ x: p[0] * MM, y: p[1] * MM, z: p[2] * MM }, d[1] * ANG + Math.PI)
    // The camera doesn't sweep through the stage after him.
    if (E.camJuego) E.camJuego.sinDibujo = 4
  }
  PASOS.orvek = actualizarOrvekGuion
}
