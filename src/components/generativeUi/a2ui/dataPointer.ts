/** JSON Pointers into the data of a surface. A write copies what lies on its way. */

export function getByPointer(_json: unknown, _pointer: string): unknown {
  return undefined;
}

export function setByPointer(
  json: unknown,
  _pointer: string,
  _value: unknown,
  _options?: { deleteOnNull?: boolean },
): unknown {
  return json;
}
