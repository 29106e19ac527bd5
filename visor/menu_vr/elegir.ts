// What the player's buttons and fingers do in the room menu.
import { BOTON, PASOS } from './botones'
import { conRecords, voltear } from './cifras'
import { cerrar, ITEM, type Item, poner } from './items'
import type { MenuVR } from './menu_vr'
import { CABECERAS, CIFRAS, MENU, SALIDA, SE, SIN_CIERRE, VOLVER } from './plano'

export function entrada(m: MenuVR): void {
  const botones = m.botones.leer()
  for (const [boton, vecino] of PASOS) {
    if (!(botones & boton)) continue
    const n = m.it[m.cur]?.vec[vecino] ?? -1
    if (n < 0) break
    const libre = saltar(m, n, vecino)
    if (libre >= 0) resaltar(m, libre)
    return
  }
  if (botones & BOTON.ok) aceptar(m)
  else if (botones & BOTON.cancela) cancelar(m)
}

/** The first item that isn't locked on the way; −1 when there is none. */
function saltar(m: MenuVR, desde: number, vecino: number): number {
  let n = desde
  // A chain that runs in a circle ends, too.
  for (let quedan = m.it.length; n >= 0 && m.it[n]?.bloq; quedan--)
    n = quedan ? (m.it[n]?.vec[vecino] ?? -1) : -1
  return n
}

function resaltar(m: MenuVR, n: number): void {
  if (n === m.curNext) return
  m.curNext = n
  m.sonar(SE.CURSOR)
  if (conRecords(m, m.cur)) voltear(m)
}

function aceptar(m: MenuVR): void {
  const it = m.it[m.cur]
  if (!it || it.bloq) return
  if (it.proc > 0) {
    m.estado = MENU.elegido
    const pareja = it.link ? m.it[it.link] : undefined
    for (const otro of m.enPagina(m.pag)) if (otro !== it && otro !== pareja) cerrar(otro)
    despejar(m)
  } else if (it.proc < 0) {
    m.sonar(SE.GUARDA)
    m.op.guardar?.()
  } else if (it.page >= 0) {
    m.sonar(it.tex === VOLVER ? SE.VUELVE : SE.PAGINA)
    m.cambiarPagina(it.page)
  }
}

function cancelar(m: MenuVR): void {
  const padre = m.paginas[m.pag]?.padre ?? -1
  if (padre >= 0) {
    m.sonar(SE.VUELVE)
    m.cambiarPagina(padre)
    return
  }
  m.estado = MENU.elegido
  // The cursor narrows away where it is.
  const barra = m.it[m.curNext]?.barra
  if (barra) {
    barra[0] += Math.floor(barra[2] / 2)
    barra[2] = 0
  }
  m.cur = SALIDA
  for (const it of m.enPagina(m.pag)) cerrar(it)
  despejar(m)
}

/** Of a page where something was chosen only the headings stay. */
function despejar(m: MenuVR): void {
  m.sonar(m.pag === 0 ? SE.SALE : SE.ELIGE)
  for (const n of CABECERAS[m.pag] ?? []) {
    const it = m.it[n]
    if (it) poner(it, ITEM.visto)
  }
  const cierran = m.pag !== 0 && m.cur !== SIN_CIERRE
  for (const it of m.it.slice(CIFRAS.desde, CIFRAS.hasta + 2))
    poner(it, cierran ? ITEM.cierraAlto : ITEM.oculto)
}

/** Answers to a finger: choices, saving, and ways to other pages. */
const tocable = (it: Item): boolean =>
  !it.bloq && it.barra[2] > 0 && (it.proc !== 0 || (it.page >= 0 && (it.morph >= 0 || it.tex === VOLVER)))

export function clic(m: MenuVR, x: number, y: number): void {
  if (!m.activo || m.estado !== MENU.quieto) return
  const it = m.enPagina(m.pag).find(i => {
    const [bx, by, bw, bh] = i.barra
    return tocable(i) && x >= bx && x < bx + bw && y >= by && y < by + bh
  })
  if (!it) return
  if (it.i === m.curNext) m.botones.pulsar(BOTON.ok)
  else resaltar(m, it.i)
}
