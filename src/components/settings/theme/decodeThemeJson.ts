import { t } from '@/text';
import { PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { parseThemeSpec, type ThemeSpec } from '@/theme/themeSpec';
import { explainThemeSpecErrors } from '@/theme/themeSpecErrors';
import { errorText } from '@/utils/errorText';

/** `errors` is a getter, so that the texts follow the language. */
export type ThemeDecodeResult = { ok: true; spec: ThemeSpec } | { ok: false; readonly errors: UiFailure[] };

/** Parses a theme from text. Never throws. */
export function decodeThemeJson(text: string): ThemeDecodeResult {
  const trimmed = text.trim();
  if (!trimmed) return refused(() => [new PresentationFailure('i18nFinal.themeEmpty')]);
  let value: unknown;
  try {
    value = JSON.parse(trimmed);
  } catch (error) {
    // The parser's message may quote the text, which is the user's own input.
    const message = error instanceof Error ? error.message : errorText(error);
    return refused(() => [t('common.labelled', { label: t('i18nFinal.themeJson'), value: message })]);
  }
  const spec = parseThemeSpec(value);
  if (spec) {
    const remote = picturesElsewhere(spec);
    if (remote.length === 0) return { ok: true, spec };
    return refused(() =>
      remote.map((path) => t('common.labelled', { label: path, value: t('i18nFinal.themeImageElsewhere') })),
    );
  }
  return refused(() => {
    const errors = explainThemeSpecErrors(value);
    return errors.length > 0 ? errors : [new PresentationFailure('i18nFinal.themeUnknown')];
  });
}

/**
 * The app embeds pictures in the theme. An address in somebody else's theme would be loaded with every
 * conversation, which its server could track.
 */
function picturesElsewhere(spec: ThemeSpec): string[] {
  return (['light', 'dark'] as const).flatMap((appearance) => {
    const chat = spec[appearance]?.chat;
    return chat?.kind === 'image' && !/^data:/i.test(chat.uri) ? [`${appearance}.chat.uri`] : [];
  });
}

function refused(listErrors: () => UiFailure[]): ThemeDecodeResult {
  return {
    ok: false,
    get errors() {
      return listErrors();
    },
  };
}
