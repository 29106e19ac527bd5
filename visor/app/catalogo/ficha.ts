// What stands below the turntable on the screen: the thing's name, the way to the next one, and its motions.
import './catalogo.css'
import { alCambiarIdioma, decir } from '../../idioma'
import { E } from '../estado'
import { alCambiarModo } from '../modos'
import { alVer, clipActual, clips, falloPieza, type Modelo, modeloElegido, pasar, tocarClip } from '.'

const el = (id: string) => document.getElementById(id)

/** What a screen reader says. */
const PARA_OIR = {
  'cat-antes': { en: 'Previous', es: 'Anterior' },
  'cat-sigue': { en: 'Next', es: 'Siguiente' },
  'cat-clip': { en: 'Motion', es: 'Movimiento' },
}

/** A motion without a name is known by its number. */
function nombreClip(m: Modelo | null, clip: string): string {
  const nombre = m?.movimientos.get(clip)
  if (nombre) return decir(nombre)
  const n = /(\d+)$/.exec(clip)?.[1]
  return n === undefined ? clip : decir({ en: `Motion ${n}`, es: `Movimiento ${n}` })
}

function escribir(): void {
  const ficha = el('ficha')
  if (!ficha) return
  ficha.hidden = E.modo !== 'catalogo'
  if (ficha.hidden) return
  const m = modeloElegido()
  const poner = (id: string, texto: string) => {
    const e = el(id)
    if (e) e.textContent = texto
  }
  poner('cat-nombre', m ? decir(m.nombre) : '')
  poner('cat-clase', falloPieza() ?? (m ? decir(m.categoria) : ''))
  for (const [id, frase] of Object.entries(PARA_OIR)) el(id)?.setAttribute('aria-label', decir(frase))
  const lista = el('cat-clip')
  if (!(lista instanceof HTMLSelectElement)) return
  lista.hidden = clips().length === 0
  lista.replaceChildren(...clips().map(c => new Option(nombreClip(m, c), c)))
  lista.value = clipActual() ?? ''
}

/** Once, when the page starts. */
export function conectarFicha(): void {
  el('cat-antes')?.addEventListener('click', () => void pasar(-1))
  el('cat-sigue')?.addEventListener('click', () => void pasar(1))
  const lista = el('cat-clip')
  lista?.addEventListener('change', () => {
    if (lista instanceof HTMLSelectElement) tocarClip(lista.value)
  })
  alVer.push(escribir)
  alCambiarModo.push(escribir)
  alCambiarIdioma(escribir)
}
