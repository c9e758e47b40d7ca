/** The errors of the sign-in and server screens. Their texts are looked up when they are shown. */
import { type TextKey, t, textForKey } from '@/text';
import { PresentationFailure, uiFailureText } from '@/text/presentationFailure';
import { errorText } from '@/utils/errorText';
import { isStorageRefusal } from '../credentials';

export type AuthOperation =
  | 'tokenExchange'
  | 'checkEmail'
  | 'loginOperation'
  | 'registration'
  | 'passwordResetOperation'
  | 'wechatLoginOperation';

type PlainAuthErrorKey =
  | 'denied'
  | 'securityFailed'
  | 'loginCancelled'
  | 'loginBusy'
  | 'noReturn'
  | 'noCode'
  | 'noToken'
  | 'lostState'
  | 'interrupted'
  | 'callbackTimeout'
  | 'appleIosOnly'
  | 'wechatNoCode'
  | 'wechatUnavailable';

/**
 * The key decides what may follow it: a status needs its operation, a failed start may bring its
 * cause, and the other keys stand alone.
 */
type AuthErrorReason =
  | [key: PlainAuthErrorKey]
  | [key: 'httpError', detail: { operation: AuthOperation; status: number }]
  | [key: 'initFailed', cause?: unknown];

export class LocalizedAuthError extends Error {
  override name = 'LocalizedAuthError';
  readonly key: AuthErrorReason[0];
  readonly detail: unknown;
  /**
   * Kept as one tuple beside the two public fields, because only the tuple lets the switch in
   * `message` infer the type of the detail from the key.
   */
  private readonly reason: AuthErrorReason;

  constructor(...reason: AuthErrorReason) {
    // No text is passed on. `Error` would store it as a property of the instance, which would hide
    // the getter below.
    super();
    this.reason = reason;
    [this.key, this.detail] = reason;
  }

  /**
   * Built anew at each read, so a stored error follows the texts in force when it is shown.
   */
  override get message(): string {
    const [key, detail] = this.reason;
    switch (key) {
      case 'httpError':
        return t('i18nAuth.httpError', {
          operation: t(`i18nAuth.${detail.operation}`),
          status: detail.status,
        });
      case 'initFailed':
        return t('i18nAuth.initFailed', { error: errorText(detail ?? '') });
      default:
        // A new plain key needs a text of the same name under "i18nAuth": "noCode" reads
        // "i18nAuth.noCode".
        return t(`i18nAuth.${key}`);
    }
  }
}

/** The user has given up in the app itself, for which no screen shows an error. */
export class AbandonedSignIn extends LocalizedAuthError {
  constructor() {
    super('loginCancelled');
  }
}

export type PresentationError =
  string | PresentationFailure | LocalizedAuthError | { key: TextKey; error?: string | PresentationFailure };

/**
 * Errors that bring their own text stay objects, so that it isn't fixed before rendering. A
 * refusal by the storage becomes a key for the same reason; anything else is reduced to a string
 * at once.
 */
export function toPresentationError(failure: unknown): PresentationError {
  if (failure instanceof LocalizedAuthError || failure instanceof PresentationFailure) return failure;
  if (isStorageRefusal(failure)) return { key: 'i18nAuth.storageRefused' };
  return errorText(failure);
}

export function renderPresentationError(error: PresentationError): string {
  if (typeof error === 'string') return error;
  if (error instanceof Error) return error.message;
  // Only the form with a key gets here. Its inner error is optional, and a missing one is filled
  // in as an empty string.
  return textForKey(error.key, { error: uiFailureText(error.error ?? '') });
}
