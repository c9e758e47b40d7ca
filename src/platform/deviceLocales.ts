/** The locales that the browser, or the desktop host's web view, prefers, most preferred first. */
export type DeviceLocale = {
  languageTag?: string | null;
  languageCode?: string | null;
  scriptCode?: string | null;
  regionCode?: string | null;
};

export function deviceLocales(): DeviceLocale[] {
  if (typeof navigator === 'undefined') return [];
  // Old web views know one language only.
  const tags = navigator.languages ?? [navigator.language];
  return tags.map((languageTag) => ({ languageTag }));
}
