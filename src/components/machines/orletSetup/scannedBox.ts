/**
 * The home agent box whose code the app's own scanner has just read. No other box is opened without asking,
 * since any link can contain a name, and any nearby device can use it.
 */
let scannedName: string | null = null;

/** Null for a code without a box's name, and when the setup closes. */
export function noteScannedBox(name: string | null): void {
  scannedName = name;
}

export function isScannedBox(name: string): boolean {
  return name === scannedName;
}
