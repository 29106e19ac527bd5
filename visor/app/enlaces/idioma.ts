// The languages of texts and voices, to be changed while playing.
import { alCambiarIdioma, decir, type Frase, idioma, type Papel } from '../../idioma'
import { OPCIONES, rotularMenu } from '../menu_lateral'
import { leerIndice } from '../nivel/indice'

const FILAS: readonly [id: string, papel: Papel, rotulo: Frase][] = [
  ['opt-texto', 'texto', { en: 'Text', es: 'Texto' }],
  ['opt-voz', 'voz', { en: 'Voices', es: 'Voces' }],
]

async function rotularEscenarios(): Promise<void> {
  const { escenarios } = await leerIndice()
  // The index is read before the options are gone through, and one whose value it doesn't list
  // keeps the text it has.
  for (const o of document.querySelectorAll<HTMLOptionElement>('#esc-sel option'))
    o.text = escenarios.find(e => e.id === o.value)?.nombre ?? o.text
}

export function conectarIdioma(): void {
  for (const [id, papel, rotulo] of FILAS)
    OPCIONES.push({
      id,
      // Worked out anew at each call, so the row follows a change of language or voice.
      rotulo: () => `${decir(rotulo)}: ${idioma.nombre(idioma[papel]).toLowerCase()}`,
      alPulsar: () => void idioma.rotar(papel),
    })
  // The menu changes at once; the stage names follow when the index has been read.
  alCambiarIdioma(() => {
    rotularMenu()
    void rotularEscenarios()
  })
  void idioma.iniciar().then(rotularMenu)
}
