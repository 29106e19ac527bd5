// A guard's record: how it is made, set up from the actor's options, and sent back on his route.
import { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { direccionDe } from './angulos'
import { A, PASO, PENSAR, SABE, SIN_DIRECCION } from './codigos'
import { RADIOS } from './constantes'
import type { Juego } from './juego'
import { numero, numeros } from './leer_opciones'
import { prepararMarcas } from './marcas'
import type { DatosGuardia, Guardia, Pad, Pensamiento } from './tipos'

/** Waits of the route nodes in steps; see `ESPERA_MENSAJE`. */
const ESPERAS = [450, 15, 30, 60, 90, 0, 32001, 30000]
/** This wait ends only by a message. */
export const ESPERA_MENSAJE = 32001
const DIRECCIONES = [0, 1024, 2048, 3072]
/** An assigned point at this height or above means none, mm. */
const SIN_PUNTO = 30000
/** Distance of somebody who has never looked, mm. */
export const LEJOS = 30000

export const nuevoPad = (): Pad => ({ dir: -1, mode: 0, press: 0, sound: 0, time: 0, tmp: 0 })

export const nuevoPensamiento = (): Pensamiento => ({
  t1: 0,
  t2: 0,
  t3: 0,
  t4: 0,
  c3: 0,
  l: 0,
  modetime: [0, 0],
  objetivo: new Vector3(),
  nodo: 0,
  enCamino: false,
  pasoZona: null,
  avance: { p: new Vector3(), falta: 0, parado: 0 },
  objDir: SIN_DIRECCION,
  objDirP: null,
  saltar: false,
  ratio: 0,
  zonaBus: -1,
  huella: -1,
  cuenta: 0,
})

/** Makes the record of a guard, with every field in place. `prepararGuardia` fills it from his options. */
export function crearGuardia(datos: DatosGuardia): Guardia {
  return {
    o: datos.o,
    an: datos.an,
    pts: datos.pts,
    puntosCmd: datos.puntosCmd,
    i: 0,
    nombre: datos.nombre,
    opts: datos.opts,
    inactivo: datos.inactivo ?? false,
    esperaAscensor: datos.esperaAscensor ?? false,
    num: 0,
    listo: false,
    estado: 'patrulla',
    marca: null,
    marcaQ: null,
    marcaT: 0,
    vital: 192,
    vitalMax: 192,
    faint: 10,
    faintMax: 10,
    tipo: 65,
    escala: 1,
    altCtrl: 0,
    pasoCaminar: 0.05,
    zonaAsignada: -1,
    esperas: ESPERAS,
    dirs: DIRECCIONES,
    nodos: [],
    rot: 0,
    turn: 0,
    facedir: 0,
    vel: 0,
    rodeo: 0,
    roce: 0,
    pad: nuevoPad(),
    think: nuevoPensamiento(),
    vision: { len: 0, angle: 512, b92: 0, b94: 0 },
    dirZona: SIN_DIRECCION,
    alertLevel: 0,
    ovDir: 0,
    ovDis: LEJOS,
    ba1: 0,
    ba3: 7,
    ruidoP: 0,
    ruidoPos: new Vector3(),
    rank: 0,
    radio: RADIOS[0],
    inicioPos: new Vector3(),
    accion: 'quieto',
    tAcc: 0,
    clipIdx: -1,
    clipAct: null,
    cuadroPaso: -1,
    sup: 0,
    supAct: null,
    tSup: 0,
    supFin: false,
    supDur: 0,
    supSale: null,
    tSale: 0,
    actStatus: 0,
    actend: false,
    rSphere: -1,
    durmiendo: false,
    tSueño: 0,
    balaPendiente: false,
    tDisp: null,
    granadaTodo: false,
    granadaMano: null,
    caida: 0,
    caidaImpacto: 0,
    caidaDur: 0,
    tPiso: 0,
    tLevanta: 0,
    poseMsj: false,
    gritoMuerte: false,
    dañoFrame: -1,
    dañoVisto: -1,
    derriba: null,
    estrellas: null,
    faseout: false,
    borrado: false,
    resets: 255,
    reset: null,
    capturado: false,
    golpes: 0,
    combo: 0,
    tCombo: 0,
    tirado: null,
    tiroVR: null,
    empujeVR: null,
    empuje14: false,
    huella: -1,
    adjust: { a2: 0, a6: 0, a7: 0, activo: false },
    qBase: [null, null, null],
    qPuesto: [null, null, null],
    mezcladorAj: false,
    yCae: null,
    vyCae: 0,
    myst: null,
    subMyst: 0,
    tSub: 0,
    tSE: 0,
    esperaNodo: 0,
    tNodo15: 0,
  }
}

/** What a guard can't keep when he starts over; the rest of the record is worked out below. */
function vaciar(g: Guardia): void {
  const { o, an, pts, puntosCmd, nombre, opts, inactivo, esperaAscensor } = g
  const { marca, marcaQ, estrellas, derriba, empuje14, myst, mezcladorAj, borrado } = g
  Object.assign(g, crearGuardia({ o, an, pts, puntosCmd, nombre, opts, inactivo, esperaAscensor }), {
    marca,
    marcaQ,
    estrellas,
    derriba,
    empuje14,
    myst,
    mezcladorAj,
    borrado,
  })
}

/** Completes a guard from his options and puts him at the start of his route. */
export function prepararGuardia(juego: Juego, g: Guardia): void {
  if (g.sup) juego.quitarSuperpuesta(g)
  if (g.granadaMano) juego.soltarGranadaMano(g)
  if (juego.agarrado === g) juego.agarrado = null
  vaciar(g)
  const actor: Actor | undefined = g.o.userData.guardia
  const opts = g.opts ?? actor?.opts
  g.num = juego.ctx.guardias.indexOf(g)
  prepararMarcas(g)

  g.vital = g.vitalMax = numero(opts, 'l', 192)
  g.faint = g.faintMax = numero(opts, 'f', 10)
  g.tipo = numero(opts, 'b', 65)
  g.escala = actor?.escala || 1
  g.altCtrl = (actor?.alt_ctrl ?? 0) * MM
  g.pasoCaminar = (actor?.paso_caminar || 50) * MM
  g.resets = g.tipo === 90 ? 0 : numero(opts, 'g', 255)
  if (opts?.c !== undefined) g.ba3 |= SABE.huellas

  const lugar = numeros(opts, 'n')
  if (lugar && lugar.length >= 3 && lugar[1] < SIN_PUNTO) {
    g.zonaAsignada = juego.zonaDe(new Vector3(lugar[0], lugar[1], lugar[2]).multiplyScalar(MM))
  }
  const esperas = numeros(opts, 't')
  g.esperas = [...ESPERAS]
  if (esperas && esperas.length >= 4) g.esperas.splice(1, 4, ...esperas.slice(0, 4))
  const dirs = numeros(opts, 'i')
  g.dirs = dirs && dirs.length >= 4 ? dirs.slice(0, 4) : [...DIRECCIONES]

  g.nodos = g.pts.map((p, i) => ({ p: p.clone(), cmd: g.puntosCmd[i] ?? 0 }))
  if (!g.nodos.length) g.nodos = [{ p: g.o.position.clone(), cmd: 0 }]
  g.inicioPos.copy(g.nodos[0].p)
  g.think.objetivo.copy(g.inicioPos)
  g.o.position.copy(g.inicioPos)

  const giro = g.o.rotation.y
  g.rot = g.turn = g.facedir = direccionDe(Math.sin(giro), Math.cos(giro))
  g.listo = true
  juego.cambiar(g, 'quieto', A.PARADO)
}

/** Dying, dead or waiting to come back: setting up the stage again leaves him as he is. */
export const estaCaido = (g: Guardia): boolean =>
  g.faseout ||
  g.borrado ||
  g.reset !== null ||
  g.accion === 'muerto' ||
  g.accion === 'cuelloRoto' ||
  (g.accion === 'cae' && g.vital <= 0)

/** Goes on from the nearest point of the route: after a lift, or on a new route. */
export function reanudarRuta(juego: Juego, g: Guardia): void {
  const { think } = g
  let mejor = Infinity
  g.nodos.forEach(({ p }, i) => {
    const d = p.distanceToSquared(g.o.position)
    if (d >= mejor) return
    mejor = d
    think.nodo = i
  })
  think.objetivo.copy(g.nodos[think.nodo].p)
  think.t1 = 0
  think.t2 = PENSAR.patrulla
  juego.paso(g, PASO.patrulla.ANDAR)
  g.pad.mode = 0
}

/** A message lets go a guard who waits at a node for it. */
export function liberarNodo(g: Guardia): void {
  if (g.pad.time === ESPERA_MENSAJE) g.pad.time = 1
  g.esperaNodo = 0
}

/** Horizontal way to the player, mm. */
export function distOrvek(juego: Juego, g: Guardia): number {
  const p = juego.ctx.rig.position
  return Math.hypot(p.x - g.o.position.x, p.z - g.o.position.z) / MM
}
