// The results screen after a campaign's end, before the title.
import { PantallaRango } from '../../rango'
import { recursosTitulo } from '../../titulo'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { registrarEnPagina } from '../registro_pagina'

export const rango = new PantallaRango()

export function conectarRango(): void {
  E.rango = rango
  registrarEnPagina('rango', () => rango)
  rango.se = id => ganchos.seEn?.(id)
  // While the session still stands: the way to the title drops it.
  ganchos.rango = async () => {
    const { partida } = E
    if (partida) await rango.mostrar(partida.rango, recursosTitulo())
  }
}
