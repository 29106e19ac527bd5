// What 100 props cost: their ticks at rest and while all of them break, one bullet among them, and the draw calls
// that they add to a stage.

import { abrirCongelada, fotografiar, type Punto } from '../pruebas/congelada'
import { actorPrueba, Maqueta } from '../visor/actores_extra/maqueta'
import type { Actor, Punto3 } from '../visor/comun/tipos_nivel'
import { conSitio } from './comun/paginas'
import { media } from './comun/reglas'

/**
 * Prop i takes type i % 5, so the hundred hold 20 of each type.
 */
const TIPOS = ['GLASS', 'CHAIR', 'MONITOR1', 'DRUMCAN', 'TEXTURE'] as const
const CIEN = 100
const TICS = 20_000

/** Ten rows of ten; every lamp blinks in every tick. */
const actores = (foto: number, y = 0): Actor[] =>
  Array.from({ length: CIEN }, (_, i) => {
    // The grid is centred on the origin: i = 0 stands at x and z −13500, i = 99 at 13500.
    const p: Punto3 = [(i % 10) * 3000 - 13_500, y, Math.floor(i / 10) * 3000 - 13_500]
    const opts = { s: [500, 500, 0], I: [foto], a: [0xdd19, foto, 0, 0xca87] }
    return actorPrueba(TIPOS[i % TIPOS.length]!, opts, p, {
      nombre: 30_000 + i,
      valores: [...p, 0, 0, 0, 400, 400],
    })
  })

async function ticks(): Promise<Record<string, number>> {
  const m = new Maqueta()
  // Names run from 30000 in both calls of actores, so the fresh list built for the messages below
  // addresses the props made here.
  await Promise.all(actores(0).map(a => m.E.crear(a)))
  const reposo = media(TICS, () => m.ticks())
  const bala = media(TICS, () => void m.E.golpeBala(m.din.cam.position.setY(30), m.din.cam.up))
  for (const a of actores(0)) m.E.mensaje(a.nombre, [0xbcd2, 'a'.charCodeAt(0)])
  // The targets are copied into an array first, so a hit that takes its target out of the
  // collection can't disturb the loop.
  for (const b of [...m.E.blancos]) b.alGolpe(2, m.din.cam.up.clone(), b.centro.clone())
  // A run of 60 ticks instead of TICS, begun straight after the messages and hits, so that the
  // long rest which may follow doesn't thin out the mean.
  const rotos = media(60, () => m.ticks())
  m.E.destruir()
  return {
    'tick of 100 at rest (ms)': reposo,
    'tick while all break (ms)': rotos,
    'one bullet past 100 (ms)': bala,
  }
}

async function dibujos(): Promise<Record<string, number>> {
  return conSitio(async (navegador, url) => {
    const { pagina } = await abrirCongelada(navegador, `${url}visor/?esc=prueba`)
    const [ojo, mira]: [Punto, Punto] = [
      [0, 60, 30],
      [0, 0, 0],
    ]
    const antes = (await fotografiar(pagina, ojo, mira)).llamadas
    // The keys are hexadecimal text; the first one becomes a number, so that the props name a
    // picture which the stage has already.
    const foto = await pagina.evaluate<number>('parseInt([...__qvr.din.extras.lamp.keys()][0], 16)')
    await pagina.evaluate(
      `Promise.all(${JSON.stringify(actores(foto, 8000))}.map(a => __qvr.din.extras.crear(a))).then(() => 0)`,
    )
    const con = (await fotografiar(pagina, ojo, mira)).llamadas
    const texturas = await pagina.evaluate<number>('__qvr.din.extras.texturas.mapa.size')
    return {
      'draw calls of a stage': antes,
      'with 100 props more': con,
      'textures that they share': texturas,
    }
  })
}

/**
 * The tick timings are finished before the browser starts, so the two don't compete for the
 * processor.
 */
export const medir = async (): Promise<Record<string, number>> => ({
  ...(await ticks()),
  ...(await dibujos()),
})
