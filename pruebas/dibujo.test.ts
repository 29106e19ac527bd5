// The layer that saves draw calls doesn't change the picture: every stage is loaded with and without it, its time
// stands still, and both are drawn from the same places.
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { abrirCongelada, avanzar, type Foto, fotografiar, llamadasDeSombras, type Punto } from './congelada'
import { navegador } from './sitio'

/** The player's feet, then the soldiers', each in the same order in every load. */
const lugares = (pagina: Page) =>
  pagina.evaluate<Punto[]>(`[
    __qvr.rig.position,
    ...__qvr.juego.ctx.guardias.toSorted((a, b) => a.nombre - b.nombre).map(g => g.o.position),
  ].map(p => p.toArray())`)

const desde = ([x, y, z]: Punto, dx: number, dy: number, dz: number): Punto => [x + dx, y + dy, z + dz]

/** One from above that shows the whole stage, and some round the characters. */
async function fotos(pagina: Page): Promise<Foto[]> {
  const todos = await lugares(pagina)
  const medio: Punto = [0, 0, 0]
  const vistas = [
    [desde(medio, 8, 55, 60), medio],
    ...todos.slice(0, 4).flatMap(p => [
      [desde(p, 1.6, 1.7, 1.6), desde(p, 0, 1, 0)],
      [desde(p, 0.5, 1.5, -0.5), desde(p, -9, 1, 12)],
    ]),
  ] as const
  const hechas: Foto[] = []
  for (const [ojo, mira] of vistas) hechas.push(await fotografiar(pagina, ojo, mira))
  return hechas
}

/** Pixels that differ by more than rounding, and how many of them have mostly such neighbours. */
function comparar(a: Foto, b: Foto): { distintos: number; manchas: number } {
  const { ancho, alto } = a
  const otro = new Uint8Array(ancho * alto)
  for (let i = 0; i < otro.length; i++)
    for (let c = 0; c < 3; c++) if (Math.abs(a.bytes[i * 4 + c] - b.bytes[i * 4 + c]) > 4) otro[i] = 1
  let distintos = 0
  let manchas = 0
  for (let y = 1; y < alto - 1; y++)
    for (let x = 1; x < ancho - 1; x++) {
      const i = y * ancho + x
      if (!otro[i]) continue
      distintos++
      let vecinos = 0
      for (const d of [-ancho - 1, -ancho, -ancho + 1, -1, 1, ancho - 1, ancho, ancho + 1])
        vecinos += otro[i + d]
      if (vecinos > 4) manchas++
    }
  return { distintos, manchas }
}

/** Colours in the picture: a view into the void proves nothing. */
const colores = ({ bytes }: Foto): number => {
  const vistos = new Set<number>()
  for (let i = 0; i < bytes.length; i += 4) vistos.add(bytes.readUInt32LE(i))
  return vistos.size
}

test.each(['salina', 'bombas'])('%s looks the same, drawn with a fraction of the calls', async st => {
  const [sin, con] = await Promise.all(
    [0, 1].map(async rend => {
      const { pagina, errores, cerrar } = await abrirCongelada(
        navegador,
        `${inject('sitio')}visor/?esc=${st}&rend=${rend}`,
        { gente: 12 },
      )
      const sombras = await llamadasDeSombras(pagina)
      await avanzar(pagina, 5)
      await pagina.evaluate('__qvr.R.setAnimationLoop(null)')
      const tomadas = await fotos(pagina)
      await cerrar()
      return { tomadas, sombras, errores }
    }),
  )
  expect(con.errores).toEqual([])
  for (const [i, foto] of con.tomadas.entries()) {
    const { distintos, manchas } = comparar(sin.tomadas[i], foto)
    expect(distintos, `view ${i}`).toBeLessThan(40)
    expect(manchas, `view ${i}`).toBe(0)
  }
  expect(con.tomadas.filter(f => colores(f) > 200).length).toBeGreaterThan(5)
  // From above all of the stage is in the picture, with its 12 characters and their shadow maps.
  const bastan = con.tomadas[0].llamadas + con.sombras
  console.log(st, bastan, sin.tomadas[0].llamadas + sin.sombras)
  expect(bastan / (sin.tomadas[0].llamadas + sin.sombras)).toBeLessThan(0.25)
})

test('a change of view waits for no shader', async () => {
  // The page's clock stands: loading waits for the shaders, however long the machine takes.
  const { pagina, cerrar } = await abrirCongelada(navegador, `${inject('sitio')}visor/?esc=salina`)
  const programas = () => pagina.evaluate<number[]>('__qvr.R.info.programs.map(p => p.id)')
  await avanzar(pagina, 20)
  const antes = await programas()
  // At its first use each is asked about; in play that would hold the page up until the card has finished its picture.
  const preguntas = await pagina.evaluate(`{
    const { R } = __qvr
    const gl = R.getContext()
    const preguntar = gl.getProgramParameter
    let n = 0
    gl.getProgramParameter = (...a) => {
      n++
      return preguntar.apply(gl, a)
    }
    for (const p of R.info.programs) p.getUniforms()
    gl.getProgramParameter = preguntar
    n
  }`)
  expect(preguntas).toBe(0)
  for (const vista of ['hombro', 'arriba', 'primera']) {
    await pagina.evaluate(
      valor => dispatchEvent(new CustomEvent('qvr:opcion', { detail: { clave: 'vista', valor } })),
      vista,
    )
    await avanzar(pagina, 20)
  }
  const nuevos = (await programas()).filter(id => !antes.includes(id))
  expect(nuevos).toEqual([])
  await cerrar()
})

test('a camera shows shadows that the player does not see', async () => {
  const { pagina, errores, cerrar } = await abrirCongelada(navegador, `${inject('sitio')}visor/?esc=salina`, {
    gente: 12,
  })
  await avanzar(pagina, 10)
  const fuera = await pagina.evaluate<Punto[]>(`{
    const { cam, sombras } = __qvr
    const { uSombraCaja, uSombraN } = sombras
    uSombraCaja.value
      .slice(0, uSombraN.value)
      .map(caja => cam.position.clone().setFromMatrixPosition(caja.clone().invert()))
      .filter(p => Math.abs(p.clone().project(cam).x) > 1.5)
      .map(p => p.toArray())
  }`)
  const oscuros: number[] = []
  for (const [x, y, z] of fuera) {
    const mirar = () => fotografiar(pagina, [x + 1, y + 3, z + 1], [x, y, z])
    const con = await mirar()
    await pagina.evaluate('__qvr.sombras.uSombraOn.value = 0')
    const sin = await mirar()
    await pagina.evaluate('__qvr.sombras.uSombraOn.value = 1')
    oscuros.push(con.bytes.filter((b, i) => i % 4 === 1 && b < sin.bytes[i] - 4).length)
  }
  // Somebody may stand where a wall is in the way.
  expect(Math.max(...oscuros)).toBeGreaterThan(500)
  expect(errores).toEqual([])
  await cerrar()
})
