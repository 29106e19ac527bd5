// Commands for the maps in use, sound, the game camera, and the script's questions.
import { aMm } from '../comun/unidades'
import { entero, type Orden, opcionesValoradas, SIN_ARGS, type Valor } from '../vocast_zsl'
import { terna } from './comandos_comunes'
import { mapasVisibles } from './dispositivos'
import type { GuionVivo } from './guion_vivo'
import { H } from './nombres'
import type { Origen, RegistroCamara, RegistroMapa, RegistroSonido } from './tipos'

const enteros = (v: readonly Valor[]): number[] => v.map(entero)

/**
 * Option `s` is reported by a callback of its own, and the other changes go out together in one
 * record. Option `a` only changes the stage's state, so alone it sends nothing.
 */
export function cmdMap(g: GuionVivo, s: Orden, args: readonly Valor[]): null {
  const op = opcionesValoradas(g, s, args)
  const entrada = g.fase === 'entrada'
  if (op.a) {
    g.mapasActuales = enteros(op.a)
    // An empty list leaves the current map as it was.
    g.mapa = g.mapasActuales[0] ?? g.mapa
  }
  if (op.s) {
    const mapas = enteros(op.s)
    g.anotar('map', { recarga: mapas })
    g.intentar('recargaMapas', () => g.op.recargaMapas?.(mapas, { entrada, origen: g.origen }))
  }
  const r: RegistroMapa = {}
  // Maps to add or remove are dropped on entry, when only the background of option `b` is sent.
  if (op.p && !entrada) r.agregar = enteros(op.p)
  if (op.m && !entrada) r.quitar = enteros(op.m)
  if (op.b) r.fondo = terna(op.b)
  if (!Object.keys(r).length) return null
  if (!entrada) r.actual = [...g.mapasActuales]
  // The entry mark goes into the log only; the page's callback gets the record without it.
  g.anotar('map', entrada ? { ...r, entrada } : { ...r })
  g.intentar('mapa', () => g.op.mapa?.(r))
  return null
}

export function cmdSound(g: GuionVivo, s: Orden, args: readonly Valor[]): null {
  const op = opcionesValoradas(g, s, args)
  if (op.g) g.gameOverVox = entero(op.g[0])
  // The line is spoken before the rest is looked at, so it also plays on entry. An `f` that is
  // missing or 0 means no procedure afterwards.
  if (op.v) decir(g, entero(op.v[0]), entero(op.f?.[0]))

  const r: RegistroSonido = {}
  if (op.b) {
    r.b = [entero(op.b[0]), entero(op.b[1])]
    // The songs are remembered even on entry, when `b` itself isn't sent. New songs lift the pin,
    // and an `s` in the same command sets it again because it is read later.
    g.canciones = [...r.b]
    g.cancionFijada = false
  }
  if (op.s) {
    r.s = entero(op.s[0])
    g.cancionFijada = true
  }
  if (op.c) r.c = entero(op.c[0])
  if (op.x) r.x = entero(op.x[0])
  if (op.e) {
    const [pan, vol, id] = terna(op.e)
    r.e = { pan, vol, id }
  }
  if (op.n) r.n = true
  for (const letra of ['k', 'r', 'l']) if (op[letra]) r.ruido = { ...r.ruido, [letra]: enteros(op[letra]) }

  // On entry the page starts the stage's music itself.
  const sale: RegistroSonido = g.fase === 'entrada' ? (r.e ? { e: r.e } : {}) : r
  if (!Object.keys(sale).length) return null
  // The log is skipped when the record was cut down for entry.
  if (sale === r) g.anotar('sound', { ...r })
  g.intentar('sonido', () => g.op.sonido?.(sale))
  return null
}

