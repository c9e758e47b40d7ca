/** What a card asks the user to confirm, in labelled lines. */
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { trimmedField } from '@/utils/trimmedField';
import { cardFact, type DecisionCard } from './decisionCard';

export type DetailRow = { label: string; value: string };

const CATEGORIES = new Map([
  ['money', 'payment'],
  ['outbound', 'outbound'],
  ['irreversible', 'irreversible'],
  ['device', 'device'],
] as const);

export function confirmDetailsFor(card: DecisionCard): DetailRow[] {
  const fact = asJsonObject(cardFact(card, 'confirm'));
  const { category, risk, amount, currency } = fact;
  const key = [...CATEGORIES].find(([known]) => known === category)?.[1];
  const label = key && t(`i18nWobba.${key}`);
  const type = label && risk === 'high' ? t('i18nWobba.highRisk', { category: label }) : label;
  const sum = typeof amount === 'number' && Number.isFinite(amount) ? String(amount) : null;
  const rows = [
    [t('wobbaUi.type'), type],
    [t(category === 'device' ? 'i18nWobba.device' : 'i18nWobba.target'), trimmedField(fact, 'target')],
    [t('i18nWobba.amount'), sum && typeof currency === 'string' ? `${sum} ${currency}` : sum],
    [t('i18nWobba.content'), trimmedField(fact, 'details')],
  ] as const;
  return rows.flatMap(([label, value]) => (value ? [{ label, value }] : []));
}
