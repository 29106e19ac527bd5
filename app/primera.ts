// The first screen: takes the player's data pack and goes on to the game.
import './primera.css'
import {
  alAvisar,
  avisarCambio,
  casa,
  esCodigo,
  hayPaquete,
  iniciarServicio,
  PanelPaquete,
  puedeGuardar,
  textoFallo,
} from '../paquete'

const RAIZ = new URL('../', location.href)
const servicio = iniciarServicio(RAIZ)
const enTelefono = casa() === 'telefono'

const avisar = async () => {
  const sw = await servicio
  if (sw) avisarCambio(sw)
}

const panel = new PanelPaquete({
  ...(enTelefono && { elegir: () => window.QVRApp?.elegirArchivo?.() }),
  alSoltarViejo: () => void avisar(),
  async alTerminar() {
    await avisar()
    location.href = new URL('visor/index.html', RAIZ).href
    await new Promise(() => {})
  },
})
document.getElementById('paquete')?.append(panel.raiz)

const error = new URLSearchParams(location.search).get('error')
if (esCodigo(error)) panel.decir(textoFallo(error), true)

if (!enTelefono && !(await puedeGuardar())) {
  panel.elegir.disabled = true
  panel.decir(textoFallo('lugar'), true)
}
const seguir = document.getElementById('seguir')
const mostrarSeguir = async () => {
  if (seguir) seguir.hidden = !(await hayPaquete(RAIZ))
}
// Another tab may bring a pack while this one waits.
if ('serviceWorker' in navigator) alAvisar(() => void mostrarSeguir())
await mostrarSeguir()
