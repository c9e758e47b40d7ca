/** Failures that a screen shows in the words of the moment: they carry the key of a text, not the text. */
import { errorText } from '@/utils/errorText';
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
  return error instanceof PresentationFailure ? error : errorText(error);
}

export function uiFailureText(captured: UiFailure): string {
  return typeof captured === 'string' ? captured : captured.message;
}
