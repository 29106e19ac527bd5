// Arms for the hands in the headset, and the grip of a weapon with both of them.
export { BrazosVR, type JuegoBrazos } from './brazos'
export { DosManos } from './dos_manos'
