// The stage's security devices: what they see and hear of it, and what the player carries against them.
import { IT } from '../../comun/equipo'
import { Sensores } from '../../sensores'
import { cam, mundo } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import type { Carga } from '../nivel/cargador'
import { soltarTintes, teñir } from '../nivel/materiales'
import { cargar } from '../nivel/modelos'
import { techoCerca } from '../nivel/techo'
import { PASOS, ponerComponente } from '../orden'

ponerComponente('sensores', {
  construir({ nivel }: Carga): void {
    // Both are read once here, so these sensors keep this `juego` and `inventario` until the next
    // build, while `cuerpo`, `puerta` and `alProc` look theirs up at each call.
    const { juego, inventario } = E
    const sensores = new Sensores({
      mundo,
      juego,
      nivel,
      inventario,
      camara: cam,
      cuerpo: () => E.cuerpo?.obj ?? null,
      async cargar(ruta) {
        const o = await cargar(ruta)
        // They hang in the stage's light.
        teñir(o)
        return o
      },
      soltar: o => soltarTintes(new Set([o])),
      // Only a missing `E.din`, door or `t` gives null: a `t` of 0 stays 0.
      puerta: (o, d, largo) => E.din?.puertaEn(o, d, largo)?.t ?? null,
      techoCerca,
      // An argument of 0 still goes along as `[0]`; only undefined gives an empty list.
      alProc: (proc, _s, arg) => ganchos.correrProc?.(proc, arg === undefined ? [] : [arg]),
    })
    // Stored before `crear` has finished, so `soltar` can destroy it even while models are
    // loading.
    E.sensores = sensores
    // Nobody waits for their models.
    void sensores.crear()
  },
  soltar(): void {
    E.sensores?.destruir()
    E.sensores = null
  },
})

export function conectarSensores(): void {
  PASOS.reglas.sensores = dt => {
    const { sensores, inventario } = E
    if (!sensores) return
    const item = inventario?.item
    // Set anew before each `update`, so a change of item counts in the same step.
    sensores.termicos = item === IT.THERMG
    sensores.cigarrillos = item === IT.CIGS
    sensores.detectorMinas = item === IT.MINED
    sensores.update(dt)
  }
}
