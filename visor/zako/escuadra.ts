// The family of the hired soldiers. They walk their rounds and call to one another; when one finds the player, one
// fires while another goes round, and whoever has the stairs keeps them. Lost, he is searched for in turns: one goes,
// one covers.
import { Vector3 } from 'three'
import { azar, difAbs, MARCA, PENSAR, PIDE, VOZ } from '../juego'
import { Cabo, enPie, FLAG, guardaPuesto } from './cabo'
import { olvidarPlan } from './cerebro'
import { FAMILIAS } from './familias'
import type { Zako } from './soldado'

/** Modes of the mind (`t2`). */
const M = {
  ronda: 0,
  /** Goes to see what that was. */
  indaga: 1,
  cubre: 2,
  descubre: 3,
  pelea: 4,
  /** At his post, rifle ready. */
  puesto: 5,
  busca: 6,
  /** Fallen and called back: waits where nobody is until nobody looks. */
  regresa: 7,
} as const

/** Steps in plain sight until he is sure, and what each metre adds. */
const SEGURO = 4
const POR_METRO = 3
const ENCIMA = 1500
/** At a place, mm. */
const LLEGA = 400
/** Without getting on for so many steps he tries another side, for so many. */
const ATASCO = 40
const RODEO = 16
/** Steps between two looks for a straight way. */
const MIRA = 8
/** A look to both sides. */
const VISTAZO = 90
/** Steps of aim before the first shot. */
const APUNTA = 16
const CULATA = 1000
/** Where a squad fights from: nearer nobody needs to go, mm. */
const A_TIRO = 4500
/** A search goes in bounds of so many steps: whoever doesn't go covers. */
const TRAMO = 100
/** Steps until a fallen one may be back, and how far from the player, m. */
const VUELTA = 300
const APARTADO = 7
/** Out of sight for so long he gets a grenade; m and steps. `dura`: from the shout until it has gone off. */
const GRANADA = { tras: 30, cerca: 3.5, lejos: 9, propios: 4, cada: 600, dura: 150 }
/** Steps of a sweep: then somebody else may fire. */
const BARRIDO = 12
/** It rolls on: he throws this much shorter. */
const CORTO = 0.53

/** In place of the commander's flag while he isn't on his feet. */
const CAIDO = -1

function ir(z: Zako, t2: number, t3 = 0): void {
  z.t2 = t2
  z.a3(t3)
  z.accion = null
  z.avance.recto = false
  olvidarPlan(z)
}

const cabo = (z: Zako): Cabo | null => (z.comandante instanceof Cabo ? z.comandante : null)

function pensar(z: Zako): void {
  const g = z.g!
  const com = cabo(z)
  g.pad.dir = -1
  g.pad.press = 0
  if (z.t2 === M.regresa) {
    regresar(z)
    return
  }
  // In a box that doesn't stir, or with the cloak on, there is nobody.
  const { inventario } = z.J.ctx
  if (z.J.sigilo() || (inventario?.enCaja && !z.J.ov.mov && com?.flag !== FLAG.pelea)) {
    z.vista = 0
    z.alerta = Math.min(z.alerta, 1)
  }
  obedecer(z, com)
  const sabe = com?.flag === FLAG.pelea || z.t2 === M.descubre || z.t2 === M.pelea
  if (!sabe && z.vista === 2 && z.alerta > duda(z)) ir(z, M.descubre)
  z.humor = z.gameflag === FLAG.calma ? 0 : z.gameflag === FLAG.pelea ? 1 : 2
  g.think.t2 = z.t2 === M.indaga || z.t2 === M.cubre ? PENSAR.ruido : PENSAR.patrulla
  MODOS[z.t2]?.(z, com)
}

/** How long he must see somebody to believe it. A search leaves no doubt. */
const duda = (z: Zako): number =>
  z.gameflag !== FLAG.calma || z.ovDis < ENCIMA ? 2 : SEGURO + (POR_METRO * z.ovDis) / 1000

