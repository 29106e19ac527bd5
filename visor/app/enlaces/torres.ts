// Stages that are towers: builds storeys and lift with the stage, steps them with the rules, and shows the lift's
// panel through the player's eyes.
import { Vector3 } from 'three'
import { leerArchivo } from '../../comun/archivo'
import { mensajeDe, registrar, registrarError } from '../../comun/registro'
import { alturaEn, ESCALON } from '../../comun/suelos'
import { type Actor, type Nivel, PARED } from '../../comun/tipos_nivel'
import { ANG, FPS, MM } from '../../comun/unidades'
import { moverMotion } from '../../escaleras'
import type { Juego } from '../../juego'
import { BOTON, deLaEntrada, leerAscensor, leerTorre, SECCIONES, Torvane, TorvaneEl } from '../../torres'
import { enVR, mundo, R, rig } from '../escena_base'
import { E, type Vista } from '../estado'
import { ganchos } from '../ganchos'
import { TOPES } from '../golpes'
import { soltarTeclas, sujetar } from '../jugador/acciones'
import { moverControl } from '../jugador/control'
import { ponerVista } from '../jugador/vistas'
import { pantalla } from '../modos'
import { FILAS } from '../nivel/actores'
import { type Carga, zqc } from '../nivel/cargador'
import { mallaDeParedes, mallaDePisos, recalcular } from '../nivel/colisiones'
import { vestir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import type { TomaCamara } from '../piezas'
import { registrarEnPagina } from '../registro_pagina'
import { CADENA, guion } from './guion_vivo'

/** Null in stages that are no towers. */
export const torre = { torvane: null as Torvane | null, ascensor: null as TorvaneEl | null }

/** Told when the player has come to another section: 1 up, 2 down. */
export const alCambiarSeccion: ((cambio: 1 | 2) => void)[] = []

const datosDe = (nivel: Nivel) => leerArchivo(`niveles/${nivel.id}/torvane.json`)

async function armarTorre(nivel: Nivel, actor: Actor): Promise<Torvane | null> {
  const datos = leerTorre(await datosDe(nivel))
  if (!datos) throw new Error('torvane.json is missing or incomplete')
  const archivos = datos.mapas.map(id => nivel.mapas.find(m => m.id === id)?.zqc_json[0])
  const suelos = (await Promise.all(archivos.map(a => a && zqc(a)))).filter(z => !!z)
  if (suelos.length !== SECCIONES) throw new Error('a section has no collision file')
  const ctx = { mundo, pisos: E.zakoPisos, paredes: E.colParedes, recalcular, mallaDePisos, mallaDeParedes }
  return new Torvane(datos, suelos, ctx, actor)
}

/** Why a stage stands without its tower or its lift. */
const sinEllo = (que: string) => (e: unknown) => {
  registrarError('zako', `${que}: ${mensajeDe(e)}`)
  return null
}

ponerComponente('torres', {
  /** Before anybody is built: whoever belongs to an upper storey is put there by his record. */
  async preparar({ nivel, vigente }: Carga): Promise<void> {
    const torres = nivel.actores.filter(a => a.tipo === 'TORVANE')
    const actor = torres.find(a => !a.evento) ?? torres[0]
    if (!actor) return
    const t = await vigente(armarTorre(nivel, actor).catch(sinEllo('torvane')))
    torre.torvane = t
    if (!t) return
    t.subirActores(nivel.actores)
    await vigente(t.dibujar(cargar, mundo, vestir))
    // Storeys are whole rooms: ceilings, aim and camera ask what is seen.
    for (const o of mundo.children)
      if (o.userData.torre) o.traverse(m => void (m.userData.sinColision = false))
  },
  /** Before the player is placed: he may arrive on an upper floor. */
  construir(): void {
    const t = torre.torvane
    if (!t) return
    t.colisionOrvek()
    for (const [s, z] of t.zqc.entries())
      if (s !== t.s0)
        for (const { tipo, nombre, caja } of z.grupos.flatMap(g => g.triggers))
          if (tipo === 'trap') E.trampasZqc.push({ nombre, caja })
  },
  async entrar({ nivel, entrada, vigente }: Carga): Promise<void> {
    const { juego, camJuego } = E
    const t = torre.torvane
    if (!juego) return
    if (t) {
      t.ajustarTrampas(guion, camJuego)
      if (camJuego) t.instalarCamara(camJuego)
      // Without a session the script begins anew, and doesn't know by which map he comes.
      const mapas = [Number(guion.vars.get('$s:L000e')), entrada.m]
      const s = mapas.map(m => t.seccionDeMapa(m)).find(s => s >= 0) ?? t.s0
      if (s !== t.s0) subirOrvek(t.dy(s) * MM)
      t.actualizar(rig.position)
    }
    const [ascensor] = deLaEntrada(nivel, guion, ['TORVANE_EL'])
    if (ascensor) await vigente(armarAscensor(ascensor))
    if (t || ascensor) acompañar(juego)
  },
  soltar(): void {
    torre.ascensor?.destruir()
    torre.torvane?.destruir()
    torre.ascensor = torre.torvane = null
  },
})

/** Somebody who came in on another storey's map: its heights count from its own floor. */
function subirOrvek(d: number): void {
  const { ctl, motion } = E.orvekScript
  if (ctl) moverControl(ctl.x, ctl.y + d, ctl.z)
  else rig.position.y += d
  E.inicio.copy(rig.position)
  if (!motion?.fis) return
  motion.fis.ref += d
  // One that has just begun begins again up there.
  if (motion.t < 0.5) {
    motion.t = 0
    moverMotion(motion.fis, 0, rig.position.x, rig.position.z)
  }
}

// ---------------------------------------------------------------- lift

async function armarAscensor(a: Actor): Promise<boolean> {
  const { juego, nivel } = E
  if (!juego || !nivel) return false
  torre.ascensor?.destruir()
  const t = torre.torvane
  const datos = t ? t.datos.ascensor : leerAscensor(Object(await datosDe(nivel)).ascensor)
  const el = new TorvaneEl(
    a,
    datos,
    {
      mundo,
      juego,
      pisos: E.zakoPisos,
      recalcular,
      cargar,
      teñir: vestir,
      correrProc: (proc, args) => ganchos.correrProc?.(proc, args),
      camJuego: () => E.camJuego,
      inventario: () => E.inventario,
      congelar,
      botones,
      libre: () => pantalla() === 'torre',
      primeraPersonaMovil: () => E.vista !== 'arriba',
    },
    t,
  )
  torre.ascensor = el
  a._torvaneEl = el
  return (await el.armar().catch(sinEllo('torvane_el'))) !== null
}

const toma: TomaCamara = { pos: new Vector3(), mira: new Vector3() }
/** In the view from above the stage's own camera goes to the panel. */
const mirarPanel = (): TomaCamara | null => {
  if (!torre.ascensor?.vista || E.vista === 'arriba') return null
  torre.ascensor.mirada(fraccion(), toma.pos, toma.mira)
  return toma
}
const fraccion = () => Math.min(1, (E.juego?.acum ?? 0) * FPS)

/** The view to go back to from the panel. */
let vistaAntes: Vista | null = null

function congelar(si: boolean): void {
  sujetar('torre', si)
  if (si) {
    if (torre.ascensor) E.yaw = E.rumbo = torre.ascensor.rumboPanel * ANG + Math.PI
    E.pitch = 0
    E.camaraActor = mirarPanel
    if (E.vista !== 'hombro' || enVR()) return
    vistaAntes = E.vista
    ponerVista('primera')
    return
  }
  soltarTeclas()
  if (E.camaraActor === mirarPanel) E.camaraActor = null
  if (vistaAntes && E.vista === 'primera') ponerVista(vistaAntes)
  vistaAntes = null
}

const PALANCA = 0.5
/** Trigger and lower button choose, the upper one leaves. */
const DEL_CASCO = [
  [0, BOTON.ok],
  [4, BOTON.ok],
  [5, BOTON.cancela],
] as const

function botones(): number {
  let bits = 0
  const palanca = (x: number, y: number) => {
    if (x < -PALANCA) bits |= BOTON.izq
    if (x > PALANCA) bits |= BOTON.der
    if (y > PALANCA) bits |= BOTON.arriba
    if (y < -PALANCA) bits |= BOTON.abajo
  }
  if (E.teclas.KeyG || E.teclas.KeyE) bits |= BOTON.ok
  if (E.teclas.KeyC) bits |= BOTON.cancela
  palanca(E.tac.x, E.tac.y)
  for (const f of (enVR() && R.xr.getSession()?.inputSources) || []) {
    palanca(f.gamepad?.axes[2] ?? 0, -(f.gamepad?.axes[3] ?? 0))
    for (const [i, b] of DEL_CASCO) if (f.gamepad?.buttons[i]?.pressed) bits |= b
  }
  return bits
}

// ---------------------------------------------------------------- with the rules

/** Steps both after the rules, and gives those the floors of all storeys. */
function acompañar(juego: Juego): void {
  const { cuadro } = juego
  juego.cuadro = () => {
    cuadro.call(juego)
    paso()
  }
  const { pisoExtra } = juego.ctx
  juego.ctx.pisoExtra = (x, z, y) => {
    const otro = pisoExtra?.(x, z, y) ?? -Infinity
    const suelo = (torre.torvane && alturaEn(torre.torvane.suelo, x, z, y)) ?? -Infinity
    const lift = torre.ascensor?.pisoEn(x, z) ?? -Infinity
    const alto = Math.max(otro, suelo, lift <= y + ESCALON ? lift : -Infinity)
    return alto === -Infinity ? null : alto
  }
}

/** The camera's data, when its boxes were given to it last. */
let camaraLista: object | null = null

function paso(): void {
  const t = torre.torvane
  const cam = E.camJuego
  if (t) {
    if (cam && t.camara !== cam) t.instalarCamara(cam)
    if (cam && cam.datos !== camaraLista) {
      camaraLista = cam.datos
      t.ajustarTrampas(null, cam)
    }
    t.cuadro()
    const cambio = t.actualizar(rig.position)
    if (cambio) {
      registrar('juego', `torre: sección ${t.seccion}`)
      for (const fn of alCambiarSeccion) fn(cambio)
    }
  }
  torre.ascensor?.cuadro()
}

export function conectarTorres(): void {
  registrarEnPagina('torre', () => torre)
  PASOS.escenario.torres = () => torre.ascensor?.dibujar(fraccion())
  // Shots meet the walls of the storey on which they are fired.
  TOPES.push((o, d, lejos) => {
    const t = torre.torvane?.muros.rayo(o.x, o.y, o.z, d.x, d.y, d.z, lejos, PARED.vista) ?? Infinity
    return t === Infinity ? null : t
  })
  CADENA.torres = (destino, v, info) => {
    // The first messages come once more when everybody is there.
    if (info.entrada && !info.reenviado) return false
    const { torvane, ascensor } = torre
    return (
      (torvane?.actor.nombre === destino && torvane.mensaje(v)) ||
      (ascensor?.actor.nombre === destino && ascensor.mensaje(v))
    )
  }
  FILAS.push({
    tipos: ['TORVANE', 'TORVANE_EL'],
    // Those of the record wait until the rules are there.
    crear: a => a.tipo === 'TORVANE' || !E.juego || armarAscensor(a),
  })
  const { crearActor, destruirActor } = guion.op
  guion.op.crearActor = a => {
    torre.torvane?.ajustarActor(a)
    return crearActor?.(a) ?? false
  }
  guion.op.destruirActor = a => {
    if (torre.ascensor?.actor === a) {
      torre.ascensor.destruir()
      torre.ascensor = null
    }
    destruirActor?.(a)
  }
}
