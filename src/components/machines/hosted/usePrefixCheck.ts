import { useEffect, useState } from 'react';
import { checkPrefixAvailable } from '@/sync/api/apiHostedMachines';
import type { TextKey } from '@/text';

const REST_MS = 400;

export type PrefixCheck =
  | { kind: 'idle' | 'checking' | 'ok' }
  | {
      kind: 'bad';
      /** In the server's words; else the text of the key says it. */
      reason: string | null;
      reasonKey: TextKey;
    };

/** Asks whether a site's name is free, once nothing more is typed. */
export function usePrefixCheck(prefix: string): PrefixCheck {
  const [answer, setAnswer] = useState<PrefixCheck | null>(null);
  useEffect(() => {
    if (!prefix) return;
    let isCurrent = true;
    const ask = async () => {
      const check = await checkPrefix(prefix);
      if (isCurrent) setAnswer(check);
    };
    const timer = setTimeout(ask, REST_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
      setAnswer(null);
    };
  }, [prefix]);
  return prefix ? (answer ?? { kind: 'checking' }) : { kind: 'idle' };
}

async function checkPrefix(prefix: string): Promise<PrefixCheck> {
  try {
    const { available, reason } = await checkPrefixAvailable(prefix);
    return available ? { kind: 'ok' } : { kind: 'bad', reason, reasonKey: 'i18nSettings.unavailable' };
  } catch {
    return { kind: 'bad', reason: null, reasonKey: 'i18nSettings.checkFailedPleaseTryAgain' };
  }
}
