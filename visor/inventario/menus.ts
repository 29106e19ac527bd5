// The two menus: one for items, one for weapons. Held open, a menu lays out what he has along an L; the
// direction buttons turn the ring, and what stands in its corner when he lets go is in his hand.
import { IT, PAD, WP } from '../comun/equipo'
import type { Inventario } from './inventario'
import { SE } from './tablas'
import { type Casilla, type ConfLado, ESTADO_MENU, type IdLado, LADO, type Lado } from './tipos'

/** Way between two cells. */
export const CELDA = 256
const ABIERTO = 256
/** Unfolding a tick. */
const DESPLIEGA = 64
/** Ticks of a step: the first, and those that follow while a direction is held. */
const PASO = 6
const PASO_SEGUIDO = 4
/** Ticks from the end of the first step to the next one. */
const REPITE = 10
/** Ticks for which the closed box blinks: after a choice, and when what he held became unusable. */
const ELEGIDO = 10
const PERDIDO = 19

export const CONF: readonly [ConfLado, ConfLado] = [
  {
    boton: PAD.L2,
    rapido: PAD.L1,
    mas: PAD.DER | PAD.ABAJO,
    menos: PAD.ARRIBA | PAD.IZQ,
    pos: 'der',
    neg: 'arriba',
  },
  {
    boton: PAD.R2,
    rapido: PAD.R1,
    mas: PAD.ARRIBA | PAD.DER,
    menos: PAD.ABAJO | PAD.IZQ,
    pos: 'arriba',
    neg: 'izq',
  },
]

const casilla = (id: number, num: number): Casilla => ({ id, num, pos: 0, cur: 0 })
const vacia = (): Casilla => casilla(-1, 0)

export const nuevoLado = (k: IdLado): Lado => ({
  k,
  conf: CONF[k],
  estado: ESTADO_MENU.cerrado,
  lista: null,
  sel: 0,
  max: 0,
  min: 0,
  mov: { n: 0, paso: 0 },
  rep: -1,
  parpadeo: 0,
  actual: { ...vacia(), cur: 1 },
  ultimo: -1,
  previo: k === LADO.items ? 0 : -1,
})

// What differs between the sides.
const enMano = (inv: Inventario, k: IdLado): number => (k === LADO.items ? inv.item : inv.arma)
const cuentas = (inv: Inventario, k: IdLado): number[] => (k === LADO.items ? inv.items : inv.armas)
/** An empty weapon can still be held. */
const tiene = (k: IdLado, num: number): boolean => num > (k === LADO.items ? 0 : -1)
const negada = (inv: Inventario, k: IdLado, id: number): boolean =>
  k === LADO.items ? inv.itemDeshabilitado(id) : inv.armaDeshabilitada(id)
function tomar(inv: Inventario, k: IdLado, id: number): void {
  if (k === LADO.items) inv.item = id
  else inv.arma = id
}

// ---------------------------------------------------------------- one tick

export function tickMenus(inv: Inventario): void {
  for (const L of inv.lados) {
    const { boton, rapido } = L.conf
    if (!inv.abierto) {
      if (inv.pad.status & boton) {
        inv.abrir(L.k)
        continue
      }
      if (inv.pad.press & rapido && inv.puedeAlternar(L.k)) inv.alternar(L.k)
    } else if (inv.menu === L.k) {
      if (!(inv.pad.status & boton)) L.estado = ESTADO_MENU.cierra
      else if (inv.zoom >= ABIERTO) {
        inv.navegar(L)
        usarElegida(inv, L)
      }
    }
    avanzar(inv, L)
  }
}

function usarElegida(inv: Inventario, L: Lado): void {
  const c = L.lista?.[L.sel]
  if (L.k !== LADO.items || !c || !(inv.pad.press & PAD.CIR)) return
  if (c.num > 0 && inv.usar(c.id)) c.num = inv.items[c.id]
}

function avanzar(inv: Inventario, L: Lado): void {
  const { cerrado, abierto, abre, cierra } = ESTADO_MENU
  if (L.estado === abre) {
    inv.zoom += DESPLIEGA
    if (inv.zoom < ABIERTO) return
    inv.zoom = ABIERTO
    L.estado = abierto
  } else if (L.estado === cierra) {
    inv.zoom -= DESPLIEGA
    if (inv.zoom > 0) return
    inv.zoom = 0
    inv.cerrarLado(L)
  } else if (L.estado === cerrado) {
    if (L.parpadeo === 0) {
      inv.sincronizar(L)
      return
    }
    const { id } = L.actual
    if ((L.parpadeo-- & 3) === 3 && id !== enMano(inv, L.k) && negada(inv, L.k, id)) inv.o.se?.(SE.CURSOR)
  }
}

// ---------------------------------------------------------------- open and close

export function abrir(inv: Inventario, k: IdLado): boolean {
  if (inv.abierto) return false
  const L = inv.lados[k]
  L.lista = inv.armarLista(k)
  L.sel = Math.max(
    0,
    L.lista.findIndex(c => c.id === L.actual.id),
  )
  L.rep = -1
  L.mov.n = 0
  inv.reposicionar(L)
  L.estado = ESTADO_MENU.abre
  inv.zoom = 0
  inv.menu = k
  inv.o.se?.(SE.ABRIR)
  return true
}

