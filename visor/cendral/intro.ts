// From the briefing to the player's first step: the camera's shots, the light in which he arrives, the clock.
import { Vector3 } from 'three'
import { HUESO } from '../comun/huesos'
import type { Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { Materializacion } from '../efectos_vr'
import { type Guardia, PASO, PENSAR } from '../juego'
import { leerActorSala } from './actor_sala'
import type { SucesoSala } from './camara_datos'
import type { Cendral } from './cendral'
import { H } from './constantes'
import type { Cita } from './tipos'

const SE = { LUZ: 190, LLEGA: 188 } as const
/** Where a room says nothing: ticks at which one hears him come, and before he may move he takes shape. */
const SUENA = 80
/**
 * Ticks before control at which the warp begins: with control at 85 it is entered at 70.
 */
const ANTES = 15
const CANCION = 1
const ALTO_CADERA = 0.9 // m

/**
 * Sets the entry up. If there are `ventana` shots, both shots and events come from that set,
 * otherwise both from `inicial`. Of the `inicial` shots only those after tick 0 are applied, and
 * one without `t` counts as 0.
 */
export function empezarIntro(c: Cendral): void {
  const { camDatos: d, vr } = c
  c.estado = 'intro'
  c.fi = 0
  const conVentana = (d?.ventana.length ?? 0) > 0
  if (c.cj && d) c.cj.aplicar(conVentana ? d.ventana : d.inicial.filter(a => (a.t ?? 0) > 0))
  const sucesos = (conVentana ? d?.ventana_ev : d?.inicial_ev) ?? []
  // Events that `cita` can't use drop out here. Only an empty event list brings in the default
  // timeline; a list whose events all drop out leaves the agenda empty.
  c.agendaIntro = sucesos.length ? sucesos.flatMap(s => cita(c, s) ?? []) : deFabrica(c)
  if (!vr) c.agendaIntro = []
}

function llega(c: Cendral): void {
  const s = c.vr?.secuencia
  if (s) c.materializar(s.materializaDur, s.color)
}
const reloj = (c: Cendral) => {
  c.relojCorre = true
}

/**
 * The first match wins: a sound effect hides whatever else the event carries, and `pad` counts
 * only when neither the character nor the message was recognised.
 */
function cita(c: Cendral, { t, chara, mesg, efecto, pad }: SucesoSala): Cita | null {
  if (efecto !== null) return { t, fn: () => c.sonar(efecto) }
  if (chara === 'VR_ORVEK') return { t, fn: () => llega(c) }
  const [a, que] = mesg ?? []
  if (a === H.ORVEKWARP) return { t, fn: () => (que === H.ENTRAR ? c.warp?.entrar() : c.warp?.salir()) }
  if (a === H.VR && que === H.RELOJ) return { t, fn: () => reloj(c) }
  return pad ? { t, fn: () => c.tomarControl() } : null
}

/**
 * With the default rules (materializa 30, control 85) he takes shape at 30, the warp begins at 70,
 * the arrival is heard at 80 and control comes at 85.
 */
function deFabrica(c: Cendral): Cita[] {
  const { vr } = c
  if (!vr) return []
  const { materializa, control } = vr.secuencia
  return [
    {
      t: materializa,
      fn() {
        c.sonar(SE.LUZ)
        llega(c)
      },
    },
    { t: control - ANTES, fn: () => c.warp?.entrar() },
    { t: SUENA, fn: () => c.sonar(SE.LLEGA) },
    {
      t: control,
      fn() {
        if (!vr.relojGuion) reloj(c)
        c.tomarControl()
      },
    },
  ]
}

export function materializar(c: Cendral, t: number, color: Punto3): void {
  const centro = new Vector3()
  const cadera = c.ctx.cuerpo?.()?.getObjectByName(HUESO.cadera)
  // The hip bone's world position is the centre; without a body or that bone it is a point 0.9 m
  // above the player's position.
  if (cadera) cadera.getWorldPosition(centro)
  else centro.copy(c.ctx.jugador.position).y += ALTO_CADERA
  // Must come before the assignment, which drops the last reference held here to the earlier
  // effect.
  c.materia?.dispose()
  c.materia = new Materializacion({ centro, t, color, tex: c.texEf, camara: c.ctx.camara })
  c.grupo?.add(c.materia.grupo)
}

export function tomarControl(c: Cendral): void {
  const { vr, J, ctx } = c
  if (!vr) return
  c.estado = 'juego'
  if (!vr.relojGuion) reloj(c)
  c.fCtrl = 0
  // Message ticks count from the start of the entry, while `fCtrl` starts at 0 now. With control
  // at 85, a message for tick 100 becomes 15.
  c.mensajesTarde = vr.secuencia.mensajes.map(m => ({ ...m, t: m.t - vr.secuencia.control }))
  if (J) {
    J.activo = true
    mandarGuardias(c)
  }
  for (const [a, que] of vr.disco?.arranque ?? []) c.blancos?.mensaje(a, que)
  if (ctx.sonido) {
    // Of an alarm in the last round it hears no end.
    ctx.sonido.modo = 0
    // Both places of the pair get the same song, so it makes no difference which one is taken.
    ctx.sonido.canciones = [CANCION, CANCION]
    ctx.sonido.cancion(CANCION)
  }
  c.emit('inicio', { st: c.st, modo: c.modo })
}

/** Guards whose room sends them on a way of their own once play begins. */
function mandarGuardias(c: Cendral): void {
  const { actores } = c.datos ?? {}
  if (!Array.isArray(actores)) return
  for (const v of actores) {
    const a = leerActorSala(v)
    if (a?.tipo !== 'WATCHER' || !a.rutaInicio?.length) continue
    // Only the low 16 bits of a guard's name are compared: 0x5abcd would match 0xabcd.
    const g = c.guardias.find(g => (g.nombre & 0xffff) === a.nombre)
    if (!g) continue
    ponerRuta(c, g, a.rutaInicio)
    // Has to follow `ponerRuta`, which has just set the target to the new round's first point.
    g.inicioPos.copy(g.think.objetivo)
  }
}

/** Gives a guard another round, which he begins at its first point. */
export function ponerRuta(
  c: Cendral,
  g: Guardia,
  ruta: readonly { readonly p: Punto3; readonly cmd: number }[],
): void {
  // An empty route, or no game yet, leaves the guard as he was.
  const [primero] = ruta
  if (!primero || !c.J) return
  g.pts = ruta.map(({ p }) => new Vector3(...p).multiplyScalar(MM))
  g.puntosCmd = ruta.map(n => n.cmd)
  // The nodes hold the same vectors as `pts`, so moving a point in one moves it in the other.
  g.nodos = ruta.map(({ cmd }, i) => ({ p: g.pts[i] ?? new Vector3(), cmd }))
  const { think, pad } = g
  think.nodo = think.t1 = 0
  think.t2 = PENSAR.patrulla
  think.objetivo.copy(g.pts[0] ?? g.o.position)
  c.J.paso(g, PASO.patrulla.ANDAR)
  pad.mode = pad.time = 0
}
