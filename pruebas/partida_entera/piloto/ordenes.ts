// What he can be told to do: go somewhere, wait for a free moment, press something, let time pass.
import { PARED } from '../../../visor/comun/tipos_nivel'
import type { Piloto, Viaje } from '.'
import { cierres } from './cierres'
import { type Plan, planear, REJILLAS, SIN_FIN } from './plan'
import { cargando, donde, mandar, pasarCuadro, Q, t } from './reloj'
import { hacia, quieto, tecla } from './teclas'
import { denuncia } from './vigias'

/**
 * Evaluates the text as an expression with the listed members of `q` and the helper
 * `guardia(name)` in scope, so `guardia('x').z > 3` works as it stands. False while there is no
 * `Q()`; an error thrown inside the expression goes through to the caller.
 */
const probar = (condicion: string): boolean =>
  !!Q() &&
  !!new Function(
    'q',
    `const guardia = n => q.juego.ctx.guardias.find(g => g.nombre === n)?.o.position; const { rig, juego, trabas, nivel, din, torre, inventario, vocast, demo, jefes } = q; return ${condicion}`,
  )(Q())

/** He was seen, or worse. */
const perdido = (): string | null => {
  // Before there is a game nothing can be lost, and `trabas` isn't read.
  if (!Q()?.juego) return null
  if (Q().trabas.muerte) return `dead at ${donde()}; ${denuncia}`
  return denuncia || null
}

/**
 * `mandar` comes before the first step of every order that takes time; `puede` answers at once and
 * goes without it.
 */
const ordenar = async <T>(f: () => Promise<T>): Promise<T> => {
  mandar()
  return f()
}

/** Whoever brushes a wall leans on it, and then creeps along it: away from the nearest one. */
function despegarse(): void {
  const { x, y, z } = Q().rig.position
  let menos = Infinity
  let lejos = 0
  for (let a = 0; a < 16; a++) {
    // Sixteen rays, 22.5 degrees apart. With no game each counts as 1, and the first one wins.
    const rumbo = (a * Math.PI) / 8
    const d =
      Q().juego?.muros.rayo(x, y + 0.75, z, Math.sin(rumbo), 0, Math.cos(rumbo), 1, PARED.jugador) ?? 1
    if (d < menos) [menos, lejos] = [d, rumbo]
  }
  // The sign turns the direction of the shortest ray round.
  hacia(-Math.sin(lejos), -Math.cos(lejos))
}

/**
 * Answers 'llego', 'otra vez' when `ir` has to plan anew from where he stands, or else the reason
 * for giving up, which `ir` hands on.
 */
async function seguir(plan: Plan, fin: number, viaje: Viaje): Promise<'llego' | 'otra vez' | string> {
  const { puntos } = plan
  // Fetched once and read after each frame, so this relies on the rig moving this same vector.
  // That is why `antes` has to be a clone.
  const p = Q().rig.position
  let i = 0
  let quedo = t
  let antes = p.clone()
  let previsto = 0
  const hecho = t
  let espera = false
  let pegado = 0
  while (i < puntos.length) {
    const mal = t > fin ? `too late: stands at ${donde()}` : perdido()
    if (mal) return mal
    if (viaje.hasta && probar(viaje.hasta)) return 'llego'
    const a = puntos[i]!
    const ultimo = i === puntos.length - 1
    const d = Math.hypot(a.x - p.x, a.z - p.z)
    if (d < (ultimo ? 0.15 : 0.22)) {
      i++
      // Due at 10000 and reached at 10500, he is 500 ms behind: the rest of the plan must bear
      // that delay, or it is dropped.
      if (t > a.t + 400 && !ultimo && !plan.atrasar(i, t - a.t)) return 'otra vez'
      continue
    }
    // Not long before its time. Who stops loses some in setting out again.
    const sale = puntos[i - 1]?.t ?? t
    const sigue = espera
    // Two thresholds keep him from stopping and starting: for a departure at 10000 he begins to
    // wait only before 9600, but then stays until 9900. At the first point `sale` is now, so he
    // doesn't wait.
    espera = t < sale - (espera ? 100 : 400)
    // Rounds drift against what was foreseen: after a long wait he looks once more before he leaves his cover.
    if (sigue && !espera && t - hecho > 4000 && !plan.atrasar(i, 0)) return 'otra vez'
    if (espera) quieto()
    else if (t - quedo > 700 && pegado < 20 && Q().trabas.pared) {
      // Not for ever: the next place may lie beside that wall.
      pegado++
      // At most 20 such frames per plan, since `pegado` is never set back.
      despegarse()
    } else hacia(a.x - p.x, a.z - p.z)
    await pasarCuadro()
    // A stage that loads ends the way: `ir` sees it too and answers null.
    if (cargando()) return 'llego'
    if (++previsto % 15 === 0 && !plan.revisar()) return 'otra vez'
    // Waiting counts as progress; otherwise 2.5 s in cover would pass for being stuck.
    if (p.distanceTo(antes) > 0.3 || espera) {
      antes = p.clone()
      quedo = t
    } else if (t - quedo > 2500) return 'otra vez'
  }
  return 'llego'
}

/** So often he waits where he is when no way is free. */
const ESPERAS = 8

/**
 * Null means done, or ended early by `hasta` or by loading; a text says why not.
 */
