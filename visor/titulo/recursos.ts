// The title's pictures and letters, loaded once a page for every title.
import { leerArchivo, traerArchivo } from '../comun/archivo'
import { cargarImg } from '../comun/imagen'
import { mapaDe, nombreSeguro, type Registro, registro, rutaSegura } from '../comun/leer'
import { type DibujoArte, leerArte } from './arte'
import { type Textura, texDeImagen } from './cuadro'
import type { Recursos } from './tipos'

const CARPETA = 'titulo/'

export interface RecursosTitulo extends Recursos {
  arte: DibujoArte
}

async function imagen(ruta: string): Promise<Textura | null> {
  const img = await cargarImg(`assets/${ruta}`)
  return img && texDeImagen(img)
}

async function cargar(): Promise<RecursosTitulo> {
  const datos = registro(await traerArchivo(`${CARPETA}titulo.json`))
  const info = mapaDe(datos.texturas, (v, nombre) => {
    const png = rutaSegura(registro(v).png)
    return png && nombreSeguro(nombre) ? { png } : null
  })
  const tex = new Map<string, Textura>()
  const [f8, f5] = await Promise.all([
    imagen('hud/fuente.png'),
    imagen('hud/num.png'),
    ...[...info].map(async ([nombre, { png }]) => {
      const t = await imagen(CARPETA + png)
      if (t) tex.set(nombre, t)
    }),
  ])
  return { tex, info, f8: f8 ?? null, f5: f5 ?? null, arte: leerArte(datos.arte) }
}

let pedidos: Promise<RecursosTitulo> | null = null

/** Throws when the catalogue can't be had; the next call tries again. */
export function recursosTitulo(): Promise<RecursosTitulo> {
  if (!pedidos) {
    const este = cargar()
    pedidos = este
    este.catch(() => {
      if (pedidos === este) pedidos = null
    })
  }
  return pedidos
}

/** What the pack has beyond the game: screens and their data, by key. None when there is no such file. */
export const leerExtras = async (): Promise<Registro> => registro(await leerArchivo('extras/extras.json'))
