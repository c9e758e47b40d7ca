/** The names under which connectors and their sources are shown, in the interface's language where there is one. */

/** Texts by language code. */
export type LocalizedNames = Readonly<Record<string, string>>;

/** What a conversation's metadata says about an inbox source that it serves. */
export type SourceLabels = {
  instanceName?: string | null;
  displayName?: string | null;
  displayNameLocalized?: LocalizedNames | null;
  pluginName?: string | null;
};

export function mountedSourceDisplayName(
  sourceId: string,
  labels: SourceLabels | null | undefined,
  language: string,
): string {
  return (
    labels?.instanceName?.trim() ||
    localizedConnectorName(labels?.displayNameLocalized, language) ||
    labels?.displayName?.trim() ||
    labels?.pluginName?.trim() ||
    sourceId
  );
}

/** The name for the very code, else for its base language, else for any other region of that language. */
export function localizedConnectorName(
  names: LocalizedNames | null | undefined,
  language: string,
): string | null {
  if (!names) return null;
  const base = baseLanguage(language);
  const related = Object.keys(names).filter((code) => baseLanguage(code) === base);
  for (const code of [language, base, ...related]) {
    const name = Object.hasOwn(names, code) ? names[code]?.trim() : '';
    if (name) return name;
  }
  return null;
}

function baseLanguage(code: string): string {
  return code.split('-', 1)[0] ?? code;
}
