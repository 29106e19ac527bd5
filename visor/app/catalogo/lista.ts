// The catalogue in the side menu: its models by kind. One search finds stages and models.
import { alCambiarIdioma, decir } from '../../idioma'
import { E } from '../estado'
import { filtrarSelector } from '../menu_lateral'
import { alCambiarModo } from '../modos'
import { alVer, type Catalogo, type Modelo, modeloElegido } from '.'

const el = (id: string) => document.getElementById(id)
/**
 * NFD splits an accented letter into letter and mark, and the marks go: "Camión" and "camion" both
 * become "camion".
 */
const plano = (t: string): string => t.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()

const BUSCAR = { en: 'Search stages and models', es: 'Buscar escenarios y modelos' }

let catalogo: Catalogo = { modelos: [] }
let alElegir: (m: Modelo) => void = () => {}
/**
 * Holds the model rows now shown, without the headings, so a click on a heading finds no model.
 */
const filas = new Map<HTMLLIElement, Modelo>()

function fila(clase: string, texto: string): HTMLLIElement {
  const li = document.createElement('li')
  li.className = clase
  li.textContent = texto
  return li
}

function marcar(): void {
  for (const [li, m] of filas) li.classList.toggle('activo', m === modeloElegido())
}

function escribir(): void {
  const buscar = el('buscar')
  let pide = ''
  if (buscar instanceof HTMLInputElement) {
    buscar.placeholder = decir(BUSCAR)
    pide = plano(buscar.value.trim())
  }
  // An empty search matches everything, since each text includes ''.
  const cumple = (texto: string) => plano(texto).includes(pide)
  filtrarSelector(cumple)
  filas.clear()
  const todas: HTMLLIElement[] = []
  // Keyed by the kind's name in the current language; a Map keeps insertion order, so kinds follow
  // their first matching model.
  const clases = new Map<string, Modelo[]>()
  for (const m of catalogo.modelos) {
    // A match on the kind alone keeps the model, whatever its own name.
    if (!cumple(decir(m.nombre)) && !cumple(decir(m.categoria))) continue
    const clase = decir(m.categoria)
    const suyos = clases.get(clase)
    if (suyos) suyos.push(m)
    else clases.set(clase, [m])
  }
  for (const [clase, modelos] of clases) {
    todas.push(fila('grupo-lista', clase))
    for (const m of modelos) {
      const li = fila('mus-fila', decir(m.nombre))
      // The pad's focus rests on it.
      li.tabIndex = -1
      filas.set(li, m)
      todas.push(li)
    }
  }
  el('mus-lista')?.replaceChildren(...todas)
  // The rows are new and carry no mark yet.
  marcar()
}

/** In the museum and the catalogue their part of the menu comes first. */
function ordenar(): void {
  const grupo = el('g-museo')
  const buscar = el('buscar')
  const antes = el(E.modo === 'escenarios' ? 'g-controles' : 'g-juego')
  if (!grupo || !buscar || !antes) return
  // `after` and `before` move the elements that are already there, so the search field keeps its
  // text and its listener.
  if (E.modo === 'escenarios') {
    antes.after(buscar)
    el('g-escenarios')?.after(grupo)
  } else antes.before(buscar, grupo)
}

/** Shows what the pack has; `elegir` gets the model that is pressed. */
export function conectarLista(c: Catalogo, elegir: (m: Modelo) => void): void {
  catalogo = c
  alElegir = elegir
  // One listener on the list outlives the rows, which each search replaces. A row holds only text,
  // so the target is the row itself.
  el('mus-lista')?.addEventListener('click', e => {
    const m = e.target instanceof HTMLLIElement ? filas.get(e.target) : undefined
    if (m) alElegir(m)
  })
  el('buscar')?.addEventListener('input', escribir)
  // Another choice only moves the mark; the rows stay as they are.
  alVer.push(marcar)
  alCambiarModo.push(ordenar)
  ordenar()
  alCambiarIdioma(escribir)
  escribir()
}
