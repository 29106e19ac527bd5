// What Orvek tells himself where a newcomer may not know what to try: at the canal, before the old drain, and when he
// is seen for the first time.
import { op } from '../../guion/libreto'
import { escribirDicho } from '../../mundo/dichos'
import type { Aporte, Texto } from '../aporte'
import { SALINA } from './nombres'

/** Numbers of the voices. */
const VOZ = { canal: 9211, boca: 9212, visto: 9213 } as const
const DICE: Record<keyof typeof VOZ, Texto> = {
  canal: {
    en: 'Behind that wall nobody sees me.',
    es: 'Tras ese muro nadie me ve.',
  },
  boca: { en: 'The old drain. Down on my belly.', es: 'El desagüe viejo. Cuerpo a tierra.' },
  visto: {
    en: 'Seen. Round a corner, then wait.',
    es: 'Me vieron. Doblo la esquina y espero.',
  },
}

export const palabras: Aporte = {
  nombre: 'palabras',
  guion(l) {
    const decir = (que: keyof typeof VOZ) => l.unaVez(que, () => l.orden('sound', op('v', VOZ[que])))
    const canal = l.lugar('sal_al_canal', -29, -23.5, -1, 2, 18.6, 23)
    l.alEntrar(canal, () => decir('canal'))
    l.alEntrar(SALINA.zonas.boca, () => decir('boca'))
    l.alAlertar({ alerta: () => decir('visto') })
  },
  archivos: p => {
    for (const que of ['canal', 'boca', 'visto'] as const)
      escribirDicho(p, VOZ[que], [{ quien: 'orvek', t: DICE[que] }])
  },
}
