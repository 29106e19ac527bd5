// What the level script plays over the game besides scenes: recorded pads, small scene actors, videos and credits.
export { type ActorEscena, BOTON } from './boton'
export { DemoCancel } from './demo_cancel'
export { type CamaraActor, camaraEscena, Despertar } from './despertar'
export { EscenaPendiente } from './escena_pendiente'
export { LifeUp } from './life_up'
export { Movie, type OpcionesMovie } from './movie'
export { PadDemo } from './pad_demo'
export { engancharVoces } from './tarjetas'
