/** Clears a copied secret from the clipboard after a reload of the app. */
import { useEffect } from 'react';
import { clearCopiedSecret } from '@/sync/vault/copyWithAutoClear';

export function CopiedSecretSync() {
  useEffect(() => clearCopiedSecret(), []);
  return null;
}
