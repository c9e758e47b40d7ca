/** How hard a model is told to think. */
import { t } from '@/text';

const NAMES = new Map([
  ['low', () => t('i18nSession.low')],
  ['medium', () => t('i18nSession.medium')],
  ['high', () => t('i18nSession.high')],
  ['xhigh', () => t('i18nSession.xhigh')],
  ['max', () => t('i18nSession.max')],
]);

/** Machines may offer efforts that have no name here. */
export function effortName(effort: string): string {
  return NAMES.get(effort)?.() ?? effort;
}

/** Otherwise the model decides. */
export function isEffortSet(effort: string | null | undefined): effort is string {
  return !!effort && effort !== 'default';
}
