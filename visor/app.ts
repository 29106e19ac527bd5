// Starts the player page. The first three imports keep their order: errors are caught from the first line,
// input is remapped before anybody reads it, textures are filtered as chosen from the first one.
import './debug'
import './controles'
import './texturas_pixel'

import { iniciarBucle } from './app/bucle'
import { R } from './app/escena_base'
import { conectarMenu, llenarSelector } from './app/menu_lateral'
import { cargarEscenario } from './app/nivel/cargador'
import { leerIndice } from './app/nivel/indice'
import { interruptores } from './comun/preferencias'
import './app/enlaces/agua'
import './app/enlaces/velmira'
import './app/nivel/llegada'
import './app/nivel/precarga'
import './controles_ui'
import { conectarAguaVR } from './app/casco/agua'
import { conectarRadar } from './app/casco/radar'
import { conectarCasco } from './app/casco/sesion'
import { conectarConsejos } from './app/consejos'
import { conectarExtras } from './app/enlaces/actores_extra'
import { conectarActoresGuion } from './app/enlaces/actores_guion'
import { conectarAjustesCasco } from './app/enlaces/ajustes_casco'
import { conectarApoyo } from './app/enlaces/apoyo'
import { conectarArmaVista } from './app/enlaces/arma_vista'
import { conectarArmas } from './app/enlaces/armas'
import { conectarAtraccion } from './app/enlaces/atraccion'
import { conectarCamara } from './app/enlaces/camara_juego'
import { conectarCamaraLibre } from './app/enlaces/camara_libre'
import { conectarCasos } from './app/enlaces/casos'
import { conectarCendral } from './app/enlaces/cendral'
import { conectarCuerpo } from './app/enlaces/cuerpo'
import { conectarDemo } from './app/enlaces/demo'
import { conectarDesarrollo } from './app/enlaces/desarrollo'
import { conectarDinamicos } from './app/enlaces/dinamicos'
import { conectarGaleria } from './app/enlaces/galeria'
import { conectarGrabador } from './app/enlaces/grabador'
import { conectarGuion, guion } from './app/enlaces/guion_vivo'
import { conectarHud } from './app/enlaces/hud'
import { conectarIdioma } from './app/enlaces/idioma'
import { conectarImagen } from './app/enlaces/imagen'
import { conectarInventario } from './app/enlaces/inventario'
import { conectarJefes } from './app/enlaces/jefes'
import { conectarLuz } from './app/enlaces/luz'
import { conectarManosVR } from './app/enlaces/manos_vr'
import { conectarMiras } from './app/enlaces/miras'
import { abrirDireccion, conectarModos } from './app/enlaces/modos'
import { conectarOpciones } from './app/enlaces/opciones'
import { conectarPadDemo } from './app/enlaces/paddemo'
import { conectarPaneles } from './app/enlaces/paneles'
import { conectarPartida } from './app/enlaces/partida'
import { conectarPersonajes } from './app/enlaces/personajes'
import { conectarPistas } from './app/enlaces/pistas'
import { conectarRango } from './app/enlaces/rango'
import { conectarSensores } from './app/enlaces/sensores'
import { conectarSonido } from './app/enlaces/sonido'
import { conectarTitulo, mostrarTitulo } from './app/enlaces/titulo'
import { conectarTorres } from './app/enlaces/torres'
import { conectarVessik } from './app/enlaces/vessik'
import { conectarVocast } from './app/enlaces/vocast'
import { conectarZako } from './app/enlaces/zako'
import { estadoPagina } from './app/estado_pagina'
import { conectarHornos } from './app/hornos'
import { conectarDisparo } from './app/jugador/disparo'
import { conectarOrvekGuion } from './app/jugador/guion'
import { conectarJugador } from './app/jugador/pagina'
import { conectarMuerte } from './app/muerte'
import { conectarTexturas } from './app/nivel/dibujo_rapido'
import { conectarPantalla } from './app/pantalla'
import { registrarEnPagina } from './app/registro_pagina'
import { ajustarTamaño, RES } from './app/resolucion'
import { iniciar as iniciarDebug } from './debug'
import { sonido } from './sonido'

document.getElementById('juego-lienzo')?.append(R.domElement)
ajustarTamaño()
// The event comes only when the window changes, hence the call by hand above for the size at the
// start.
addEventListener('resize', ajustarTamaño)

iniciarDebug({ renderer: R, estado: estadoPagina })
// Functions instead of values: each reads its imported binding when it is called, so it also sees
// what the module assigns to that name later.
registrarEnPagina('audio', () => sonido)
registrarEnPagina('resolucion', () => RES)
registrarEnPagina('guion', () => guion)

// The calls from here on run one after the other, in this order, before the page gets to do
// anything else. One that throws ends the module there: nothing below it is connected and the loop
// doesn't start.
conectarSonido()
conectarGuion()
conectarOrvekGuion()
conectarJugador()
conectarCuerpo()
conectarCamara()
conectarHornos()
conectarDinamicos()
conectarExtras()
conectarActoresGuion()
conectarTorres()
conectarZako()
conectarDisparo()
conectarArmas()
conectarPartida()
conectarMuerte()
conectarRango()
conectarSensores()
conectarPantalla()
conectarHud()
conectarInventario()
conectarArmaVista()
conectarMiras()
// Nobody waits for its promise. Whatever it does after its first wait comes when the rest of this
// list has run and the loop has been started, so the lines below can't count on it.
void conectarCasco()
conectarRadar()
conectarAguaVR()
conectarAjustesCasco()
conectarManosVR()
conectarConsejos()
conectarPistas()
conectarTexturas()
conectarImagen()
conectarLuz()
conectarDemo()
conectarPadDemo()
conectarGrabador()
conectarJefes()
conectarPersonajes()
conectarApoyo()
conectarVocast()
conectarIdioma()
conectarOpciones()
conectarCamaraLibre()
conectarGaleria()
conectarDesarrollo()
// Comes before `abrirDireccion`, of the same module, is called further down.
conectarModos()
conectarVessik()
conectarCendral()
conectarCasos()
// It offers what the others have brought.
conectarTitulo()
conectarAtraccion()
conectarPaneles()
conectarMenu()
// Last of the list, so that the loop starts with everything above connected, save what still hangs
// on a promise.
iniciarBucle()

// A stage in the address is played by itself.
const pedido = interruptores.get('esc')
// Three ways to begin, of which one is taken. With a stage in `esc` the address isn't opened as a
// mode and no title is shown; without one `abrirDireccion` is tried, and the title comes only if
// that returns false. An empty `esc` counts as none.
if (!pedido && !abrirDireccion()) void mostrarTitulo()
// The index is read whichever way was taken, and the title doesn't wait for it. The callback runs
// after this module has ended at the earliest, so the menu is connected before its selector is
// filled.
void leerIndice().then(indice => {
  llenarSelector(indice.escenarios.filter(e => e.jugable))
  // Waits for the index, too: a stage from the address is loaded only once the selector has been
  // filled, and not at all when reading the index fails. The name isn't compared with the filtered
  // list, so a stage that isn't `jugable` is missing from the selector but is still passed on from
  // here.
  if (pedido) void cargarEscenario(pedido)
})
