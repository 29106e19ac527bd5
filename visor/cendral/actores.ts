// What a room has in the world besides its stage: backdrop, goal, devices, targets; and how all of it goes.
import {
  AdditiveBlending,
  CircleGeometry,
  CylinderGeometry,
  DoubleSide,
  type Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  SphereGeometry,
  Vector3,
} from 'three'
import { Blancos } from '../blancos_vr'
import { numero, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Punto3 } from '../comun/tipos_nivel'
import { ANG, limitar, MM } from '../comun/unidades'
import { FondoVR } from '../fondo_vr'
import { type ActorSala, numerosDe, opcionN } from './actor_sala'
import { traerSi } from './archivos'
import type { Cendral } from './cendral'
import { MODO } from './constantes'
import { soltarFoto } from './foto'

/** Row of the backdrop's right picture where the pack says nothing. */
const FILA = 22
/**
 * Modes that aren't listed get kind 1 in armarFondo, and a kind the room names itself comes before
 * this table: a `contrarreloj` room without `vrbg` gets 2, one with `vrbg` 1 gets 1.
 */
const FONDO_DE: Readonly<Record<number, number | undefined>> = {
  [MODO.entrenar]: 1,
  [MODO.contrarreloj]: 2,
  [MODO.relevos]: 2,
  [MODO.tiro]: 3,
  [MODO.supervivencia]: 3,
}

export const enMetros = ([x, y, z]: readonly [number, number, number]): Vector3 =>
  new Vector3(x, y, z).multiplyScalar(MM)

/** The room's things stop neither the player nor a ray. */
export function sinColision<O extends Object3D>(o: O): O {
  // Three tests each object of a tree by its own `raycast`, so the whole tree has to be walked;
  // silencing the root alone would leave its children in the ray's way.
  o.traverse(m => {
    m.userData.sinColision = true
    m.raycast = () => {}
  })
  return o
}

/**
 * Angles are in 4096ths of a turn, so 1024 is a right angle. The order YXZ applies the heading
 * before pitch and roll; null leaves the object as it stands.
 */
export function girar(o: Object3D, d: Punto3 | null): void {
  if (d) o.rotation.set(d[0] * ANG, d[1] * ANG, d[2] * ANG, 'YXZ')
}

/** The room for which something was fetched still stands. */
export const sigue = (c: Cendral, grupo: Group | null): grupo is Group => grupo !== null && c.grupo === grupo

/**
 * The promise itself is kept, so rooms that ask while it is still on its way share one request.
 * Since traerSi turns a failure into null, awaiting this doesn't reject.
 */
export const infoFondo = (c: Cendral): Promise<unknown> =>
  (c.pedidoFondo ??= traerSi(c, 'vr/comun/fondo.json'))

/**
 * `grupo` is read before the first wait and compared after the last one: that is how a room
 * notices that it was left in the meantime.
 */
export async function armarFondo(c: Cendral): Promise<void> {
  const { vr, grupo } = c
  c.fondo?.dispose()
  c.fondo = null
  const sala = registro(registro(registro(await c.infoFondo()).salas)[c.st])
  const tipo = vr?.fondo.vrbg ?? FONDO_DE[c.modo] ?? 1
  const fondo = new FondoVR({
    tipo,
    tipo2: vr?.fondo.vrbg2 ?? tipo,
    vR: numero(sala.vR, FILA, 0, FILA),
    base: c.base,
  })
  try {
    await fondo.listo
  } catch (e) {
    registrarError('vr', `sin fondo: ${mensajeDe(e)}`)
    fondo.dispose()
    return
  }
  // Nothing refers to this backdrop yet, and limpiar3D frees only the one in `c.fondo`, so it has
  // to be disposed of here.
  if (!sigue(c, grupo)) {
    fondo.dispose()
    return
  }
  grupo.add(fondo.grupo)
  c.fondo = fondo
}

