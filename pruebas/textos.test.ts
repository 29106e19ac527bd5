// The game's own letters, drawn by the engine in a real page from the sample pack: a sentence in each language.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { comoScript } from '../medidas/pagina/armar'
import { codigos } from '../muestra/textos'
import { abrirVisor } from './sitio'

/**
 * Text of a script that puts the module into the page under the global name letras, which the
 * calls below use.
 */
let motor: string
beforeAll(async () => {
  motor = await comoScript('visor/letras/index.ts', 'letras')
})

interface Dibujo {
  w: number
  h: number
  /** Pixels with ink. */
  tinta: number
  /**
   * The whole picture as a data URL, so two drawings can be compared as strings.
   */
  png: string
}

/** The picture that a call of the text module gives; null when it gives none. */
const dibujar = (pagina: Page, llamada: string) =>
  pagina.evaluate<Dibujo | null>(`letras.${llamada}.then(cv => {
    if (!cv) return null
    const { data } = cv.getContext('2d').getImageData(0, 0, cv.width, cv.height)
    const tinta = data.filter((v, n) => n % 4 === 3 && v).length
    return { w: cv.width, h: cv.height, tinta, png: cv.toDataURL() }
  })`)

/**
 * The text goes over as codes, and the folder picks the letters: 'idiomas/es/' leads to
 * assets/idiomas/es/vocast/ui/.
 */
const escribir = (pagina: Page, t: string, carpeta = '') =>
  dibujar(pagina, `lienzoTexto(${JSON.stringify(codigos(t, 'subtitulo'))}, 'assets/${carpeta}vocast/ui/')`)

test('a sentence in English and one in Spanish; names of places follow the language', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=prueba')
  await pagina.addScriptTag({ content: motor })
  const frases = [
    await escribir(pagina, 'They know every lamp.\nYou know every valve.'),
    await escribir(pagina, 'Ellos conocen cada farol.\n¿Y tú? ¡Cada válvula!', 'idiomas/es/'),
  ]
  for (const f of frases) {
    // A missing picture fails here as well, since undefined is not greater than anything.
    expect(f?.w).toBeGreaterThan(100)
    expect(f?.tinta).toBeGreaterThan(400)
  }
  // The u stands in it twice on purpose of the count: 17 letters, 16 different ones. So the same
  // letter must give the same picture twice, and no two different letters may look alike, such as
  // n and ñ.
  const letras = [...'?áéíóúñü¿¡aeiounu']
  const dibujos = await Promise.all(letras.map(l => escribir(pagina, l, 'idiomas/es/')))
  expect(new Set(dibujos.map(d => d?.png)).size).toBe(new Set(letras).size)

  // The same call gives nothing until the language of the texts is switched, and a number without
  // a name gives nothing even then.
  expect(await dibujar(pagina, 'lienzoArea(1)')).toBeNull()
  await pagina.evaluate("qvrIdioma.poner('texto', 'es')")
  expect((await dibujar(pagina, 'lienzoArea(1)'))?.tinta).toBeGreaterThan(100)
  expect(await dibujar(pagina, 'lienzoArea(99)')).toBeNull()
  await cerrar()
  expect(errores).toEqual([])
})
