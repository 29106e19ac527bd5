// The page of what the pack holds and the game never shows.
import '../compartidos'
import { buscarActivo, iniciarServicio, tomarControl } from '../../paquete'
import { decir, idioma, traducirPagina } from '../idioma'
import { type Datos, leerDatos, type Modelo, type Nota } from './datos'
import { Vitrina } from './vitrina'

// The pack's own letters: its address is only known here.
document.fonts.add(new FontFace('QVR8', 'url(assets/hud/qvr8.woff)', { display: 'swap' }))

/**
 * For elements that the markup must have: a missing one stops the page with its id in the message
 * instead of failing later on null.
 */
const el = (id: string): HTMLElement => {
  const e = document.getElementById(id)
  if (!e) throw new Error(`no #${id}`)
  return e
}

/**
 * Strings are appended as text nodes, so a "<" in the pack's texts shows as a character and isn't
 * read as markup.
 */
function crear<K extends keyof HTMLElementTagNameMap>(
  tipo: K,
  ...dentro: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const e = document.createElement(tipo)
  e.append(...dentro)
  return e
}

/**
 * Set by `empezar` before any card exists, so the click handlers can count on it.
 */
let vitrina: Vitrina

const fichaDe = (m: Modelo, hay: boolean): Node[] => {
  const caras = decir({
    en: `${m.piezas ?? '?'} piece(s), ${m.caras ?? '?'} faces`,
    es: `${m.piezas ?? '?'} pieza(s), ${m.caras ?? '?'} caras`,
  })
  const medidas = `${m.ancho.toFixed(2)} × ${m.alto.toFixed(2)} m`
  const codigo = decir({ en: `code #${m.codigo}`, es: `código #${m.codigo}` })
  const donde = m.escenarios.join(', ')
  const sin = hay ? '' : decir({ en: ' (model not exported)', es: ' (sin modelo exportado)' })
  return [
    crear('div', crear('b', decir(m.nombre)), ` · ${[codigo, m.categoria, caras, medidas].join(' · ')}`),
    crear(
      'small',
      decir({
        en: `It is in the cache of: ${donde}. No script, scene nor code of the game names it.`,
        es: `Está en el caché de: ${donde}. Ningún guion, cinemática ni código del juego lo nombra.`,
      }) + sin,
    ),
  ]
}

/**
 * In the order of `datos.modelos`: `mostrar` compares positions here with a model's index to mark
 * the chosen card.
 */
const tarjetas: HTMLElement[] = []
/** Chosen last: a slow model must not take the place of a later one. */
let pedido = 0

async function mostrar(m: Modelo, i: number): Promise<void> {
  // Click one card and then another: the calls hold 1 and 2, and `pedido` is 2. When the first
  // model arrives at last, 1 is no longer current and the call ends before it touches the
  // turntable.
  const mio = ++pedido
  // Loading comes first, on its own, so that the check below falls between the slow part and the
  // change of scene. `vitrina.mostrar` asks again but gets the promise already kept.
  await vitrina.cargar(m.archivo)
  if (mio !== pedido) return
  const hay = await vitrina.mostrar(m.archivo)
  for (const [k, t] of tarjetas.entries()) t.classList.toggle('elegido', k === i)
  el('ficha').replaceChildren(...fichaDe(m, hay))
}

/**
 * Returns the empty canvas, not the card, so that all the cards can stand at once and `empezar`
 * can fill in the photographs later.
 */
function tarjeta(m: Modelo, i: number): HTMLCanvasElement {
  const foto = crear('canvas')
  // This shape also decides the crop in `Vitrina.foto`: from a picture 800 by 450, the middle 450
  // × 240 / 180 = 600 pixels are copied.
  foto.width = 240
  foto.height = 180
  const de = m.escenarios.slice(0, 3).join(', ')
  const b = crear('button', foto, crear('strong', decir(m.nombre)), crear('small', `${m.categoria} · ${de}`))
  b.type = 'button'
  b.addEventListener('click', () => void mostrar(m, i))
  tarjetas.push(b)
  el('modelos').append(b)
  return foto
}

