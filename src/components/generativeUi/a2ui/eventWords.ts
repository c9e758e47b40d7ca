/** What an event of a surface tells the agent in the user's name. */
import { asJsonObject, isJsonObject } from '@/utils/json';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { revealHidden } from '@/utils/revealHidden';
import { itemText } from '../inline/uiValues';
import type { UserWords } from '../pieces/userWords';
import { formatBridgeMessage } from '../sandbox/submitEnvelope';
import { isDataBinding, isFunctionCall } from './a2uiMessages';
import type { A2uiSurfaceStore } from './a2uiSurfaceStore';
import { resolveDataPointer } from './dataPointer';
import { type A2uiEvaluationContext, evaluateArgs, evaluateDynamicValue } from './functions';
import { textsWithin, unshownTexts } from './shownPaths';
import type { A2uiSurface } from './surfaceRule';
import { openContext } from './typedData';

/** Precedes the event's name when the event has no text of its own. The agent reads this in every language. */
const EVENT_HEADLINE = '提交操作 ';

export type EventWords = UserWords & { name: string; data: Record<string, unknown>; userMessage: string };

/**
 * What the user has typed into hidden fields reaches the agent only within the event's data, which is marked so that
 * neither the conversation nor this device shows or keeps it.
 */
export function eventWords(
  store: A2uiSurfaceStore,
  surfaceId: string,
  event: Readonly<Record<string, unknown>>,
  context: A2uiEvaluationContext,
): EventWords {
  const open = openContext(store, surfaceId, context);
  const name = itemText(event.name);
  const data = evaluateArgs(event.context, context);
  const openData = evaluateArgs(event.context, open);
  const hidden = Object.keys(data).filter((key) => !plainDataEqual(data[key], openData[key]));
  const userMessage = revealHidden(itemText(evaluateDynamicValue(event.userMessage, open)).trim());
  const label = userMessage || EVENT_HEADLINE + name;
  const hasData = Object.keys(data).length > 0;
  const submit = { type: 'submit', action: name, label } as const;
  const source = { kind: 'widget', widgetId: surfaceId, ...(hidden.length > 0 && { hidden }) } as const;
  return {
    name,
    data,
    userMessage,
    text: hasData ? formatBridgeMessage({ ...submit, data }, source) : label,
    request: hasData ? { ...submit, data: openData } : { type: 'send', text: label },
    said: withFurtherWords(userMessage || spaced(name), [
      name,
      ...unreadTexts(event.context, openData, context.scopePath, store.getSurface(surfaceId)),
    ]),
    holdsSecret: hidden.length > 0,
  };
}

/** Adds those that a person would read as words, each once. */
function withFurtherWords(words: string, texts: readonly string[]): string[] {
  const parts = new Map<string, string>();
  for (const text of [words, ...texts.filter(readsAsWords).map(revealHidden)]) {
    const key = spaced(text).toLowerCase();
    if (!parts.has(key)) parts.set(key, text.trim());
  }
  return [...parts.values()];
}

/** Not a short name for programs, such as "room-17" or "book_trip". */
function readsAsWords(text: string): boolean {
  if (/\S\s+\S|\p{Lo}{4}/u.test(text)) return true;
  return (text.match(/\p{L}[-_.:,;/]+(?=\p{L})/gu)?.length ?? 0) >= NAME_MAX_PARTS;
}

const NAME_MAX_PARTS = 3;

const spaced = (name: string) => name.replace(/[-_.:]+/g, ' ').trim();

/** The texts and names that only the event contains, or data that no component shows. */
function unreadTexts(
  written: unknown,
  value: unknown,
  scopePath: string,
  surface: A2uiSurface | undefined,
): string[] {
  if (surface && isDataBinding(written)) {
    return unshownTexts(surface, value, resolveDataPointer(written['@path'], scopePath));
  }
  if (!isJsonObject(written) || isFunctionCall(written)) return textsWithin(value);
  const values = asJsonObject(value);
  return Object.entries(written).flatMap(([name, part]) => [
    name,
    ...unreadTexts(part, values[name], scopePath, surface),
  ]);
}