/** The empty slot stands before what he used last, and the card beside it: both are always near. */
export function armarLista(inv: Inventario, k: IdLado): Casilla[] {
  if (inv.equipoApagado) return [vacia()]
  const L = inv.lados[k]
  const puesto = enMano(inv, k)
  const tarjeta = k === LADO.items ? IT.CARD : WP.NINGUNA
  if (puesto >= 0 && puesto !== tarjeta) L.previo = puesto
  else L.previo = Math.max(0, L.previo)
  const lista: Casilla[] = []
  let falta = tarjeta >= 0 && inv.items[tarjeta] > 0
  const ponerTarjeta = () => {
    if (falta) lista.push(casilla(tarjeta, inv.items[tarjeta]))
    falta = false
  }
  let hayVacia = false
  for (const [id, num] of cuentas(inv, k).entries()) {
    if (id === L.previo) {
      lista.push(vacia())
      hayVacia = true
      if (puesto < 0) ponerTarjeta()
    }
    if (id === tarjeta || !tiene(k, num)) continue
    lista.push(casilla(id, num))
    if (hayVacia) ponerTarjeta()
  }
  ponerTarjeta()
  return lista
}

/** Cells after the selected one go on the positive arm, those before it on the other. */
export function reposicionar(L: Lado): void {
  const lista = L.lista ?? []
  const n = lista.length
  const mitad = Math.floor(n / 2)
  const resto = n - mitad - 1
  for (let i = 0; i < n; i++) {
    const lugar = i <= mitad ? i : i - n
    lista[(L.sel + i) % n].pos = lugar * CELDA
  }
  L.max = mitad * CELDA + CELDA / 2
  L.min = -(resto * CELDA + CELDA / 2)
}

export function cerrarLado(inv: Inventario, L: Lado): void {
  const { k } = L
  const c = L.lista?.[L.sel] ?? vacia()
  let id = tiene(k, c.num) ? c.id : -1
  if (id >= 0 && negada(inv, k, id)) {
    L.previo = id
    // The quick button brings such a weapon back when it can be used again.
    if (k === LADO.armas) L.ultimo = id
    else c.id = -1
    id = -1
  } else if (id >= 0) L.ultimo = id
  else c.id = -1
  tomar(inv, k, id)
  L.actual = { id: c.id, num: c.num, pos: 0, cur: 1 }
  L.estado = ESTADO_MENU.cerrado
  L.lista = null
  L.parpadeo = ELEGIDO
  inv.menu = -1
  // Closed by a screen that took the buttons: it must not open again when that has gone.
  inv.toque &= ~(inv.mascaraPad & L.conf.boton)
  inv.o.se?.(SE.EQUIPAR)
}

/** What the quick button would take up now; −1 puts away what is in hand, null is nothing at all. */
function rapida(inv: Inventario, k: IdLado): number | null {
  const { ultimo } = inv.lados[k]
  if (enMano(inv, k) >= 0) return -1
  return ultimo >= 0 && tiene(k, cuentas(inv, k)[ultimo]) && !negada(inv, k, ultimo) ? ultimo : null
}

export const puedeAlternar = (inv: Inventario, k: IdLado): boolean =>
  !inv.equipoApagado && rapida(inv, k) !== null

/** Puts away what is in hand, or takes up the last again. */
export function alternar(inv: Inventario, k: IdLado): void {
  const id = rapida(inv, k)
  if (id === null) return
  tomar(inv, k, id)
  inv.o.se?.(SE.EQUIPAR)
}

/** Others change what is in hand, too: the box follows. */
export function sincronizar(inv: Inventario, L: Lado): void {
  const { k, actual } = L
  const id = enMano(inv, k)
  if (id >= 0 && negada(inv, k, id)) {
    L.previo = id
    tomar(inv, k, -1)
    L.parpadeo = PERDIDO
    return
  }
  if (actual.id !== id) {
    if (actual.id >= 0 && !(k === LADO.items && actual.id === IT.CARD)) L.previo = actual.id
    actual.id = id
    if (id >= 0) L.ultimo = id
  }
  actual.num = id >= 0 ? cuentas(inv, k)[id] : 0
}

// ---------------------------------------------------------------- rotation

/** The ring turns by one cell; the selection is the new one at once. */
export function iniciarMov(inv: Inventario, L: Lado, dir: 1 | -1, cuadros: number): void {
  const n = L.lista?.length ?? 1
  L.mov.n = cuadros
  L.mov.paso = Math.trunc((dir * CELDA) / cuadros)
  L.sel = (L.sel - dir + n) % n
  inv.o.se?.(SE.ELEGIR)
}

/** True while a step runs. */
export function pasoMov(inv: Inventario, L: Lado): boolean {
  const { mov, lista, max, min } = L
  if (mov.n === 0 || !lista) return false
  if (--mov.n === 0) {
    inv.reposicionar(L)
    return false
  }
  for (const c of lista) {
    c.pos += mov.paso
    if (mov.paso > 0 && c.pos >= max) c.pos += min - max
    else if (mov.paso < 0 && c.pos <= min) c.pos += max - min
  }
  return true
}

export function navegar(inv: Inventario, L: Lado): void {
  const { mas, menos } = L.conf
  const { press, status } = inv.pad
  const moviendo = inv.pasoMov(L)
  if (press & (mas | menos)) {
    if (!moviendo) {
      inv.iniciarMov(L, press & mas ? 1 : -1, PASO)
      L.rep = REPITE
    } else if (L.rep > 0) L.rep = 0
  }
  if (L.rep < 0) return
  if (!(status & (mas | menos))) L.rep = REPITE
  else if (!moviendo && --L.rep < 0) {
    inv.iniciarMov(L, status & mas ? 1 : -1, PASO_SEGUIDO)
    L.rep = 0
  }
}