/** His commander has changed his mind, or sends him. */
function obedecer(z: Zako, com: Cabo | null): void {
  if (!com) return
  if (z.gameflag !== com.flag) {
    const antes = z.gameflag
    z.gameflag = com.flag
    if (antes === CAIDO && com.flag === FLAG.calma) com.indagar(z.g!.o.position)
    if (z.t2 === M.descubre && com.flag !== FLAG.pelea) return
    if (com.flag === FLAG.pelea) ir(z, M.pelea)
    else if (com.flag === FLAG.aviso) ir(z, M.puesto)
    else if (com.flag === FLAG.busca) ir(z, guardaPuesto(z) ? M.puesto : M.busca)
    else {
      if (z.indice === 0 && antes === FLAG.busca) z.g!.pad.sound = VOZ.VUELVAN
      ir(z, M.ronda)
    }
  }
  if (z.t2 !== M.ronda && z.t2 !== M.puesto) return
  if (com.indaga === z) ir(z, M.indaga)
  else if (com.cubre === z) ir(z, M.cubre)
}

// ---------------------------------------------------------------- walking

/** Walks to his target; true when he is there. */
function andar(z: Zako, corre: boolean): boolean {
  const { pad } = z.g!
  const { avance } = z
  pad.mode = corre ? 1 : 0
  if ((z.mgr.frame + z.indice) % MIRA === 0) avance.recto = z.despejado(z.target.pos)
  if ((avance.recto || z.avanzar()) && z.directo(LLEGA)) {
    pad.dir = -1
    return true
  }
  if (avance.rodea > 0) {
    avance.rodea--
    pad.dir = (pad.dir + (z.indice & 1 ? 900 : -900)) & 4095
  } else if (atascado(z)) {
    avance.rodea = RODEO
    olvidarPlan(z)
  }
  return false
}

/** He hasn't got on for a while. */
function atascado({ g, avance }: Zako): boolean {
  const p = g!.o.position
  if (p.distanceToSquared(avance.p) > 0.04) {
    avance.p.copy(p)
    avance.parado = 0
  } else if (++avance.parado > ATASCO) {
    avance.parado = 0
    return true
  }
  return false
}

/** Looks to one side, then to the other; true when done. */
function mirar(z: Zako): boolean {
  const n = z.c3++
  if (n > 10 && n < VISTAZO / 2) z.g!.pad.press |= PIDE.mirarI
  else if (n >= VISTAZO / 2 + 5 && n < VISTAZO) z.g!.pad.press |= PIDE.mirarD
  return n >= VISTAZO
}

// ---------------------------------------------------------------- calm

/** Parts of a round: back to it by the zones, from node to node, and waiting at one. */
const R = { vuelve: 0, anda: 1, espera: 2 } as const

function ronda(z: Zako): void {
  const g = z.g!
  const { J } = z
  if (z.t3 === R.espera) {
    g.pad.press |= g.pad.tmp
    if (--g.pad.time > 0) return
    J.siguienteNodo(g)
    z.a3(R.anda)
    return
  }
  z.objetivoPunto(g.nodos[g.think.nodo].p)
  g.pad.mode = 0
  if (z.t3 === R.vuelve ? andar(z, false) : z.directo(LLEGA)) z.a3(J.comandoNodo(g) ? R.espera : R.anda)
  else if (z.t3 === R.anda && atascado(z)) z.a3(R.vuelve)
}

