// Another body for the player: a blade in its hand, and a short ray.
export { Arco } from './arco'
export { Estela } from './estela'
export { type CuerpoPedido, leerCuerpoPedido } from './leer'
export { type Ataque, type ContextoVessik, GESTO, Vessik } from './vessik'
