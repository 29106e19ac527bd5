// Labels are pictures of words: each language of the pack may have its own.
import { cargarImg } from '../comun/imagen'
import { alCambiarIdioma } from '../idioma'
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

/** Sets of labels that follow the player's language already. */
const siguen = new WeakSet<object>()

/** Puts labels into `img` under their names, and again whenever the player chooses another language. */
export async function cargarRotulos(
  img: Map<string, Imagen | null>,
  carpeta: string,
  ids: Iterable<string>,
  familia?: string,
): Promise<void> {
  const todos = [...ids]
  let turno = 0
  const traer = async () => {
    const mio = ++turno
    await Promise.all(
      todos.map(async id => {
        const rotulo = await cargarRotulo(carpeta, id, familia)
        // Meanwhile he may have chosen again.
        if (mio === turno) img.set(id, rotulo)
      }),
    )
  }
  await traer()
  if (siguen.has(img)) return
  siguen.add(img)
  alCambiarIdioma(() => void traer())
}
