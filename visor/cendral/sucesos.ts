// What the rooms tell the page, in the order in which it asked to hear it.
import { mensajeDe, registrarError } from '../comun/registro'
import type { Cendral } from './cendral'
import type { Sucesos } from './tipos'

export type Oyentes = { [K in keyof Sucesos]?: ((que: Sucesos[K]) => void)[] }

export function on<K extends keyof Sucesos>(c: Cendral, nombre: K, fn: (que: Sucesos[K]) => void): Cendral {
  const oyentes: ((que: Sucesos[K]) => void)[] = c.ev[nombre] ?? []
  oyentes.push(fn)
  Object.assign(c.ev, { [nombre]: oyentes })
  return c
}

/** A listener that fails stops nobody. */
export function emit<K extends keyof Sucesos>(c: Cendral, nombre: K, que: Sucesos[K]): void {
  for (const fn of c.ev[nombre] ?? [])
    try {
      fn(que)
    } catch (e) {
      registrarError('vr', `${nombre}: ${mensajeDe(e)}`)
    }
}