/** Something was heard, or somebody doesn't answer. */
function indagar(z: Zako, com: Cabo | null): void {
  const g = z.g!
  if (!com) {
    ir(z, M.ronda)
    return
  }
  switch (z.t3) {
    case 0:
      if (z.c3 === 0) {
        z.J.ponerMarca(g, MARCA.ATIENDE)
        g.pad.sound = VOZ.OH
      }
      g.turn = z.hacia(com.ruido)
      if (++z.c3 > 30) {
        g.pad.sound = VOZ.RUIDO
        z.a3(1)
      }
      break
    case 1:
      z.objetivoPunto(com.ruido)
      if (andar(z, false) || com.ruido.distanceTo(g.o.position) < 1.2) z.a3(2)
      break
    default:
      if (z.c3 === 20) z.J.ponerMarca(g, MARCA.DUDA)
      if (!mirar(z)) return
      g.pad.sound = VOZ.NADA
      com.indaga = com.cubre = null
      ir(z, z.gameflag === FLAG.calma ? M.ronda : M.puesto)
  }
}

/** Rifle ready while a comrade looks. */
function cubrir(z: Zako, com: Cabo | null): void {
  const g = z.g!
  const otro = com?.indaga
  if (!com || !otro?.g || com.cubre !== z) {
    ir(z, z.gameflag === FLAG.calma ? M.ronda : M.puesto)
    return
  }
  // He follows at a distance.
  if (z.t3 === 0 && g.o.position.distanceTo(otro.g.o.position) > 5 && z.c3 < 400) {
    z.objetivoPunto(otro.g.o.position)
    andar(z, false)
    return
  }
  z.t3 = 1
  g.pad.press |= PIDE.apuntar
  g.pad.dir = z.hacia(com.ruido)
  if (g.o.position.distanceTo(otro.g.o.position) > 7) z.a3(0)
}

/** "!": the player has this long to be gone, or to silence him. */
function descubrir(z: Zako, com: Cabo | null): void {
  z.g!.turn = z.ovDir
  if (!z.marcaSorpresa(true)) return
  z.alerta = 255
  z.g!.pad.sound = VOZ.QUIEN
  z.gameflag = FLAG.pelea
  com?.alarma(z)
  ir(z, M.pelea, P.elige)
}

// ---------------------------------------------------------------- fight

/** Sub-modes of a fight. */
const P = {
  reacciona: 0,
  elige: 1,
  dispara: 2,
  acerca: 3,
  flanquea: 4,
  golpea: 5,
  cubre: 6,
  granada: 7,
  barre: 8,
} as const

function pelear(z: Zako, com: Cabo | null): void {
  const g = z.g!
  const ve = z.vista > 0
  if (ve) {
    z.alerta = 255
    com?.visto(z.nav())
  }
  if (!com) {
    if (!ve && z.alerta === 0) ir(z, M.ronda)
    else if (z.rafaga()) z.a3(0)
    return
  }
  if (!ve && com.sinVer >= GRANADA.tras && quiereGranada(z, com)) prepararGranada(z, com)
  switch (z.t3) {
    case P.reacciona:
      // One after the other they understand.
      g.turn = z.hacia(com.jugador.pos)
      if (z.c3++ === 0) z.J.ponerMarca(g, MARCA.ATIENDE)
      if (z.c3 > 10 + 9 * Math.max(0, z.indice)) z.a3(P.elige)
      break
    case P.dispara:
      disparar(z, com, ve)
      break
    case P.barre:
      barrer(z, com, ve)
      break
    case P.golpea:
      if (z.culatazo()) z.a3(P.elige)
      break
    case P.cubre:
      g.pad.press |= guardaPuesto(z) ? PIDE.apuntarFijo : PIDE.apuntar
      g.pad.dir = ve ? z.ovDir : z.hacia(com.jugador.pos)
      if (++z.c3 > 20) z.a3(P.elige)
      break
    case P.granada:
      g.pad.press |= PIDE.apuntar
      g.pad.dir = z.hacia(com.jugador.pos)
      if (z.c3++ === 20) g.pad.press |= PIDE.granada
      if (z.c3 > 24 && (z.accion !== 'granada' || z.granadaFin)) z.a3(P.elige)
      break
    case P.flanquea:
      if (andar(z, true) || z.ovDis < 2000) {
        com.acabaFlanco(z)
        g.pad.sound = VOZ.ACA_A_VECES
        z.a3(P.elige)
      } else if (seAparta(com) || (ve && z.ovDis < CULATA)) z.a3(P.elige)
      break
    case P.acerca:
      if (guardaPuesto(z)) z.objetivoPunto(g.inicioPos)
      else z.objetivoPunto(com.jugador.pos)
      if (andar(z, true) || (!guardaPuesto(z) && (seAparta(com) || (ve && z.ovDis < A_TIRO)))) z.a3(P.elige)
      break
    default:
      elegir(z, com, ve)
  }
}

