// What the headset's menu offers. It opens with START wherever no panel takes that button.
import { AJUSTES } from '../../ajustes_imagen'
import { caption } from '../../caption'
import { anunciarOpcion } from '../../comun/opciones'
import { trasCarga } from '../../comun/tras_carga'
import { botonQuestDe, mayusculas, pasoLista } from '../../controles'
import { todoDesbloqueado } from '../../desbloqueo'
import { decir, enIngles, type Frase, idioma, type Papel } from '../../idioma'
import { normalesSuaves } from '../../normales_suaves'
import { calidadCasco, frecuenciaCasco } from '../../rendimiento_casco'
import { sonido } from '../../sonido'
import { texturasPixel } from '../../texturas_pixel'
import type { EntradaMenu, VRPaneles } from '../../vr_paneles'
import { ponerVR, vr } from '../casco/ajustes'
import { calibrarAltura, ponerSentado } from '../casco/altura'
import { nombreVrCine, rotarVrCine } from '../casco/cine'
import { con, interruptor, lista, menuVR, olvidarMenu, orden, siNo } from '../casco/menu'
import { abrirControles } from '../casco/menu_controles'
import { alternarCamaraVR } from '../casco/modo_camara'
import { leerCatalogo, type Modelo, modeloElegido, verModelo } from '../catalogo'
import { R } from '../escena_base'
import { E, type Vista } from '../estado'
import { ganchos } from '../ganchos'
import { nombrePersonaje, rotarPersonaje } from '../jugador/personaje'
import { cambiarVista, vistaVecina } from '../jugador/vistas'
import { elegirEscenario, listados, rotularMenu } from '../menu_lateral'
import { luzSuya } from '../nivel/materiales'
import { cambiarAjuste, rotuloAjuste } from './imagen'
import { alternarDesbloqueo, alternarTodo, conTodo } from './inventario'
import { alternarComparadorVR, comparador } from './luz'

// ---------------------------------------------------------------- when a row makes sense

/** The challenge rooms show their own menu, which needs none of the stage's rows. */
const enMenuSalas = (): boolean => E.cendral?.activo === true && E.cendral.estado === 'menu'
/**
 * A missing cendral counts as no rooms, since the negated undefined gives true.
 */
const sinSalas = (): boolean => !E.cendral?.activo
/**
 * A challenge under way still passes here, because only the state 'menu' of the rooms is shut out.
 */
const enEscenario = (): boolean => E.modo === 'escenarios' && !enMenuSalas()
const enJuego = (): boolean => enEscenario() && E.juego !== null

// ---------------------------------------------------------------- what one leafs through

function filaEscenario(): EntradaMenu | null {
  // Builds a fresh row at each call, with the stage leafed to kept in its closure. A choice that
  // was never confirmed is therefore gone when the row is next built.
  const todos = listados()
  if (E.modo !== 'escenarios' || !sinSalas() || E.partida || !todos.length) return null
  // Leafing begins at the loaded stage, or at the first one when none is loaded or the list
  // doesn't hold it.
  let este = todos.find(e => e.id === E.nivel?.id) ?? todos[0]
  const pasar = (d: number) => {
    // Only the local choice moves here. With stages A, B and C and B loaded, one step forward
    // makes the label read C while B goes on; accion is what asks for C.
    este = pasoLista(todos, este, d, true)
  }
  return {
    texto: () => decir({ en: 'STAGE ', es: 'ESCENARIO ' }) + este.nombre,
    izq: () => pasar(-1),
    der: () => pasar(1),
    accion: () => elegirEscenario(este.id),
  }
}

/**
 * Empty until the catalogue has been read, and filaObjeto gives null for as long. A row list built
 * before that stays without the object row until the entries are asked for again.
 */
let modelos: readonly Modelo[] = []

/**
 * Works as filaEscenario does: left and right change only the label's model, and accion shows it.
 */
