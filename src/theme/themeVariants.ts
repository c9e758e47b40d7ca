import type { ThemeSpec, ThemeVariant } from './themeSpec';
import type { Appearance } from './themeTypes';

/** Which appearances a spec has choices for. Without a spec the built-in themes serve both. */
export function themeSupport(spec: ThemeSpec | null): Record<Appearance, boolean> {
  return {
    light: spec === null || spec.light !== undefined,
    dark: spec === null || spec.dark !== undefined,
  };
}

export function supportsBothAppearances(spec: ThemeSpec | null): boolean {
  const { light, dark } = themeSupport(spec);
  return light && dark;
}

/** The only appearance a spec was made for, if it was made for one. */
export function forcedAppearance(spec: ThemeSpec | null): Appearance | null {
  const { light, dark } = themeSupport(spec);
  if (light === dark) return null;
  return light ? 'light' : 'dark';
}

export function variantFor(spec: ThemeSpec | null, appearance: Appearance): ThemeVariant {
  return spec?.[appearance] ?? {};
}

export function withVariant(spec: ThemeSpec, appearance: Appearance, variant: ThemeVariant): ThemeSpec {
  return { ...spec, [appearance]: variant };
}
