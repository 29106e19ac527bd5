// Danger zones, the alarms that a script raises: while one is on, every guard knows where the player is.
import { H } from '../guion_vivo'
import { Aparato } from './aparato'

export class ZonaPeligro extends Aparato {
  override activo = false

  override cuadro(): void {
    if (this.activo) this.S.alerta(true)
  }

  override mensaje(msg: number): void {
    if (msg === H.ENTRAR) this.activo = true
    else if (msg === H.SALIR) this.activo = false
  }
}