function filaObjeto(): EntradaMenu | null {
  if (E.modo !== 'catalogo' || !sinSalas() || !modelos.length) return null
  // The length check above guarantees that modelos[0] exists when no model has been chosen yet.
  let este = modeloElegido() ?? modelos[0]
  const pasar = (d: number) => {
    este = pasoLista(modelos, este, d, true)
  }
  return {
    texto: () => decir({ en: 'OBJECT ', es: 'OBJETO ' }) + decir(este.nombre),
    izq: () => pasar(-1),
    der: () => pasar(1),
    accion: () => verModelo(este),
  }
}

function filaMuseo(): EntradaMenu | null {
  // Looked up at each call. The instanceof test below covers a page without the box, where this is
  // null, and also lets checked be used.
  const caja = document.getElementById('mus-todos')
  if (E.modo !== 'museo' || !sinSalas() || !(caja instanceof HTMLInputElement)) return null
  return interruptor(
    con({ en: 'ALL CHARACTERS', es: 'TODOS LOS PERSONAJES' }, () => siNo(caja.checked)),
    () => {
      // The box itself holds the state, so the page and the headset can't disagree. It must be
      // flipped before the event goes out, since listeners may read the new value.
      caja.checked = !caja.checked
      // Setting checked from code fires no event in the browser, so it is sent by hand. The
      // listener that conectarModos puts on this box then rebuilds the museum.
      caja.dispatchEvent(new Event('change'))
    },
  )
}

// ---------------------------------------------------------------- the rows

const VISTA: Record<Vista, Frase> = {
  primera: { en: 'FIRST PERSON', es: 'PRIMERA PERSONA' },
  hombro: { en: 'THIRD PERSON', es: 'TERCERA PERSONA' },
  arriba: { en: 'ORIGINAL (SCREEN)', es: 'ORIGINAL (PANTALLA)' },
}

/** One of two values, as the game says them. */
const uno = (si: () => boolean, a: Frase, b: Frase) => () => decir(si() ? a : b)

const ORIGINAL = { en: 'ORIGINAL', es: 'ORIGINAL' }

/**
 * The one key papel picks both the language that is named and the one that is turned. It is looked
 * up inside the function, so the label follows each change.
 */
const lengua = (papel: Papel, nombre: Frase): EntradaMenu =>
  lista(
    con(nombre, () => idioma.nombre(idioma[papel])),
    d => idioma.rotar(papel, d),
  )

/**
 * A function and not a finished entry, so that whether the row exists is decided when the menu
 * asks, not when the module loads.
 */
type Fila = () => EntradaMenu | null

/** A row that is there only while `cuando` says so. */
const si =
  (cuando: () => unknown, fila: EntradaMenu): Fila =>
  () =>
    cuando() ? fila : null
/**
 * The entry is built once, at load, and handed out again at each call. Whatever can change in it,
 * such as a label with its current value, has to sit inside a function.
 */
const siempre =
  (fila: EntradaMenu): Fila =>
  () =>
    fila

