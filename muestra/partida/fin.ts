// Art of the game-over screen: a neon sign of straight lines over the still water of a pan, and the two answers.
import { TEXTO } from '../hud/letras'
import { en, nuevo, pegar } from '../hud/mapa'
import { type Punto, TRAZOS } from '../hud/trazos'
import type { Paquete } from '../paquete'
import { png } from '../png'

const ROTULO = 'GAME OVER'
/** In the screen's frame of 320 × 240. */
const LETRA = { w: 19, h: 32, paso: 25, y: 56 } as const
const ORILLA = LETRA.y + LETRA.h + 6
/** Height of what the water shows, as part of the sign's. */
const REFLEJO = 0.45

function lineas(): number[][] {
  const x0 = 160 - (ROTULO.length * LETRA.paso - (LETRA.paso - LETRA.w)) / 2
  const letrero = [...ROTULO].flatMap((c, n) =>
    (TRAZOS[c] ?? []).flatMap(trazo =>
      trazo.slice(1).map((b, i) => {
        const [a = b] = trazo.slice(i)
        const en = ([x, y]: Punto) => [x0 + n * LETRA.paso + x * LETRA.w, LETRA.y + y * LETRA.h]
        return [...en(a), ...en(b)].map(Math.round)
      }),
    ),
  )
  const orilla = [-1, 1].flatMap(lado =>
    Array.from({ length: 4 }, (_, i) => [160 + lado * i * 30, ORILLA, 160 + lado * (i * 30 + 24), ORILLA]),
  )
  const abajo = (y = 0) => Math.round(ORILLA + 3 + (LETRA.y + LETRA.h - y) * REFLEJO)
  const reflejo = letrero.map(([ax = 0, ay, bx = 0, by]) => [ax, abajo(ay), bx, abajo(by)])
  return [...letrero, ...orilla, ...reflejo]
}

/** A word, twice as large as it is written. */
function palabra(t: string): Uint8Array {
  const letras = [...t].map(c => {
    const m = TEXTO.get(c)
    if (!m) throw new Error(`no letter ${c}`)
    return m
  })
  const linea = nuevo(
    letras.reduce((w, m) => w + m.w + 1, -1),
    7,
  )
  let x = 0
  for (const m of letras) {
    pegar(linea, { ...m, h: 7 }, x, 0)
    x += m.w + 1
  }
  const [w, h] = [linea.w * 2, linea.h * 2]
  const rgba = new Uint8Array(w * h * 4)
  for (let j = 0; j < h; j++)
    for (let i = 0; i < w; i++) if (en(linea, i >> 1, j >> 1)) rgba.set([190, 190, 190, 255], (j * w + i) * 4)
  return png(w, h, rgba)
}

export function fin(p: Paquete): void {
  p.json('hud/gameover.json', { lineas: lineas() })
  p.escribir('hud/go_continue.png', palabra('CONTINUE'))
  p.escribir('hud/go_exit.png', palabra('EXIT'))
}
