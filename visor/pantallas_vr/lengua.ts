// Labels are pictures of words: each language of the pack may have its own.
import { cargarImg } from '../comun/imagen'
import { listo, reemplazo } from '../texturas_idioma'
import type { Imagen } from './tipos'

/**
 * The label `<carpeta><id>.png`, as the player's language has it; null when it can't be had. `familia` tells labels of
 * one name apart.
 */
export async function cargarRotulo(carpeta: string, id: string, familia = 'vr'): Promise<Imagen | null> {
  await listo
  return cargarImg(reemplazo(`${familia}_${id}`)?.url ?? `${carpeta}${id}.png`)
}
