// Commands that reach out of the script: messages, trap bindings, scenes and stage changes.
import { strcode } from '../comun/hash'
import type { Punto3 } from '../comun/tipos_nivel'
import {
  type Argumento,
  bloqueDe,
  type Cuerpo,
  entero,
  esOpcion,
  type Orden,
  opcionesValoradas,
  oTodo,
  primerBloque,
  procDe,
  SIN_ARGS,
  type Valor,
} from '../vocast_zsl'
import { cuerpoDe, terna } from './comandos_comunes'
import { discos } from './discos'
import type { GuionVivo } from './guion_vivo'
import { H } from './nombres'
import type { InfoCarga, InfoMensaje, Origen, PasoDemo } from './tipos'

/**
 * Tells the script's own actors first, then the engine, and notes whether anyone took the message.
 * The script runs on either way.
 */
export function cmdMesg(g: GuionVivo, s: Orden, args: readonly Valor[]): null {
  if (!s.args.length) return null
  const destino = entero(g.v(s.args[0], args)) & 0xffff
  const valores = s.args.slice(1).map(x => entero(g.v(x, args)))
  // Entry messages reach the engine with this flag, but are neither logged nor reported as
  // unsupported.
  const entrada = g.fase === 'entrada'
  const info: InfoMensaje = { trampa: g.enTrampa(g.origen) !== null, entrada, origen: g.origen }
  let tomado = false
  if ((valores[0] & 0xffff) === H.KILL) {
    // Destination 0 names nobody, so it marks no actor as dead.
    for (const a of g.creados) if (destino && a.nombre === destino) a.muerto = true
    tomado = g.catInYa(destino)
  }
  // The engine is asked even if the script has already taken the `KILL`, since it may hold things
  // of that name too.
  if (g.intentar('mesg', () => g.op.mensaje?.(destino, valores, info))) tomado = true
  if (entrada) return null
  // Values above 255 are shown in hex, so 300 reads `#12c`; smaller ones stay decimal.
  const texto = valores.map(v => (v > 255 ? `#${(v & 0xffff).toString(16)}` : String(v))).join(' ')
  g.anotar('mesg', { destino, v: texto, tomado })
  if (!tomado) g.sinSop(`mesg #${destino.toString(16)}`)
  return null
}

/**
 * Binds a body to a zone, an actor and an event. `ntrap` takes event and body from options, the
 * other form from the order of its loose arguments.
 */
export function cmdTrampa(g: GuionVivo, s: Orden, args: readonly Valor[]): null {
  const sueltos = s.args.filter(x => !esOpcion(x) && !bloqueDe(x))
  const hash = (x: Argumento | undefined) => oTodo(entero(g.v(x, args)))
  const op = s.cmd === 'ntrap' ? g.opciones(s) : {}
  // The default stands in only when the option is missing or has too few values.
  const num = (letra: string, i = 0, porDefecto = 0) =>
    op[letra] && i < op[letra].length ? entero(g.v(op[letra][i], args)) : porDefecto

  let cuerpo: Cuerpo | null
  if (s.cmd === 'ntrap') cuerpo = cuerpoDe(g, op.p, op.e, args)
  else {
    // An inline block wins over a procedure named as fourth loose argument. Blocks are not among
    // `sueltos`, so they don't shift the positions.
    const bloque = primerBloque(s.args)
    const proc = procDe(sueltos[3])
    cuerpo = bloque ? { k: 'b', o: bloque } : proc === undefined ? null : { k: 'proc', o: proc }
  }
  // Without a body there is nothing to run, so no binding is made.
  if (!cuerpo) return null
  // Each option sets one bit, so `d` with `r` gives 0x41. The plain form has no options and gets
  // flags 0 and `d` as 0 and 0x200.
  g.sumar(g.binds, {
    ...cuerpo,
    cmd: s.cmd === 'ntrap' ? 'ntrap' : 'trap',
    zona: hash(sueltos[0]),
    chara: hash(sueltos[1]),
    ev: hash(s.cmd === 'ntrap' ? op.m?.[0] : sueltos[2]),
    flags: (op.d ? 1 : 0) | (op.s ? 2 : 0) | (op.b ? 4 : 0) | (op.r ? 0x40 : 0),
    d: [num('d'), num('d', 1, 0x200)],
    s: num('s'),
    b: num('b'),
    t: num('t'),
    disparada: false,
    mapa: g.mapa,
  })
  return null
}

/**
 * Runs the follow-up procedure once the scene is over. With no sector it is queued at once;
 * otherwise the end comes from `demosTerminadas` or from the engine's promise.
 */
