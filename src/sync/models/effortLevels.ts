/** The reasoning efforts that a model can be set to. */
import { t } from '@/text';

export type EffortLevel = 'default' | 'low' | 'medium' | 'high' | 'xhigh' | 'max';

export type EffortChoice = { value: EffortLevel; label: () => string; hint: () => string };

/** The levels from the least effort to the most. */
export const EFFORT_LEVELS: readonly EffortChoice[] = [
  {
    value: 'default',
    label: () => t('i18nOther.effortDefault'),
    hint: () => t('i18nOther.effortDefaultHint'),
  },
  { value: 'low', label: () => t('i18nOther.effortLow'), hint: () => t('i18nOther.effortLowHint') },
  { value: 'medium', label: () => t('i18nOther.effortMedium'), hint: () => t('i18nOther.effortMediumHint') },
  { value: 'high', label: () => t('i18nOther.effortHigh'), hint: () => t('i18nOther.effortHighHint') },
  { value: 'xhigh', label: () => t('i18nOther.effortXhigh'), hint: () => t('i18nOther.effortXhighHint') },
  { value: 'max', label: () => t('i18nOther.effortMax'), hint: () => t('i18nOther.effortMaxHint') },
];

/** The default is always there. A model that names no levels is taken to know them all. */
export function shownEffortLevels(available: readonly string[] = []): readonly EffortChoice[] {
  if (available.length === 0) return EFFORT_LEVELS;
  return EFFORT_LEVELS.filter(({ value }) => value === 'default' || available.includes(value));
}
