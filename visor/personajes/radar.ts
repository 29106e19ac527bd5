// The radar shows where characters look, beside the soldiers' cones.
import type { Sistema } from './sistema'

/** Rules objects whose radar shows characters already. */
const enganchados = new WeakSet<object>()

export function engancharRadar(sis: Sistema): void {
  const { J } = sis
  if (enganchados.has(J)) return
  enganchados.add(J)
  const conosRadar = J.conosRadar
  J.conosRadar = () => {
    const lista = conosRadar.call(J)
    if (sis.vivo)
      for (const p of sis.personajes) {
        const c = p.vivo ? p.conoRadar?.() : null
        if (c) lista.push(c)
      }
    return lista
  }
}
