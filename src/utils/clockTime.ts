/** Times of day in digits, which are the same in every language. */

export function pad2(value: number): string {
  return String(value).padStart(2, '0');
}

/** In local time, such as "09:05". */
export function clockTime(date: Date): string {
  return `${pad2(date.getHours())}:${pad2(date.getMinutes())}`;
}
