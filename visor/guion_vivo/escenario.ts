// Entering a stage: its document, its variables, which of its actors stand already, its `main`, and restarts.
import { strcode } from '../comun/hash'
import type { Actor, Nivel } from '../comun/tipos_nivel'
import { type Bloque, esOpcion, leerDocumento, type Orden, SIN_ARGS } from '../vocast_zsl'
import { elegirDispositivos } from './dispositivos'
import type { GuionVivo } from './guion_vivo'
import { ascensorConGuardia, TIPOS_EFECTO, TIPOS_SENSOR } from './nombres'
import type { EntradaEscenario, Llegada, Origen } from './tipos'

/**
 * The newest stage stands first, so cutting the list drops the oldest.
 */
const HISTORIAL_MAX = 8

export function precargar(g: GuionVivo, st: string): Promise<unknown> {
  if (g.op.sinGuion?.(st)) return Promise.resolve(null)
  const url = g.urlGuion(st)
  const doc = g.leerJSON(url)
  const precarga = { st, url, doc }
  // The object itself serves as identity: a preload that fails late clears the field only if no
  // newer one has taken its place. The handler also keeps an unused preload from ending as an
  // unhandled rejection.
  g.precarga = precarga
  // Whoever enters the stage asks once more.
  doc.catch(() => {
    if (g.precarga === precarga) g.precarga = null
  })
  return doc
}

/**
 * Answers false when the stage has no script, when its document fails, or when a newer entry has
 * overtaken this one. Everything before the `await` runs at once, so the old stage is gone before
 * the new document arrives.
 */
export async function cargarEscenario(g: GuionVivo, st: string, e: EntradaEscenario): Promise<boolean> {
  const { nivel = null, usarEstadoDeEntrada = true, carga = null, demosVisor = [] } = e
  const entrada = usarEstadoDeEntrada ? (e.entrada ?? 'disco') : 'partida'
  const turno = ++g.entradas
  g.script = null
  g.falla = null
  g.st = st
  g.zonasMapa = null
  vaciar(g)
  if (g.op.sinGuion?.(st)) {
    g.precarga = null
    g.log('guion:', st, 'no tiene guion')
    return false
  }
  try {
    const doc = leerDocumento(await documento(g, st))
    // From here on `g` may belong to a newer entry, so an older one must leave without touching
    // it.
    if (turno !== g.entradas) return false
    if (!doc) throw new Error(`${g.urlGuion(st)} is no script`)
    g.script = doc
  } catch (error) {
    // A late failure of an older entry must not be reported against the stage that is now being
    // played.
    if (turno === g.entradas) g.sinScript(st, error)
    return false
  }

  if (entrada === 'disco') {
    g.vars.cargar(g.script.vars)
    g.guardarPunto()
  } else {
    // The arrival is written before the save point, so that continuing brings the player back to
    // the place where he came in.
    if (carga) llegar(g, st, carga)
    if (!carga?.n) g.guardarPunto()
  }
  // This hook runs after the save, so what it writes is not part of the point just saved.
  g.intentar('varsEntrada', () => g.op.varsEntrada?.(st, g.vars))
  const hash = strcode(st)
  if (g.historial[0] !== hash) g.historial = [hash, ...g.historial].slice(0, HISTORIAL_MAX)

  // The statements must be indexed before the level is prepared, because the comparison looks them
  // up in `g.nodos`.
  g.indexar(g.script.main)
  for (const b of Object.values(g.script.procs)) g.indexar(b)
  g.prepararNivel(nivel)
  g.creaTodo = g.intentar('entradaTotal', () => g.op.entradaTotal?.(st)) ?? false
  if (g.creaTodo) {
    // The base has to go as well, since `correrMain` refills the budget from it.
    g.presupuestoBase.clear()
    g.presupuesto.clear()
  }
  for (const { demo, st: de } of demosVisor)
    if (demo !== undefined && (de === undefined || de === st))
      g.demosVisor.set(demo, (g.demosVisor.get(demo) ?? 0) + 1)

  // `correrMain` tells an entry from a restart by this phase, and leaves `despuesDelMain` to the
  // caller on entry.
  g.fase = 'entrada'
  g.descansar()
  try {
    g.correrMain()
  } finally {
    g.fase = 'juego'
  }
  g.despuesDelMain(false)
  g.anotar('escenario', { st, entrada, charas: g.nodos.size, nivel: g.nivel !== null })
  return true
}

/** Nothing of the stage before may reach into this one, not even while its document is on the way. */
function vaciar(g: GuionVivo): void {
  g.limpiarEscenario()
  g.nodos.clear()
  g.prepararNivel(null)
  g.creados = []
  g.adentro.clear()
  g.procReinicio = -1
  g.ultimaCarga = null
  g.rutas.clear()
  g.demosVisor.clear()
  g.demosHechas.clear()
  g.esperandoDemo.clear()
  g.demosPedidas.clear()
}

function documento(g: GuionVivo, st: string): Promise<unknown> {
  const { precarga } = g
  // The preload is taken out even when it doesn't fit, so it serves one entry at most.
  g.precarga = null
  const url = g.urlGuion(st)
  return precarga?.st === st && precarga.url === url ? precarga.doc : g.leerJSON(url)
}

/** Tells the script where the player comes from and where he arrives. */
function llegar(g: GuionVivo, st: string, { m, p }: Llegada): void {
  const { vars } = g
  const hash = strcode(st)
  // The script's own `load` has written both already.
  if (vars.get('$s:L000c') !== hash) vars.set('$s:L0094', vars.get('$s:L000c'))
  vars.set('$s:L000c', hash)
  const mapa = typeof m === 'object' ? m?.id : m
  if (mapa !== undefined) vars.set('$s:L000e', mapa)
  if (p?.length === 3)
    ['$w:L0010', '$w:L0012', '$w:L0014'].forEach((v, i) => {
      vars.set(v, p[i])
    })
}

