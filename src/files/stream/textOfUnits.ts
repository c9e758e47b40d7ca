/** Every JavaScript engine accepts this many arguments in a call. */
const UNITS_PER_CALL = 4096;

export function textOfUnits(units: Uint16Array): string {
  let text = '';
  for (let start = 0; start < units.length; start += UNITS_PER_CALL) {
    text += String.fromCharCode(...units.subarray(start, start + UNITS_PER_CALL));
  }
  return text;
}
