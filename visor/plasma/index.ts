// Electric arcs for encounters and characters.
export { ArcoPlasma, type OpcionesArco } from './arco'
export { MODO_PLASMA, type OpcionesPlasma, Plasma } from './plasma'
export { PlasmaL } from './plasma_l'
