// The player's photos on the page: one live list for his camera and for the album.
import { agregarFoto, leerFotos, recortarFoto } from '../../fotos'
import type { AlmacenFotos } from '../../inventario'

export const fotos = leerFotos()

/** Where the inventory keeps what the camera takes. */
export const almacenFotos: AlmacenFotos = {
  leer: () => fotos,
  recortar: recortarFoto,
  agregar: agregarFoto,
}
