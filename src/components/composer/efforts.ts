/** The reasoning efforts of models. */
import { t } from '@/text';

const NAMES = new Map([
  ['low', () => t('i18nSession.low')],
  ['medium', () => t('i18nSession.medium')],
  ['high', () => t('i18nSession.high')],
  ['xhigh', () => t('i18nSession.xhigh')],
  ['max', () => t('i18nSession.max')],
]);

/** Machines may offer efforts without a translated name. */
export function effortName(effort: string): string {
  return NAMES.get(effort)?.() ?? effort;
}

/** False if the model decides on its effort itself. */
export function isEffortSet(effort: string | null | undefined): effort is string {
  return !!effort && effort !== 'default';
}