/** Finds every numbered `chara` statement, also within blocks. */
export function indexar(g: GuionVivo, b: Bloque): void {
  for (const s of b) {
    if (!('cmd' in s)) continue
    // When two statements carry the same number, the one indexed last stays in the map.
    if (s.cmd === 'chara' && s.k !== undefined) g.nodos.set(s.k, s)
    for (const x of s.args)
      for (const y of esOpcion(x) ? x.v : [x])
        if (typeof y === 'object' && y && 'bloque' in y) g.indexar(y.bloque)
  }
}

/** The type that a `chara` statement asks for. */
export const tipoDe = (s: Orden): string => {
  const [x] = s.args
  // Without a type name the hash stands in, in hexadecimal: id 0x1a gives `#1a`.
  return s.tipo ?? (typeof x === 'object' && x && 'id' in x ? `#${x.id.toString(16)}` : '')
}

/** The page has built the level record's actors already: counts how many stand for each statement. */
export function prepararNivel(g: GuionVivo, nivel: Nivel | null): void {
  g.nivel = null
  g.plantillas.clear()
  g.presupuestoBase.clear()
  g.zonasSalida.clear()
  g.conEvento.clear()
  g.delegados.clear()
  if (nivel && g.script) {
    // Exit zones are taken over even when the list of actors turns out not to match.
    for (const s of nivel.salidas) g.zonasSalida.add(s.zona)
    const actores = nivel.actores.filter(a => !a.plenar)
    const motivo = discrepancia(g, actores, g.script.nivel)
    if (motivo) g.anotar('aviso', { motivo })
    else contar(g, nivel, actores, g.script.nivel ?? [])
  }
  g.reiniciarPresupuesto()
}

function discrepancia(g: GuionVivo, actores: readonly Actor[], numeros: number[] | undefined): string | null {
  // A missing list counts as a mismatch even for a level without actors, since undefined is not 0.
  if (numeros?.length !== actores.length)
    return 'nivel.json no coincide con el guion: se crea todo lo que pida el script'
  const i = actores.findIndex((a, i) => {
    const s = g.nodos.get(numeros[i])
    return !s || tipoDe(s) !== a.tipo
  })
  return i < 0 ? null : `actor ${i} no coincide`
}

function contar(g: GuionVivo, nivel: Nivel, actores: readonly Actor[], numeros: readonly number[]): void {
  g.nivel = nivel
  // Ready by the time that a guard needs his route.
  void g.rutaDe(nivel.principal, 0)
  const dispositivos = new Set(elegirDispositivos(nivel))
  actores.forEach((a, i) => {
    const k = numeros[i]
    // Not being enumerable, the number stays out of JSON, spreads and key listings of the level
    // record.
    Object.defineProperty(a, '_k', { value: k, enumerable: false, writable: true, configurable: true })
    const antes = g.plantillas.get(k)
    // The first actor serves as the template, until one with a model replaces one without.
    if (!antes || (!antes.modelo && a.modelo)) g.plantillas.set(k, a)
    if (a.evento) g.conEvento.add(k)
    if (ascensorConGuardia(a, nivel)) {
      g.delegados.add(k)
      return
    }
    // A sensor counts only if it was chosen as a device; of the other types, actors with an event
    // don't count. A statement left uncounted here gets no budget for that actor.
    if (TIPOS_SENSOR.has(a.tipo) ? !dispositivos.has(a) : a.evento) return
    if (TIPOS_EFECTO.has(a.tipo) || a.tipo === 'ORVEK') return
    g.presupuestoBase.set(k, (g.presupuestoBase.get(k) ?? 0) + 1)
  })
}

export function correrMain(g: GuionVivo): void {
  const reinicio = g.fase !== 'entrada'
  // `main` may restart while it runs, which starts a nested run with a higher number. The outer
  // run then sees that it is no longer the latest and skips the closing work.
  const corrida = ++g.corridas
  const desde = g.origenReinicio
  g.origenReinicio = null
  for (const a of g.creados) g.intentar(`destruirActor ${a.tipo}`, () => g.op.destruirActor?.(a))
  g.creados = []
  // When the page has reset everything, no level actor stands any more. The budget is emptied for
  // this run, while its base stays for later ones.
  if (reinicio && g.intentar('reinicioTotal', () => g.op.reinicioTotal?.())) g.presupuesto.clear()
  else g.reiniciarPresupuesto()
  g.adentro.clear()
  g.limpiarEscenario()
  if (!g.script) return
  const { main } = g.script
  const pid = g.procReinicio
  // Reset before the run, so that a restart inside it can name a procedure of its own.
  g.procReinicio = -1
  const origen: Origen = reinicio ? { tipo: 'reinicio', desde } : { tipo: 'entrada' }
  g.ejecutarDesde(origen, () =>
    pid > 0 ? g.proc(pid, SIN_ARGS, 'restart') : g.bloque(main, SIN_ARGS, 'main'),
  )
  // A main that restarted has been followed by another one, which did this.
  if (reinicio && corrida === g.corridas) g.despuesDelMain(true)
}

export function despuesDelMain(g: GuionVivo, reinicio: boolean): void {
  if (g.procSistema.a !== undefined) g.alertaArg = 0
  g.procDeSistema('a', 0, true)
  if (reinicio && !g.cancionFijada && g.canciones[0])
    g.intentar('sonido', () => g.op.sonido?.({ inicio: [...g.canciones] }))
}
