/** Clears the clipboard of a secret that was copied before the app was loaded anew. */
import { useEffect } from 'react';
import { clearCopiedSecret } from '@/sync/vault/copyWithAutoClear';

export function CopiedSecretSync() {
  useEffect(() => clearCopiedSecret(), []);
  return null;
}
