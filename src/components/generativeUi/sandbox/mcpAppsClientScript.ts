/**
 * The script at the start of every sandbox document. It provides the page with the objects `norvo` and `mcpApp`, marks
 * the page's messages, and reports its height and its errors.
 */
import { scriptJson } from '@/utils/scriptJson';
import type { SandboxTheme } from './sandboxTheme';

export const MCP_APPS_PROTOCOL_VERSION = '2026-01-26';

const REQUEST_TIMEOUT_MS = 20_000;
const SEND_INTERVAL_MS = 250;
const MAX_SENT_CHARS = 4000;

/** Written as a text, because phones keep no source code of functions. */
export function buildMcpAppsClientBootstrapScript(
  nonce: string,
  theme: SandboxTheme,
  autoResize: boolean,
): string {
  return `<script>(() => {
  'use strict';
  const host = window.parent === window ? null : window.parent;
  const channel = window.ReactNativeWebView;
  const asText = (value) => (value == null ? '' : String(value));

  const say = (message) => {
    const marked =
      message && typeof message === 'object' ? { ...message, __norvoWidget: ${scriptJson(nonce)} } : message;
    if (channel) channel.postMessage(typeof marked === 'string' ? marked : JSON.stringify(marked));
    else if (host) host.postMessage(marked, '*');
  };
  const notify = (method, params) => say({ jsonrpc: '2.0', method, params });

  // Other clients of the protocol post to the parent, and expect objects from it.
  let hasOwnClient = false;
  const parent = {
    postMessage(message, ...rest) {
      if (message?.jsonrpc !== '2.0') return host.postMessage(message, ...(rest.length ? rest : ['*']));
      hasOwnClient = true;
      say(message);
    },
  };
  if (host) {
    try {
      Object.defineProperty(window, 'parent', { value: parent });
    } catch {}
  }
  const forwardToOwnClient = (message) => {
    const event = new MessageEvent('message', { data: inStandardForm(message) });
    Object.defineProperty(event, 'source', { value: parent });
    dispatchEvent(event);
  };
  // They refuse an answer with an unknown name, or without one that the standard requires.
  const inStandardForm = (message) => {
    const { method, params, result } = message;
    if (method === 'ui/notifications/tool-result') return { ...message, params: toolResult(params.result) };
    if (!result?.hostInfo) return message;
    const { '--color-accent': accent, '--color-border': border, ...same } = result.hostContext.styles.variables;
    const variables = { ...same, '--color-ring-primary': accent, '--color-border-primary': border };
    const hostContext = { ...result.hostContext, styles: { variables } };
    const hostCapabilities = { openLinks: {}, serverTools: {}, message: { text: {} }, updateModelContext: { text: {} } };
    return { ...message, result: { ...result, hostContext, hostCapabilities } };
  };
  const toolResult = (result) => {
    if (Array.isArray(result?.content)) return result;
    const content = [{ type: 'text', text: typeof result === 'string' ? result : JSON.stringify(result) }];
    return result && typeof result === 'object' ? { content, structuredContent: result } : { content };
  };

  let requests = 0;
  const waiting = new Map();
  const request = (method, params = {}) =>
    new Promise((resolve, reject) => {
      const id = 'mcp_' + ++requests;
      const startTimer = () =>
        setTimeout(() => {
          waiting.delete(id);
          reject(new Error('MCP Apps RPC timeout: ' + method));
        }, ${REQUEST_TIMEOUT_MS});
      waiting.set(id, { resolve, reject, startTimer, timer: startTimer() });
      say({ jsonrpc: '2.0', id, method, params });
    });

  const data = Object.create(null);
  const listeners = { data: [], toolInput: [], toolResult: [] };
  const listen = (kind) => (listener) => {
    if (typeof listener === 'function') listeners[kind].push(listener);
  };
  const call = (kind, ...values) => {
    for (const listener of listeners[kind]) {
      try {
        listener(...values);
      } catch {}
    }
  };
  const handle = ({ id, method, params = {}, result, error }) => {
    if (method === 'ui/notifications/tool-input') call('toolInput', params.arguments);
    if (method === 'ui/notifications/tool-result') call('toolResult', params.result);
    if (method === 'ui/notifications/data-model-update' && params.values) {
      Object.assign(data, params.values);
      call('data', { ...data }, params.values);
    }
    const pending = method === undefined && waiting.get(id);
    if (!pending) return;
    waiting.delete(id);
    clearTimeout(pending.timer);
    if (error) pending.reject(new Error(error.message || 'RPC error'));
    else pending.resolve(result);
  };
  addEventListener('message', (event) => {
    if (event.source === parent) return;
    let message = event.data;
    try {
      if (typeof message === 'string') message = JSON.parse(message);
    } catch {
      return;
    }
    // The theme of the app has changed.
    for (const [name, value] of Object.entries(message?.__norvoStyles ?? {})) {
      document.documentElement.style.setProperty(name, value);
    }
    // The user may take any time to allow a call.
    const call = waiting.get(message?.__norvoCall?.id);
    if (call) {
      clearTimeout(call.timer);
      if (message.__norvoCall.hasStarted) call.timer = call.startTimer();
    }
    if (message?.jsonrpc !== '2.0') return;
    handle(message);
    if (hasOwnClient) forwardToOwnClient(message);
  });

  const offer = (name, value) => {
    Object.freeze(value);
    try {
      Object.defineProperty(window, name, { value, enumerable: true });
    } catch {
      window[name] = value;
    }
  };

  offer('mcpApp', {
    protocolVersion: '${MCP_APPS_PROTOCOL_VERSION}',
    async initialize(appInfo = { name: 'inline-mcp-app', version: '1.0.0' }) {
      const params = { protocolVersion: '${MCP_APPS_PROTOCOL_VERSION}', appInfo, appCapabilities: {} };
      const answer = await request('ui/initialize', params);
      notify('ui/notifications/initialized', {});
      return answer;
    },
    callTool: (name, args = {}) => request('tools/call', { name: asText(name), arguments: args }),
    sendMessage: (text) =>
      request('ui/message', { role: 'user', content: { type: 'text', text: asText(text) } }),
    openLink: (url) => request('ui/open-link', { url: asText(url) }),
    setData(key, value, subpath) {
      data[key] = value;
      notify('ui/notifications/data-model-change', { key: asText(key), value, subpath });
    },
    getData: () => ({ ...data }),
    onDataUpdate: listen('data'),
    onToolInput: listen('toolInput'),
    onToolResult: listen('toolResult'),
    callExtension: request,
  });

  let sentAt = -Infinity;
  const sendAnswer = (answer) => {
    const now = performance.now();
    if (now < sentAt + ${SEND_INTERVAL_MS}) return;
    sentAt = now;
    say(answer);
  };
  const jsonCopy = (value) => {
    try {
      return JSON.parse(JSON.stringify(value));
    } catch {
      return null;
    }
  };
  const PLATFORM_METHODS = new Map([
    ['platform.secureInput.prompt', 'norvo/secureInput.prompt'],
    ['platform.session.open', 'norvo/session.open'],
    ['platform.entry.context', 'norvo/entry.context'],
  ]);
  offer('norvo', {
    send: (text) => sendAnswer({ type: 'send', text: asText(text).slice(0, ${MAX_SENT_CHARS}) }),
    submit: ({ action, data = {}, label } = {}) =>
      sendAnswer({
        type: 'submit',
        action: asText(action),
        data: jsonCopy(data),
        ...(label != null && { label: String(label) }),
      }),
    resize(value) {
      const height = Number(value) || 0;
      say({ type: 'resize', height });
      notify('ui/notifications/size-changed', { height });
    },
    async call(method, params) {
      const extension = PLATFORM_METHODS.get(method);
      if (extension) return request(extension, params);
      const answer = await request('tools/call', { name: asText(method), arguments: params ?? {} });
      return answer?.structuredContent ?? answer;
    },
    theme: Object.freeze(${scriptJson(theme)}),
  });

  addEventListener('error', ({ message, error }) => {
    // Browsers report these for observers that only need another frame.
    if (/^ResizeObserver loop/.test(message)) return;
    say({ type: 'error', message: message || String(error) });
  });${autoResize ? REPORT_HEIGHT : ''}
})()</script>`;
}

