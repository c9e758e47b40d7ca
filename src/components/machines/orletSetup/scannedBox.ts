/**
 * The home agent box whose code the app's own scanner has just read. Only that one is opened unasked: any link can name a
 * box, and anything nearby can bear the name.
 */
let scannedName: string | null = null;

/** Null for a code that names no box, and once the setup is left. */
export function noteScannedBox(name: string | null): void {
  scannedName = name;
}

export function isScannedBox(name: string): boolean {
  return name === scannedName;
}
