// Figures that wear the optical camouflage from the start: actors of type VELMIRA.
import { Mesh } from 'three'
import { estadisticasVelmira, materialVelmira, soltarVelmira, TINTE } from '../../velmira'
import { estatico, FILAS } from '../nivel/actores'
import { CAPA_SOMBRA } from '../nivel/materiales'
import { ponerComponente } from '../orden'
import { registrarEnPagina } from '../registro_pagina'

registrarEnPagina('velmira', estadisticasVelmira)
ponerComponente('imagen', { soltar: soltarVelmira })

FILAS.push({
  tipos: ['VELMIRA'],
  async crear(a) {
    const o = await estatico(a)
    if (!o) return false
    o.userData.velmiraRaiz = true
    o.traverse(m => {
      // What draws several parts at once follows them by itself.
      if (!(m instanceof Mesh) || m.userData.unidaPersonaje) return
      m.material = materialVelmira(TINTE.vessik)
      m.layers.disable(CAPA_SOMBRA)
    })
  },
})
