/** The messages from a page to its frame that aren't answers, and how the frame identifies its page. */
import { isJsonObject, parseJson } from '@/utils/json';
import { finiteNumber, itemText } from '../inline/uiValues';

const MAX_ERROR_CHARS = 200;

export type ControlMessage = { type: 'resize'; height: number } | { type: 'error'; message: string };

/** Reads a page's message, which is an object or its JSON text. */
export function readPageMessage(message: unknown): Record<string, unknown> | null {
  const value = typeof message === 'string' ? parseJson(message) : message;
  return isJsonObject(value) ? value : null;
}

export function readControlMessage(
  message: unknown,
  nonce: string,
  fromFrame: boolean,
): ControlMessage | null {
  const read = fromFrame ? readPageMessage(message) : null;
  if (!read || read.__norvoWidget !== nonce) return null;
  if (read.type === 'error') {
    return { type: 'error', message: itemText(read.message).slice(0, MAX_ERROR_CHARS) };
  }
  const height = read.type === 'resize' ? finiteNumber(read.height) : undefined;
  return height === undefined ? null : { type: 'resize', height };
}

/** Creates the nonce that marks the messages of one frame. */
export function nonceFromUuids(first: string, second: string): string {
  return (first + second).replaceAll('-', '');
}

/** Whether the browser reports a user gesture in a frame, whose events never reach the page around it. */
export function webGestureOnFrame(
  frame: Element | null | undefined,
  page: Pick<Document, 'activeElement'> | undefined = globalThis.document,
  browser: Partial<Pick<Navigator, 'userActivation'>> | undefined = globalThis.navigator,
): boolean {
  if (!frame || page?.activeElement !== frame) return false;
  return browser?.userActivation?.isActive ?? true;
}
