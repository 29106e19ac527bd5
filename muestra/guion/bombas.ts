// The pump house. The way on opens when the pumps stand still; their switch lies behind a floor under current.
// The current can be cut upstairs, but not for long.
import { ASCENSOR } from '../../visor/guion_vivo'
import { BOMBAS, PASO } from '../escenarios/bombas'
import { LLEGADAS } from '../escenarios/llegadas'
import { RUMBO } from '../mundo/escenario'
import { SONIDO } from '../sonido'
import { type Historia, type Libreto, no, y } from './libreto'

/** Seconds for which the current stays off, and how long before its return the horn warns. */
const SIN_CORRIENTE = 60
const AVISO = 8

export const bombas: Historia = l => {
  const { zonas } = BOMBAS
  l.apertura(() => l.cine(4))
  corriente(l)
  ascensor(l)

  // Between the store and the switch.
  l.reptar(zonas.rejaSur, BOMBAS.rejas, [PASO.x, 0, PASO.sur], RUMBO.norte)
  l.reptar(zonas.rejaNorte, BOMBAS.rejas, [PASO.x, 0, PASO.norte], RUMBO.sur)

  // The gas room: a mask helps, hurry helps more.
  l.alEntrar(zonas.gas, () => l.mensaje(BOMBAS.gas, 'AHOGA'))
  l.alSalir(zonas.gas, () => l.mensaje(BOMBAS.gas, 'DEJA_RESPIRAR'))

  l.alEntrar(zonas.secreto, () => l.unaVez(() => l.sonar(126)))

  l.alAlertar({
    alerta: () => l.mensaje(BOMBAS.baliza, 'ABRE'),
    calma: () => l.mensaje(BOMBAS.baliza, 'CIERRA'),
  })

  // The first act ends behind the red door. Until the glasshouse stands, Orvek finds himself outside again.
  l.alEntrar(zonas.norte, () => {
    l.cine(6)
    l.oscurecer(2.5)
    l.esperar(3, () => l.ir('salina', LLEGADAS.salinaPorton))
  })

  // Radio: who answers here, and whom the stopped pumps make call, will be told here.
}

/** The floor, its switch, the pumps and the door that waits for them. */
function corriente(l: Libreto): void {
  const { guardias, motores, persiana, puertas, zonas } = BOMBAS
  const paradas = l.bandera()
  const hayCorriente = l.bandera()
  const encima = l.bandera()
  const late = l.bandera()
  const afuera = l.bandera()
  for (const b of [encima, late, afuera]) l.poner(b, 0)
  l.poner(hayCorriente, no(paradas))

  // A shock in every second in which somebody stands there.
  const latido = l.escena(yo =>
    l.si(
      y(hayCorriente, encima),
      () => {
        l.poner(late, 1)
        l.mensaje(BOMBAS.descarga, 'ON2')
        l.esperar(1, () => l.correr(yo))
      },
      () => l.poner(late, 0),
    ),
  )
  l.alEntrar(zonas.piso, () => {
    l.poner(encima, 1)
    l.si(no(late), () => l.correr(latido))
  })
  l.alSalir(zonas.piso, () => l.poner(encima, 0))

  const apagar = l.escena(() => {
    l.poner(hayCorriente, 0)
    l.mensaje(BOMBAS.piso, 'OFF2')
    l.mensaje(BOMBAS.chispas, 'PARA')
    l.mensaje(persiana, 'ABRE')
  })
  const encender = l.escena(() => {
    l.poner(hayCorriente, 1)
    l.mensaje(BOMBAS.piso, 'ON2')
    l.mensaje(BOMBAS.chispas, 'EMPIEZA')
    l.mensaje(persiana, 'CIERRA')
    l.si(no(late), () => l.correr(latido))
  })
  const callar = l.escena(() => {
    l.correr(apagar)
    for (const m of motores) l.mensaje(m, 'TIEMBLA', 0, 1)
    l.abrir(puertas.norte)
  })

  // As the player left it.
  l.esperar(0.1, () =>
    l.si(
      paradas,
      () => l.correr(callar),
      () => l.mensaje(BOMBAS.chispas, 'EMPIEZA'),
    ),
  )

  // Upstairs, behind the glass. The lamps below go out, and the man from the store comes to see why.
  l.alPulsar(
    zonas.llave,
    () =>
      l.si(hayCorriente, () => {
        l.sonar(SONIDO.valvula)
        l.correr(apagar)
        l.esperar(8, () => l.ronda(guardias.deposito, BOMBAS.aLaLlave))
        for (const s of [0, 2, 4])
          l.esperar(SIN_CORRIENTE - AVISO + s, () => l.si(no(paradas), () => l.sonar(SONIDO.bocina)))
        l.esperar(SIN_CORRIENTE, () => l.si(no(paradas), () => l.correr(encender)))
      }),
    RUMBO.norte,
  )

  // Behind the shutter. The silence gives him away, but not at once.
  l.alPulsar(
    zonas.parar,
    () =>
      l.si(no(paradas), () => {
        l.poner(paradas, 1)
        l.sonar(SONIDO.valvula)
        l.temblor(0.5)
        l.correr(callar)
        l.esperar(35, () => l.si(no(afuera), () => l.sonar(SONIDO.bocina)))
        l.esperar(50, () => l.si(no(afuera), () => l.alarma()))
      }),
    RUMBO.este,
  )
  l.alEntrar(zonas.norte, () => l.poner(afuera, 1))
}

/** It comes to whoever waits for it, and leaves with whoever stays on it. */
function ascensor(l: Libreto): void {
  const nombre = BOMBAS.ascensor
  const arriba = l.bandera()
  const encima = l.bandera()
  l.poner(arriba, 1)
  l.poner(encima, 0)
  l.alMoverse(nombre, ASCENSOR.arriba, () => l.poner(arriba, 1))
  l.alMoverse(nombre, ASCENSOR.abajo, () => l.poner(arriba, 0))
  l.alEntrar(
    l.lugar('LLAMA_ARRIBA', [
      [7.4, 8.8],
      [-0.2, 2],
      [-1.1, 1.1],
    ]),
    () => l.subir(nombre),
  )
  l.alEntrar(
    l.lugar('LLAMA_ABAJO', [
      [7.4, 8.4],
      [-3.8, -1.6],
      [-1.1, 1.1],
    ]),
    () => l.bajar(nombre),
  )
  l.alEntrar(BOMBAS.zonas.ascensor, () => {
    l.poner(encima, 1)
    l.esperar(1, () =>
      l.si(encima, () =>
        l.si(
          arriba,
          () => l.bajar(nombre),
          () => l.subir(nombre),
        ),
      ),
    )
  })
  l.alSalir(BOMBAS.zonas.ascensor, () => l.poner(encima, 0))
}
