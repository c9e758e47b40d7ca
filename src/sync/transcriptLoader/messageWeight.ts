/** Estimates how much memory a message takes. */
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';

/** Assumed for a value that can't be turned into JSON. */
const UNREADABLE_VALUE_BYTES = 256;

/**
 * Counts texts, images and tool values, not the objects around them. A tool call includes its
 * children, to any depth, so a caller must not add those again.
 */
export function estimateMessageTextBytes(message: DisplayMessage): number {
  switch (message.kind) {
    case 'user-text':
    case 'agent-text':
      return weightOf(message.text) + sumOf(message.images ?? [], weightOf);
    case 'tool-call': {
      const { input, result, description } = message.tool;
      return (
        sumOf([input, result, description], weightOf) + sumOf(message.children, estimateMessageTextBytes)
      );
    }
    case 'agent-event':
      return weightOf(message.event);
  }
}

function weightOf(value: unknown): number {
  if (value === undefined || value === null) return 0;
  if (typeof value === 'string') return 2 * value.length;
  try {
    // A cyclic value or a bigint throws here. So does a function, for which `stringify` returns
    // undefined, which has no length.
    return 2 * JSON.stringify(value).length;
  } catch {
    return UNREADABLE_VALUE_BYTES;
  }
}

function sumOf<T>(values: readonly T[], weigh: (value: T) => number): number {
  return values.reduce((sum, value) => sum + weigh(value), 0);
}
