/**
 * Errors that carry the key of a text rather than the text, so that a screen always shows them in the current language.
 */
import { errorText, failureText } from '@/utils/errorText';
import { isUnansweredChange } from '@/utils/rpcError';
import { type TextKey, textForKey } from './index';

export class PresentationFailure extends Error {
  override name = 'PresentationFailure';
  readonly key: string;

  constructor(
    key: TextKey,
    readonly params?: object,
  ) {
    super();
    this.key = key;
  }

  override get message(): string {
    return textForKey(this.key, this.params);
  }

  override toString(): string {
    return this.message;
  }
}

/** What a screen keeps of a failure, to give to `uiFailureText` whenever it draws. */
export type UiFailure = PresentationFailure | string;

export function captureUiFailure(error: unknown): UiFailure {
  if (isUnansweredChange(error)) return new PresentationFailure('i18nSettings.outcomeUnknownHint');
  return error instanceof PresentationFailure ? error : failureText(error, errorText(error));
}

export function uiFailureText(captured: UiFailure): string {
  return typeof captured === 'string' ? captured : captured.message;
}
