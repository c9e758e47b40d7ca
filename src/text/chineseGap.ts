/** The space that sets a value off from the Chinese word behind it, when the value ends in Latin letters or digits. */
export function chineseGap(text: string | number): string {
  return /[A-Za-z0-9%)]$/.test(String(text)) ? ' ' : '';
}
