/** What the user calls this device. A page isn't told, and gives the empty text. */
export function deviceName(): string {
  return '';
}
