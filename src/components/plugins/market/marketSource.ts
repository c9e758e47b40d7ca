/** The source from which a machine gets a catalogue of plugins, skills or agents. */

import { unwrapOrThrow } from '@/sync/ops/envelope';
import { type MarketConfigEntry, type MarketType, machineGetMarketConfig } from '@/sync/ops/marketsAndAgents';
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

/** Resolves with null if the machine has no entry for the catalogue. */
export async function readMarketEntry(
  machineId: string,
  marketType: MarketType,
): Promise<MarketConfigEntry | null> {
  const answer = await machineGetMarketConfig(machineId);
  unwrapOrThrow(answer, t('skills.marketLoadFailed'));
  return answer.markets.find((market) => market.marketType === marketType) ?? null;
}

export type MarketDraft = { url: string; auth: string };

/** Only a reference to the vault is allowed: a credential itself would be stored in plain text. */
export function isAuthAllowed({ auth }: MarketDraft): boolean {
  const reference = auth.trim();
  return reference === '' || reference.startsWith(VAULT_REFERENCE_PREFIX);
}

/** The values to send, or null while they are incomplete or not allowed. */
export function finishedMarket(draft: MarketDraft): { url: string; authHeader?: string } | null {
  const url = draft.url.trim();
  return url && isAuthAllowed(draft) ? { url, authHeader: draft.auth.trim() || undefined } : null;
}
