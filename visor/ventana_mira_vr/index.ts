// The window through which the headset's player looks with rifle, binoculars and guided missile.
export { type FuenteMira, VentanaMiraVR } from './ventana'
