// First module of the player page. It finds out who answers the data pack and only then starts the game. While
// the game runs it is the way to the pack: the offline dialog, and the message when something failed to load.
import {
  alAvisar,
  avisarCambio,
  buscarActivo,
  buscarParte,
  casa,
  cerrojoDe,
  decir,
  type EstadoServicio,
  type Frase,
  iniciarServicio,
  ofertaDelSitio,
  ordenar,
  type Parte,
  preguntarEstado,
  puedeGuardar,
  respondePaquete,
  textoFallo,
  tomarControl,
} from '../../paquete'
import { recuperar } from '../comun/duradero'
import { registrar } from '../comun/registro'
import { trasCarga } from '../comun/tras_carga'
import { mostrarFallo } from './fallo'
import { VentanaPaquete } from './ventana'

/** The five states, and how English calls them. */
const ROTULOS = {
  'NO DISPONIBLE': 'NOT AVAILABLE',
  DESCARGAR: 'DOWNLOAD',
  BAJANDO: 'COPYING',
  'EN PAUSA': 'PAUSED',
  LISTO: 'READY',
} as const
type Rotulo = keyof typeof ROTULOS

const TEXTOS: Record<Exclude<Rotulo, 'NO DISPONIBLE'>, Frase> = {
  DESCARGAR: {
    en: 'Store the data pack on this device, then play offline.',
    es: 'Guarda el paquete de datos en este dispositivo y después juega sin conexión.',
  },
  BAJANDO: { en: 'The pack is being copied.', es: 'El paquete se está copiando.' },
  'EN PAUSA': { en: 'The copy of the pack was interrupted.', es: 'La copia del paquete quedó a medias.' },
  LISTO: {
    en: 'The game and its pack are on this device. You can play offline.',
    es: 'El juego y su paquete están en este dispositivo. Se puede jugar sin conexión.',
  },
}

const NOTA = {
  en:
    'The browser may delete the pack when room is short, and saved games with it. Install the page as an app to ' +
    'protect them. To keep a saved game as a file: Menu, “Load game”, EXPORT.',
  es:
    'El navegador puede borrar el paquete si falta lugar, y con él las partidas guardadas. Instala la página como ' +
    'aplicación para cuidarlos. Para tener una partida en un archivo: Menú, «Cargar partida», EXPORTAR.',
}

const ELEGIR = {
  uno: { en: 'Choose the pack', es: 'Elegir el paquete' },
  otro: { en: 'Choose another pack', es: 'Elegir otro paquete' },
}

const RAIZ = new URL('../', location.href)
const servicio = iniciarServicio(RAIZ)

/** The pack that answers this page's requests, null when the host does; undefined until it is known. */
let sirve: string | null | undefined
let soltar: (() => void) | null = null
let estado: EstadoServicio | null = null
/** Undefined until the service worker has answered. */
let puede: boolean | undefined
let parte: Parte | null = null
/** The browser promised not to delete the pack by itself. */
let protegido = false
let ventana: VentanaPaquete | null = null
/** The pack was changed under this page. */
let cambiado = false

/** While this page plays from a pack, nobody deletes it. */
function retener(id: string): void {
  void navigator.locks.request(cerrojoDe(id), { mode: 'shared' }, () => new Promise<void>(f => (soltar = f)))
}

/** Answers whether there is a pack to play. */
async function preparar(): Promise<boolean> {
  const sw = casa() === 'navegador' && (await buscarActivo()) ? await servicio : null
  if (sw) await tomarControl(sw)
  sirve = (sw && (await preguntarEstado(sw))?.sirve) ?? null
  if (sirve) retener(sirve)
  return respondePaquete(RAIZ)
}

const rotulo = (): Rotulo => {
  if (ventana?.panel.copiando) return 'BAJANDO'
  if (!puede) return 'NO DISPONIBLE'
  if (estado?.paquete) return 'LISTO'
  return parte ? 'EN PAUSA' : 'DESCARGAR'
}

const textoDe = (r: Rotulo): string => {
  if (casa() !== 'navegador')
    return decir({ en: 'The app stores the pack.', es: 'El paquete lo guarda la aplicación.' })
  return r === 'NO DISPONIBLE' ? textoFallo('lugar') : decir(TEXTOS[r])
}

const botonMenu = document.getElementById('opt-offline')

async function actualizar(): Promise<void> {
  const sw = await servicio
  puede = sw !== null && (await puedeGuardar())
  estado = sw && (await preguntarEstado(sw))
  parte = puede ? await buscarParte() : null
  protegido = puede && (await navigator.storage.persisted())
  rotular()
}

function rotular(): void {
  const r = rotulo()
  const sabe = puede !== undefined
  if (botonMenu)
    botonMenu.textContent = decir({
      en: `Play offline${sabe ? `: ${ROTULOS[r].toLowerCase()}` : ''}`,
      es: `Jugar sin señal${sabe ? `: ${r.toLowerCase()}` : ''}`,
    })
  if (ventana) ventana.panel.elegir.textContent = decir(estado?.paquete ? ELEGIR.otro : ELEGIR.uno)
  ventana?.decir(textoDe(r), puede && !protegido ? decir(NOTA) : '', puede === true)
}

function recargar(): void {
  // Not under an open dialog, nor in the middle of a copy that runs here.
  cambiado = !!ventana && (ventana.abierta || ventana.panel.copiando)
  if (!cambiado) location.reload()
}

async function abrir(): Promise<void> {
  ventana ??= new VentanaPaquete({
    alEmpezar: rotular,
    alDetener() {
      void actualizar()
      if (cambiado) recargar()
    },
    async alSoltarViejo() {
      soltar?.()
      const sw = await servicio
      if (sw) avisarCambio(sw)
    },
    async alTerminar() {
      const sw = await servicio
      if (sw) avisarCambio(sw)
      await actualizar()
    },
    alCerrar() {
      if (cambiado) recargar()
    },
  })
  ventana.abrir()
  await actualizar()
  if (parte) ventana.panel.mostrarParte(parte)
  const oferta = puede ? await ofertaDelSitio(RAIZ) : null
  if (oferta) ventana.panel.ofrecer(oferta.url, oferta.bytes)
}

function publicar(): void {
  window.qvrOffline = {
    get rotulo() {
      return rotulo()
    },
    get en() {
      return ROTULOS[rotulo()]
    },
    abrir: () => void abrir(),
    fallo: mostrarFallo,
  }
  addEventListener('qvr:offline', () => void abrir())
  addEventListener('qvr:idioma', rotular)
  if (!botonMenu) return
  rotular()
  botonMenu.hidden = false
  botonMenu.addEventListener('click', () => void abrir())
}

async function empezar(): Promise<void> {
  if ('serviceWorker' in navigator)
    alAvisar(m => {
      if (m.tipo === 'version')
        registrar('sin_senal', `Versión nueva (${m.version}): se usa cuando se cierren todas las pestañas.`)
      else if (sirve !== undefined && m.sirve !== sirve) recargar()
    })
  const [hay] = await Promise.all([preparar(), recuperar()])
  if (!hay) {
    location.replace(new URL('app/index.html', RAIZ))
    return
  }
  publicar()
  await import('../app').catch(e => {
    const frase = {
      en: 'The game could not start. Check the connection, and that there is WebGL.',
      es: 'No se pudo iniciar el juego. Revisa la conexión y si hay WebGL.',
    }
    mostrarFallo(decir(frase), () => location.reload())
    throw e
  })
  // The player waits for his stage, nobody for this.
  await trasCarga()
  await actualizar()
  if (puede) await ordenar()
}

void empezar()
