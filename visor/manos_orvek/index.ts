// Hands and arms of the player's character for the headset.
export { BASE, type Brazos, LADOS, type Lado, type Mallas, ManosOrvek, type Tramo } from './manos_orvek'
