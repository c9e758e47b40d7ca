/** English has two forms: the singular belongs to exactly one; none, fractions and formatted counts take the plural. */
export function plural({
  count,
  singular,
  plural,
}: {
  count: string | number;
  singular: string;
  plural: string;
}): string {
  return count === 1 ? singular : plural;
}
