// The player's wish to have everything open that else opens by progress.
import { anunciarOpcion } from '../comun/opciones'
import { guardar, leer } from '../comun/preferencias'

export const CLAVE_DESBLOQUEO = 'hw_todo_desbloqueado'
/** All weapons and items: switched on with it, off by itself. */
const CLAVE_TODO = 'hw_todo'

export const todoDesbloqueado = (): boolean => leer(CLAVE_DESBLOQUEO) === '1'

export function ponerTodoDesbloqueado(si: boolean, { avisar = true } = {}): boolean {
  guardar(CLAVE_DESBLOQUEO, si ? '1' : '0')
  if (si) guardar(CLAVE_TODO, '1')
  if (avisar) anunciarOpcion('desbloqueado', si)
  return si
}
