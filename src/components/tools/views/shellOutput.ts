/** Reads what a shell call has printed, and what its running command asks for. */

import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { isJsonObject } from '@/utils/json';
import { textIn } from '../toolRule';
import { toolResultSchemas } from '../toolSchemas';
import { toolValueText } from '../toolText';

/** The prompt of a running command that waits for a line on its standard input. */
export type TerminalInteraction = {
  prompt: string | null;
  placeholder: string | null;
  requestId: string | null;
};

export function getTerminalInteraction(request: unknown): TerminalInteraction | null {
  const prompt = textIn(request);
  if (prompt) return { prompt, placeholder: null, requestId: null };
  if (!isJsonObject(request)) return null;
  return {
    prompt: pickString(request, ['prompt', 'message', 'description', 'question', 'label', 'text']),
    placeholder: pickString(request, ['placeholder', 'hint', 'defaultInput']),
    requestId: pickString(request, ['requestId', 'request_id', 'id']),
  };
}

function pickString(record: Record<string, unknown>, fields: readonly string[]): string | null {
  return fields.map((field) => textIn(record[field])).find((text) => text !== null) ?? null;
}

export type ShellOutput = { stdout: string | null; stderr: string | null; error: string | null };

/** The output in the call's result. Null before the call has ended, and when it has no result. */
export function shellResultOutput({ state, result }: Pick<ToolCall, 'state' | 'result'>): ShellOutput | null {
  const output = { stdout: null, stderr: null, error: null };
  if (state === 'error') return typeof result === 'string' ? { ...output, error: result } : null;
  if (state !== 'completed' || result === undefined || result === null) return null;
  if (typeof result === 'string') return { ...output, stdout: result };
  const { data } = toolResultSchemas.Bash.safeParse(result);
  if (!data) return { ...output, stdout: compactJson(result) };
  return { ...output, stdout: data.stdout ?? null, stderr: data.stderr ?? null };
}

function compactJson(value: unknown): string {
  try {
    return JSON.stringify(value);
  } catch {
    // Nested too deep for the engine.
    return toolValueText(value);
  }
}

const LINE_FEED = 10;
const CARRIAGE_RETURN = 13;

/** A line end at the end of the text begins one more line. */
export function countLines(text: string): number {
  let count = 1;
  for (let at = 0; at < text.length; at += 1) {
    const code = text.charCodeAt(at);
    if (code === LINE_FEED || (code === CARRIAGE_RETURN && text.charCodeAt(at + 1) !== LINE_FEED)) count += 1;
  }
  return count;
}

/** Colours, cursor moves and window titles, which a command writes for a terminal to act on. */
const CONTROL_SEQUENCE =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what it looks for
  /\u001b(?:\[[0-?]*[ -/]*(?:[@-~]|$)|\][^\u0007\u001b]*(?:\u0007|\u001b\\)|[ -/]*[0-~]?)/g;

/** The text as a terminal would show it. */
export function terminalText(text: string): string {
  return text.replace(CONTROL_SEQUENCE, '').replace(/\r\n?/g, '\n');
}
