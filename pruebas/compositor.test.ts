/*
 * Bundles the compositor module as a plain script, runs its comparison in a blank browser page,
 * and holds the returned pairs of difference and texture count to their limits.
 */
import { expect, test } from 'vitest'
import { comoScript } from '../medidas/pagina/armar'
import type * as Modulo from '../medidas/pagina/compositor'
import { navegador } from './sitio'

declare const ModuloCompositor: typeof Modulo

test('a headset panel shows the pieces as the page does, from textures sent once', async () => {
  const entrada = new URL('../medidas/pagina/compositor.ts', import.meta.url).pathname
  // The name given here must match the global declared above, through which the page calls the
  // module.
  const codigo = await comoScript(entrada, 'ModuloCompositor')
  const pagina = await navegador.newPage()
  await pagina.addScriptTag({ content: codigo })
  // `left` is set apart because its texture count must be exactly 1.
  const { left, ...listas } = await pagina.evaluate(() => ModuloCompositor.comparar())
  expect(Object.keys(listas)).toHaveLength(5)
  // A gradient's steps lie half a row apart.
  for (const [nombre, [diferencia]] of Object.entries(listas))
    expect([nombre, diferencia <= 3]).toEqual([nombre, true])
  // The picture, the white one, and the target.
  expect(Math.max(...Object.values(listas).map(([, texturas]) => texturas))).toBe(3)
  expect(left[1]).toBe(1)
})
