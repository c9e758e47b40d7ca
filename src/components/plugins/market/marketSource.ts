/** Where a machine gets a catalogue from: plugins, skills or agents. */

import { unwrapOrThrow } from '@/sync/ops/envelope';
import { type MarketSource, type MarketType, machineGetMarketConfig } from '@/sync/ops/marketsAndAgents';
import { VAULT_REFERENCE_PREFIX } from '@/sync/ops/profileCredentials';
import { t } from '@/text';

export function marketName(marketType: MarketType): string {
  switch (marketType) {
    case 'plugin':
      return t('skills.marketNamePlugin');
    case 'skillhub':
      return t('skills.marketNameSkill');
    case 'agent_registry':
      return t('skills.marketNameAgent');
  }
}

/** Null where the machine names none. */
export async function readMarketSource(
  machineId: string,
  marketType: MarketType,
): Promise<MarketSource | null> {
  const answer = await machineGetMarketConfig(machineId);
  unwrapOrThrow(answer, t('skills.marketLoadFailed'));
  return answer.markets.find((market) => market.marketType === marketType) ?? null;
}

export type MarketDraft = { url: string; auth: string };

/** A credential itself would be stored in the clear. */
export function isAuthAllowed({ auth }: MarketDraft): boolean {
  const reference = auth.trim();
  return reference === '' || reference.startsWith(VAULT_REFERENCE_PREFIX);
}

/** What is sent, or null while it may not be. */
export function finishedMarket(draft: MarketDraft): { url: string; authHeader?: string } | null {
  const url = draft.url.trim();
  return url && isAuthAllowed(draft) ? { url, authHeader: draft.auth.trim() || undefined } : null;
}
