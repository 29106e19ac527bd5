// Whoever reads English meets no Spanish on his way through the screens, and the other way round.
import { readdirSync, readFileSync } from 'node:fs'
import type { BrowserContextOptions, Page } from 'playwright-core'
import { afterEach, beforeAll, expect, inject, test } from 'vitest'
import type { Titulo } from '../visor/titulo'
import { abrirPagina, ESCRITORIO, TELEFONO } from './navegador'
import { abrirVisor, cuadros, hasta, MINIMA, navegador, recordando } from './sitio'

/**
 * For the compiler alone: the page's global with `titulo` given its full class, so that callbacks
 * run inside the page are type-checked. Neither this nor the `declare` leaves anything at run
 * time.
 */
type Qvr = Omit<Window['__qvr'], 'titulo'> & { titulo: Titulo }
declare const __qvr: Qvr

type Lengua = 'en' | 'es'

/** What the title has written for itself: its canvas holds no text. */
type Escrito = { dice?: string } | null
/**
 * The title is forced into this shape by a cast in `leer`, so the compiler won't notice when the
 * painted fields change; keep the two in step by hand.
 */
interface Pintado {
  textos: Map<string, unknown>
  rueda: { rotulos: Escrito[] }
  modo: { cabeza: Escrito; pie: Escrito; lineas: Escrito[][] }
}

/** Names of files and what stands in an address aren't language. */
const palabras = (texto: string): string[] =>
  texto
    .replace(/\w+\.sgq|\w+_\w+|\?\w+/g, '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toUpperCase()
    .match(/[A-Z]{2,}/g) ?? []

/** Words that only the texts of one language use: they give away a text without its other side. */
const propias: Record<Lengua, Set<string>> = { en: new Set(), es: new Set() }
/** English that the console's screens say in both; ONCE and ME are words in either. */
const CITADO = new Set(
  palabras(`NEW GAME LOAD GAME CONTINUE AUTO SAVE NO FILE DATA MEMORY CARD SELECT LEVEL VERY EASY HARD EXTREME
    ONCE ME SPECIAL LIFE START PRESS ANY BUTTON LOADING PLAY ENTER SHIFT BACKSPACE HOME OPTIONS SHARE CREATE VIEW MENU ENGLISH
    STICK`),
)

/**
 * One string literal, in single quotes or in backticks. Double-quoted text isn't matched, so its
 * words never reach `propias`.
 */
const TROZO = /'((?:[^'\\]|\\.)*)'|`([^`]*)`/.source
/**
 * A key `en`, `es` or `texto` and the literals joined behind it: `en: 'Save ' + 'all'` gives the
 * side `en` and the whole of `'Save ' + 'all'`, hence SAVE and ALL. The groups inside TROZO come
 * after these two and are ignored.
 */
const LADO = new RegExp(`\\b(en|es|texto):\\s*((?:(?:${TROZO})[\\s+]*)+)`, 'g')
// Builds the word lists from the program's own sources, so new texts are covered without a list to
// maintain. The path is relative: the tests must run from the directory that holds `visor`.
beforeAll(() => {
  const fuentes = readdirSync('visor', { recursive: true, encoding: 'utf8' })
  // Test files are left out, as their strings are never shown. Under `texto` a text counts as
  // Spanish, and whatever stands in `${}` is dropped because it is code.
  for (const ruta of fuentes.filter(f => /(?<!\.test)\.ts$/.test(f)))
    for (const [, lado, dicho] of readFileSync(`visor/${ruta}`, 'utf8').matchAll(LADO))
      for (const p of palabras(dicho.replace(/\$\{[^}]*\}/g, ' ')))
        propias[lado === 'en' ? 'en' : 'es'].add(p)
  // A word known to both sides proves nothing, so it leaves both sets. The common ones are
  // gathered first, before anything is deleted; the first `delete` is then true for each of them,
  // and the second one runs.
  const { en, es } = propias
  const comunes = [...en].filter(p => es.has(p))
  for (const p of comunes) en.delete(p) && es.delete(p)
})

