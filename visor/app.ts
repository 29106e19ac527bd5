// Starts the player page. The first three imports keep their order: errors are caught from the first line,
// input is remapped before anybody reads it, textures are filtered as chosen from the first one.
import './debug'
import './controles'
import './texturas_pixel'

import { iniciarBucle } from './app/bucle'
import { R } from './app/escena_base'
import { E } from './app/estado'
import { conectarMenu, llenarSelector } from './app/menu_lateral'
import { cargarEscenario } from './app/nivel/cargador'
import { leerIndice } from './app/nivel/indice'
import { interruptores } from './comun/preferencias'
import './app/nivel/componentes'
import './controles_ui'
import { conectarCamara } from './app/camara_nivel'
import { conectarCasco } from './app/casco/sesion'
import { conectarConsejos } from './app/consejos'
import { conectarCuerpo } from './app/cuerpo_visor'
import { conectarDinamicos } from './app/dinamicos_nivel'
import { conectarDisparo } from './app/disparo'
import { estadoPagina } from './app/estado_pagina'
import { conectarGuion, guion } from './app/guion_visor'
import { conectarHornos } from './app/hornos'
import { conectarJugador } from './app/jugador/pagina'
import { conectarMuerte } from './app/muerte'
import { conectarTexturas } from './app/nivel/dibujo_rapido'
import { conectarOrvekGuion } from './app/orvek_guion'
import { conectarPantalla } from './app/pantalla'
import { registrarEnPagina } from './app/registro_pagina'
import { ajustarTamaño } from './app/resolucion'
import { conectarSonido } from './app/sonido_juego'
import { conectarPeligro } from './app/zonas_peligro'
import { iniciar as iniciarDebug } from './debug'
import { sonido } from './sonido'

document.getElementById('juego-lienzo')?.append(R.domElement)
ajustarTamaño()
addEventListener('resize', ajustarTamaño)

iniciarDebug({ renderer: R, estado: estadoPagina })
registrarEnPagina('audio', () => sonido)
registrarEnPagina('guion', () => guion)

conectarSonido()
conectarGuion()
conectarOrvekGuion()
conectarJugador()
conectarCuerpo()
conectarCamara()
conectarHornos()
conectarDinamicos()
conectarDisparo()
conectarMuerte()
conectarPeligro()
conectarPantalla()
void conectarCasco()
conectarConsejos()
conectarTexturas()
conectarMenu()
iniciarBucle()

void leerIndice().then(indice => {
  llenarSelector(indice.escenarios)
  const pedido = interruptores.get('esc')
  void cargarEscenario(pedido || (indice.escenarios.find(e => e.jugable)?.id ?? 'salina'))
  E.modo = 'escenarios'
})
