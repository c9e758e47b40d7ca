// @vitest-environment happy-dom
import { runInThisContext } from 'node:vm';
import { expect, test, vi } from 'vitest';
import { createFrameSession } from './frameSession';
import { buildMcpAppsClientBootstrapScript } from './mcpAppsClientScript';

const theme = { dark: false, text: '', muted: '', bg: '', panel: '', accent: '', accentOn: '', divider: '' };

test('a call has its time from the moment in which the user allows it', async () => {
  vi.useFakeTimers();
  let allow: (() => void) | undefined;
  const session = createFrameSession({
    mode: 'inline',
    submitSource: { kind: 'widget', widgetId: 'w' },
    theme,
    allowedTools: ['weather'],
    onCallTool: (_name, _args, onStart) => {
      allow = onStart;
      return new Promise(() => {});
    },
  });
  session.connect({ post: (data) => dispatchEvent(new MessageEvent('message', { data })) });
  session.noteStart();
  session.noteGesture('key');
  Object.assign(window, {
    ReactNativeWebView: { postMessage: (text: string) => void session.receive(JSON.parse(text)) },
  });
  const script = buildMcpAppsClientBootstrapScript(session.nonce, theme, false).replace(/<\/?script>/g, '');
  runInThisContext(script);

  const outcome = vi.fn();
  Reflect.get(window, 'norvo')
    .call('weather')
    .catch(({ message }: Error) => outcome(message));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(outcome).not.toHaveBeenCalled();
  allow?.();
  await vi.advanceTimersByTimeAsync(19_000);
  expect(outcome).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(outcome).toHaveBeenCalledExactlyOnceWith('MCP Apps RPC timeout: tools/call');
});
