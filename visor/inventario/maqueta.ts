// An inventory without a page, for tests.
import { Group, Vector3 } from 'three'
import { Inventario } from './inventario'
import type { EntradaItem, OpcionesInventario } from './tipos'

export function inventarioPrueba(o: OpcionesInventario = {}) {
  /** Sounds since the last look. */
  const sonidos: number[] = []
  const inv = new Inventario({
    contenedor: null,
    teclado: false,
    mando: false,
    se: id => sonidos.push(id),
    ...o,
  })
  inv.conectarJuego({ vida: 1, alturaPiso: () => 0, ctx: { mundo: new Group() } })
  /** So many ticks with these buttons held. */
  const ticks = (n: number, bits = 0) => {
    inv.padExterno = bits
    for (let i = 0; i < n; i++) inv.tick()
  }
  return { inv, sonidos, ticks }
}

/** A thing at a place, metres; `opts`: kind, id, count, height. */
export function cosa(
  nombre: string,
  opts: Record<string, number> = {},
  p: [number, number, number] = [0, 0, 0],
): EntradaItem {
  const obj = new Group()
  obj.position.copy(new Vector3(...p))
  const listas = Object.fromEntries(Object.entries(opts).map(([k, v]) => [k, [v]]))
  return { obj, nombre, actor: { opts: listas } }
}
