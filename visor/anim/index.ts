// Animation sets and clips: loads the motions of characters and plays them on their skeletons.
export { type Animador, animador, type OpcionesTocar } from './animador'
export { avanceClip, clip, ORDEN, setOrden } from './clip'
export { type Clip, type ConjuntoAnim, cargarAnims, revisarConjunto } from './conjuntos'