function nota({ titulo, texto, imagenes, fuente }: Nota): HTMLElement {
  const fotos = imagenes.map(ruta => {
    const img = crear('img')
    img.src = `assets/${ruta}`
    img.alt = decir(titulo)
    return img
  })
  return crear(
    'article',
    crear('b', decir(titulo)),
    crear('p', decir(texto)),
    ...(fotos.length ? [crear('div', ...fotos)] : []),
    crear('small', `${decir({ en: 'Source', es: 'Fuente' })}: ${decir(fuente)}`),
  )
}

/**
 * A failed request, an error status, broken JSON and a top level that isn't a record all give
 * null, and the page has one message for them.
 */
async function pedirDatos(): Promise<Datos | null> {
  try {
    const r = await fetch('assets/extras/sin_usar.json')
    return r.ok ? leerDatos(await r.json()) : null
  } catch {
    return null
  }
}

async function empezar(): Promise<void> {
  // The markup is Spanish: who reads Spanish keeps it until the pack's languages are known.
  if (idioma.elegido.texto !== 'es') traducirPagina()
  // After a forced reload nobody answers for a pack that this device holds: nor did they for its languages.
  const sw = (await buscarActivo()) ? await iniciarServicio(new URL('../', location.href)) : null
  // Control has to be taken before the languages are asked for, or the request would go past the
  // service worker. Clearing `listo` drops the earlier result, which was had without the pack.
  if (sw) {
    await tomarControl(sw)
    idioma.listo = null
  }
  await idioma.iniciar()
  // Now with the pack's languages, and for Spanish readers the first time.
  traducirPagina()
  const cv = el('cv')
  if (!(cv instanceof HTMLCanvasElement)) throw new Error('no canvas')
  try {
    // three.js throws here when it can't get a WebGL context; the page then keeps its message and
    // goes no further.
    vitrina = new Vitrina(cv)
  } catch {
    el('intro').textContent = decir({
      en: 'This page shows models, and there is no WebGL here.',
      es: 'Esta página muestra modelos, y aquí no hay WebGL.',
    })
    return
  }
  const datos = await pedirDatos()
  if (!datos) {
    el('intro').textContent = decir({
      en: 'The data are missing (the pack was built without its list of unused models).',
      es: 'Faltan los datos (el paquete se armó sin su lista de modelos sin usar).',
    })
    // Without data the turntable still runs, showing the bare floor.
    vitrina.medir()
    vitrina.girar()
    return
  }
  const { sin_usar, catalogo, guiones, fuentes_c } = datos.cuenta
  el('intro').textContent = decir({
    en: `${sin_usar} of the ${catalogo} models of the catalogue are unused: ${guiones} scripts and ${fuentes_c} source files were searched for them.`,
    es: `${sin_usar} de los ${catalogo} modelos del catálogo no se usan: se buscaron en ${guiones} guiones y ${fuentes_c} archivos de código.`,
  })
  // Must come before the photographs: they are cut out of this canvas, so its size and the
  // camera's aspect have to be right by then.
  vitrina.medir()
  const fotos = datos.modelos.map(tarjeta)
  for (const [i, m] of datos.modelos.entries()) {
    const foto = fotos[i]
    // One after another, because all of them are drawn on the single canvas of the turntable. A
    // model that can't be loaded leaves its card blank and doesn't stop the rest.
    if (foto) await vitrina.foto(m.archivo, foto)
  }
  const [primero] = datos.modelos
  if (primero) await mostrar(primero, 0)
  el('docs').append(...datos.documentado.map(nota))
  // Starts the drawing loop last; the photographs don't need it, as `foto` renders for itself.
  vitrina.girar()
  Object.assign(window, { __sinUsar: { datos, mostrar } })
}

void empezar()