async function ir(viaje: Viaje): Promise<string | null> {
  const fin = t + (viaje.limite ?? 300) * 1000
  if (viaje.despacio) tecla('ShiftLeft', true)
  try {
    for (const [k, [x, z, y]] of viaje.a.entries()) {
      const cerca = k === viaje.a.length - 1 ? (viaje.cerca ?? 0.4) : 0.4
      const p = Q().rig.position
      let intentos = 0
      let esperas = 0
      let menos = Infinity
      let avance = t
      for (;;) {
        if (viaje.hasta && probar(viaje.hasta)) return null
        if (cargando()) return null
        // Without a given height his own is used, so the storey isn't checked.
        if (Math.hypot(p.x - x, p.z - z) <= cerca && Math.abs(p.y - (y ?? p.y)) < 1) break
        const mal = perdido()
        if (mal) return mal
        if (t > fin) return `too late for ${x}, ${z}: stands at ${donde()}`
        if (viaje.derecho) {
          const d = Math.hypot(p.x - x, p.z - z)
          // Only a gain of more than 10 cm on the best distance so far counts as progress.
          if (d < menos - 0.1) [menos, avance] = [d, t]
          // Creeping along a wall, or past the place.
          if (t - avance > 600 && Q().trabas.pared) despegarse()
          else hacia(x - p.x, z - p.z)
          await pasarCuadro()
          continue
        }
        quieto()
        // What comes after the arrival matters only for the last point.
        const tramo = k === viaje.a.length - 1 ? viaje : { ...viaje, cerca, luego: [] }
        let plan: Plan | string = ''
        for (const rejilla of REJILLAS) {
          plan = planear(tramo, [x, z, y], Math.min(200, (fin - t) / 1000), rejilla)
          if (typeof plan !== 'string' || plan === 'mirando' || plan === SIN_FIN) break
        }
        // This wait isn't counted in `esperas`; only `fin` bounds it.
        if (plan === 'mirando') {
          for (let i = 0; i < 60; i++) await pasarCuadro()
          continue
        }
        // Perhaps in a while.
        if (typeof plan === 'string') {
          // Eight waits in a row; the ninth failure returns the planner's text. Any plan found
          // starts the count again.
          if (++esperas > ESPERAS) return plan
          for (let i = 0; i < 60; i++) await pasarCuadro()
          continue
        }
        esperas = 0
        const que = await seguir(plan, fin, viaje)
        if (que === 'llego') {
          // Planned again only if he is still farther off than `cerca`: within it the check above
          // ends the way, so null doesn't prove that `hasta` held.
          if (viaje.hasta && !probar(viaje.hasta) && k === viaje.a.length - 1 && !cargando()) continue
          break
        }
        if (que !== 'otra vez') return que
        for (let i = 0; i < 5; i++) await pasarCuadro()
        if (++intentos > 60) return `stuck at ${donde()} on the way to ${x}, ${z}`
      }
    }
    return null
  } finally {
    // Runs on every exit, errors included, so that no key stays held for the next order.
    quieto()
    if (viaje.despacio) tecla('ShiftLeft', false)
  }
}

async function cuando(viaje: Viaje, segundos: number): Promise<string | null> {
  const meta = viaje.a.at(-1) ?? [0, 0]
  for (const fin = t + (viaje.limite ?? 300) * 1000; t < fin; ) {
    const mal = perdido()
    if (mal) return mal
    // Any text from the planner means not now; he asks again 20 frames later.
    if (typeof planear(viaje, meta, segundos) !== 'string') return null
    for (let i = 0; i < 20; i++) await pasarCuadro()
  }
  return `never free: the way from ${donde()} to ${meta}`
}

export const piloto: Piloto = {
  get t() {
    return t / 1000
  },
  hasta: (condicion, segundos) =>
    ordenar(async () => {
      const fin = t + segundos * 1000
      // Tested before `perdido`: a condition that holds counts even if he has been seen.
      while (!probar(condicion)) {
        if (t > fin || perdido()) return false
        await pasarCuadro()
      }
      return true
    }),
  pasar: segundos =>
    ordenar(async () => {
      for (const fin = t + segundos * 1000; t < fin; ) await pasarCuadro()
      return null
    }),
  pulsar: (code, segundos) =>
    ordenar(async () => {
      tecla(code, true)
      for (const fin = t + segundos * 1000; t < fin; ) await pasarCuadro()
      tecla(code, false)
      // One more frame with the key up, before another order can press it again.
      await pasarCuadro()
      return null
    }),
  empujar: (dx, dz, segundos) =>
    ordenar(async () => {
      for (const fin = t + segundos * 1000; t < fin; ) {
        hacia(dx, dz)
        await pasarCuadro()
      }
      quieto()
      return null
    }),
  ir: viaje => ordenar(() => ir(viaje)),
  // Plans without letting a frame pass or touching a key.
  puede: (viaje, segundos) => typeof planear(viaje, viaje.a.at(-1) ?? [0, 0], segundos) !== 'string',
  cuando: (viaje, segundos) => ordenar(() => cuando(viaje, segundos)),
  cierres,
  informe: () => {
    const q = Q()
    if (!q) return 'no page'
    // `JSON.stringify` drops what is undefined, so before a stage or game exists those entries are
    // missing. `trabas` lists only the names that are set.
    return JSON.stringify({
      st: q.nivel?.id,
      p: donde(),
      t: Math.round(t / 1000),
      vida: q.juego?.vida,
      modo: q.juego?.com.modo,
      denuncia,
      trabas: Object.entries(q.trabas).flatMap(([k, v]) => (v ? [k] : [])),
    })
  },
}