/** Says a line; then the procedure runs, unless the line was cut or the stage left. */
function decir(g: GuionVivo, id: number, proc: number): void {
  const origen: Origen = { tipo: 'actor', desde: g.origen }
  const { vocast } = g
  if (g.op.voz) {
    // A page with its own voice callback gets the procedure's number too and takes over running
    // it.
    g.intentar('voz', () => g.op.voz?.(id, proc))
    return
  }
  if (!vocast) {
    // With nothing to play the line, the procedure is queued at once instead of waiting for an
    // end.
    if (proc) g.luego({ k: 'proc', o: proc }, SIN_ARGS, origen)
    return
  }
  const voz = { id, proc, cancelada: false }
  // The count of entries is kept from the start of the line. If it has changed when the line ends,
  // the stage was left and the procedure must not run.
  const entrada = g.entradas
  const fin = () => {
    // A newer line may have taken the place by now, and the end of an older one must not clear it.
    if (g.vozActual === voz) g.vozActual = null
    if (proc && !voz.cancelada && entrada === g.entradas)
      g.ejecutarDesde(origen, () => g.proc(proc, SIN_ARGS, 'actor'))
  }
  g.vozActual = voz
  const suena = g.intentar('reproducirVoz', () => vocast.reproducirVoz(id)) ?? Promise.resolve()
  // A line that fails counts as ended, so a script that waits for its procedure isn't stuck.
  suena.then(fin, fin)
}

export function cmdCamera(g: GuionVivo, s: Orden, args: readonly Valor[]): null {
  // The game camera runs the cameras of trap zones from its own data.
  if (g.fase === 'entrada' || g.enTrampa(g.origen)) return null
  const r = ordenCamara(opcionesValoradas(g, s, args))
  g.anotar('camera', { s: r.s?.id ?? null })
  g.intentar('camara', () => g.op.camara?.(r))
  return null
}

/** The options of a `camera` command, as the game's camera takes them. */
export function ordenCamara(op: Record<string, Valor[]>): RegistroCamara {
  const r: RegistroCamara = {}
  if (op.e) r.e = 1
  if (op.p) r.p = 1
  if (op.b) r.b = enteros(op.b.slice(0, 6))
  if (op.l) r.l = enteros(op.l.slice(0, 6))
  if (op.r) r.r = enteros(op.r.slice(0, 3))
  for (const letra of ['t', 'a', 'c'] as const) if (op[letra]) r[letra] = entero(op[letra][0])
  if (op.s) {
    // Missing values count as 0, so `s` with 1 and 2 gives id 1, p1 2 and zeros elsewhere. Values
    // 4 to 6 are the position, 7 to 9 the target and 10 the mask.
    const n = Array.from({ length: 11 }, (_, i) => entero(op.s[i]))
    const [id, p1, interp, tipo] = n
    r.s = { id, p1, interp, tipo, pos: n.slice(4, 7), trg: n.slice(7, 10), mask: n[10] }
  }
  return r
}

/** The questions, in their order: each one that is asked overwrites the answer before. */
export function cmdFunc(g: GuionVivo, s: Orden, args: readonly Valor[]): null {
  const op = opcionesValoradas(g, s, args)
  const { vars } = g
  const responder = (si: unknown) => {
    vars.resultado = si ? 1 : 0
  }
  if (op.v) responder(g.intentar('puntoVisible', () => g.op.puntoVisible?.(enteros(op.v))))
  if (op.s) {
    // Without a player the variables keep their old values, and the answer is 0.
    const pos = g.orvek?.pos
    if (pos) {
      vars.set('$w:L0010', aMm(pos.x))
      vars.set('$w:L0012', aMm(pos.y))
      vars.set('$w:L0014', aMm(pos.z))
    }
    vars.resultado = entero(g.orvek?.dir)
  }
  // The history is searched by the low 16 bits only, so 0x10005 asks for 5.
  if (op.a) responder(g.historial.includes(entero(op.a[0]) & 0xffff))
  if (op.m) {
    const mapa = entero(op.m[0])
    // The page's answer wins if it gives one through its callback. Otherwise the maps shown at the
    // start decide, and without a level the answer is no.
    responder(
      g.op.mapaVisible
        ? g.intentar('mapaVisible', () => g.op.mapaVisible?.(mapa))
        : g.nivel && mapasVisibles(g.nivel).includes(mapa),
    )
  }
  // The answer is -1 when there is no voice player or it fails to tell its state.
  if (op.c) vars.resultado = g.intentar('estadoVoz', () => g.vocast?.estadoVoz()) ?? -1
  if (op.n) vars.resultado = 0
  if (op.p) {
    const [codigo, x, y, z, ev] = Array.from({ length: 5 }, (_, i) => entero(op.p[i]))
    // The event is compared by its low 16 bits. On leaving, the code becomes 0 while the position
    // is still stored.
    g.fotoFantasma = { codigo: (ev & 0xffff) === H.SALIR ? 0 : codigo, pos: [x, y, z] }
  }
  return null
}
