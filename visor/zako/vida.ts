// The step of a soldier's life, and its turns: parked, dying, waiting to return, gone.
import type { Vector3 } from 'three'
import { A } from '../juego'
import { olvidarPlan } from './cerebro'
import type { Zako } from './soldado'
import { APARTE, SIN_DIRECCION } from './tipos'

/**
 * First come the reasons to remove him, each of which ends the step, then timers and the damage
 * report, and last exactly one branch for his state: dead, sent away, parked or present.
 */
export function cuadro(z: Zako): void {
  const g = z.g!
  const { familia } = z
  if (g.borrado) {
    z.destruir('kill')
    return
  }
  verTermicas(z)
  // The timer stops at 0, and the marks vanish in the one step that takes it from 1 to 0.
  if (g.marcaT > 0 && --g.marcaT === 0) esconderMarcas(z)
  if (g.tCombo > 0 && --g.tCombo === 0) g.combo = 0
  // Once the commander's flag reaches the family's `quitaMuertos`, a dead soldier goes for good
  // instead of waiting to return.
  if (z.muerto && familia?.quitaMuertos !== undefined && z.comandante?.flag === familia.quitaMuertos) {
    z.destruir('fin')
    return
  }
  // Stands before the branch that calls `alMorir`, because a soldier already marked dead is no
  // longer checked and the fatal blow would go unreported.
  if (!z.muerto && familia?.informa) z.revisarDaño()
  // From where nobody is, the script calls nobody.
  if (z.oculto) g.faseout = false
  if (z.muerto) z.esperarRevivir()
  else if (g.faseout) {
    // Sent away by the script he isn't dead: its word brings him back to where he was.
    if (g.accion === 'muerto') z.alMorir()
    else z.alerta = g.alertLevel = 0
  } else if (z.oculto) {
    // Parked, he has no body to move, but senses and mind go on.
    z.ver()
    z.nivelAlerta()
    z.pensar()
  } else {
    // He moves first, so he looks and thinks from his new place, and `cuerpo` comes after the
    // brain. While he dies, movement and body go on without senses or mind.
    z.mover()
    if (g.accion !== 'muerto' && g.accion !== 'cuelloRoto') {
      z.ver()
      z.nivelAlerta()
      z.pensar()
    }
    z.cuerpo()
  }
}

function esconderMarcas({ g }: Zako): void {
  if (g?.marca) g.marca.visible = false
  if (g?.marcaQ) g.marcaQ.visible = false
}

/** Through thermal goggles a camouflaged soldier looks like anybody else. */
export function verTermicas(z: Zako): void {
  if (!z.ropa) return
  const ve = z.ctx.termicas?.() ?? false
  if (ve === z.termicas) return
  z.termicas = ve
  z.ropa.poner(!ve)
}

export function revisarDaño(z: Zako): void {
  const g = z.g!
  const com = z.comandante
  const { dicho } = z
  if (g.vital < dicho.vital || g.faint < dicho.faint || (g.capturado && !dicho.capturado)) com?.alDaño?.(z)
  // `cayo` lets the death be told, and its procedure run, once a life; `esperarRevivir` clears it.
  if (g.vital <= 0 && !z.cayo) {
    z.cayo = true
    com?.alMatar?.(z)
    com?.correr(z.procMuerte, 'muerte')
  }
  recordar(z)
}

export function recordar({ g, dicho }: Zako): void {
  dicho.vital = g!.vital
  dicho.faint = g!.faint
  dicho.capturado = g!.capturado
}

export function ocultar(z: Zako): void {
  const g = z.g!
  z.oculto = true
  z.accion = null
  g.o.visible = false
  g.inactivo = true
  g.o.position.set(APARTE, APARTE, APARTE)
  olvidarPlan(z)
}

const DE_PIE: ReadonlySet<string> = new Set(['quieto', 'camina', 'apunta'])

export function mostrar(z: Zako, p?: Vector3): void {
  const g = z.g!
  z.oculto = z.muerto = false
  g.inactivo = g.faseout = g.borrado = false
  g.o.visible = true
  if (p) g.o.position.copy(p)
  if (!DE_PIE.has(g.accion)) ponerDePie(z)
  // 4096 is full size; an `escala` of 2048 would show him at half.
  g.o.scale.setScalar(z.escala / 4096)
  olvidarPlan(z)
  z.nextAddr = SIN_DIRECCION
}

function ponerDePie(z: Zako): void {
  z.J.quitarSuperpuesta(z.g!)
  z.J.cambiar(z.g!, 'quieto', A.PARADO)
}

export function alMorir(z: Zako): void {
  z.muerto = true
  z.muertes++
  // He comes back by his commander's word, not among the guards' reinforcements.
  z.g!.reset = null
  z.ocultar()
  const v = z.comandante?.vigias[z.indice]
  // 1 marks his place as fallen, and `esperarRevivir` waits until it reads 2. The comparison keeps
  // a soldier without a place, or whose place another holds, from touching it.
  if (v?.z === z) v.f4 = 1
}

export function esperarRevivir(z: Zako): void {
  const v = z.comandante?.vigias[z.indice]
  if (v?.z !== z || v.f4 !== 2) return
  const g = z.g!
  g.vital = g.vitalMax = z.vida
  g.faint = g.faintMax = z.desmayo
  g.gritoMuerte = g.capturado = z.cayo = false
  z.alerta = g.alertLevel = 0
  recordar(z)
  ponerDePie(z)
  esconderMarcas(z)
  z.muerto = false
  // Only `muerto` has been cleared so far; he stays parked until `mostrar` runs. A family with its
  // own `revivir` takes over from here, the others reappear where they began.
  if (z.familia?.revivir) z.familia.revivir(z)
  else z.mostrar(g.inicioPos)
  z.mgr.log('revive', { nombre: z.nombre })
}

export function destruir(z: Zako, motivo: string): void {
  const { g, J, mgr } = z
  z.listo = false
  mgr.quitar(z)
  const com = z.comandante
  if (com?.vigias[z.indice]?.z === z) com.soltar(z.indice)
  // Removed before his body was made, he has only his place in the squad to give up.
  if (!g) return
  z.g = null
  g.inactivo = g.borrado = true
  // Whoever is held, or holds a grenade, has to be let go before his body leaves the world.
  if (J.agarrado === g) J.soltar()
  J.soltarGranadaMano(g)
  for (const m of [g.marca, g.marcaQ]) {
    m?.removeFromParent()
    m?.material.dispose()
  }
  g.marca = g.marcaQ = null
  g.an.mx.stopAllAction()
  g.an.mx.uncacheRoot(g.o)
  g.o.removeFromParent()
  const { guardias } = J.ctx
  const i = guardias.indexOf(g)
  if (i >= 0) guardias.splice(i, 1)
  if (motivo) mgr.log('fuera', { nombre: z.nombre, motivo })
}