/** The rows in their order, asked anew at every opening; null leaves one out. */
const ENTRADAS: readonly Fila[] = [
  siempre({ texto: 'CONTINUAR', en: 'CONTINUE' }),
  si(
    enEscenario,
    lista(
      con({ en: 'CAMERA', es: 'CAMARA' }, () => decir(VISTA[E.vista])),
      d => cambiarVista(vistaVecina(d)),
    ),
  ),
  filaEscenario,
  filaObjeto,
  filaMuseo,
  si(
    () => !enMenuSalas(),
    interruptor(
      con({ en: 'LIGHT', es: 'LUZ' }, uno(luzSuya, ORIGINAL, { en: 'MODERN', es: 'MODERNA' })),
      () => ganchos.alternarLuz?.(),
    ),
  ),
  si(
    enEscenario,
    interruptor(
      con(
        { en: 'COMPARE ORIGINAL/ENHANCED', es: 'COMPARAR ORIGINAL/MEJORADO' },
        uno(() => comparador.alterna, { en: 'IN TURNS', es: 'ALTERNANDO' }, { en: 'NO', es: 'NO' }),
      ),
      alternarComparadorVR,
    ),
  ),
  si(
    () => !enMenuSalas(),
    interruptor(
      con(
        { en: 'TEXTURES', es: 'TEXTURAS' },
        uno(
          () => texturasPixel.pixel,
          { en: 'PIXELATED (ORIGINAL)', es: 'PIXELADAS (ORIGINAL)' },
          { en: 'SMOOTH', es: 'SUAVIZADAS' },
        ),
      ),
      () => ganchos.alternarPixel?.(),
    ),
  ),
  si(
    () => !enMenuSalas(),
    interruptor(
      con(
        { en: 'POLYGONS', es: 'POLIGONOS' },
        uno(
          () => normalesSuaves.suaves,
          { en: 'SMOOTH', es: 'SUAVES' },
          { en: 'ORIGINAL', es: 'ORIGINALES' },
        ),
      ),
      () => anunciarOpcion('poligonos', !normalesSuaves.suaves),
    ),
  ),
  ...AJUSTES.map(k =>
    siempre({
      texto: () => rotuloAjuste(k),
      izq: () => cambiarAjuste(k, -1),
      der: () => cambiarAjuste(k, 1),
      // Steps forward as right does, but passes true as well, which the two directions don't.
      accion: () => cambiarAjuste(k, 1, true),
      cierra: false,
    }),
  ),
  si(
    enJuego,
    interruptor(
      con({ en: 'ALL WEAPONS AND ITEMS', es: 'TODAS LAS ARMAS E ITEMS' }, () => siNo(conTodo())),
      alternarTodo,
    ),
  ),
  siempre(
    interruptor(
      con({ en: 'EVERYTHING UNLOCKED', es: 'TODO DESBLOQUEADO' }, () => siNo(todoDesbloqueado())),
      alternarDesbloqueo,
    ),
  ),
  si(() => !enMenuSalas(), lista(con({ en: 'CHARACTER', es: 'PERSONAJE' }, nombrePersonaje), rotarPersonaje)),
  si(
    enJuego,
    interruptor(
      con(
        { en: 'RADAR', es: 'RADAR' },
        uno(
          () => vr.radar,
          { en: 'TURNS WITH ME', es: 'GIRA CONMIGO' },
          { en: 'NORTH UP', es: 'NORTE ARRIBA' },
        ),
      ),
      () => ponerVR('radar', !vr.radar),
    ),
  ),
  siempre(
    interruptor(
      con(
        { en: 'POSITION', es: 'POSICION' },
        uno(() => vr.sentado, { en: 'SITTING', es: 'SENTADO' }, { en: 'STANDING', es: 'PARADO' }),
      ),
      () => ponerSentado(!vr.sentado),
    ),
  ),
  siempre(orden({ en: 'RECENTRE HEIGHT', es: 'RECENTRAR ALTURA' }, calibrarAltura)),
  si(enJuego, {
    // One action serves both labels, since it toggles. Without a casco the optional chain gives
    // undefined, and the row offers to enter.
    texto: () =>
      E.casco?.modoCamara
        ? decir({ en: 'LEAVE CAMERA MODE', es: 'SALIR DEL MODO CAMARA' })
        : decir({ en: 'CAMERA MODE (FLY ABOUT)', es: 'MODO CAMARA (VOLAR LIBRE)' }),
    accion: alternarCamaraVR,
  }),
  siempre(interruptor(con({ en: 'VR SCENES', es: 'CINEMATICAS VR' }, nombreVrCine), rotarVrCine)),
  siempre(
    lista(
      con({ en: 'HEADSET QUALITY', es: 'CALIDAD DEL CASCO' }, () => calidadCasco.nombre()),
      d => calidadCasco.rotar(d),
    ),
  ),
  siempre(
    lista(
      con({ en: 'HEADSET REFRESH RATE', es: 'FRECUENCIA DEL CASCO' }, () => frecuenciaCasco.nombre()),
      d => frecuenciaCasco.rotar(d),
    ),
  ),
  siempre(lengua('texto', { en: 'TEXT', es: 'TEXTO' })),
  siempre(lengua('voz', { en: 'VOICE LANGUAGE', es: 'IDIOMA DE VOZ' })),
  siempre(
    interruptor(
      con({ en: 'CAPTIONS', es: 'SUBTITULOS (CAPTION)' }, () => siNo(caption.on)),
      () => {
        caption.poner()
        // Must follow the change, so that the side menu's labels are written from the new caption
        // state.
        rotularMenu()
      },
    ),
  ),
  siempre(
    interruptor(
      con(
        { en: 'SOUND', es: 'SONIDO' },
        uno(() => sonido.mono, { en: 'MONO', es: 'MONO' }, { en: 'STEREO', es: 'ESTEREO' }),
      ),
      () => {
        sonido.setMono(!sonido.mono)
        // As with the captions, the labels are renewed only once the new value is set.
        rotularMenu()
      },
    ),
  ),
  siempre(
    orden(
      { en: 'CONTROLS (BUTTONS, TURNING, HAND...)', es: 'CONTROLES (BOTONES, GIRO, MANO...)' },
      abrirControles,
    ),
  ),
  siempre({ texto: 'VOLVER AL TITULO', en: 'BACK TO THE TITLE', accion: () => ganchos.irAlTitulo?.() }),
  siempre({ texto: 'SALIR DE VR', en: 'LEAVE VR', accion: () => R.xr.getSession()?.end() }),
]

