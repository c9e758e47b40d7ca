/** Formats the numbers of a spreadsheet. Supports the number formats that are in common use. */

const BUILT_IN = new Map([
  [1, '0'],
  [2, '0.00'],
  [3, '#,##0'],
  [4, '#,##0.00'],
  [9, '0%'],
  [10, '0.00%'],
  [11, '0.00E+00'],
  [14, 'yyyy-mm-dd'],
  [15, 'd-mmm-yy'],
  [16, 'd-mmm'],
  [17, 'mmm-yy'],
  [18, 'h:mm AM/PM'],
  [19, 'h:mm:ss AM/PM'],
  [20, 'h:mm'],
  [21, 'h:mm:ss'],
  [22, 'yyyy-mm-dd h:mm'],
  [37, '#,##0'],
  [38, '#,##0'],
  [39, '#,##0.00'],
  [40, '#,##0.00'],
  [45, 'mm:ss'],
  [46, '[h]:mm:ss'],
  [47, 'mm:ss'],
]);

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];
const DAY_MS = 86_400_000;
/** Day 0 of the usual calendar, and of the one that old Macs introduced. */
const EPOCH = { usual: Date.UTC(1899, 11, 30), since1904: Date.UTC(1904, 0, 1) };
const SIGNIFICANT_DIGITS = 11;

/**
 * An unlisted id becomes "General", which `formatCell` hands to `general`.
 */
export function builtInFormat(id: number): string {
  return BUILT_IN.get(id) ?? 'General';
}

/**
 * Picks the section for the number's sign, strips what cannot be shown as text, and passes the
 * rest to `general`, `dateText` or `numberText`. With `0;(0)`, -5 takes the second section and
 * gives "(5)".
 */
export function formatCell(value: number, format: string, since1904 = false): string {
  const sections = format.split(';');
  const isNegative = value < 0 && sections.length > 1;
  const section = (isNegative ? sections[1] : value === 0 && sections[2] ? sections[2] : sections[0]) ?? '';
  // A currency tag such as `[$€-407]` becomes quoted text. Other brackets go, except elapsed times
  // like `[h]`; the d of `[Red]` would otherwise look like a day. Escaped characters end up quoted
  // as well.
  const pattern = section
    .replace(/\[\$([^\]-]*)[^\]]*\]/g, '"$1"')
    .replace(/\[(?!h+\]|m+\]|s+\])[^\]]*\]/gi, '')
    .replace(/_./g, '')
    .replace(/\*./g, '')
    .replace(/\\(.)/g, '"$1"');
  // Without its quoted text, `0 "days"` is not taken for a date because of the letters d, y and s.
  const code = pattern.replace(/"[^"]*"/g, '');
  if (code === '@' || /General/i.test(code) || format === '') return general(value);
  if (/[ymdhs]/i.test(code)) return dateText(value, pattern, since1904);
  // A section for negative numbers writes its own sign or brackets, so the number goes in without
  // one.
  return numberText(isNegative ? -value : value, pattern);
}

/**
 * Rounding hides binary noise, and `Number` drops trailing zeros: 0.30000000000000004 becomes
 * "0.3".
 */
function general(value: number): string {
  return String(Number(value.toPrecision(SIGNIFICANT_DIGITS)));
}

function numberText(value: number, pattern: string): string {
  const digits = /[#0?][#0?,.]*(?:E\+0+)?%?/i;
  const [code = ''] = digits.exec(pattern.replace(/"[^"]*"/g, (text) => ' '.repeat(text.length))) ?? [];
  const literal = (text: string) => text.replaceAll('"', '');
  if (!code) return literal(pattern);
  const at = pattern.indexOf(code);
  const isPercent = /%/.test(pattern);
  const decimals = Math.min(20, /\.([0#?]+)/.exec(code)?.[1]?.length ?? 0);
  const scaled = isPercent ? value * 100 : value;
  const plain = /E/i.test(code)
    ? scaled.toExponential(decimals).toUpperCase()
    : Math.abs(scaled) < 1e21
      ? scaled.toFixed(decimals)
      : String(scaled);
  // A comma goes where a multiple of three digits follows. `\B` prevents one before the first
  // digit, and the lookbehind spares the decimals: 1234.5678 becomes 1,234.5678.
  const text = /[#0],[#0]/.test(code) ? plain.replace(/\B(?=(\d{3})+(?!\d))(?<!\.\d*)/g, ',') : plain;
  // A percent sign within the placeholder is added here; one that stands apart, as in `0 %`,
  // arrives with the literal text. Both give 50 for 0.5.
  return (
    literal(pattern.slice(0, at)) +
    text +
    (code.endsWith('%') ? '%' : '') +
    literal(pattern.slice(at + code.length))
  );
}

function dateText(value: number, pattern: string, since1904: boolean): string {
  // Whole days count from the epoch and the fraction is the time: 45292.5 is noon on 1 January
  // 2024. Reading the date in UTC throughout keeps the device's time zone out.
  const date = new Date((since1904 ? EPOCH.since1904 : EPOCH.usual) + Math.round(value * DAY_MS));
  // A number beyond the range of `Date` is shown as a plain number.
  if (Number.isNaN(date.getTime())) return general(value);
  const isHalfDay = /AM\/PM|A\/P/i.test(pattern);
  const padded = (number: number, letters: string) =>
    String(number).padStart(Math.min(2, letters.length), '0');
  // Carried from one match to the next, which works because `replace` goes from left to right.
  let afterHours = false;
  return pattern.replace(
    /"([^"]*)"|\[h+\]|AM\/PM|A\/P|y+|m+|d+|h+|s+(?:\.0+)?/gi,
    (part, literal: string | undefined, at: number) => {
      // Returns before `afterHours` changes, so the m in `h"h"mm` still means minutes.
      if (literal !== undefined) return literal;
      const letter = part[0]?.toLowerCase();
      // The same letter stands for months and minutes.
      const isMinute = letter === 'm' && (afterHours || /^m+[^a-z]*s/i.test(pattern.slice(at)));
      afterHours = letter === 'h' || letter === '[';
      if (isMinute) return padded(date.getUTCMinutes(), part);
      switch (letter) {
        case 'y':
          return part.length > 2 ? String(date.getUTCFullYear()) : String(date.getUTCFullYear()).slice(-2);
        case 'm':
          return part.length > 2 ? (MONTHS[date.getUTCMonth()] ?? '') : padded(date.getUTCMonth() + 1, part);
        case 'd':
          return part.length > 2
            ? (['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'][date.getUTCDay()] ?? '')
            : padded(date.getUTCDate(), part);
        case 'h':
          // On a 12-hour clock 0 is written as 12, and 13 as 1.
          return padded(isHalfDay ? date.getUTCHours() % 12 || 12 : date.getUTCHours(), part);
        case '[':
          // Elapsed hours do not wrap at midnight: 1.5 days are 36.
          return String(Math.floor(value * 24));
        case 's':
          return padded(date.getUTCSeconds(), part.replace(/\..*/, ''));
        default:
          return date.getUTCHours() < 12 ? 'AM' : 'PM';
      }
    },
  );
}
