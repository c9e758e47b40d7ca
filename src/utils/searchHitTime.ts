/** Such as "03-07 09:05", and "2025-12-31" of another year. Empty for what is no date. */
export function formatSearchHitTime(time: string | number | undefined, now = new Date()): string {
  const date = new Date(time ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return '';
  const two = (value: number) => String(value).padStart(2, '0');
  const day = `${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  return date.getFullYear() === now.getFullYear()
    ? `${day} ${two(date.getHours())}:${two(date.getMinutes())}`
    : `${date.getFullYear()}-${day}`;
}
