/*
 * Runs igualarAtributos on a fake context whose programs are plain arrays of attribute names;
 * later questions go through the functions it has replaced there.
 */
import type { WebGLRenderer } from 'three'
import { expect, test } from 'vitest'
import { igualarAtributos } from './atributos'

test('the renderer finds the same attributes in every program, and then what only this one has', () => {
  const gl = {
    ACTIVE_ATTRIBUTES: 1,
    FLOAT: 2,
    getProgramParameter: (p: string[], _que: number) => p.length,
    getActiveAttrib: (p: string[], i: number) => ({ name: p[i], type: 7, size: 1 }),
  }
  igualarAtributos({ getContext: () => gl } as unknown as WebGLRenderer)
  // The count comes first: asking it builds the list that getActiveAttrib reads.
  const todos = (p: string[]) =>
    Array.from({ length: gl.getProgramParameter(p, gl.ACTIVE_ATTRIBUTES) }, (_, i) =>
      gl.getActiveAttrib(p, i),
    )
  const nombres = (p: string[]) => todos(p).map(a => a.name)
  const comunes = nombres([])
  expect(comunes).toContain('uv')
  expect(nombres(['uv', 'position'])).toEqual(comunes)
  expect(nombres(['grano', 'uv'])).toEqual([...comunes, 'grano'])
  // Type 7 comes from the fake program; filled-in names carry FLOAT, here 2.
  expect(todos(['grano', 'uv']).filter(a => a.type === 7)).toHaveLength(2)
  // Other questions are answered as before.
  expect(gl.getProgramParameter(['uv'], 0)).toBe(1)
})
