// What the radio needs beside its calls, which the stages bring: see `etapa.ts` and each stage's `radio.ts`.
import type { Paquete } from '../paquete'
import { arteRadio } from './arte'
import { FRECUENCIA } from './gente'
import { letrasGrandes } from './letras'

export function radio(p: Paquete): void {
  p.json('vocast/radio.json', { frecuenciaMinima: FRECUENCIA.mirta - (FRECUENCIA.mirta % 100) })
  arteRadio(p)
  p.escribir('hud/fuente.png', letrasGrandes())
}

/** After all who speak. */
export function mapaVoces(p: Paquete): void {
  // Speech has no words: a voice is the same one in every language.
  const voces = p.rutas.flatMap(r => /^vocast\/vox\/(\d+)\.json$/.exec(r)?.[1] ?? [])
  p.json('idiomas/es/vox/mapa.json', Object.fromEntries(voces.map(v => [v, Number(v)])))
}
