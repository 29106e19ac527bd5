// What a mission says of the body that the player gets.
import { nombreSeguro, type Registro, rutaSegura } from '../comun/leer'
import { type Frase, leerFrase } from '../idioma'

export interface CuerpoPedido {
  /** Below `assets/`, on the bones of the player's own model. */
  modelo: string
  /** Its own motions, which take the place of those with the same number … */
  anims: string | null
  /** … in the set by which it walks and hides. */
  animsOrvek: string
  /** What menus call it. */
  nombre: Frase | null
}

const ORVEK = 'orvek'

/** Null without a model. */
export function leerCuerpoPedido({ modelo, anims, anims_o, nombre }: Registro): CuerpoPedido | null {
  const ruta = rutaSegura(modelo)
  if (!ruta) return null
  return {
    modelo: ruta,
    anims: nombreSeguro(anims) ?? null,
    animsOrvek: nombreSeguro(anims_o) ?? ORVEK,
    nombre: leerFrase(nombre),
  }
}
