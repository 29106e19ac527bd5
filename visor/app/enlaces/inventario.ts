// What the player carries, on the page: built once, tied to the rules of each stage, drawn over its picture.
import { type Object3D, Vector3 } from 'three'
import { IT } from '../../comun/equipo'
import { GUARDADA } from '../../comun/guardadas'
import { alCambiarOpcion } from '../../comun/opciones'
import { guardar, leerSi } from '../../comun/preferencias'
import { aparato, nombreDe, tactil } from '../../controles'
import { ponerTodoDesbloqueado, todoDesbloqueado } from '../../desbloqueo'
import { conSiNo, decir } from '../../idioma'
import { ASPECTOS, Inventario, PAD } from '../../inventario'
import { aviso, callarAviso, hayAviso } from '../avisos'
import { dificultad } from '../dificultad'
import { cam, enVR, R, TACTIL } from '../escena_base'
import { E, enJuegoReal, miraGrabacion, postura } from '../estado'
import { ganchos } from '../ganchos'
import { puedeAsomar } from '../jugador/direccion'
import { terceraPersona } from '../jugador/vistas'
import { OPCIONES, rotularMenu } from '../menu_lateral'
import { menuGuion, pantalla, puede } from '../modos'
import type { Carga } from '../nivel/cargador'
import { cargar } from '../nivel/modelos'
import { PASOS, ponerComponente } from '../orden'
import { sinDisplay } from '../pantalla'
import { enPausa } from '../pausa'
import { almacenFotos } from './fotos'
import { guion } from './guion_vivo'

const p = new Vector3()
const enPagina = { x: 0, y: 0, visible: false }

/**
 * The bottom of the page that belongs to thumbs, px. What he takes lies at his feet, and so would its name: it is
 * written above that.
 */
function abajo(): number {
  if (!TACTIL) return 40
  return (innerHeight > innerWidth ? 265 : 80) * tactil.tam
}

function proyectar(v: Vector3): typeof enPagina {
  p.copy(v).project(cam)
  enPagina.visible = p.z < 1
  enPagina.x = ((p.x + 1) / 2) * innerWidth
  enPagina.y = Math.min(((1 - p.y) / 2) * innerHeight, innerHeight - abajo())
  return enPagina
}

const inventario = new Inventario({
  dificultad: dificultad(),
  tactil: TACTIL,
  tema: 'juego',
  se: (id, pos) => ganchos.seEn?.(id, pos),
  proyectar,
  nombreUsar: () => (aparato() === 'tactil' ? undefined : nombreDe('ok')),
  primeraPersona: () => !terceraPersona(),
  postura,
  alCambiar(arma, item, armaAntes, itemAntes) {
    if (arma !== armaAntes) guion.cambioArma(arma)
    if (item !== itemAntes) guion.cambioItem(item)
  },
  fotos: almacenFotos,
  // What guards drop looks like what lies in the stage, or as the pack shows it.
  crearModelo: (clase, id) =>
    (queYace(clase, id) ?? prestados.get(clave(clase, id)) ?? queYace(clase))?.clone() ?? null,
})

/** The look of a thing in the stage; without `id` that of any of its kind. */
const queYace = (clase: number, id?: number): Object3D | undefined =>
  E.items.find(i => {
    const t = inventario.tipoItem(i)
    return t?.caja === clase && (id === undefined || t.id === id)
  })?.obj.children[0]

const clave = (clase: number, id: number) => `${clase} ${id}`
/** Looks that the pack lends the stage, where no such thing lies. */
const prestados = new Map<string, Object3D>()

function prestar(): void {
  const { nivel } = E
  for (const [clase, id, modelo] of ASPECTOS)
    if (!queYace(clase, id))
      // Without it, it falls as a plain box; the log has named the file.
      cargar(modelo).then(
        o => E.nivel === nivel && prestados.set(clave(clase, id), o),
        () => {},
      )
}

// ---------------------------------------------------------------- stages

/** What he carried when he entered, and where that was. */
let entro: { st: string; equipaje: ReturnType<Inventario['equipaje']> } | null = null

/** Doors are asked while the stage is built: without their levels all would stand open. */
async function preparar({ nivel, entrada, vigente }: Carga): Promise<void> {
  // A session remembers by itself. Without one he starts with what the stage gives, unless he came by an exit
  // or begins the same stage once more.
  const deNuevo = entro?.st === nivel.id && !entrada.desde
  const directo = !E.partida && !deNuevo && !E.cambiando
  const archivo = await vigente(inventario.cargarPuertas(nivel.id, directo))
  if (E.partida) return
  if (deNuevo && entro) {
    inventario.reponer(entro.equipaje)
    return
  }
  const historia = archivo?.estado_entrada?.nivel_historia ?? 0
  // Going back doesn't make him weaker.
  if (!directo && historia > inventario.nivelHistoria) inventario.aplicarMaximos(historia)
  entro = { st: nivel.id, equipaje: inventario.equipaje() }
}

ponerComponente('inventario', {
  preparar,
  construir(): void {
    inventario.conectarJuego(E.juego)
    prestar()
  },
  entrar(): void {
    if (conTodo()) inventario.darTodo()
  },
  soltar(): void {
    inventario.conectarJuego(null)
    prestados.clear()
  },
})

// ---------------------------------------------------------------- frames