function elegir(z: Zako, com: Cabo, ve: boolean): void {
  const g = z.g!
  const lejosDelPuesto = guardaPuesto(z) && g.o.position.distanceTo(g.inicioPos) > 1
  if (ve && z.ovDis < CULATA && z.parado) z.a3(P.golpea)
  else if (lejosDelPuesto) z.a3(P.acerca)
  else if (ve && !amigoEnMedio(z, com) && com.pedirFuego(z)) z.a3(guardaPuesto(z) ? P.barre : P.dispara)
  else if (guardaPuesto(z) || seAparta(com)) z.a3(P.cubre)
  else if (com.vaPorElFlanco(z)) {
    const n = com.zonaFlanco(z)
    if (n < 0) {
      com.acabaFlanco(z)
      z.a3(ve ? P.cubre : P.acerca)
      return
    }
    z.objetivoZona(n)
    g.pad.sound = VOZ.ACA
    z.a3(P.flanquea)
  } else z.a3(ve ? P.cubre : P.acerca)
}

/** He has just taken cover, or a grenade is on its way: nobody runs there. */
const seAparta = ({ tGranada, sinGranada, sinVer }: Cabo): boolean =>
  tGranada > 0 || (sinGranada === 0 && sinVer > 0 && sinVer <= GRANADA.tras)

/** Takes aim, fires a burst, and leaves the next one to a comrade. */
function disparar(z: Zako, com: Cabo, ve: boolean): void {
  if (!enLaMira(z, com, ve, PIDE.apuntar) || !z.rafaga()) return
  com.soltarFuego(z)
  z.a3(P.cubre)
}

/** Whoever has the stairs kneels, sweeps the way to them, and stays down. */
function barrer(z: Zako, com: Cabo, ve: boolean): void {
  if (!enLaMira(z, com, ve, PIDE.apuntarFijo)) return
  const fin = z.guardiaAgachado(ve ? z.ovDir : z.hacia(com.jugador.pos))
  if (z.c3 === BARRIDO) com.soltarFuego(z)
  if (fin || (z.c3 > BARRIDO && ve && z.ovDis < CULATA)) z.a3(P.elige)
}

/** The rifle is at his shoulder long enough for whoever stands before it to see that. */
function enLaMira(z: Zako, com: Cabo, ve: boolean, como: number): boolean {
  const g = z.g!
  if (z.c3 > 0 || (g.accion === 'apunta' && g.tAcc >= APUNTA)) return true
  g.pad.press |= como
  g.pad.dir = z.ovDir
  if (ve) return false
  com.soltarFuego(z)
  z.a3(P.elige)
  return false
}

/** Nobody fires past a comrade's ear. */
function amigoEnMedio(z: Zako, com: Cabo): boolean {
  const p = z.g!.o.position
  for (const x of com.enPie) {
    if (x === z) continue
    const q = x.g!.o.position
    const d = Math.hypot(q.x - p.x, q.z - p.z)
    if (d * 1000 < z.ovDis && difAbs(z.hacia(q), z.ovDir) < (d < 1.5 ? 340 : 130)) return true
  }
  return false
}