/** All that can be read or heard now. */
const leer = (pagina: Page) =>
  pagina.evaluate(() => {
    const textos: string[] = []
    const paseo = document.createTreeWalker(document.body, NodeFilter.SHOW_ELEMENT)
    for (let e = paseo.nextNode(); e; e = paseo.nextNode()) {
      if (
        !(e instanceof HTMLElement) ||
        !e.checkVisibility({ opacityProperty: true }) ||
        e.closest('#debug, script, style')
      )
        continue
      // Only the element's own text nodes: `textContent` of the element itself would repeat the
      // same words for every ancestor.
      for (const n of e.childNodes) if (n.nodeType === Node.TEXT_NODE) textos.push(n.textContent ?? '')
      for (const a of ['aria-label', 'title', 'placeholder']) textos.push(e.getAttribute(a) ?? '')
    }
    // `typeof` also works where the page has set no such global; naming it directly would throw
    // there.
    const titulo = typeof __qvr === 'undefined' ? null : __qvr.titulo
    if (titulo?.visible) {
      const { textos: escritos, rueda, modo } = titulo as unknown as Pintado
      textos.push(...escritos.keys())
      // The wheel and the camera screen keep their labels while another screen shows, so they are
      // read only in their own state. In other states the keys of `textos` have to do.
      const otros =
        titulo.estado === 'menu'
          ? rueda.rotulos
          : titulo.estado === 'modo'
            ? [modo.cabeza, modo.pie, ...modo.lineas.flat()]
            : []
      textos.push(...otros.map(t => t?.dice ?? ''))
    }
    return textos.map(t => t.trim()).filter(Boolean)
  })

/**
 * Set as soon as a page is open, so that it is closed even when an expectation fails halfway.
 */
let cerrar: (() => Promise<void>) | undefined
afterEach(() => cerrar?.())

const otra = (l: Lengua): Lengua => (l === 'en' ? 'es' : 'en')

/** What can be read that belongs to the other language. */
const ajenos = async (pagina: Page, lee: Lengua) => {
  // One telling word is enough to make a whole text foreign; words in CITADO don't count, even if
  // the sources hold them on one side only.
  const ajenas = propias[otra(lee)]
  return (await leer(pagina)).filter(t => palabras(t).some(p => ajenas.has(p) && !CITADO.has(p)))
}

