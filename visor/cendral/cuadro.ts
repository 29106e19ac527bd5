// What the mode does in a frame and in a tick, state by state.
import { FPS } from '../comun/unidades'
import { GIRO_META } from '../efectos_vr'
import type { Cendral } from './cendral'
import { cuadroFoto } from './foto'
import type { EstadoSalas } from './tipos'

/** Longest piece of a frame that counts: after a stall the mode loses time in place of running after it. */
const CUADRO_MAX = 0.25 // s
/** The failed screen is in, and the world stands. */
const OVER_LLENO = 256

const QUIETO: ReadonlySet<EstadoSalas> = new Set(['menu', 'cargando', 'ventana', 'pausa', 'gameover'])

export const congelado = (c: Cendral): boolean =>
  QUIETO.has(c.estado) || (c.estado === 'derrota' && (c.over?.count ?? 0) >= OVER_LLENO)

export function actualizar(c: Cendral, dt: number): void {
  if (c.estado === 'off') return
  if (c.pausaDepuracion) {
    c.animar3D(0)
    c.dibujar()
    return
  }
  if (c.aviso && (c.aviso.t -= dt * FPS) <= 0) c.aviso = null
  for (let n = c.ticks.pasar(Math.min(dt, CUADRO_MAX)); n > 0 && c.activo; n--) c.cuadro()
  c.over?.actualizar(dt)
  c.animar3D(dt)
  c.dibujar()
}

function cuadroMenu(c: Cendral): void {
  if (c.tituloD?.activo) c.tituloD.cuadro()
  else {
    c.fondoMenu?.cuadro()
    if (c.menuD?.activo) c.menuD.cuadro()
    else c.menuVR?.cuadro()
  }
  const a = c.agendaMenu
  if (a && --a.t <= 0) {
    c.agendaMenu = null
    a.fn()
  }
}

function cuadroFade(c: Cendral): void {
  const { fade } = c
  if (!fade) return
  fade.n++
  if (fade.modo === 'entra' && fade.n >= fade.total) c.fade = null
}

/** What goes on in every state of a room. */
function comun(c: Cendral): void {
  c.cuadroCamara()
  c.cuadroDemoTec()
  cuadroFade(c)
  c.chispas?.cuadro()
  if (c.materia) {
    c.materia.cuadro()
    if (c.materia.fin) {
      c.materia.dispose()
      c.materia = null
    }
  }
  c.warp?.cuadro()
  if (c.meta?.visible) c.meta.o.rotation.y += GIRO_META
  if (c.win) c.cuadroVentana()
}

const ESTADOS: { readonly [E in EstadoSalas]?: (c: Cendral) => void } = {
  intro(c) {
    c.fi++
    for (const cita of c.agendaIntro)
      if (!cita.hecho && cita.t <= c.fi) {
        cita.hecho = true
        cita.fn()
      }
  },
  juego: c => c.cuadroJuego(),
  pausa(c) {
    const que = c.pausa?.cuadro()
    if (que === 'reintentar') c.reintentarPausa()
    else if (que === 'salir') void c.abrirMenu()
  },
  clear(c) {
    c.fc++
    c.agenda()
    const op = c.clear?.cuadro() ?? null
    if (op !== null) c.elegirClear(op)
  },
  derrota(c) {
    c.fc++
    c.agenda()
    c.cuadroDerrota()
  },
}

export function cuadro(c: Cendral): void {
  c.f++
  if (c.estado === 'menu') {
    cuadroMenu(c)
    return
  }
  comun(c)
  if (cuadroFoto(c)) return
  if (c.estado !== 'ventana' && c.estado !== 'pausa') c.hud?.cuadro()
  ESTADOS[c.estado]?.(c)
}

export function cerrar(c: Cendral): void {
  c.ordenes++
  c.ctx.vessik?.desactivar()
  c.devolverInventario()
  c.limpiar3D()
  c.estado = 'off'
  // A choice that still waited for its fade would be carried out when the menu opens again.
  c.agendaMenu = null
  c.menuVR?.cerrar()
  c.menuD?.cerrar()
  c.tituloD?.cerrar()
  c.volverTitulo = null
  c.over = null
  c.clear = null
  c.pausa = null
  if (c.demoTec) c.salirDemo()
  c.voz?.pause()
  c.dibujar()
}
