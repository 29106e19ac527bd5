// From stage to stage: what a load does to the campaign, scenes that lie between two stages, when the save point
// is taken, and the way back to it.
import { hex4, strcode } from '../comun/hash'
import { esNumero } from '../comun/leer'
import { mensajeDe } from '../comun/registro'
import type { Entrada, Punto3 } from '../comun/tipos_nivel'
import { limitar } from '../comun/unidades'
import type { EsperaViva } from '../guion_vivo'
import { type Argumento, type Bloque, SIN_ARGS, VarsZSL } from '../vocast_zsl'
import { G_BYTES, IT_TIMERBOMB, L_RESTAURA, LV, VAR } from './constantes'
import { Ensayo, type EscenaVista, type OpcionesCarga } from './ensayo'
import { claveItem } from './items'
import type { Partida } from './partida'

/** The load that the next stage entry belongs to. */
export interface Pendiente {
  tipo: 'nueva' | 'cargar' | 'carga' | 'recarga' | 'continuar'
  st: string
  opts?: OpcionesCarga
  /** The live interpreter has written the load's words already. */
  ya?: boolean
}

/** What a script says about its load. */
export type InfoPedido = Readonly<Record<string, unknown>>

export interface LlegadaPartida {
  p: Punto3
  rot: number
  postura?: number
}

export interface ResultadoEntrada {
  st: string
  tipo: Pendiente['tipo'] | 'salida'
  entrada: LlegadaPartida | null
  /** Keys of the items that lie there; null without a session file. */
  items: string[] | null
  demos: EscenaVista[]
  /** A load that the entry script makes at once. */
  carga: { st: string; opts: OpcionesCarga } | null
  /** A save point was taken. */
  punto: boolean
  avisos: string[]
  /** It begins with a radio call that can't be refused. */
  llamada: boolean
}

const TRANSITOS = 6
/** A continue leaves at least so many seconds on the timed bomb. */
const BOMBA_MIN = 10

// ---------------------------------------------------------------- asking for a load

/** Values as option lists hold them; anything else is left out. */
const valores = (v: unknown) =>
  Array.isArray(v) ? v.filter(x => esNumero(x) || typeof x === 'string') : undefined

export function alPedirCarga(p: Partida, st: string, info: InfoPedido): void {
  const claves = Object.keys(info).filter(k => k !== 'origen')
  p.log(['load', st && !info.recarga ? st : '(misma área)', ...claves.map(k => `-${k}`)].join(' '))
  if (!st || info.recarga) p._pend = { tipo: 'recarga', st: p.st }
  else if (info.reinicio) p._pend = { tipo: 'carga', st, opts: { n: true } }
  else if ('desde' in info || typeof info.n === 'boolean') {
    const opts: OpcionesCarga = { m: esNumero(info.m) ? [info.m] : [] }
    if (info.n === true) opts.n = true
    p._pend = { tipo: 'carga', st, ya: true, opts }
  } else {
    const [m, lugar] = [valores(info.m), valores(info.p)]
    p._pend = {
      tipo: 'carga',
      st,
      opts: { ...(m ? { m } : {}), ...(lugar ? { p: lugar } : {}), ...(info.n ? { n: true } : {}) },
    }
  }
}

function aplicarCarga(p: Partida, st: string, opts: OpcionesCarga, ya = false): void {
  if (!st) return
  const hash = strcode(st)
  p._setArea(hash)
  if (!ya) {
    p.setL(LV.PrevArea, p.getL(LV.SaveArea))
    p.setL(LV.SaveArea, hash)
    const mapa = opts.m?.[0]
    if (typeof mapa === 'number') p.setL(LV.SaveMap, mapa)
    ponerLugar(
      p,
      opts.p?.filter(v => typeof v === 'number'),
    )
  }
  if (!opts.n) p._salvar = true
  p.st = st
}

function ponerLugar(p: Partida, lugar: readonly number[] | undefined): void {
  if (!lugar || lugar.length < 3) return
  for (const i of [0, 1, 2]) p.setL(LV.PlayerPosX + i, lugar[i])
}

