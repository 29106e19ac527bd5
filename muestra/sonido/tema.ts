// The five notes that every song is made of: D F E A G.

/** The theme in its slow form: four bars. */
export const TEMA = 'D5:8 F5 E5:16 A5:12 G5:4 _:16'
/** And its answer, from the fifth. */
export const RESPUESTA = 'A4:8 C5 B4:16 E5:12 D5:4 _:16'
/** In an alert: the same notes in one bar. */
export const TEMA_RAPIDO = 'D5:2 F5 E5:4 A5:3 G5:1 _:4'
