// Which camera shows the stage: orders, zones, the mailbox between two ticks, and the choice among the eight
// event cameras.
import { PAD } from '../comun/equipo'
import { PALABRA } from '../comun/palabras'
import type { Caja } from '../comun/tipos_nivel'
import type { CamaraJuego } from './camara_juego'
import { type AccionCamara, type AtaduraCamara, type ComandoCamara, dentro, leerDatos } from './datos'
import { and12, copiar, makeCamera, makeRotate, makeTarget, poner, s16, type Vec } from './enteros'
import type { VistaOrvek } from './orvek'
import { FLAG } from './registros'

/** Events of zones and cameras. */
export const ENTRAR = PALABRA.ENTRAR
export const SALIR = PALABRA.SALIR

const ALERTA = 1
/** The rear camera takes this slot, after so many ticks at the wall. */
const ATRAS = { n: 3, espera: 10, interp: 2 } as const

/** Transition by a camera's `interp`: ticks, and 0 cut, 1 halving, 2 quartering, 3 timed. */
const INTERP: readonly (readonly [ticks: number, modo: number])[] = [
  [0, 0],
  [30, 1],
  [30, 2],
  [30, 3],
  [20, 3],
  [10, 3],
  [5, 3],
  [3, 3],
]

/** State bits that a bind may ask for; the first one stands for "free, on his feet". */
const ESTADO_S = [0, 0x20, 0x40, 0x8, 0x800, 0x10000, 0x20000, 0x1000, 0x4, 0x1]
/** All bits below 0x100000 but walking and two that don't bind him. */
const NO_LIBRE = 0xfffff & ~(0x10 | 0x4000 | 0x40000)
const BOTON_B = [PAD.CIR, PAD.CUA, PAD.CRU, PAD.TRI]

export type Atadura = AtaduraCamara & { i: number }

// ---------------------------------------------------------------- data and orders

export function usarDatos(c: CamaraJuego, d: unknown): void {
  c.reset()
  c.datos = leerDatos(d)
  for (const a of c.datos.inicial) {
    // What the entry delays isn't the camera's business.
    if (a.t) continue
    if (a.camera) c.camera(a.camera)
    else if (a.evento) c.buzon.push(mensajeDe(a.evento))
    else if (a.corte) cortar(c, a.corte)
  }
  c.cajas = new Map()
  for (const { zona = 0, cajas = [] } of c.datos.trampas) {
    const hay = c.cajas.get(zona) ?? []
    c.cajas.set(zona, hay)
    for (const caja of cajas) if (!hay.some(h => igual(h, caja))) hay.push(caja)
  }
  c.binds = c.datos.trampas.map((b, i) => ({ ...b, i }))
}

const igual = (a: Caja, b: Caja) => a.flat().every((v, i) => v === b.flat()[i])

const mensajeDe = ({ cam, ev }: { cam: number; ev: string }): [number, number] => [
  cam,
  ev === 'entra' ? ENTRAR : SALIR,
]

const cortar = (c: CamaraJuego, { ojo, centro, zoom, cuadros }: NonNullable<AccionCamara['corte']>) =>
  c.corte(ojo, centro, zoom, cuadros)

const ponerTres = (v: Vec, t: readonly number[] | undefined, desde = 0) =>
  poner(v, t?.[desde] ?? 0, t?.[desde + 1] ?? 0, t?.[desde + 2] ?? 0)

export function camera(c: CamaraJuego, cmd: ComandoCamara): void {
  const { G } = c
  const e = cmd.e ? 1 : 0
  if (cmd.b) {
    ponerTres(G.bound[1][e], cmd.b)
    ponerTres(G.bound[0][e], cmd.b, 3)
  }
  if (typeof cmd.t === 'number') {
    c.trackSave = cmd.t
    c.sobreescribir()
  }
  if (cmd.l) {
    ponerTres(G.limit[1][e], cmd.l)
    ponerTres(G.limit[0][e], cmd.l, 3)
  }
  if (cmd.r) {
    ponerTres(c.rotSave, cmd.r)
    c.sobreescribir()
  }
  const ranura = cmd.s && c.lista[cmd.s.id]
  if (cmd.s && ranura) {
    const { id, p1 = 0, interp = 0, tipo = 0, pos, trg, mask = 0 } = cmd.s
    Object.assign(ranura, { p1, interp, tipo, mask, padTipo: cmd.p ? 1 : 0 })
    ponerTres(ranura.pos, pos)
    ponerTres(ranura.trg, trg)
    if (mask & 2) c.mascaraAlerta |= 1 << id
    else c.mascaraAlerta &= ~(1 << id)
  }
  if (typeof cmd.a === 'number') G.alertMask = cmd.a
}