export async function armarMeta(c: Cendral): Promise<void> {
  const { vr, grupo } = c
  const goal = vr?.meta?.goal
  if (!vr?.meta || !goal) return
  // Unlike modeloDe, this doesn't catch: a goal model that can't be had makes the whole call
  // reject.
  const o = sinColision(await c.ctx.cargarGlb(goal.modelo))
  if (!sigue(c, grupo)) return
  o.position.copy(enMetros(goal.p))
  girar(o, goal.d)
  o.traverse(m => {
    if (!(m instanceof Mesh)) return
    // It lies in the floor's plane.
    for (const material of [m.material].flat())
      Object.assign(material, { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -8 })
  })
  o.visible = !vr.meta.apareceAlLimpiar && !goal.oculta
  grupo.add(o)
  c.meta = {
    o,
    // Both accessors go straight to the model, so there is no second flag that could disagree with
    // what is drawn.
    get visible() {
      return o.visible
    },
    set visible(si) {
      o.visible = si
    },
  }
}

const VERDE = 0x00ff00
const LUZ = { haz: [255, 242, 192], disco: [255, 246, 208] } as const

/**
 * Additive light brightens what is behind it. Without depth writing, beams that cross don't cut
 * each other out, and both sides are drawn because the cone is open and may be seen from within.
 */
const luz = ([r, g, b]: readonly [number, number, number], opacity: number) => {
  const m = new MeshBasicMaterial({
    blending: AdditiveBlending,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    opacity,
  })
  m.color.setRGB(r / 255, g / 255, b / 255, 'srgb')
  return m
}

/** A model that can't be had leaves its device at work. */
const modeloDe = async (c: Cendral, ruta: string | undefined): Promise<Object3D | null> =>
  ruta === undefined ? null : c.ctx.cargarGlb(ruta).then(sinColision, () => null)

/** Where its options put it. */
function lugar(a: ActorSala): { p: Punto3; d: Punto3 } {
  // Each coordinate falls back by itself: an option with the single number 100 moves x to 100 and
  // keeps the actor's own y and z.
  const [x = a.p[0], y = a.p[1], z = a.p[2]] = numerosDe(a.opts, 'p')
  const [rx = a.d[0], ry = a.d[1], rz = a.d[2]] = numerosDe(a.opts, 'd')
  return { p: [x, y, z], d: [rx, ry, rz] }
}

/**
 * Pitch is only capped from above, while the heading wraps into 0 to 4095: -1024 becomes 3072.
 */
const rumbo = (d: Punto3, max: number) => ({ vx: Math.min(max, d[0]), vy: d[1] & 4095 })

async function armarCamara(c: Cendral, a: ActorSala): Promise<void> {
  const { grupo } = c
  // Neither of the two can reject: a missing model comes as null and is skipped below, while the
  // lamp and the camera's entry are made all the same.
  const [obj, brazo] = await Promise.all([modeloDe(c, a.modelo), modeloDe(c, a.brazo)])
  if (!sigue(c, grupo)) return
  const { p, d } = lugar(a)
  const sitio = enMetros(p)
  const lente = sitio.clone().add(new Vector3(0, 0.025, 0.45))
  const led = sinColision(
    new Mesh(new SphereGeometry(0.03, 6, 4), new MeshBasicMaterial({ color: VERDE, toneMapped: false })),
  )
  led.position.copy(lente)
  // 512 is an eighth of a turn, so a camera starts at a pitch of 45 degrees at most.
  const base = rumbo(d, 512)
  for (const o of [obj, brazo]) {
    if (!o) continue
    o.position.copy(sitio)
    o.rotation.y = base.vy * ANG
    grupo.add(o)
  }
  grupo.add(led)
  // `rot` is a copy, so that turning the camera leaves its resting direction in `base` alone. A
  // `w` of 0 counts as not given and becomes 512.
  c.camarasV.push({
    p: lente,
    base,
    rot: { ...base },
    l: opcionN(a.opts, 'l', 0),
    w: opcionN(a.opts, 'w', 512) || 512,
    x: opcionN(a.opts, 'x', 0),
    pared: a.opts.h !== undefined,
    st: 1,
    c: 0,
    obj,
    led,
  })
}

