// The first screen: takes the player's data pack and goes on to the game.
import './primera.css'
import {
  alAvisar,
  avisarCambio,
  buscarParte,
  casa,
  esCodigo,
  hayPaquete,
  iniciarServicio,
  PanelPaquete,
  puedeGuardar,
  textoFallo,
  traducirPagina,
} from '../paquete'

traducirPagina()
const RAIZ = new URL('../', location.href)
const servicio = iniciarServicio(RAIZ)
const enTelefono = casa() === 'telefono'

const avisar = async () => {
  const sw = await servicio
  if (sw) avisarCambio(sw)
}

const seguir = document.getElementById('seguir')
const mostrarSeguir = async () => {
  const hay = await hayPaquete(RAIZ)
  if (seguir) seguir.hidden = panel.copiando || !hay
}

const panel = new PanelPaquete({
  ...(enTelefono && { elegir: () => window.QVRApp?.elegirArchivo?.() }),
  // Whoever leaves now would cut the copy off.
  alEmpezar() {
    if (seguir) seguir.hidden = true
  },
  alDetener: () => void mostrarSeguir(),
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

if (!enTelefono) {
  if (await puedeGuardar()) {
    const parte = await buscarParte()
    if (parte) panel.mostrarParte(parte)
  } else {
    panel.elegir.disabled = true
    panel.decir(textoFallo('lugar'), true)
  }
}
// Another tab may bring a pack while this one waits.
if ('serviceWorker' in navigator) alAvisar(() => void mostrarSeguir())
await mostrarSeguir()
