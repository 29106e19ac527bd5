// A room with several truths: each time it is entered, one of them is drawn.
import { lista, type Registro, registro, texto } from '../comun/leer'

/** One of a room's variants: what is different in it. */
type Variante = Registro

/** By name: an actor whom the room has already is only changed, another one comes; `fuera` takes him away. */
function cambiarActores(sala: unknown, suyos: unknown): unknown[] {
  const actores = lista(sala).map(registro)
  for (const cambio of lista(suyos).map(registro)) {
    const { tipo, nombre, fuera, ...mas } = cambio
    const i = actores.findIndex(a => a.nombre === nombre && (tipo === undefined || a.tipo === tipo))
    const antes = actores[i]
    if (!antes) {
      if (tipo !== undefined && fuera !== true) actores.push({ tipo, nombre, ...mas })
    } else if (fuera === true) actores.splice(i, 1)
    else actores[i] = { ...antes, ...mas, opts: { ...registro(antes.opts), ...registro(mas.opts) } }
  }
  return actores
}

/** `cual` asks for one by its key; else chance decides. */
export function elegirVariante(datos: Registro, cual?: string, azar: () => number = Math.random): Registro {
  const vr = registro(datos.vr)
  const todas: Variante[] = lista(vr.variantes).map(registro)
  const v =
    todas.find(v => cual !== undefined && texto(v.clave) === cual) ?? todas[Math.floor(azar() * todas.length)]
  if (!v) return datos
  const disco = registro(vr.disco)
  return {
    ...datos,
    actores: cambiarActores(datos.actores, v.actores),
    vr: {
      ...vr,
      ...(vr.disco !== undefined && {
        disco: {
          ...disco,
          vars: { ...registro(disco.vars), ...registro(v.vars) },
          trampas: [...lista(disco.trampas), ...lista(v.trampas)],
        },
      }),
    },
  }
}
