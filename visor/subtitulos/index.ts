// What is being said: the line of the moment, in the player's language and the voice's own time, and its picture where
// only a font of the pack can write it. Where it stands, how large and in which colour is up to each screen.

export { alPie } from './al_pie'
export { Lienzos, lienzoSub } from './lienzos'
export { conTexto, lineaEn, subsTexto } from './lineas'
export { Subtitulo } from './subtitulo'
