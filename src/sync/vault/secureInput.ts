/** A secret that the user types for a plugin on a machine: the request, the checks and the sealing. */

export type SecureInputRequest = {
  /** The plugin's own name for what is to be done with the value. */
  action: string;
  title?: string;
  message?: string;
  placeholder?: string;
  submitLabel?: string;
  /** Asks for the value a second time. */
  confirmationPlaceholder?: string;
  /** In Unicode code points; 1 unless given. */
  minLength?: number;
  /** Sent along with the sealed value. */
  args?: Record<string, unknown>;
  /** The user knows that the value replaces one that the vault has. Otherwise the dialog asks first. */
  replaces?: boolean;
};

/** The key is that of a text in `i18nLive`. */
export type SecureInputError =
  | { key: 'minLength'; count: number }
  | { key: 'confirmationMismatch' | 'operationFailed' | 'pairExpired' | 'pairSignIn' };

/** What the user has to change before the value can be sent. */
export function checkSecureInput(
  { minLength = 1, confirmationPlaceholder }: SecureInputRequest,
  value: string,
  confirmation: string,
): SecureInputError | null {
  if (Array.from(value).length < minLength) return { key: 'minLength', count: minLength };
  const asksTwice = confirmationPlaceholder !== undefined;
  return asksTwice && confirmation !== value ? { key: 'confirmationMismatch' } : null;
}

/** Only the machine that gave the one-time public key (Base64) can open it. Fails when that is no key. */
export async function sealSecretText(value: string, publicKey: string): Promise<string> {
  const { sealText } = await import('@/encryption/libsodium');
  return sealText(value, publicKey);
}
