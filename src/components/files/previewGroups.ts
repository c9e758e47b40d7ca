/** The files through which a preview pages. The app has no preview screen yet, so none is kept and no id is given. */
export function registerSessionPathGroup(_sessionId: string, _paths: readonly string[]): string | undefined {
  return undefined;
}
