/**
 * Connects the page of a host plugin with its plugin and the app, by the app's own messages or those of MCP Apps. A
 * bridge serves one document: when the page reloads itself, it gets a new one.
 */
import { createMcpAppsHostBridge } from '@/components/generativeUi/sandbox/mcpAppsHostBridge';
import type { SandboxTheme } from '@/components/generativeUi/sandbox/sandboxTheme';
import { askMachine } from '@/sync/ops/envelope';
import { pluginPageParams, requirePluginOwnerScope } from '@/sync/ops/plugins';
import { pageSessionId } from '@/sync/uiSlots/userPageBridge';
import type { SecureInputRequest } from '@/sync/vault/secureInput';
import { failureText } from '@/utils/errorText';
import { asJsonObject, isJsonObject } from '@/utils/json';

const NO_SCOPED_INPUT = 'Scoped secure input is not supported by this host';
const SECURE_INPUT_TEXTS = ['title', 'message', 'placeholder', 'submitLabel'] as const;

export type PluginPageBridgeOptions = {
  machineId: string;
  pluginId: string;
  /** The conversation to which the page is bound. */
  ownerSessionId?: string;
  /** The plugin's methods that the page may call. */
  allowedMethods: readonly string[];
  /** Overrides the parameters of every call. */
  contextParams?: Readonly<Record<string, string>>;
  theme: SandboxTheme;
  locale: string;
  post: (text: string) => void;
  askSecret: (request: SecureInputRequest) => void;
  openSession: (sessionId: string) => void;
};

type Reply = { success: unknown; data?: unknown; error?: unknown };

export type PluginPageBridge = ReturnType<typeof createPluginPageBridge>;

export function createPluginPageBridge(options: PluginPageBridgeOptions) {
  const { machineId, pluginId, ownerSessionId, allowedMethods, contextParams } = options;
  let isClosed = false;
  const post = (message: object) => {
    if (!isClosed) options.post(JSON.stringify(message));
  };

  const callPlugin = async (method: string, params: unknown) => {
    await requirePluginOwnerScope(machineId, ownerSessionId);
    if (isClosed) throw new Error('The page was closed');
    return askMachine(machineId, 'plugin-rpc', {
      pluginId,
      method,
      params: pluginPageParams(asJsonObject(params), contextParams ?? {}),
      ownerSessionId,
    });
  };

  const askSecret = (params: Record<string, unknown>) => {
    // The dialog doesn't know projects, and would store the secret for all of them.
    if (ownerSessionId !== undefined) throw new Error(NO_SCOPED_INPUT);
    options.askSecret(readSecureInput(params));
  };

  const mcpApps = createMcpAppsHostBridge({
    nonce: '',
    theme: options.theme,
    locale: options.locale,
    allowedTools: allowedMethods,
    entryContext: contextParams,
    postToGuest: post,
    onCallTool: async (method, params) => {
      const { success, data, error } = await callPlugin(method, params);
      if (success === false) throw new Error(failureText(error, `Plugin RPC failed: ${method}`));
      return data;
    },
    onSecureInputPrompt: askSecret,
    onOpenSession: options.openSession,
  });

  const answer = async (method: string, params: Record<string, unknown>): Promise<Reply> => {
    switch (method) {
      case 'platform.session.open':
        if (!pageSessionId(params.session_id)) return { success: false, error: 'invalid session_id' };
        return { success: true, data: { opened: true } };
      case 'platform.secureInput.prompt':
        if (ownerSessionId === undefined && (typeof params.action !== 'string' || !params.action)) {
          return { success: false, error: 'secure input requires an action' };
        }
        askSecret(params);
        return { success: true, data: { opened: true } };
      default: {
        if (!allowedMethods.includes(method)) {
          return { success: false, error: `method not allowed: ${method}` };
        }
        const { success = true, data, error } = await callPlugin(method, params);
        return { success, data, error };
      }
    }
  };

  return {
    /** Handles a message of the page. Never rejects. */
    async handleMessage(message: unknown): Promise<void> {
      if (!isJsonObject(message) || isClosed) return;
      const now = Date.now();
      // The user has opened this page, and it belongs to a plugin that they installed: it needs no gesture for each
      // call.
      mcpApps.noteGesture(now);
      if (await mcpApps.handleGuestMessage(message, { fromFrame: true, now, requireNonce: false })) return;

      const { __norvo: isCall, id, method } = message;
      if (isCall !== true || id === undefined || id === null || typeof method !== 'string') return;
      const params = asJsonObject(message.params);
      const reply = await answer(method, params).catch(
        (error): Reply => ({ success: false, error: failureText(error) }),
      );
      post({ __norvoReply: true, id, ...reply });
      const sessionId = method === 'platform.session.open' && pageSessionId(params.session_id);
      if (sessionId) options.openSession(sessionId);
    },

    noteTheme: (theme: SandboxTheme) => mcpApps.notifyHostContextChanged(theme),

    noteSecureInput: (done: { action: string; message?: string }) =>
      post({ __norvoEvent: 'secureInputCompleted', action: done.action, message: done.message }),

    /** Called when the page is gone. Its running calls go on, but get no answer. */
    close(): void {
      isClosed = true;
    },
  };
}

function readSecureInput(params: Record<string, unknown>): SecureInputRequest {
  const texts = SECURE_INPUT_TEXTS.flatMap((name) => {
    const text = params[name];
    return typeof text === 'string' ? [[name, text]] : [];
  });
  const args = isJsonObject(params.args) && {
    args: Object.fromEntries(Object.entries(params.args).map(([name, value]) => [name, String(value ?? '')])),
  };
  return { action: String(params.action ?? ''), ...Object.fromEntries(texts), ...args };
}
