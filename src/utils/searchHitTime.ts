import { clockTime, pad2 } from './clockTime';

/** Such as "03-07 09:05", and "2025-12-31" of another year. Empty for what is no date. */
export function formatSearchHitTime(time: string | number | undefined, now = new Date()): string {
  const date = new Date(time ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return '';
  const day = `${pad2(date.getMonth() + 1)}-${pad2(date.getDate())}`;
  return date.getFullYear() === now.getFullYear()
    ? `${day} ${clockTime(date)}`
    : `${date.getFullYear()}-${day}`;
}
