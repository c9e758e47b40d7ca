/** In lower case, of a path or an address. A name without a dot is its own: "Makefile" gives "makefile". */
export function fileExtension(path: string): string {
  const [withoutQuery = ''] = path.split(/[?#]/);
  return (withoutQuery.split(/[\\/.]/).at(-1) ?? '').toLowerCase();
}
