// How a won fight ends: through the script when it has something for that, else in a fade to black.
import type { Jefe } from './jefe'
import type { Jefes } from './jefes'
import type { Victoria } from './tipos'

/** Steps of the fade to black, of the way back, and until a white or cinema level is gone. */
const NEGRO = { dur: 32, sube: 30 } as const
const VUELVE = 30
const ACLARA = 20
const BLANCO = 30

export interface OpcionesVictoria {
  /** The script isn't asked for its own ending. */
  sinProc?: boolean
}

export function victoria(mgr: Jefes, j: Pick<Jefe, 'actor'>, info: Victoria, op: OpcionesVictoria): void {
  if (mgr.ganado) return
  mgr.ganado = info
  mgr.mostrarBarras = false
  if (!op.sinProc && mgr.ctx.alProc?.(j.actor, 'e', info.proc)) return
  mgr.congelar(true)
  // What follows stands in the last step, not in `fin`: a stage that is left meanwhile doesn't go on from here.
  mgr.efecto(NEGRO.dur, t => {
    mgr.hud.negro = Math.min(1, t / NEGRO.sube)
    // Who dies while it gets dark has lost.
    if (t < NEGRO.dur || mgr.gameOverTimer()) return
    if (mgr.ctx.alVencer) mgr.ctx.alVencer(info)
    else volver(mgr)
  })
}

function volver(mgr: Jefes): void {
  mgr.efecto(VUELVE, t => {
    mgr.hud.negro = 1 - t / VUELVE
    if (t === VUELVE) mgr.congelar(false)
  })
}

export function victoriaProc(mgr: Jefes, j: Pick<Jefe, 'actor'>, info: Victoria): void {
  if (mgr.ganado) return
  mgr.mostrarBarras = false
  const { hud } = mgr
  if (mgr.correrProc(info.proc, info.args)) {
    mgr.ganado = info
    mgr.efecto(ACLARA, t => {
      const queda = t === ACLARA ? 0 : 1
      hud.blanco = Math.max(0, hud.blanco - 0.05) * queda
      hud.cine = Math.max(0, hud.cine - 0.05) * queda
    })
    return
  }
  mgr.victoria(j, info, { sinProc: true })
  mgr.efecto(BLANCO, t => {
    hud.blanco = Math.max(0, 1 - t / BLANCO)
  })
}
