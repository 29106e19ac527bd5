/*
 * Checks how models that are loaded together wait for each other and share one atlas, and what
 * they get when that isn't possible. Small textures of a single tone make it possible to find each
 * one again in the atlas.
 */
import { DataTexture, type WebGLRenderer } from 'three'
import { expect, test } from 'vitest'
import { Tanda } from './tanda'

/** Nothing is read back from the card: these pictures have their bytes at hand. */
const R = {} as WebGLRenderer

function textura(nombre: string, tono: number, lado = 16): DataTexture {
  const t = new DataTexture(new Uint8Array(lado * lado * 4).fill(tono), lado, lado)
  t.name = nombre
  return t
}

test('models that come together draw from one atlas, and one that never comes holds up nobody', async () => {
  const [a, b, c] = ['a', 'b', 'c'].map((n, i) => textura(n, 50 * (i + 1)))
  const tanda = new Tanda(['1.glb', '2.glb', 'falta.glb'], R)
  const uno = tanda.reunir('1.glb', [a, b])
  const dos = tanda.reunir('2.glb', [b, c])
  let listo = false
  void uno.then(() => {
    listo = true
  })
  // Both models have arrived, but the third is still expected, so nobody has a result yet.
  await Promise.all(tanda.llegadas.slice(0, 2))
  expect(listo).toBe(false)
  tanda.seguir('falta.glb')

  const lugares = await uno
  expect(await dos).toBe(lugares)
  for (const [i, t] of [a, b, c].entries()) {
    const l = lugares?.get(t)
    if (!l) throw new Error(`no place for ${t.name}`)
    expect(l.atlas).toBe(lugares?.get(a)?.atlas)
    // Reads the red value three pixels inside each place: 50, 100 and 150 for a, b and c.
    expect(l.atlas.image.data?.[((l.y + 3) * l.W + l.x + 3) * 4]).toBe(50 * (i + 1))
  }
  // Who comes afterwards with something new makes an atlas of his own.
  expect(await tanda.reunir('3.glb', [textura('d', 9)])).toBeNull()
})

test('more than one atlas holds: every model keeps its own', async () => {
  const tanda = new Tanda(['1.glb', '2.glb'], R)
  // Two squares of 1500 pixels don't go into one shared atlas, so both models get null.
  const grandes = ['a', 'b'].map((n, i) => textura(n, i, 1500))
  const lugares = grandes.map((t, i) => tanda.reunir(`${i + 1}.glb`, [t]))
  expect(await Promise.all(lugares)).toEqual([null, null])
})