// ---------------------------------------------------------------- leaving

/** He goes to where his memories are right already: the stage that he leaves has no say in them. */
const vuelve = ({ _pend }: Partida): boolean =>
  _pend !== null && _pend.tipo !== 'carga' && _pend.tipo !== 'recarga'

export function alSalirEscenario(p: Partida): void {
  if (!p._pend) correrCargaDemorada(p)
  if (!vuelve(p)) p.sincronizar()
}

/** A load that an exit's trap has left waiting behind a fade is known before the stage goes. */
function correrCargaDemorada(p: Partida): void {
  const { vivo } = p
  if (!vivo?.script) return
  const { procs } = vivo.script
  const vistos = new Set<string>()
  const enProc = (id: number): boolean => {
    const k = hex4(id)
    if (vistos.has(k)) return false
    vistos.add(k)
    return enBloque(procs[k] ?? [])
  }
  const enArgumento = (x: Argumento): boolean => {
    if (typeof x !== 'object' || x === null) return false
    if ('bloque' in x) return enBloque(x.bloque)
    return 'opt' in x && x.v.some(enArgumento)
  }
  const enBloque = (b: Bloque): boolean =>
    b.some(s => {
      if ('call' in s) return enProc(s.call)
      return 'cmd' in s && (s.cmd === 'load' || s.args.some(enArgumento))
    })
  const lleva = (e: EsperaViva) => {
    vistos.clear()
    return e.k === 'proc' ? enProc(e.o) : enBloque(e.o)
  }
  const [primera] = vivo.cola.filter(lleva).sort((a, b) => a.t - b.t || a.n - b.n)
  if (!primera) return
  vivo.cola.splice(vivo.cola.indexOf(primera), 1)
  vivo.ejecutarDesde({ tipo: 'delay', desde: primera.origen }, () =>
    vivo.cuerpo(primera, primera.a ?? SIN_ARGS, 'delay'),
  )
}

// ---------------------------------------------------------------- entering

export async function alEntrarEscenario(
  p: Partida,
  st: string,
  entrada: Entrada = {},
): Promise<ResultadoEntrada> {
  if (!vuelve(p)) p.sincronizar()
  // The page doesn't load a stage in which he is: such a request has nothing to do with where he goes now.
  const vieja = p._pend?.tipo === 'carga' && p._pend.st === p.st && st !== p.st
  const pendiente = vieja ? null : p._pend
  p._pend = null
  const r: ResultadoEntrada = {
    st,
    tipo: pendiente?.tipo ?? 'salida',
    entrada: null,
    items: null,
    demos: [],
    carga: null,
    punto: false,
    avisos: [],
    llamada: false,
  }
  if (pendiente?.tipo === 'carga') {
    aplicarCarga(p, pendiente.st, pendiente.opts ?? {}, pendiente.ya)
    await transitar(p, pendiente.st, r)
  } else if (!pendiente) await transitar(p, cruzarSalida(p, st, entrada), r)
  p.st = st
  // Killed on his way out: he would die again after every continue.
  if (p.getL(LV.Vitality) <= 0) p.setL(LV.Vitality, p.getL(LV.VitalityMax))

  if (p._salvar) {
    p._salvar = false
    p._checkpoint(st)
    r.punto = true
  }
  await ensayar(p, r)
  if (r.avisos.length) p.log(`aviso: ${r.avisos.join('; ')}`)
  const cuantos = r.items ? `${r.items.length} ítems` : 'ítems del disco'
  const punto = r.punto ? ', punto de regreso' : ''
  p.log(`entra a ${st} (${r.tipo}) progreso ${p.progreso}, ${cuantos}${punto}`)
  if (r.punto && p.op.autoGuardar !== false) p.guardarAuto()
  return r
}

/** The stage couldn't be built. His memories have entered it already: whoever tries again crosses no exit. */
export function alFallarCarga(p: Partida, st: string): void {
  if (!p._pend && p.st === st) p._pend = { tipo: 'cargar', st }
}