/** What the two buttons of every list are called on these controllers. */
function pie(): string {
  // Where the controllers have no name for the action, the given letter stands in. With neither
  // name known the English line reads "O SELECT   < > CHANGE   X BACK". The language is asked at
  // each call, so a switch of text language shows the next time the line is built.
  const boton = (accion: string, sin: string) => mayusculas(botonQuestDe(accion, enIngles()) ?? sin)
  const [ok, no] = [boton('circulo', 'O'), boton('cruz', 'X')]
  return decir({
    en: `${ok} SELECT   < > CHANGE   ${no} BACK`,
    es: `${ok} ELEGIR   < > CAMBIAR   ${no} VOLVER`,
  })
}

export function conectarMenuCasco(paneles: VRPaneles): void {
  // Not waited for: the menu is set up at once, and the models come in whenever the catalogue has
  // been read.
  void trasCarga()
    .then(leerCatalogo)
    .then(c => {
      modelos = c.modelos
    })
  paneles.menu({
    get titulo() {
      // A getter, so a title put into menuVR later is picked up at the next read; a plain property
      // would keep the one from set-up.
      return menuVR.titulo ? decir(menuVR.titulo) : 'MENU'
    },
    // The nulls stay in the array, which is always as long as ENTRADAS. In the museum, for
    // instance, the stage and object rows both come out as null.
    entradas: () => ENTRADAS.map(e => e()),
    // The hook is looked up at the moment of the sound, so it may be set after this runs; until
    // then nothing is heard.
    se: id => ganchos.seEn?.(id),
    pie,
    alCerrar() {
      // Clears what the menu remembered on closing; the priority below goes back to the value it
      // had right after set-up.
      olvidarMenu()
      // Somebody may have raised it above the title.
      if (paneles.menuCasco) paneles.menuCasco.prio = prio
    },
  })
  // Read after paneles.menu and before anybody can raise it, with 0 when there is no menuCasco.
  // alCerrar uses this constant although it is declared below it, which works because closing
  // comes later; a call during paneles.menu itself would throw if menuCasco already existed.
  const prio = paneles.menuCasco?.prio ?? 0
}