function quiereGranada(z: Zako, com: Cabo): boolean {
  const { pos } = com.jugador
  const d = z.g!.o.position.distanceTo(pos)
  if (z.t3 === P.reacciona || com.sinGranada > 0 || d < GRANADA.cerca || d > GRANADA.lejos) return false
  for (const x of com.enPie) if (x.g!.o.position.distanceTo(pos) < GRANADA.propios) return false
  return z.libre(z.posControl(desde).setY(desde.y + 0.8), hasta.copy(pos).setY(pos.y + 1.6))
}
const desde = new Vector3()
const hasta = new Vector3()

function prepararGranada(z: Zako, com: Cabo): void {
  com.sinGranada = GRANADA.cada
  com.tGranada = GRANADA.dura
  z.objGranada = z.g!.o.position.clone().lerp(com.jugador.pos, CORTO)
  // Whoever is meant hears it, too.
  z.g!.pad.sound = VOZ.GRANADA
  z.a3(P.granada)
}

// ---------------------------------------------------------------- posts and search

/** Everybody to where his round begins; there he kneels or stands, and looks where the round says. */
function guardar(z: Zako): void {
  const g = z.g!
  if (z.t3 === 0) {
    z.objetivoPunto(g.inicioPos)
    if (andar(z, true)) z.a3(1)
    return
  }
  g.pad.press |= guardaPuesto(z) ? PIDE.apuntarFijo : PIDE.apuntar
  const rumbo = g.dirs[(g.nodos[0].cmd >> 8) & 3]
  // Now and then he looks over his shoulder.
  g.pad.dir = ++z.c3 % 150 < 120 ? rumbo : (rumbo + 700) & 4095
}

function buscar(z: Zako, com: Cabo | null): void {
  const g = z.g!
  if (!com) {
    ir(z, M.ronda)
    return
  }
  const va = Math.floor(com.time2 / TRAMO) % 2 === (z.indice & 1)
  if (!va && z.t3 !== 2) {
    g.pad.press |= PIDE.apuntar
    // Away from where the others look.
    g.pad.dir =
      (z.hacia(com.jugador.pos) + (z.indice >> 1) * 1365 + 300 * Math.sign(Math.sin(com.time2 / 40))) & 4095
    return
  }
  if (z.t3 === 0) {
    const n = com.zonaBusqueda(z)
    if (n >= 0) z.objetivoZona(n)
    if (azar(4) === 0) g.pad.sound = VOZ.ACA_A_VECES
    z.a3(1)
  } else if (z.t3 === 1) {
    if (andar(z, false)) z.a3(2)
  } else if (mirar(z)) {
    if (azar(2)) g.pad.sound = VOZ.NADA
    z.a3(0)
  }
}

function regresar(z: Zako): void {
  const { J } = z
  const { inicioPos } = z.g!
  if (++z.c3 < VUELTA || J.ctx.enPantalla(inicioPos)) return
  if (inicioPos.distanceTo(J.ctx.rig.position) < APARTADO) return
  z.mostrar(inicioPos)
  z.gameflag = FLAG.calma
  ir(z, M.ronda)
}

const MODOS: Record<number, ((z: Zako, com: Cabo | null) => void) | undefined> = {
  [M.ronda]: ronda,
  [M.indaga]: indagar,
  [M.cubre]: cubrir,
  [M.descubre]: descubrir,
  [M.pelea]: pelear,
  [M.puesto]: guardar,
  [M.busca]: buscar,
}

FAMILIAS.set('escuadra', {
  comandante: (actor, mgr) => new Cabo(actor, mgr),
  informa: true,
  iniciar(z) {
    z.registrar()
    z.reiniciarCerebro()
  },
  pensar(z) {
    // Whoever is hurt or held has other things on his mind, and wonders when he is up again.
    if (z.oculto || enPie(z)) pensar(z)
    else z.gameflag = CAIDO
  },
  revivir(z) {
    z.reiniciarCerebro()
    ir(z, M.regresa)
  },
})
