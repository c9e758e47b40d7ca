/** The host's side of MCP Apps, the protocol between a tool's page and the app that shows it. */
import { errorText } from '@/utils/errorText';
import { asJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { getByPointer } from '../a2ui/dataPointer';
import { asNum } from '../inline/uiValues';
import { isFreshGesture, isMarked } from './bridgeGate';
import { readPageMessage } from './frameMessages';
import { MCP_APPS_PROTOCOL_VERSION } from './mcpAppsClientScript';
import type { SandboxTheme } from './sandboxTheme';
import { MAX_TEXT_CHARS } from './submitEnvelope';

const SESSION_ID = /^[A-Za-z0-9_.:-]{1,128}$/;

const CODES = {
  unknown: -32601,
  noGesture: -32001,
  noExecutor: -32603,
  failed: -32000,
  badParams: -32602,
} as const;

type Params = Record<string, unknown>;

export type McpAppsHostOptions = {
  /** Marks the messages of the page. */
  nonce: string;
  theme: SandboxTheme;
  locale?: string;
  /** The only tools that the page may call. */
  allowedTools?: readonly string[];
  /** The page's data keys, with the path in the host's data that each mirrors. */
  dataPaths?: Readonly<Record<string, string>>;
  entryContext?: unknown;
  postToGuest: (message: object) => void;
  /** `requestId` is what the page calls its request. */
  onCallTool?: (name: string, args: Params, requestId: unknown) => Promise<unknown>;
  onResize?: (height: number) => void;
  onOpenLink?: (url: string) => void;
  onQueueUserMessage?: (text: string) => unknown;
  onUpdateModelContext?: (params: Params) => void;
  onDataModelChange?: (path: string, value: unknown) => void;
  onSecureInputPrompt?: (params: Params) => void;
  onOpenSession?: (sessionId: string) => void;
};

export type GuestMessageOrigin = { fromFrame: boolean; now: number; requireNonce?: boolean };

/** An error that is sent to the page as the answer to its request. */
class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

export function createMcpAppsHostBridge(options: McpAppsHostOptions) {
  const { nonce, theme, locale = 'zh-Hans', dataPaths, postToGuest } = options;
  const allowedTools = new Set<unknown>(options.allowedTools);
  /** The JSON text of each mirrored value when it was last sent or received. */
  const lastValues = new Map<string, string | undefined>();
  let gestureAt = Number.NEGATIVE_INFINITY;
  let initialized = false;
  /** Above 0 while the page's change is being written into the host's data, so that it isn't sent back to the page. */
  let applying = 0;

  const notify = (method: string, params: object) => postToGuest({ jsonrpc: '2.0', method, params });

  const requireGesture = (method: string, now: number) => {
    if (isFreshGesture(gestureAt, now)) return;
    throw new Refusal(CODES.noGesture, `Physical user gesture required for ${method}`);
  };

  const callTool = async ({ name, arguments: args }: Params, now: number, id: unknown) => {
    const tool = trimmed(name);
    if (!tool || !allowedTools.has(tool)) {
      throw new Refusal(CODES.unknown, `Tool not allowed by host policy: ${tool || '<empty>'}`);
    }
    requireGesture('tools/call', now);
    if (!options.onCallTool) throw new Refusal(CODES.noExecutor, 'Host tool executor unavailable');
    const result = await options.onCallTool(tool, asJsonObject(args), id);
    const text = typeof result === 'string' ? result : (JSON.stringify(result) ?? 'null');
    const isStructured = typeof result === 'object' && result !== null;
    return { content: [{ type: 'text', text }], ...(isStructured && { structuredContent: result }) };
  };

  const openLink = (params: Params, now: number) => {
    requireGesture('ui/open-link', now);
    const url = trimmed(params.url);
    if (!/^https:\/\//i.test(url)) throw new Refusal(CODES.badParams, 'Only https:// URLs are permitted');
    options.onOpenLink?.(url);
    return { opened: true };
  };

  const queueMessage = async (params: Params, now: number) => {
    requireGesture('ui/message', now);
    const text = messageWords(params);
    if (!text) throw new Refusal(CODES.badParams, 'Empty ui/message text');
    await options.onQueueUserMessage?.(text.slice(0, MAX_TEXT_CHARS));
    return { queued: true };
  };

  const promptSecureInput = (params: Params) => {
    if (!trimmed(params.action)) {
      throw new Refusal(CODES.badParams, 'norvo/secureInput.prompt requires a non-empty action');
    }
    options.onSecureInputPrompt?.(params);
    return { opened: true };
  };

  const openSession = ({ session_id, sessionId }: Params) => {
    const id = String(session_id ?? sessionId ?? '').trim();
    if (!SESSION_ID.test(id)) throw new Refusal(CODES.badParams, 'Invalid session_id');
    options.onOpenSession?.(id);
    return { opened: true };
  };

  const changeData = ({ key, value, subpath }: Params) => {
    if (typeof key !== 'string' || !key || !dataPaths || !options.onDataModelChange) return;
    const path = Object.hasOwn(dataPaths, key) ? dataPaths[key] : undefined;
    if (path === undefined) return;
    const isPart = typeof subpath === 'string' && subpath !== '';
    applying += 1;
    try {
      if (!isPart) lastValues.set(key, JSON.stringify(value));
      options.onDataModelChange(
        isPart ? `${path.replace(/\/+$/, '')}/${subpath.replace(/^\/+/, '')}` : path,
        value,
      );
    } finally {
      applying -= 1;
    }
  };

  const requests = new Map<string, (params: Params, now: number, id: unknown) => unknown>([
    ['ui/initialize', () => initializeResult(theme, locale)],
    ['tools/call', callTool],
    ['ui/open-link', openLink],
    ['ui/message', queueMessage],
    [
      'ui/update-model-context',
      (params) => {
        options.onUpdateModelContext?.(params);
        return { updated: true };
      },
    ],
    ['norvo/entry.context', () => options.entryContext ?? null],
    ['norvo/secureInput.prompt', promptSecureInput],
    ['norvo/session.open', openSession],
  ]);

  const notifications = new Map<string, (params: Params) => void>([
    [
      'ui/notifications/initialized',
      () => {
        initialized = true;
      },
    ],
    [
      'ui/notifications/size-changed',
      (params) => {
        const height = asNum(params.height);
        if (height > 0) options.onResize?.(Math.ceil(height));
      },
    ],
    ['ui/notifications/data-model-change', changeData],
  ]);

  const answer = async (method: string, params: Params, now: number, id: unknown) => {
    try {
      const run = requests.get(method);
      if (!run) throw new Refusal(CODES.unknown, `Method not found: ${method}`);
      return { result: await run(params, now, id) };
    } catch (error) {
      const code = error instanceof Refusal ? error.code : CODES.failed;
      return { error: { code, message: errorText(error) || String(error) } };
    }
  };

  return {
    /** Records that the user has touched the page. */
    noteGesture(time: number): void {
      gestureAt = time;
    },
    isInitialized: () => initialized,

    /** Returns false for a message of another protocol. A message without the page's mark is ignored. */
    async handleGuestMessage(
      message: unknown,
      { fromFrame, now, requireNonce = true }: GuestMessageOrigin,
    ): Promise<boolean> {
      const read = fromFrame ? readPageMessage(message) : null;
      if (read?.jsonrpc !== '2.0' || typeof read.method !== 'string') return false;
      if (requireNonce && !isMarked(read, nonce)) return true;
      const params = asJsonObject(read.params);
      const take = notifications.get(read.method);
      if (take) {
        try {
          take(params);
        } catch (error) {
          frontendLog(`[mcp-app] ${read.method} failed: ${errorText(error)}`, 'warn');
        }
        return true;
      }
      const outcome = await answer(read.method, params, now, read.id);
      if (read.id !== undefined) postToGuest({ jsonrpc: '2.0', id: read.id, ...outcome });
      return true;
    },

    notifyToolInput: (args: unknown) => notify('ui/notifications/tool-input', { arguments: args }),
    notifyToolResult: (result: unknown) => notify('ui/notifications/tool-result', { result }),
    notifyHostContextChanged: (changed: SandboxTheme, changedLocale?: string) =>
      notify('ui/notifications/host-context-changed', {
        theme: themeName(changed),
        ...(changedLocale !== undefined && { locale: changedLocale }),
      }),

    /** Sends all mirrored values when one of them has changed. */
    pushOuterDataModel(outerDataModel: unknown): void {
      if (applying > 0 || !dataPaths) return;
      const values = Object.entries(dataPaths).map(([key, path]): [string, unknown] => [
        key,
        getByPointer(outerDataModel, path),
      ]);
      let changed = false;
      for (const [key, value] of values) {
        const text = JSON.stringify(value);
        if (text === lastValues.get(key)) continue;
        lastValues.set(key, text);
        changed = true;
      }
      if (changed) notify('ui/notifications/data-model-update', { values: Object.fromEntries(values) });
    },
  };
}

function initializeResult(theme: SandboxTheme, locale: string) {
  return {
    protocolVersion: MCP_APPS_PROTOCOL_VERSION,
    hostInfo: { name: 'Norvo', version: '2.0' },
    hostContext: {
      theme: themeName(theme),
      locale,
      styles: {
        variables: {
          '--color-background-primary': theme.bg,
          '--color-background-secondary': theme.panel,
          '--color-text-primary': theme.text,
          '--color-text-secondary': theme.muted,
          '--color-accent': theme.accent,
          '--color-border': theme.divider,
        },
      },
    },
    capabilities: {
      tools: { call: true },
      openLinks: {},
      messages: { text: true },
      dataModel: { twoWaySync: true },
      experimental: { norvo: { secureInput: true, sessionOpen: true, entryContext: true } },
    },
  };
}

function themeName({ dark }: SandboxTheme): 'dark' | 'light' {
  return dark ? 'dark' : 'light';
}

function trimmed(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}

/** The text of a message, whose content is a text, one block or several. */
function messageWords({ text, content }: Params): string {
  if (typeof text === 'string') return text.trim();
  const pieces = Array.isArray(content) ? content : [content];
  return pieces
    .map((piece) => asJsonObject(piece).text)
    .filter((words) => typeof words === 'string' && words !== '')
    .join('\n')
    .trim();
}
