/** Numbers for people, as the current language writes them: "4.5" or "4,5", "1,250" or "1.250". */
import { getCurrentLanguage } from './index';

const formats = new Map<string, Intl.NumberFormat>();

/** With `decimals` exactly that many, and no separators between thousands: for sizes, amounts and ratios. */
export function formatNumber(value: number, decimals?: number): string {
  const language = getCurrentLanguage();
  const key = `${language} ${decimals}`;
  let format = formats.get(key);
  if (!format) {
    format = new Intl.NumberFormat(
      language,
      decimals === undefined
        ? {}
        : { minimumFractionDigits: decimals, maximumFractionDigits: decimals, useGrouping: false },
    );
    formats.set(key, format);
  }
  return format.format(value);
}