test.each<{ lengua: Lengua; aparato: string; opciones: BrowserContextOptions }>([
  { lengua: 'en', aparato: 'phone', opciones: TELEFONO },
  { lengua: 'es', aparato: 'desktop', opciones: ESCRITORIO },
])('one language at a time: $lengua, $aparato', async ({ lengua, opciones }) => {
  const abierta = await abrirVisor('', { ...opciones, ...recordando({ hw_idioma_texto: lengua }) })
  const { pagina, errores } = abierta
  cerrar = abierta.cerrar
  // Faults are gathered by screen and compared at the very end, so one run names all the screens
  // that are wrong instead of stopping at the first.
  const mal = new Map<string, string[]>()
  /** Some texts come after their screen; a foreign one that stays is a fault. */
  const ver = async (pantalla: string, lee = lengua) => {
    await pagina.evaluate(() => __qvr.titulo.presentar())
    // Up to 21 readings with three frames between them, 60 frames in all. The first clean reading
    // ends the wait; only what the last one still finds is noted.
    for (let intento = 0; ; intento++) {
      const textos = await ajenos(pagina, lee)
      if (!textos.length) return
      if (intento < 20) await cuadros(pagina, 3)
      else {
        mal.set(pantalla, textos)
        return
      }
    }
  }
  const estado = (e: string) => hasta(pagina, `globalThis.__qvr?.titulo?.estado === '${e}'`)
  // Sets the wheel straight to the entry instead of turning it, so the order of the entries
  // doesn't matter. The wait comes first because Enter means something else on another screen.
  const entrar = async (entrada: string) => {
    await estado('menu')
    await pagina.evaluate(id => {
      const { rueda } = __qvr.titulo
      rueda.sel = rueda.entradas.findIndex(e => e.id === id)
    }, entrada)
    await pagina.keyboard.press('Enter')
  }

  await hasta(pagina, 'globalThis.__qvr?.titulo?.visible && __qvr.titulo.estado !== "carga"')
  // This state is not certain to come, so it is checked once the loading is over and passed by if
  // absent.
  if ((await pagina.evaluate('__qvr.titulo.estado')) === 'tocar') {
    await ver('start')
    await pagina.keyboard.press('Enter')
  }
  await estado('modo')
  await ver('camera')
  await pagina.evaluate(() => __qvr.titulo.ir('menu'))
  await estado('menu')
  await ver('menu')
  await entrar('special')
  await estado('especial')
  await ver('special')
  await pagina.keyboard.press('Escape')
  await entrar('opciones')
  await estado('opciones')
  await ver('options')
  for (const pestana of ['teclado', 'joystick', 'celular', 'quest']) {
    await pagina.evaluate(
      p => dispatchEvent(new CustomEvent('qvr:controles', { detail: { pestana: p } })),
      pestana,
    )
    await ver(`controls ${pestana}`)
  }
  await pagina.keyboard.press('Escape')
  // The next Escape is meant for the options beneath; sent while the layer is still there, it
  // could be spent on that.
  await pagina.locator('#controles-capa').waitFor({ state: 'hidden' })
  await pagina.keyboard.press('Escape')
  for (const lista of ['cine', 'musica']) {
    await entrar(lista)
    await pagina.locator('.lista-capa .lista-fila').first().waitFor()
    await ver(lista)
    await pagina.keyboard.press('Escape')
    await estado('menu')
  }
  await entrar('jugar')
  await pagina.locator('#partida-ui').waitFor()
  await ver('play')
  await pagina.keyboard.press('ArrowDown')
  await pagina.keyboard.press('Enter')
  await pagina.locator('.pu-num').first().waitFor()
  await ver('load')

  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await hasta(pagina, 'globalThis.__qvr?.juego && !__qvr.trabas.carga')
  await pagina.keyboard.press('KeyC')
  await ver('playing')
  await pagina.keyboard.press('KeyV')
  await ver('view')
  await pagina.keyboard.press('KeyM')
  await pagina.locator('#panel').waitFor()
  await ver('menu closed')
  // What lies in a closed `details` counts as invisible, and `leer` would pass over it.
  await pagina.evaluate(() => {
    for (const d of document.querySelectorAll<HTMLDetailsElement>('#panel details')) d.open = true
  })
  await ver('side menu')
  // Another choice shows at once.
  const texto = pagina.locator('#opt-texto')
  await texto.click()
  await ver('side menu, changed', otra(lengua))
  expect(await pagina.evaluate(() => document.documentElement.lang)).toBe(otra(lengua))
  // Back to the first language, which the photo screen and the check of `lang` below expect.
  await texto.click()
  await pagina.keyboard.press('KeyM')
  await pagina.keyboard.press('KeyO')
  await pagina.locator('#cam-aviso').waitFor()
  await ver('photo')
  expect(await pagina.evaluate(() => document.documentElement.lang)).toBe(lengua)
  expect(Object.fromEntries(mal)).toEqual({})
  expect(errores).toEqual([])
})

const SIN_WEBGL = `{
  const { getContext } = HTMLCanvasElement.prototype
  HTMLCanvasElement.prototype.getContext = function (tipo, op) {
    return /webgl/.test(tipo) ? null : getContext.call(this, tipo, op)
  }
}`

// Two pages in a row: the first without WebGL, where the refusal must be in the right language,
// the second with it. The first is closed by hand, since `cerrar` then passes to the second.
test.each<Lengua>(['en', 'es'])('pages on which nobody plays, in %s', async lengua => {
  const opciones = { ...MINIMA, ...recordando({ hw_idioma_texto: lengua }) }
  const sin = await abrirPagina(navegador, 'about:blank', opciones, SIN_WEBGL)
  cerrar = sin.cerrar
  await sin.pagina.goto(`${inject('sitio')}visor/`)
  await sin.pagina.locator('#fallo button').first().waitFor()
  expect(await ajenos(sin.pagina, lengua)).toEqual([])
  await sin.pagina.goto(`${inject('sitio')}visor/sin_usar.html`)
  await sin.pagina.locator('#intro', { hasText: 'WebGL' }).waitFor()
  expect(await ajenos(sin.pagina, lengua)).toEqual([])
  await sin.cerrar()

  const { pagina, errores, cerrar: alFin } = await abrirPagina(navegador, 'about:blank', opciones)
  cerrar = alFin
  await pagina.goto(`${inject('sitio')}visor/sin_usar.html`)
  await pagina.waitForFunction('globalThis.__sinUsar')
  expect(await ajenos(pagina, lengua)).toEqual([])
  expect(errores).toEqual([])
})
