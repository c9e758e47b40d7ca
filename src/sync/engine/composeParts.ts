/**
 * Makes one object of parts that use each other. Each part receives the whole object when it is created, but may use the
 * other parts' members only later: until all parts exist, the object is empty.
 */
export function composeParts<Whole extends object, Parts extends Whole>(
  makeParts: (whole: Whole) => Parts,
): Parts {
  const whole: Parts = Object.create(null);
  return Object.assign(whole, makeParts(whole));
}
