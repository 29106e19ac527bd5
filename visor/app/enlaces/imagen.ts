// How the picture looks: screen filter, brightness, contrast and colour, round or flat shapes. Each has its row in
// the side menu, and follows the title's options.

import { AJUSTES, type Ajuste, ajustes, esAjuste } from '../../ajustes_imagen'
import { antiparrasVR } from '../../antiparras_vr'
import { blurGuion } from '../../blur_guion'
import { alCambiarOpcion, anunciarOpcion } from '../../comun/opciones'
import { FILTROS_EN, type Filtro, FiltroPantalla, NOMBRES_FILTRO } from '../../filtro_pantalla'
import { decir, type Frase } from '../../idioma'
import { normalesSuaves } from '../../normales_suaves'
import { REND, refrescarNormalesUnidas } from '../../rendimiento'
import { aviso } from '../avisos'
import { MARCO } from '../dibujo'
import { enVR, R, TACTIL } from '../escena_base'
import { E } from '../estado'
import { OPCIONES, rotularMenu } from '../menu_lateral'
import { alCambiarLuz } from '../nivel/materiales'
import { alLiberar, PREPARACION } from '../nivel/modelos'
import { registrarEnPagina } from '../registro_pagina'

export const filtro = new FiltroPantalla(R, { tactil: TACTIL })

MARCO.empezar = () => {
  // Scenes aren't seen through what the player wears.
  antiparrasVR(R, E.enDemo ? null : (E.inventario?.filtro ?? null))
  filtro.empezar()
}
MARCO.terminar = () => filtro.terminar()

if (REND.activo) normalesSuaves.alEscribir = refrescarNormalesUnidas
PREPARACION.suavizar = raiz => normalesSuaves.registrar(raiz)
alLiberar.push(raiz => normalesSuaves.olvidar(raiz))
if (E.luzOriginal) normalesSuaves.dormir()
// Whoever has seen the modern light once may come back to it at any time.
alCambiarLuz.push(() => {
  if (!E.luzOriginal) normalesSuaves.despertar()
})

registrarEnPagina('imagen', () => ({ filtro, blurGuion, ajustes, normalesSuaves }))

const ROTULOS: Record<Ajuste, Frase> = {
  brillo: { en: 'Brightness', es: 'Brillo' },
  contraste: { en: 'Contrast', es: 'Contraste' },
  color: { en: 'Colour', es: 'Color' },
}
export const rotuloAjuste = (k: Ajuste) => `${decir(ROTULOS[k])}: ${ajustes.nombre(k).toLowerCase()}`

/** One step of a setting, told to the player. `vuelta`: after the last one comes the first. */
export function cambiarAjuste(k: Ajuste, dir = 1, vuelta = false): void {
  ajustes.mover(k, dir, vuelta)
  anunciarOpcion(k, ajustes.paso(k))
  aviso(rotuloAjuste(k))
}

const POLIGONOS = {
  suaves: { en: 'Polygons: smooth', es: 'Polígonos: suaves' },
  originales: { en: 'Polygons: original', es: 'Polígonos: originales' },
}
const poligonos = () => decir(normalesSuaves.suaves ? POLIGONOS.suaves : POLIGONOS.originales)
const rotuloFiltro = (m: Filtro) =>
  decir({ en: `Filter: ${FILTROS_EN[m]}`, es: `Filtro: ${NOMBRES_FILTRO[m]}` })
const SIN_CASCO = { en: ' (not used in the headset)', es: ' (en el casco no se usa)' }

/** Once, before the menu takes its rows. */
export function conectarImagen(): void {
  OPCIONES.push(
    {
      id: 'opt-filtro',
      rotulo: () => rotuloFiltro(filtro.modo),
      alPulsar: () => filtro.siguiente(),
    },
    ...AJUSTES.map(k => ({
      id: `opt-${k}`,
      rotulo: () => rotuloAjuste(k),
      alPulsar: () => cambiarAjuste(k, 1, true),
    })),
    {
      id: 'opt-poligonos',
      rotulo: poligonos,
      alPulsar: () => anunciarOpcion('poligonos', !normalesSuaves.suaves),
    },
  )
  filtro.alCambiar(m => {
    anunciarOpcion('filtro', m)
    aviso(rotuloFiltro(m) + (enVR() && m !== 'ninguno' ? decir(SIN_CASCO) : ''))
  })
  alCambiarOpcion((clave, valor) => {
    if (clave === 'filtro' && typeof valor === 'string') filtro.poner(valor || 'ninguno')
    else if (clave === 'poligonos' && typeof valor === 'boolean') normalesSuaves.poner(valor)
    else if (esAjuste(clave) && typeof valor === 'number') ajustes.poner(clave, valor)
    else return
    antiparrasVR(R, E.inventario?.filtro ?? null)
    rotularMenu()
  })
}
