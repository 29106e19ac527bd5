/*
 * Checks with a fake WebGL context that a program that linked answers for its shaders too, without
 * its logs being fetched.
 */
import type { WebGLRenderer } from 'three'
import { expect, test, vi } from 'vitest'
import { preguntarMenos } from './programas'

test('only shaders that could not be linked are asked for their logs', () => {
  const [delPrograma, deLaParte] = [vi.fn(() => 'no main'), vi.fn(() => 'line 3')]
  const gl = {
    LINK_STATUS: 1,
    getProgramParameter: (p: { sano: boolean }) => p.sano,
    getProgramInfoLog: delPrograma as (p: { sano: boolean }) => string,
    getShaderInfoLog: deLaParte as (s: object) => string,
  }
  preguntarMenos({ getContext: () => gl } as unknown as WebGLRenderer)
  // The program must be asked before its shader, because the shader's answer hangs on the program
  // that was asked about last.
  const preguntar = (sano: boolean) => [gl.getProgramInfoLog({ sano }), gl.getShaderInfoLog({})]
  expect(preguntar(true)).toEqual(['', ''])
  expect(delPrograma).not.toHaveBeenCalled()
  expect(deLaParte).not.toHaveBeenCalled()
  expect(preguntar(false)).toEqual(['no main', 'line 3'])
})
