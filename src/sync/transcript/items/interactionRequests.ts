/** Finds out which tool calls ask the user for something, and under which id the machine keeps the request. */
import { isJsonObject, parseJson } from '@/utils/json';

/** Points at one request on one machine. */
export type InteractionLocator = {
  type: 'interaction';
  version: 1;
  machineId: string;
  requestId: string;
};

const INTERACTION_TOOLS: ReadonlySet<string> = new Set([
  'decision',
  'confirm_action',
  'ask_user',
  'request_secret',
  'request_handoff',
]);

export function isInteractionRequestTool(name: string | null | undefined): boolean {
  return INTERACTION_TOOLS.has(name?.trim().toLowerCase() ?? '');
}

/** Also true for an ordinary call whose permission request waits on the machine as a card. */
export function isInteractionRequestToolCall(name: string | null | undefined, result: unknown): boolean {
  return isInteractionRequestTool(name) || parkedPermissionCardId(result) !== null;
}

/** Null when the result names no request, or contradicts itself or the expected machine. */
export function interactionRequestId(
  name: string | null | undefined,
  result: unknown,
  machineId?: string | null,
): string | null {
  if (!isInteractionRequestTool(name)) return parkedPermissionCardId(result);
  const row = resultRow(result);
  if (!row) return null;

  const cardId = idOf(row.cardId);
  const requestId = idOf(row.requestId);
  if (cardId !== null && requestId !== null && cardId !== requestId) return null;
  const namedId = cardId ?? requestId;
  if (!isJsonObject(row.interaction) || !Object.hasOwn(row.interaction, 'locator')) return namedId;

  const locator = parseInteractionLocator(row.interaction.locator);
  if (!locator || (machineId && machineId !== locator.machineId)) return null;
  return namedId === null || namedId === locator.requestId ? locator.requestId : null;
}

export function parseInteractionLocator(value: unknown): InteractionLocator | null {
  if (!isJsonObject(value) || value.type !== 'interaction' || value.version !== 1) return null;
  const { machineId, requestId } = value;
  if (!isInteractionId(machineId) || !isInteractionId(requestId)) return null;
  return { type: 'interaction', version: 1, machineId, requestId };
}

/** Whether a value can be the id of a machine or a request in a locator or a link. */
export function isInteractionId(value: unknown): value is string {
  return typeof value === 'string' && /^[\w-][\w.:-]{0,255}$/.test(value);
}

function parkedPermissionCardId(result: unknown): string | null {
  // Every finished call passes here several times, and most results are long texts: few are worth searching or parsing.
  if (typeof result === 'string' && !(/^\s*\{/.test(result) && result.includes('permissionPending')))
    return null;
  const row = resultRow(result);
  return row?.permissionPending === true ? idOf(row.cardId) : null;
}

function resultRow(result: unknown): Record<string, unknown> | null {
  const value = typeof result === 'string' ? parseJson(result) : result;
  return isJsonObject(value) ? value : null;
}

function idOf(value: unknown): string | null {
  return typeof value === 'string' && value.trim() !== '' ? value : null;
}
