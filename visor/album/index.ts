// The photo album, a screen inside the title.
export { Pantalla } from './album'