/** The page crossed an exit. Its trap may have written the arrival already. Answers the script's stage. */
function cruzarSalida(p: Partida, st: string, { via, p: lugar, rot, m, n }: Entrada): string {
  const destino = via ?? st
  const ya = (p.getL(LV.SaveArea) & 0xffff) === strcode(destino)
  if (!ya) {
    p.vars.set(VAR.cambiosDeArea, (p.vars.get(VAR.cambiosDeArea) + 1) | 128)
    ponerLugar(p, lugar)
    if (rot !== undefined) p.vars.set(VAR.rumbo, rot)
  }
  aplicarCarga(p, destino, { m: m === undefined ? [] : [m], ...(n ? { n } : {}) }, ya)
  return destino
}

/** Plays through stages that only show a scene, until their script arrives where the player does. */
async function transitar(p: Partida, desde: string, r: ResultadoEntrada): Promise<void> {
  let st = desde
  for (let i = 0; i < TRANSITOS && st !== r.st; i++) {
    const sesion = await p.sesionDe(st)
    if (!sesion) {
      r.avisos.push(`sin datos de ${st}`)
      break
    }
    const { demos, carga } = new Ensayo(sesion, p.vars, p, 'transito').correr()
    r.demos.push(...demos)
    if (!carga?.st) {
      r.avisos.push(`${st} no carga otro escenario`)
      break
    }
    aplicarCarga(p, carga.st, carga.opts)
    st = carga.st
  }
  if (st === r.st) return
  r.avisos.push(`el script iba a ${st} y el visor entró a ${r.st}`)
  aplicarCarga(p, r.st, {})
}

/** Runs the entry over a copy of the memories, to learn what will lie there and where the player stands. */
async function ensayar(p: Partida, r: ResultadoEntrada): Promise<void> {
  p.ensayo = null
  const datos = await p.sesionDe(r.st)
  if (!datos) {
    r.avisos.push(`sin datos de partida para ${r.st}`)
    return
  }
  const copia = new VarsZSL()
  copia.g.set(p.vars.g)
  copia.l.set(p.vars.l)
  const e = new Ensayo(datos, copia, p).correr()
  const creados = e.items.map(c => {
    const item = datos.items.get(c.k)
    return { ...c, clave: claveItem(item?.b ?? 0, item?.i ?? 0, c.p) }
  })
  p.ensayo = { st: r.st, datos, creados }
  r.items = creados.map(c => c.clave)
  r.llamada = e.llamada
  r.demos.push(...e.demos)
  if (e.carga?.st) r.carga = e.carga
  const [x, y, z] = e.orvek?.p ?? []
  if (e.orvek && z !== undefined)
    r.entrada = { p: [x, y, z], rot: e.orvek.d[1] ?? 0, postura: e.orvek.postura || 0 }
  if (datos.area) p.visor.area = datos.area
}

// ---------------------------------------------------------------- going on after a game over

export function continuar(p: Partida): { st: string; entrada: LlegadaPartida } {
  const { punto, guion } = p
  const proc = guion?.procSistema.c
  if (guion && proc !== undefined)
    try {
      guion.correrProc(proc, [0])
    } catch (e) {
      console.warn(`partida: continue: ${mensajeDe(e)}`)
    }
  const continues = p.continues
  p.vars.l.set(punto.l.subarray(0, L_RESTAURA))
  p.vars.g.set(punto.g.subarray(0, G_BYTES))
  const st = punto.st ?? p.st
  p._setArea(strcode(st))
  p.setL(LV.ContinueCount, continues + 1)
  const bomba = LV.Items + IT_TIMERBOMB
  const quedan = p.getL(bomba) & 0xffff
  if (quedan >= 1 && quedan < BOMBA_MIN) p.setL(bomba, BOMBA_MIN)
  p.visor.bomba = limitar(p.getL(bomba), 0, 0x7fff)
  p.st = st
  p._pend = { tipo: 'continuar', st }
  p.aplicarInventario(p.inventario)
  p.log(`CONTINUE ${p.continues}: vuelve a ${st}`)
  if (p.op.autoGuardar !== false) p.guardarAuto()
  return { st, entrada: p.entradaDeVars }
}
