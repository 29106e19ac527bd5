/**
 * Types for marking, listing and checking the folders that get filled.
 */
export const MARCA: string
export function marcarPropia(carpeta: string): Promise<void>
export function archivosDe(carpeta: string): Promise<string[]>
export function exigirPropia(carpeta: string): Promise<void>
