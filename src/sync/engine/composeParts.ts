/**
 * Makes one object of parts that need each other. Each part is given the whole while it is made: it keeps it, and asks it for
 * the others' members only when something happens, since until all are made the whole is empty.
 */
export function composeParts<Whole extends object, Parts extends Whole>(
  makeParts: (whole: Whole) => Parts,
): Parts {
  const whole: Parts = Object.create(null);
  return Object.assign(whole, makeParts(whole));
}
