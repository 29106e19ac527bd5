// How encounters take part in a stage: their manager wraps the rules and the weapons, so that they are stepped with
// them, found among their targets and reached by their blows. Each is wrapped once and gets all its arguments.
import type { Armas } from '../armas'
import { MODO } from '../juego'
import { esBlanco } from './blanco'
import type { Jefes } from './jefes'

export function engancharJuego(mgr: Jefes): void {
  const { J } = mgr
  const antes = {
    cuadro: J.cuadro,
    activos: J.activos,
    cuadroOrvek: J.cuadroOrvek,
    agarrar: J.agarrar,
    dañar: J.dañar,
    destruir: J.destruir,
  }
  J.cuadro = (...args) => {
    mgr.enCuadro = true
    try {
      antes.cuadro.apply(J, args)
    } finally {
      mgr.enCuadro = false
    }
    mgr.cuadro()
  }
  // Guards don't perceive encounters nor walk around them; weapons and the player's fists find both.
  J.activos = (...args) => {
    const guardias = antes.activos.apply(J, args)
    if (mgr.sinJefes || (mgr.enCuadro && !mgr.enOrvek)) return guardias
    const blancos = mgr.blancos()
    return blancos.length ? [...guardias, ...blancos] : guardias
  }
  J.cuadroOrvek = (...args) => {
    mgr.enOrvek = true
    try {
      return antes.cuadroOrvek.apply(J, args)
    } finally {
      mgr.enOrvek = false
    }
  }
  // Nobody seizes an encounter.
  J.agarrar = (...args) => {
    mgr.sinJefes = true
    try {
      return antes.agarrar.apply(J, args)
    } finally {
      mgr.sinJefes = false
    }
  }
  J.dañar = (...args) => {
    const [g, cuanto, modo = MODO.bala] = args
    if (!esBlanco(g)) return antes.dañar.apply(J, args)
    const j = g.__jefe
    const vessik = mgr.golpeVessik
    j.recibirGolpe?.(cuanto, vessik === 'espada' && j.espadaComoGolpe ? MODO.puño : modo, {
      explosion: mgr.explosionActual,
      aturdidora: mgr.aturdiendo,
      vessik,
    })
  }
  J.destruir = (...args) => {
    mgr.destruir()
    antes.destruir.apply(J, args)
  }
}

const enganchadas = new WeakSet<Armas>()

/** A grenade that bursts has been taken from the list just before: this near it is the one, m. */
const AHI = 1e-6

export function engancharArmas(mgr: Jefes, A: Armas | null | undefined): void {
  if (!A || enganchadas.has(A)) return
  enganchadas.add(A)
  const antes = {
    explosion: A.explosion,
    aturdir: A.aturdir,
    tirarGranada: A.tirarGranada,
    cuadroGranadas: A.cuadroGranadas,
    estallar: A.estallar,
  }
  A.explosion = (...args) => {
    // Whoever is hit may burst himself, in the middle of this one.
    const fuera = mgr.explosionActual
    mgr.explosionActual = args[0].clone()
    try {
      return antes.explosion.apply(A, args)
    } finally {
      mgr.explosionActual = fuera
      mgr.alExplotar(args[0])
    }
  }
  A.aturdir = (...args) => {
    mgr.aturdiendo = true
    try {
      return antes.aturdir.apply(A, args)
    } finally {
      mgr.aturdiendo = false
      mgr.stunSig = true
    }
  }
  A.tirarGranada = (...args) => {
    const r = antes.tirarGranada.apply(A, args)
    const g = A.granadas.at(-1)
    if (r?.lanzada && g) for (const j of [...mgr.lista]) if (j.vivo) j.alLanzarGranada?.(g, A)
    return r
  }
  A.cuadroGranadas = (...args) => {
    for (const j of mgr.lista) if (j.vivo && j.listo) j.antesGranadas?.(A.granadas, A)
    antes.cuadroGranadas.apply(A, args)
  }
  A.estallar = (...args) => {
    const g = A.ultimaGranada
    mgr.flagsBomba = g && g.p.distanceTo(args[1]) < AHI ? (g.m1 ?? 0) : 0
    try {
      antes.estallar.apply(A, args)
    } finally {
      mgr.flagsBomba = 0
    }
  }
}
