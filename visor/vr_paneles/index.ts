export type { Pantallas, PantallasFinales } from './conexiones'
export type { Boton, DefinicionPanel, Lado, MapaMandos, Panel, Recorte, Velo } from './tipos'
export { VRPaneles } from './vr_paneles'
