// Which panels show in this frame, and which of them has the buttons.
import { nombrarFallo } from './fallos'
import type { Panel } from './tipos'
import type { VRPaneles } from './vr_paneles'

/** A screen that fails to answer says no. */
export function responde(p: Panel, que: 'visible' | 'captura'): boolean {
  try {
    return !!p[que]?.()
  } catch (e) {
    nombrarFallo(p.id, e)
    return false
  }
}

/** Higher priority wins; of equals, the one registered first. */
const gana = (p: Panel, a: Panel | null): boolean => !a || p.prio > a.prio

/** The first `n` of them; written anew in every frame. */
const candidatos: Panel[] = []
let n = 0
const tapados = new Set<string>()

function quitar(sobra: (p: Panel) => boolean): void {
  let quedan = 0
  for (let i = 0; i < n; i++) {
    const p = candidatos[i]
    if (p && !sobra(p)) candidatos[quedan++] = p
  }
  n = quedan
}

let limite = 0
let enMedio: Panel | null = null
const esMenor = (p: Panel) => p.prio < limite
const sobraEnMedio = (p: Panel) => p.tipo === 'centro' && p !== enMedio
const estaTapado = (p: Panel) => tapados.has(p.id)

export function decidir(vr: VRPaneles): void {
  n = 0
  let exclusivo: Panel | null = null
  enMedio = null
  if (!vr.cineActivo)
    for (const p of vr.paneles) {
      if (!responde(p, 'visible')) continue
      candidatos[n++] = p
      if (p.exclusivo && gana(p, exclusivo)) exclusivo = p
      if (p.tipo === 'centro' && gana(p, enMedio)) enMedio = p
    }
  if (exclusivo) {
    limite = exclusivo.prio
    quitar(esMenor)
  }
  quitar(sobraEnMedio)
  // Who is hidden himself still hides others.
  if (tapados.size) tapados.clear()
  for (let i = 0; i < n; i++) {
    const ids = candidatos[i]?.tapa?.()
    if (ids) for (const id of ids) tapados.add(id)
  }
  if (tapados.size) quitar(estaTapado)
  mostrar(vr)
}

/** Takes the candidates over as what shows. */
function mostrar(vr: VRPaneles): void {
  const { paneles, mostrados } = vr
  vr.captura = null
  let i = 0
  for (const p of paneles) {
    const si = i < n && candidatos[i] === p
    if (si) mostrados[i++] = p
    else if (p.mostrado) p.seg = null
    p.mostrado = p.pivote.visible = si
    if (si && gana(p, vr.captura) && responde(p, 'captura')) vr.captura = p
  }
  if (mostrados.length !== n) mostrados.length = n
}

export function ocultarTodos(vr: VRPaneles): void {
  vr.captura = null
  vr.mostrados.length = 0
  for (const p of vr.paneles) {
    p.mostrado = p.pivote.visible = false
    p.seg = null
  }
}