export function cmdDemo(g: GuionVivo, s: Orden, args: readonly Valor[]): null {
  const op = g.opciones(s)
  const sector = op.s ? entero(g.v(op.s[0], args)) : -1
  const proc = op.p ? entero(g.v(op.p[0], args)) : 0
  const origen: Origen = { tipo: 'demo', sector, desde: g.origen }
  const despues = () => {
    if (proc) g.luego({ k: 'proc', o: proc }, SIN_ARGS, origen)
  }
  const delVisor = g.demosVisor.get(sector) ?? 0
  if (sector < 0) despues()
  else if (delVisor > 0) {
    // Each command uses up one of the scenes that the viewer counts for this sector; once they are
    // spent, the engine is asked.
    g.demosVisor.set(sector, delVisor - 1)
    // The scene may have ended before the script got here. Such an end is used up once and the
    // script goes on directly.
    const hechas = g.demosHechas.get(sector) ?? 0
    if (hechas > 0) {
      g.demosHechas.set(sector, hechas - 1)
      despues()
    } else {
      const esperan = g.esperandoDemo.get(sector) ?? []
      // Queued even when `proc` is 0, so that the scene's end meets its own command and isn't kept
      // for a later one.
      g.esperandoDemo.set(sector, [...esperan, { proc, origen }])
    }
    g.anotar('demo', { sector, del: 'visor' })
  } else {
    g.anotar('demo', { sector, proc, visor: !!g.op.demo })
    if (!g.op.demo) despues()
    else {
      // Marked before the scene starts, so that `demosTerminadas` leaves this sector to the
      // promise below and the procedure doesn't run twice.
      g.demosPedidas.add(sector)
      const info = { st: g.st, proc, mapa: g.mapa, origen }
      // Compared after the wait: if the number has changed meanwhile, the old procedure is
      // dropped.
      const entrada = g.entradas
      // Starts only after the running script code has returned. A scene that fails is logged and
      // its procedure still runs.
      queueMicrotask(async () => {
        try {
          await g.op.demo?.(sector, info)
        } catch (e) {
          console.warn(`guion: demo ${sector}:`, e)
        }
        // Another stage has other procedures.
        if (entrada !== g.entradas) return
        g.demosPedidas.delete(sector)
        g.anotar('demo-fin', { sector })
        if (proc) g.ejecutarDesde(origen, () => g.proc(proc, SIN_ARGS, 'demo'))
      })
    }
  }
  return null
}

/**
 * Pairs each finished scene with the oldest command waiting for its sector, or keeps the end in
 * `demosHechas` until a command comes.
 */
export function demosTerminadas(g: GuionVivo, pasos: readonly (number | PasoDemo)[]): void {
  for (const paso of pasos) {
    const sector = typeof paso === 'number' ? paso : paso.demo
    if (sector === undefined || g.demosPedidas.has(sector)) continue
    const [primera, ...resto] = g.esperandoDemo.get(sector) ?? []
    if (!primera) {
      g.demosHechas.set(sector, (g.demosHechas.get(sector) ?? 0) + 1)
      continue
    }
    // The shortened queue is stored before the procedure runs, as that may queue another scene for
    // the same sector, which a later write would wipe out.
    g.esperandoDemo.set(sector, resto)
    const { proc, origen } = primera
    if (proc) g.ejecutarDesde(origen, () => g.proc(proc, SIN_ARGS, 'demo'))
  }
}

/** The destination that hands over to the other half of a two-disc game. */
const CAMBIO_DE_DISCO = 'change'

/**
 * Ends the script and asks for the next stage. A destination that is empty or no string reloads
 * the current stage; only an ordinary change writes the arrival variables.
 */
export function cmdLoad(g: GuionVivo, s: Orden, args: readonly Valor[]): 'fin' {
  const texto = g.v(s.args[0], args)
  const destino = typeof texto === 'string' ? texto : ''
  const op = opcionesValoradas(g, s, args)
  const { origen } = g
  const pedir = (st: string, info: InfoCarga) => g.intentar('cargar', () => g.op.cargar?.(st, info))
  // Set before any request goes out, so a callback that looks at the script finds it already
  // ended.
  g.fin = true
  g.cargaDelTic = destino || '(recarga)'

  if (destino === CAMBIO_DE_DISCO) {
    g.intentar('cambiarDisco', () => g.op.cambiarDisco?.({ unDisco: discos.unDisco, origen }))
  } else if (!destino) {
    g.anotar('load', { dest: '(recarga)' })
    pedir(g.st, { recarga: true, origen })
  } else if (op.r) {
    g.anotar('load', { dest: destino, r: op.r[0] ?? 0 })
    pedir(destino, { reinicio: true, origen })
  } else {
    const info = anotarLlegada(g, destino, op)
    const zona = g.enTrampa(origen)?.zona ?? null
    g.ultimaCarga = { dest: destino, info, zona, t: g.t }
    // The page's own exits read `ultimaCarga` and make the change.
    const porSalida = zona !== null && g.zonasSalida.has(zona) && !g.op.salidasPorGuion
    g.anotar('load', { dest: destino, porSalida, zona })
    if (!porSalida) pedir(destino, info)
  }
  return 'fin'
}

const LLEGADA = ['$w:L0010', '$w:L0012', '$w:L0014'] as const

/** Writes where the player will arrive into the script's variables, and reads the record back from them. */
function anotarLlegada(g: GuionVivo, destino: string, op: Record<string, Valor[]>): InfoCarga {
  // The old value must move to `L0094` before the new destination's code overwrites it.
  const { vars } = g
  vars.set('$s:L0094', vars.get('$s:L000c'))
  vars.set('$s:L000c', strcode(destino))
  const m = op.m ? entero(op.m[0]) : null
  if (m !== null) vars.set('$s:L000e', m)
  if (op.p) {
    const p = terna(op.p)
    LLEGADA.forEach((v, i) => {
      vars.set(v, p[i])
    })
  }
  // Read back instead of taken from `op.p`: without that option the point already in the variables
  // holds.
  const p: Punto3 = [vars.get(LLEGADA[0]), vars.get(LLEGADA[1]), vars.get(LLEGADA[2])]
  return {
    m,
    p,
    rot: vars.get('$w:G0002'),
    s: op.s ? entero(op.s[0]) : 1,
    n: op.n !== undefined,
    desde: g.st,
    origen: g.origen,
  }
}
