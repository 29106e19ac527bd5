// The ways between the page's modes: what the title, the side menu and the page's address offer, and where each leads.
import { interruptores } from '../../comun/preferencias'
import { trasCarga } from '../../comun/tras_carga'
import { decir } from '../../idioma'
import { abrirCatalogo, esPersonaje, leerCatalogo, type Modelo, verModelo } from '../catalogo'
import { conectarFicha } from '../catalogo/ficha'
import { conectarLista } from '../catalogo/lista'
import { TACTIL } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { escenarioElegido, OPCIONES } from '../menu_lateral'
import { botonesModo, menuAbierto } from '../modos'
import { construirMuseo } from '../museo'
import { conectarPoner, ponerPersonaje } from '../museo/poner'
import { cargarEscenario } from '../nivel/cargador'
import { leerIndice } from '../nivel/indice'
import { abrirEntrada, alElegir, cambiarModo, ENTRADA_DE, OFRECE } from './titulo'

const hayModelos = async () => (await leerCatalogo()).modelos.length > 0
const hayPersonajes = async () => (await leerCatalogo()).modelos.some(esPersonaje)

/** The stage that was played last, by itself; the side menu's list leads on. */
async function explorar(): Promise<boolean> {
  const { escenarios } = await leerIndice()
  const st = escenarioElegido() ?? escenarios.find(e => e.jugable)?.id
  if (!st) return false
  void cargarEscenario(st)
  return true
}

/** What the page's address can ask for, and the title's entry for it. */
const EN_DIRECCION: typeof ENTRADA_DE = { ...ENTRADA_DE, jugar: 'jugar', vr: 'vr' }

/** Opens what the address asks for. False when it asks for nothing of the kind. */
export function abrirDireccion(): boolean {
  const entrada = EN_DIRECCION[interruptores.get('modo') ?? '']
  if (!entrada) return false
  void abrirEntrada(entrada)
  return true
}

const plegar = () => {
  if (menuAbierto()) ganchos.alternarMenu?.()
}

function alPulsarModo(modo = ''): void {
  const entrada = ENTRADA_DE[modo]
  if (!entrada) return
  plegar()
  // Who explores a stage is there already; who plays a campaign leaves it.
  if (E.modo !== modo || E.partida) void cambiarModo(entrada)
}

/** In a narrower window the menu lies over what was chosen in it, px. */
const ANCHA = 900

function verDeLista(m: Modelo): void {
  const abierto = E.modo === 'catalogo'
  if (!abierto || TACTIL || innerWidth < ANCHA) plegar()
  void verModelo(m)
  if (!abierto) void cambiarModo('objetos')
}

/** Before the title, which asks what there is. */
export function conectarModos(): void {
  alElegir.escenarios = explorar
  alElegir.museo = async () => {
    if (!(await hayPersonajes())) return false
    await construirMuseo()
    return true
  }
  alElegir.objetos = async () => {
    if (!(await hayModelos())) return false
    await abrirCatalogo()
    return true
  }
  OFRECE.museo = hayPersonajes
  OFRECE.objetos = hayModelos

  for (const b of botonesModo()) b.addEventListener('click', () => alPulsarModo(b.dataset.modo))
  document.getElementById('mus-todos')?.addEventListener('change', () => {
    if (E.modo === 'museo') void construirMuseo()
  })
  OPCIONES.push({
    id: 'esc-poner',
    rotulo: () => decir({ en: 'Place a character', es: 'Poner un personaje' }),
    alPulsar() {
      plegar()
      void ponerPersonaje()
    },
  })
  conectarFicha()
  void trasCarga().then(conectarPoner)
  void trasCarga()
    .then(leerCatalogo)
    .then(c => {
      conectarLista(c, verDeLista)
      const mostrar = (id: string, si: boolean) => {
        const e = document.getElementById(id)
        if (e) e.hidden = !si
      }
      mostrar('g-museo', c.modelos.length > 0)
      mostrar('esc-poner', c.modelos.some(esPersonaje))
    })
}
