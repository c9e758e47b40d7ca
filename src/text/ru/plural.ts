/** Russian has three forms: 1, 21 and 101 take `one`; 2 to 4, 22 and 103 take `few`; the others, such as 0 and 11 to 14, take `many`. */
export function plural({
  count,
  one,
  few,
  many,
}: {
  count: string | number;
  one: string;
  few: string;
  many: string;
}): string {
  const size = Math.abs(Number(count));
  const [lastDigit, lastTwo] = [size % 10, size % 100];
  if (lastDigit === 1 && lastTwo !== 11) return one;
  if (lastDigit >= 2 && lastDigit <= 4 && (lastTwo < 10 || lastTwo >= 20)) return few;
  return many;
}

/** Such as "2 файла". */
export function counted(count: string | number, one: string, few: string, many: string): string {
  return `${count} ${plural({ count, one, few, many })}`;
}