function cuadro(_dt: number, dtReal: number): void {
  const otro = E.otroCuerpo?.activo === true
  inventario.sinArmas = otro
  if (!enJuegoReal() || E.cargaNivel || sinInventario()) return
  inventario.jamming = menuGuion.jamming
  const suyo =
    E.juego?.muerto || sinDisplay() || !puede('equipo') ? 0xffff : puedeAsomar() ? PAD.L1 | PAD.R1 : 0
  // A recorded pad has them to itself.
  // The other body's ray has the button of the weapons that it doesn't carry.
  inventario.mascaraPad = (E.padDemo?.activo ? 0 : suyo) | (otro ? PAD.R2 : 0)
  const estaba = inventario.abierto
  inventario.update(dtReal, enPausa())
  // He has found the menu that it told him of, and on a phone it would lie over that.
  if (inventario.abierto && !estaba) {
    callarAviso()
    tomoAlgo = false
  }
  enseñar()
  enseñarRacion()
}

/** The rooms have none, but for missions. */
const sinInventario = () => E.cendral?.activo === true && !E.cendral.conInventario

const seVe = () => enJuegoReal() && !sinInventario() && puede('cajas') && !sinDisplay()

function mostrar(): void {
  const si = seVe()
  inventario.ocultar(!si)
  // Photo mode shows the stage as he sees it.
  const filtra = (si || (pantalla() === 'foto' && enJuegoReal() && !E.enDemo)) && !enVR()
  inventario.aplicarFiltro(R.domElement, filtra ? inventario.filtro : null)
}

/** Who takes his first thing learns how to get it into his hands; once, and when he has read what stands there. */
const CONSEJO = 'hw_consejo_menus'
let tomoAlgo = false
function enseñar(): void {
  if (!tomoAlgo || hayAviso()) return
  tomoAlgo = false
  if (!leerSi(CONSEJO, true)) return
  guardar(CONSEJO, '0')
  const [items, armas] = [nombreDe('l2'), nombreDe('r2')]
  const frase =
    aparato() === 'tactil'
      ? { en: 'ITEMS, ARMS: tap, then choose', es: 'ÍTEMS, ARMAS: tocar y elegir' }
      : {
          en: `Hold ${items} to pick an item, ${armas} for a weapon`,
          es: `Mantener ${items} para elegir un ítem, ${armas} para un arma`,
        }
  aviso(decir(frase), 6000, () => {
    if (inventario.abierto) return
    tomoAlgo = true
    guardar(CONSEJO, '1')
  })
}

/** Who is hurt and carries a ration learns to eat it: each time, until he has. The open menu stops the game. */
const HERIDO = 0.5
let herido = false
let comeria = false
function enseñarRacion(): void {
  if (miraGrabacion()) return
  const ahora = (E.juego?.vida ?? 1) <= HERIDO
  if (ahora !== herido) herido = comeria = ahora
  if (!comeria || hayAviso() || inventario.abierto || E.juego?.muerto) return
  if (inventario.items[IT.RATION] <= 0 || inventario.usoRaciones > 0) return
  comeria = false
  const items = nombreDe('l2')
  const frase =
    aparato() === 'tactil'
      ? { en: "You're hurt. ITEMS: choose the ration", es: 'Te hirieron. ÍTEMS: elegir la ración' }
      : {
          en: `You're hurt. Hold ${items}, find the ration, ${nombreDe('ok')} eats it`,
          es: `Te hirieron. Mantener ${items}, buscar la ración, ${nombreDe('ok')} la come`,
        }
  aviso(decir(frase), 6000, () => {
    comeria = herido
  })
}

// ---------------------------------------------------------------- options

const TODO = { en: 'All weapons and items', es: 'Todas las armas e ítems' }
export const conTodo = () => GUARDADA.todo.leer()

/** Whoever wants everything has it at once. */
function darTodo(): void {
  if (!conTodo() || !E.inventario) return
  E.inventario.darTodo()
  aviso(decir(TODO))
}

export function alternarTodo(): void {
  GUARDADA.todo.guardar(!conTodo())
  rotularMenu()
  darTodo()
}

const ABIERTO = {
  en: 'Unlocked: the photo album, all weapons and items',
  es: 'Desbloqueado: el álbum de fotos, todas las armas e ítems',
}
const DESBLOQUEADO = { en: 'Everything unlocked', es: 'Todo desbloqueado' }

export function alternarDesbloqueo(): void {
  const si = ponerTodoDesbloqueado(!todoDesbloqueado())
  rotularMenu()
  if (si) darTodo()
  aviso(si ? decir(ABIERTO) : conSiNo(DESBLOQUEADO, false))
}

export function conectarInventario(): void {
  E.inventario = inventario
  PASOS.siempre.cajas = mostrar
  PASOS.inventario = cuadro
  const { alTomarItem } = ganchos
  ganchos.alTomarItem = a => {
    alTomarItem?.(a)
    tomoAlgo = !miraGrabacion()
  }
  OPCIONES.push(
    { id: 'opt-todo', rotulo: () => conSiNo(TODO, conTodo()), alPulsar: alternarTodo },
    {
      id: 'opt-desbloqueado',
      rotulo: () => conSiNo(DESBLOQUEADO, todoDesbloqueado()),
      alPulsar: alternarDesbloqueo,
    },
  )
  alCambiarOpcion(() => {
    if (inventario.dificultad === dificultad()) return
    inventario.dificultad = dificultad()
    inventario.aplicarMaximos(inventario.nivelHistoria)
  })
}
