import { type TextKey, t } from '@/text';
import { ThemeSpecSchema } from './themeSpec';

const TEXT_KEYS = new Map<string, TextKey>([
  ['theme-color', 'i18nFinal.themeColor'],
  ['theme-appearance', 'i18nFinal.themeAppearance'],
]);

/** What is wrong with a theme spec, one text for a person to each fault. It stands apart because it loads the texts. */
export function explainThemeSpecErrors(value: unknown): string[] {
  const { error } = ThemeSpecSchema.safeParse(value);
  return (error?.issues ?? []).map(({ path, message }) => {
    const key = TEXT_KEYS.get(message);
    const text = key ? t(key) : message;
    return path.length > 0 ? `${path.join('.')}: ${text}` : text;
  });
}
