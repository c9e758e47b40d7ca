/** What a page tells its frame besides answers, and how the frame knows its page. */
import { isJsonObject, parseJson } from '@/utils/json';
import { finiteNumber, itemText } from '../inline/uiValues';

const MAX_ERROR_CHARS = 200;

export type ControlMessage = { type: 'resize'; height: number } | { type: 'error'; message: string };

/** A page's message as an object, whether it came as one or as its JSON text. */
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

/** Marks the messages of one frame. */
export function nonceFromUuids(first: string, second: string): string {
  return (first + second).replaceAll('-', '');
}

/** Whether the browser agrees that the user is at work in a frame, whose events never reach the page around it. */
export function webGestureOnFrame(
  frame: Element | null | undefined,
  page: Pick<Document, 'activeElement'> | undefined = globalThis.document,
  browser: Partial<Pick<Navigator, 'userActivation'>> | undefined = globalThis.navigator,
): boolean {
  if (!frame || page?.activeElement !== frame) return false;
  return browser?.userActivation?.isActive ?? true;
}