/**
 * Reports the height of the page. A scroll height is never less than the frame's, so a shorter page is measured by its
 * content. If the page's height depends on its frame, for example when it is slightly taller than the window, the frame
 * would grow forever. After a few rounds, such a page keeps its height and scrolls.
 */
const REPORT_HEIGHT = `

  const root = document.documentElement;
  const measure = () => {
    const height = Math.ceil(root.scrollHeight || document.body?.scrollHeight || 0);
    if (height > innerHeight || !document.body) return height;
    const content = document.createRange();
    content.selectNodeContents(document.body);
    const end = Math.max(root.offsetHeight, content.getBoundingClientRect().bottom + scrollY);
    return Math.min(height, Math.ceil(end));
  };
  const differ = (one, other) => Math.abs(one - other) > 1;
  let requestedHeight = 0;
  let rounds = 0;
  // After an element was added, the page may have grown for another reason than its frame.
  let changed = false;
  new MutationObserver(() => { changed = true; }).observe(root, { childList: true, characterData: true, subtree: true });
  const report = () => {
    const height = measure();
    if (height === 0 || rounds === 3) return;
    requestedHeight = height;
    changed = false;
    say({ type: 'resize', height });
  };
  addEventListener('load', () => {
    report();
    if (window.ResizeObserver) new ResizeObserver(report).observe(root);
  });
  let [width, height] = [innerWidth, innerHeight];
  addEventListener('resize', () => {
    const gotRequestedHeight = innerWidth === width && innerHeight !== height && !differ(innerHeight, requestedHeight);
    [width, height] = [innerWidth, innerHeight];
    if (!gotRequestedHeight || changed || rounds === 3) return;
    rounds = differ(measure(), requestedHeight) ? rounds + 1 : 0;
    if (rounds === 3) root.style.overflowY = 'auto';
  });`;
