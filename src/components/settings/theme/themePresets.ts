/** The themes that are included in the app. Their names are the same in every language. */
import { PRODUCT_NAME } from '@/config/branding';
import { t } from '@/text';
import type { ThemeSpec, ThemeVariant } from '@/theme/themeSpec';

/**
 * `spec` is plain data, while `description` is computed at each read. Spreading a preset into a
 * new object would fix the text in the language of that moment.
 */
export type ThemePreset = {
  spec: ThemeSpec;
  /** A getter, so that the text follows the language. */
  readonly description: string;
};

/**
 * `asCustomSpec` recognises a preset by this prefix alone. A preset whose id lacks it would keep
 * its id after an edit, and so pass for the original.
 */
export const PRESET_ID_PREFIX = 'preset:';

/**
 * Written out in full, so it has to be changed together with the prefix.
 */
const DEFAULT_PRESET_ID = 'preset:default';

/**
 * A variant may leave out colours, as light forest does with `foreground`, or be absent, as light
 * oled is. The built-in values then fill the gaps.
 */
export const THEME_PRESETS: readonly ThemePreset[] = [
  preset(() => t('i18nFinal.themeNative', { product: PRODUCT_NAME }), {
    id: DEFAULT_PRESET_ID,
    name: '默认',
    light: {},
    dark: {},
  }),
  preset(() => t('i18nFinal.themeSepia'), {
    id: 'preset:sepia',
    name: '暖褐',
    light: variant({ background: '#faf6ef', foreground: '#2b2620', accent: '#8a5a2b', chat: '#f5efe4' }),
    dark: variant({ background: '#211d18', foreground: '#ece3d5', accent: '#c08a4e', chat: '#1b1813' }),
  }),
  preset(() => t('i18nFinal.themeMidnight'), {
    id: 'preset:midnight',
    name: '午夜蓝',
    light: variant({ background: '#f4f7fc', foreground: '#1a2233', accent: '#2f6fd0', chat: '#eaf0f9' }),
    dark: variant({ background: '#111722', foreground: '#e6ebf5', accent: '#6ea8fe', chat: '#0e141e' }),
  }),
  preset(() => t('i18nFinal.themeOled'), {
    id: 'preset:oled',
    name: '纯黑',
    dark: variant({ background: '#000000', foreground: '#f2f2f2', accent: '#ffffff', chat: '#000000' }),
    translucentSidebar: false,
  }),
  preset(() => t('i18nFinal.themeForest'), {
    id: 'preset:forest',
    name: '森野',
    light: variant({ background: '#f7faf7', accent: '#2f7d4f', chat: '#ffffff' }),
    dark: variant({ background: '#131a15', foreground: '#e3ece5', accent: '#4fbb7d', chat: '#0f150f' }),
  }),
];

/** Whether the app looks the same as without a theme. */
export function isBuiltinSpec(spec: ThemeSpec | null): boolean {
  // Compares the id and not the contents. That works because an edit through `asCustomSpec`
  // replaces the preset's id.
  return spec === null || spec.id === DEFAULT_PRESET_ID;
}

/**
 * Gives undefined for ids of custom themes, so callers have to handle that.
 */
export function presetById(id: string): ThemePreset | undefined {
  return THEME_PRESETS.find(({ spec }) => spec.id === id);
}

function preset(describe: () => string, spec: ThemeSpec): ThemePreset {
  return {
    spec,
    // The text is looked up here, and not when the list is built at import.
    get description() {
      return describe();
    },
  };
}

/**
 * Lets the list above give the chat background as a bare colour: '#f5efe4' becomes `{ kind:
 * 'solid', color: '#f5efe4' }`.
 */
function variant({ chat, ...colors }: Omit<ThemeVariant, 'chat'> & { chat: string }): ThemeVariant {
  return { ...colors, chat: { kind: 'solid', color: chat } };
}
