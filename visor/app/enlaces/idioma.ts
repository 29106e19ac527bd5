// The languages of texts and voices, to be changed while playing.
import { alCambiarIdioma, idioma, type Papel } from '../../idioma'
import { OPCIONES, rotularMenu } from '../menu_lateral'

const FILAS: readonly [id: string, papel: Papel, rotulo: string][] = [
  ['opt-texto', 'texto', 'Texto'],
  ['opt-voz', 'voz', 'Voces'],
]

export function conectarIdioma(): void {
  for (const [id, papel, rotulo] of FILAS)
    OPCIONES.push({
      id,
      rotulo: () => `${rotulo}: ${idioma.nombre(idioma[papel]).toLowerCase()}`,
      alPulsar: () => void idioma.rotar(papel),
    })
  alCambiarIdioma(rotularMenu)
  void idioma.iniciar().then(rotularMenu)
}
