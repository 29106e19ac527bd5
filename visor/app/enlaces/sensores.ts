// Danger zones, the alarms that a script raises: while one is on, every guard knows where the player is.
import type { Actor } from '../../comun/tipos_nivel'
import { elegirDispositivos, H } from '../../guion_vivo'
import { E } from '../estado'
import type { Carga } from '../nivel/cargador'
import { PASOS, ponerComponente } from '../orden'
import type { Sensores } from '../piezas'

interface Zona {
  nombre: number
  actor: Actor
  activa: boolean
}

const zonas: Zona[] = []
const activa = (z: Zona) => z.activa

const quitar = (sobra: (z: Zona) => boolean) => {
  for (let i = zonas.length - 1; i >= 0; i--) if (sobra(zonas[i])) zonas.splice(i, 1)
}

/** The other security devices take their place here when they come. */
const dispositivos: Sensores = {
  lista: zonas,
  agregar: a => a.tipo === 'DANGERZONE' && zonas.push({ nombre: a.nombre, actor: a, activa: false }) > 0,
  quitar: a => quitar(z => z.actor === a),
  mensaje(nombre, msg) {
    if (msg === H.KILL) quitar(z => z.nombre === nombre)
    else if (msg === H.ENTRAR || msg === H.SALIR)
      for (const z of zonas) if (z.nombre === nombre) z.activa = msg === H.ENTRAR
  },
}

ponerComponente('sensores', {
  construir({ nivel }: Carga): void {
    E.sensores = dispositivos
    for (const a of elegirDispositivos(nivel)) dispositivos.agregar(a)
  },
  soltar(): void {
    E.sensores = null
    zonas.length = 0
  },
})

export function conectarPeligro(): void {
  PASOS.reglas.sensores = dt => {
    if (dt === 0 || !E.juego || !zonas.some(activa)) return
    E.juego.alertaExterna(255)
    E.juego.gopointOrvek()
  }
}