function armarReflector(c: Cendral, a: ActorSala): void {
  const { p, d } = lugar(a)
  const t = numerosDe(a.opts, 't')
  const [pmin = 280, pmax = 330, amp = 512, vel = 4] = t
  // Cone and disc are made at unit size and left at the origin; where the light hangs and how wide
  // it opens is only in the entry pushed below.
  const cono = sinColision(new Mesh(new CylinderGeometry(0, 1, 1, 20, 1, true), luz(LUZ.haz, 0.07)))
  const disco = sinColision(new Mesh(new CircleGeometry(1, 24), luz(LUZ.disco, 0.2)))
  c.grupo?.add(cono, disco)
  const base = rumbo(d, 1000)
  c.reflectores.push({
    p: enMetros(p),
    base,
    rot: { ...base },
    h: opcionN(a.opts, 'h', 0),
    ang: limitar(opcionN(a.opts, 'a', 300), 1, 1024),
    pmin,
    pmax,
    amp,
    vel,
    st: 2,
    c: 0,
    cono,
    disco,
  })
}

/**
 * One after the other, so that `camarasV` keeps the order of the list however long each model
 * takes. armarCamara checks for itself whether the room still stands; armarReflector doesn't,
 * hence the test here.
 */
export async function armarVigilancia(c: Cendral, lista: readonly ActorSala[]): Promise<void> {
  const { grupo } = c
  for (const a of lista) {
    if (a.tipo === 'CAMERA') await armarCamara(c, a)
    else if (sigue(c, grupo)) armarReflector(c, a)
  }
}

export async function armarBlancos(
  c: Cendral,
  blancos: readonly ActorSala[],
  vidrios: readonly ActorSala[],
): Promise<void> {
  // A room with a script gets its targets object even when it is empty.
  if (!c.grupo || (blancos.length === 0 && vidrios.length === 0 && !c.guion)) return
  const suyos = new Blancos({
    grupo: c.grupo,
    cargarGlb: c.ctx.cargarGlb,
    actores: blancos,
    armas: c.ctx.armas,
    sonar: id => c.sonar(id, 0x30),
    paredes: c.ctx.paredes,
    sensores: c.ctx.sensores,
    // The script is looked up when something breaks, not now, so a script that has been replaced
    // or cleared is never run from here.
    alRomperProc: p => c.guion?.correr(p),
    alRomper: rotos => c.alRomper(rotos),
  })
  // Stored before loading, so that limpiar3D can release it halfway. The comparison after the wait
  // then tells whether it is still this room's, and only then is the glass added.
  c.blancos = suyos
  await suyos.cargar()
  if (c.blancos !== suyos) return
  for (const v of vidrios) suyos.agregarVidrio(v)
}

/**
 * Frees first and forgets afterwards, as the disposals need the references that are cleared at the
 * end. With `c.grupo` null, loads still under way fail the test in sigue and add nothing more.
 */
export function limpiar3D(c: Cendral): void {
  // The content goes first, while the group and everything else of the room can still be reached
  // through `c`.
  if (c.grupo) c.contenido.soltar?.(c)
  for (const o of c.colgados) o.removeFromParent()
  c.colgados = []
  const { grupo } = c
  grupo?.removeFromParent()
  // Models belong to the page's cache; only what was made here goes.
  for (const { cono, disco } of c.reflectores)
    for (const m of [cono, disco]) {
      m.geometry.dispose()
      for (const material of [m.material].flat()) material.dispose()
    }
  for (const { led } of c.camarasV) {
    led.geometry.dispose()
    led.material.dispose()
  }
  soltarFoto(c)
  c.fondo?.dispose()
  c.chispas?.dispose()
  c.materia?.dispose()
  c.warp?.soltar()
  c.blancos?.soltar()
  // This array belongs to the page and holds other walls too, so the script's own are cut out in
  // place. Without the test for -1, splice would remove the last wall of the list.
  const paredes = c.ctx.paredes()
  for (const { pared } of c.paredesGuion) {
    const i = paredes.indexOf(pared)
    if (i >= 0) paredes.splice(i, 1)
    pared.geometry.dispose()
  }
  c.paredesGuion = []
  c.fondo = null
  c.chispas = null
  c.materia = null
  c.warp = null
  c.grupo = null
  c.meta = null
  c.blancos = null
  c.guion = null
  c.zonasT = []
  c.camarasV = []
  c.reflectores = []
  c.drops = []
  c.win = null
  c.J = null
  c.guardias = []
  // The next stage's camera must find its own data.
  c.cj = null
  c.camDatos = null
}
