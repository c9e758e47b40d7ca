/**
 * What the user has typed into a hidden field of an interface goes to the agent within the message. The message names
 * such values, so that this app neither shows nor keeps them.
 */
import { asJsonObject, isJsonObject, parseJson } from './json';

/** Shown in place of such a value. */
export const HIDDEN_VALUE = '••••••';

type Answer = { data: Readonly<Record<string, unknown>>; source: unknown };

/** The data of an answer, in which `source.hidden` lists the names of the hidden values. */
export function dataWithoutHidden({ data, source }: Answer): Record<string, unknown> {
  const { hidden } = asJsonObject(source);
  const isHidden = (name: string) => Array.isArray(hidden) && hidden.includes(name);
  return Object.fromEntries(
    Object.entries(data).map(([name, value]) => [name, isHidden(name) ? HIDDEN_VALUE : value]),
  );
}

const FENCE = '```norvo-submit';
const ANSWER = new RegExp(`^(${FENCE}\\n)(.*)$`, 'gm');

/** Where the answer of an interface begins in a message. It stands at the end; -1 if there is none. */
export const answerStart = (text: string): number => text.indexOf(FENCE);

/** The readable part of a message, for an excerpt of it. A machine may have cut the rest anywhere. */
export function withoutAnswer(text: string): string {
  const at = answerStart(text);
  return at < 0 ? text : text.slice(0, at).trimEnd();
}

/** Whether this is a text that the device has stored, in which the agent would find dots for a password. */
export function lacksHiddenValues(text: string): boolean {
  return text.includes('"hidden":') && text.includes(JSON.stringify(HIDDEN_VALUE));
}

/** The text of a message as this device may store it. */
export function withoutHiddenValues(text: string): string {
  if (!text.includes('"hidden":')) return text;
  return text.replace(ANSWER, (written, fence: string, json: string) => {
    const answer = parseJson(json);
    if (!isJsonObject(answer) || !isJsonObject(answer.data)) return written;
    const { data, source } = answer;
    return fence + JSON.stringify({ ...answer, data: dataWithoutHidden({ data, source }) });
  });
}