export function sobreescribir({ G, S, U, rotSave, trackSave }: CamaraJuego): void {
  const propia = G.flag & FLAG.sigue
  S.track = propia ? U.track : trackSave
  copiar(S.rot, propia ? U.rot : rotSave)
}

export function aplicar(c: CamaraJuego, acciones: readonly AccionCamara[]): void {
  for (const a of acciones) {
    if (a.t && a.t > 0) c.agenda.push({ cuando: c.cuadros + a.t, acciones: [{ ...a, t: 0 }] })
    else if (a.camera) c.camera(a.camera)
    else if (a.evento) c.mensajes.push(mensajeDe(a.evento))
    else if (a.corte) cortar(c, a.corte)
    else if (a.mesg) c.op.alMensaje?.(a.mesg.a, a.mesg.v)
  }
}

/** Runs what has fallen due. What that adds waits for its own tick. */
export function correrAgenda(c: CamaraJuego): void {
  const vence = ({ cuando }: { cuando: number }) => cuando <= c.cuadros
  if (!c.agenda.some(vence)) return
  const ahora = c.agenda.filter(vence)
  c.agenda = c.agenda.filter(x => !vence(x))
  for (const { acciones } of ahora) c.aplicar(acciones)
}

// ---------------------------------------------------------------- zones

export function trampas(c: CamaraJuego, sn: VistaOrvek): void {
  const antes = c.adentro
  const ahora = c.adentroAntes
  ahora.length = 0
  for (const [zona, cajas] of c.cajas) {
    if (!cajas.some(b => dentro(b, sn.mov))) continue
    c.evento(zona, antes.includes(zona) ? 2 : 1, sn)
    ahora.push(zona)
  }
  for (const zona of antes) if (!ahora.includes(zona)) c.evento(zona, 0, sn)
  c.adentro = ahora
  c.adentroAntes = antes
}

const conCondicion = (b: Atadura) =>
  b.cmd === 'ntrap' && (b.d !== undefined || b.s !== undefined || b.b !== undefined)

/** `modo`: 0 leaves the zone, 1 enters it, 2 stays. */
export function evento(c: CamaraJuego, zona: number, modo: 0 | 1 | 2, sn: VistaOrvek): void {
  for (const b of c.binds) {
    if (b.zona && b.zona !== zona) continue
    const ev = suceso(c, b, modo, sn)
    if (!ev || (b.cond && b.cond !== ev)) continue
    const acciones = ev === ENTRAR ? b.entra : b.sale
    if (!acciones) continue
    if (b.t && b.t > 0) c.agenda.push({ cuando: c.cuadros + b.t, acciones })
    else c.aplicar(acciones)
  }
}

/** A bind with a condition is a zone of its own: inside, and the condition holds. */
function suceso(c: CamaraJuego, b: Atadura, modo: 0 | 1 | 2, sn: VistaOrvek): number {
  const propia = conCondicion(b)
  if (modo !== 0 && c.condicion(b, sn)) {
    if (!propia) return modo === 1 || b.r ? ENTRAR : 0
    if (c.disparadas.has(b.i)) return 0
    if (!b.r) c.disparadas.add(b.i)
    return ENTRAR
  }
  if (propia && !b.r && !c.disparadas.has(b.i)) return 0
  c.disparadas.delete(b.i)
  return SALIR
}

export function condicion(b: AtaduraCamara, sn: VistaOrvek): boolean {
  if (b.d) {
    const a = and12(sn.dir - b.d[0])
    if ((a > 2048 ? 4096 - a : a) > b.d[1]) return false
  }
  if (b.s !== undefined) {
    const bit = ESTADO_S[b.s]
    if (bit ? !(sn.estado & bit) : sn.estado & NO_LIBRE) return false
  }
  return b.b === undefined || (sn.botones & (BOTON_B[b.b] ?? 0)) !== 0
}

