/** Reads the A2UI messages in a fenced block, and builds the message that reports a user's action. */
import { asJsonObject, isJsonObject } from '@/utils/json';

/** Deeper JSON could cause a stack overflow in recursive functions. */
const MESSAGE_MAX_DEPTH = 64;

/** Besides its id and type, a component has the properties of its type, unchecked. */
export type A2uiComponent = Readonly<Record<string, unknown>> & {
  readonly id: string;
  readonly component: string;
};

export type A2uiMessage = { version: '1.0' } & (
  | {
      createSurface: {
        surfaceId: string;
        catalogId?: string;
        sendDataModel?: boolean;
        dataModel?: Readonly<Record<string, unknown>>;
        components?: readonly A2uiComponent[];
        metadata?: unknown;
      };
    }
  | { updateDataModel: { surfaceId: string; path?: string; value?: unknown } }
  | { updateComponents: { surfaceId: string; components: readonly A2uiComponent[] } }
  | { deleteSurface: { surfaceId: string } }
);

export type A2uiParseResult = { ok: boolean; messages: readonly A2uiMessage[]; errors: readonly string[] };

/**
 * Reads a single message, a list of messages, or several one after another. With `streaming` the text may still grow,
 * and only the messages that are complete so far are read. Until there is one, the result is not ok.
 */
export function parseA2uiMessages(
  text: string,
  { streaming = false }: { streaming?: boolean } = {},
): A2uiParseResult {
  const messages: A2uiMessage[] = [];
  const errors: string[] = [];
  const read = (written: unknown) => {
    const { message, error } = readMessage(written);
    if (message) messages.push(message);
    if (error) errors.push(error);
  };
  const { objects, rest, isTooDeep } = splitObjects(text);
  for (const object of objects) {
    try {
      const value: unknown = JSON.parse(object);
      // Some transports wrap the list in an object.
      if (isJsonObject(value) && Array.isArray(value.messages)) value.messages.forEach(read);
      else read(value);
    } catch (error) {
      errors.push(reasonOf(error));
    }
  }
  if (isTooDeep) errors.push('The JSON is nested too deeply');
  else if (rest && !streaming) errors.push(jsonError(rest));
  return { ok: messages.length > 0 || (!streaming && errors.length === 0), messages, errors };
}

function jsonError(text: string): string {
  try {
    JSON.parse(text);
    return 'An A2UI message must be a JSON object';
  } catch (error) {
    return reasonOf(error);
  }
}

/** The parser's error may quote the text, since the fence is shown beside it. */
function reasonOf(error: unknown): string {
  return error instanceof Error ? error.message : 'Invalid A2UI v1.0 JSON';
}

/** A string up to its closing quote, or to the end of the streamed text, or a bracket. */
const JSON_TOKEN = /"[^"\\]*(?:\\[\s\S][^"\\]*)*(?:"|\\?$)|[{}[\]]/g;

/** Returns the outermost complete objects, whether they are in a list or not, and the remaining text. */
function splitObjects(text: string): { objects: string[]; rest: string; isTooDeep: boolean } {
  const objects: string[] = [];
  let between = '';
  let end = 0;
  let start = 0;
  let depth = 0;
  for (const { 0: token, index } of text.matchAll(JSON_TOKEN)) {
    if (token === '{' || (token === '[' && depth > 0)) {
      if (depth === 0) start = index;
      depth++;
      if (depth > MESSAGE_MAX_DEPTH) return { objects, rest: '', isTooDeep: true };
    } else if ((token === '}' || token === ']') && depth > 0) {
      depth--;
      if (depth > 0) continue;
      between += text.slice(end, start);
      end = index + 1;
      objects.push(text.slice(start, end));
    }
  }
  const rest = (between + text.slice(end)).replace(/^[\s,[\]]+/, '').trimEnd();
  return { objects, rest, isTooDeep: false };
}

/** Ignores a message of an unknown type, and reports an error for one that lacks a required field. */
function readMessage(written: unknown): { message?: A2uiMessage; error?: string } {
  if (!isJsonObject(written)) return { error: 'An A2UI message must be a JSON object' };
  const { version = '1.0' } = written;
  if (!/^v?1(\.0)?$/.test(String(version))) return { error: `Unsupported A2UI version: ${version}` };
  const kind = MESSAGE_KINDS.find((name) => Object.hasOwn(written, name));
  if (!kind) return {};
  const body = written[kind];
  if (!isJsonObject(body) || typeof body.surfaceId !== 'string')
    return { error: `${kind} lacks a surfaceId` };
  return { message: { version: '1.0', ...readBody(kind, body.surfaceId, body) } };
}

/** When a message has several of these fields, the first one counts. */
const MESSAGE_KINDS = ['createSurface', 'updateDataModel', 'updateComponents', 'deleteSurface'] as const;

function readBody(
  kind: (typeof MESSAGE_KINDS)[number],
  surfaceId: string,
  { catalogId, sendDataModel, dataModel, components, metadata, path, value }: Record<string, unknown>,
) {
  switch (kind) {
    case 'createSurface':
      return {
        createSurface: {
          surfaceId,
          catalogId: typeof catalogId === 'string' ? catalogId : undefined,
          sendDataModel: sendDataModel === true,
          dataModel: asJsonObject(dataModel),
          components: readComponents(components),
          metadata,
        },
      };
    case 'updateDataModel':
      return { updateDataModel: { surfaceId, path: typeof path === 'string' ? path : undefined, value } };
    case 'updateComponents':
      return { updateComponents: { surfaceId, components: readComponents(components) } };
    case 'deleteSurface':
      return { deleteSurface: { surfaceId } };
  }
}

function readComponents(components: unknown): A2uiComponent[] {
  return Array.isArray(components) ? components.filter(isComponent) : [];
}

function isComponent(value: unknown): value is A2uiComponent {
  return isJsonObject(value) && typeof value.id === 'string' && typeof value.component === 'string';
}

/** Whether the value is a reference into the surface's data. */
export function isDataBinding(value: unknown): value is { '@path': string } {
  return isJsonObject(value) && typeof value['@path'] === 'string';
}

export type A2uiFunctionCall = { '@call': string; args?: unknown };

export function isFunctionCall(value: unknown): value is A2uiFunctionCall {
  return isJsonObject(value) && typeof value['@call'] === 'string';
}

export type A2uiActionMessage = {
  version: '1.0';
  action: {
    name: string;
    surfaceId: string;
    sourceComponentId: string;
    timestamp: string;
    userMessage?: string;
    context: Record<string, unknown>;
  };
};

/** Builds the message that reports a user's action to the agent. */
export function buildActionMessage(
  action: Omit<A2uiActionMessage['action'], 'timestamp'>,
): A2uiActionMessage {
  return { version: '1.0', action: { ...action, timestamp: new Date().toISOString() } };
}
