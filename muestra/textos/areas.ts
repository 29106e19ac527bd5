// Names of places, as saved games and the radio show them.
import type { Texto } from '../escenarios/aporte'

/** By stage. The first one is area 1. */
export const AREAS = {
  salina: { en: 'The salt works', es: 'Las salinas' },
  bombas: { en: 'The pump house', es: 'La casa de bombas' },
  vivero: { en: 'The glasshouse', es: 'El vivero' },
  torre: { en: 'The water tower', es: 'La torre de agua' },
  cima: { en: "The foreman's hall", es: 'La sala del capataz' },
  camino: { en: 'The truck road', es: 'El camino de los camiones' },
  valle: { en: 'The valley', es: 'El valle' },
} satisfies Record<string, Texto>

/** The number by which calls and saved games know a stage's area; 0 for test stages. */
export const numeroArea = (st: string): number => Object.keys(AREAS).indexOf(st) + 1
