// Every 2D screen as a panel in the headset's room, and the rays and buttons that work it.
export type { Pantallas, PantallasFinales } from './conexiones'
export type { CartelMundo } from './conexiones/rotulos'
export type { EntradaMenu, Entradas } from './entradas'
export type { DefinicionMenu } from './menu'
export { escribirRenglones, vecesQueCabe } from './renglones'
export type { Boton, DefinicionPanel, Lado, MapaMandos, Panel, Recorte, Velo } from './tipos'
export { VRPaneles } from './vr_paneles'
