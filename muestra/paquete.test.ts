import { expect, test } from 'vitest'
import { Paquete, type Parte } from './paquete'

test('who builds again takes over what a part wrote, but for parts that look at others', () => {
  let hechas = 0
  const propia: Parte = p => {
    hechas++
    p.json('propia.json', hechas)
    p.anotar('lista', 'propia', hechas)
  }
  // It brings another part with it, as stages bring their contributions.
  const indice: Parte = p => {
    p.incluir(propia)
    p.json('indice.json', [p.rutas, p.tabla('lista')])
  }
  const armar = (...antes: string[]) => {
    const p = new Paquete()
    for (const ruta of antes) p.escribir(ruta, '')
    p.incluir(indice)
    return new TextDecoder().decode(p.leer('indice.json'))
  }
  expect(armar()).toBe('[["propia.json"],{"propia":1}]')
  expect(armar('otro')).toBe('[["otro","propia.json"],{"propia":1}]')
})
