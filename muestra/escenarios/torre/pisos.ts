// How the tower is cut into its three maps.
import { type Pisos, piezaDePiso } from '../../mundo/apilar'
import { ALTO, TORRE } from './nombres'

export const PISOS: Pisos = { mapas: TORRE.mapas, alto: ALTO }
export const pieza = piezaDePiso(PISOS)