/** Behind a player who has hugged a wall for a while, in the places that the stage marks. */
export function detrasCuadro(c: CamaraJuego, sn: VistaOrvek): void {
  const { atras } = c
  const bit = 1 << ATRAS.n
  const caja =
    sn.pared && c.alerta() !== ALERTA ? c.datos.detras.find(d => dentro(d.caja, sn.mov)) : undefined
  if (!caja) {
    if (atras.caja) {
      c.evFlag &= ~bit
      c.evPrev |= bit
    }
    atras.caja = null
    atras.cuenta = 0
    return
  }
  if (caja === atras.caja || ++atras.cuenta < ATRAS.espera) return
  atras.caja = caja
  const ranura = c.lista[ATRAS.n]
  Object.assign(ranura, { p1: 1, interp: ATRAS.interp, tipo: 0, padTipo: 2, padPos: c.padOrg })
  ponerTres(ranura.pos, caja.pos)
  ponerTres(ranura.trg, caja.trg)
  c.evFlag |= bit
  // The choice sees a change, also from one box to the next.
  c.evPrev &= ~bit
}

// ---------------------------------------------------------------- mailbox and choice

export function checkMessage(c: CamaraJuego): void {
  if (c.buzon.length === 0) return
  let salieron = 0
  for (const [n, ev] of c.buzon)
    if (ev === SALIR && c.lista[n]) {
      c.evFlag &= ~(1 << n)
      salieron |= 1 << n
    }
  for (const [n, ev] of c.buzon)
    if (ev === ENTRAR && c.lista[n]) {
      const bit = 1 << n
      c.evFlag |= bit
      // Off and on at once runs the switch again.
      if (salieron & bit) c.evPrev &= ~bit
    }
  c.buzon.length = 0
}

/** Answers whether another camera has been chosen. */
export function checkEvents(c: CamaraJuego): boolean {
  const { G, lista } = c
  let ev = c.evFlag
  if (c.alerta() === ALERTA) {
    if (G.alertMask > 0 && G.alertMask < 8) ev &= ~((1 << G.alertMask) - 1)
    ev &= ~c.mascaraAlerta
  }
  const cambio = ev ^ c.evPrev
  if (cambio === 0) return false
  c.evPrev = ev
  let vieja = 0
  while (vieja < 7 && !(cambio & (1 << vieja))) vieja++
  let nueva = 7
  for (; nueva >= 0; nueva--) {
    if (!(ev & (1 << nueva))) continue
    if (lista[nueva].p1 !== -1) break
    c.evFlag &= ~(1 << nueva)
  }
  c.syncDesdeVista()
  c.cambiarCamara(nueva, vieja)
  c.camActual = nueva
  return true
}

/** The logical camera goes on from what is seen. */
export function syncDesdeVista({ G, W }: CamaraJuego): void {
  copiar(G.pos, W.pos)
  copiar(G.trg, W.trg)
  makeRotate(G.pos, G.trg, G)
  copiar(W.rot, G.rot)
}

export function cambiarCamara(c: CamaraJuego, nueva: number, vieja: number): void {
  const { G, S, U } = c
  G.flag &= ~FLAG.evento
  const k = c.lista[nueva]
  if (!k) {
    if (!(G.flag & FLAG.ajena)) c.sobreescribir()
  } else if (k.p1 === 0) {
    G.flag |= FLAG.sigue
    poner(S.rot, k.trg.x, k.trg.y, 0)
    S.track = U.track = k.trg.z
    copiar(U.trg, S.trg)
    copiar(U.rot, S.rot)
    makeCamera(U.pos, U.trg, U.rot, U.track)
  } else {
    if (k.tipo === 0) {
      copiar(U.pos, k.pos)
      copiar(U.trg, k.trg)
      makeRotate(U.pos, U.trg, U)
    } else {
      poner(U.rot, k.trg.x, k.trg.y, 0)
      U.track = k.trg.z
      copiar(k.tipo === 1 ? U.pos : U.trg, k.pos)
      if (k.tipo === 1) makeTarget(U.pos, U.trg, U.rot, U.track)
      else makeCamera(U.pos, U.trg, U.rot, U.track)
    }
    U.pad = s16(k.padTipo + 4 * (k.padPos & 0xffff))
    G.flag |= k.p1 === 1 ? FLAG.fija : k.p1 === 2 ? FLAG.corre : FLAG.apunta
  }
  const [ticks, modo] = INTERP[c.lista[vieja].interp & 7]
  const corta = G.fp === 1 || c.sinDibujo > 0 || modo === 0
  G.interpMode = corta ? 0 : modo
  G.interp = corta ? -1 : ticks
}
