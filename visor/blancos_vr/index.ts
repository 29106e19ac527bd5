// Breakable targets and panes of the challenge rooms.
export { Blancos, CUADROS_POR_SEGUNDO } from './blancos'
export type * from './tipos'
