// The catalogue of missions, and its menu.
export { type Catalogo, leerCatalogo, type Mision } from './catalogo'
export { type MarcaMision, MenuDisco, type OpcionesMenuDisco } from './menu_vr_disco'
