/** A window of WebKitGTK, the engine of the desktop host on Linux. WebDriver controls it on a display of its own. */
import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import { createServer } from 'node:net';
import { dirname } from 'node:path';
import { vi } from 'vitest';
import { z } from 'zod';

/**
 * How long the driver may take to answer its first status request.
 */
const DRIVER_START_MS = 30_000;
/** WebDriver's codes for keys without a character. */
export const KEYS = { enter: '\uE007', escape: '\uE00C' } as const;

/**
 * What the driver puts into the value of a failed response.
 */
const FailureSchema = z.object({ error: z.string(), message: z.string() });

export type WebKitWindow = {
  goto(url: string): Promise<void>;
  /** The function is sent as source text, so it can use only its arguments and the page's globals. */
  evaluate<Args extends unknown[], Result>(
    inPage: (...args: Args) => Result,
    ...args: Args
  ): Promise<Awaited<Result>>;
  /**
   * Counted from the corner of the viewport, as getBoundingClientRect does, so its results can be
   * passed on unchanged.
   */
  move(to: { x: number; y: number }): Promise<void>;
  click(at: { x: number; y: number }): Promise<void>;
  /** Types into the focused element. */
  type(keys: string): Promise<void>;
  resize(width: number, height: number): Promise<void>;
  screenshot(path: string): void;
  close(): Promise<void>;
};

/**
 * Starts a virtual display, then the driver on it, then a session. Every method of the window but
 * the screenshot becomes an HTTP request to that driver.
 */
export async function openWebKitWindow(): Promise<WebKitWindow> {
  // With -displayfd, Xvfb picks a free display number and writes it to the given descriptor, here
  // its standard output.
  const screen = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', '1400x1000x24'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  await once(screen, 'spawn');
  const display = `:${String(await once(screen.stdout, 'data')).trim()}`;
  const port = await freePort();
  const env = { ...process.env, DISPLAY: display, WEBKIT_DISABLE_COMPOSITING_MODE: '1', NO_AT_BRIDGE: '1' };
  const driver = spawn('WebKitWebDriver', [`--port=${port}`], { env, stdio: 'ignore' });
  // The driver goes first, as it runs on the display.
  const stopPrograms = async () => {
    await stop(driver);
    await stop(screen);
  };

  async function request<Value>(method: string, path: string, body?: object): Promise<Value> {
    const response = await fetch(`http://127.0.0.1:${port}${path}`, { method, body: JSON.stringify(body) });
    // WebDriver wraps results and errors alike in a value.
    const { value } = await response.json();
    if (response.ok) return value;
    const { error, message } = FailureSchema.parse(value);
    throw new Error(`WebKit: ${error} at ${path}: ${message}`);
  }

  let session: string;
  // If this fails, the caller gets no window to close, so both programs must be stopped here.
  try {
    await once(driver, 'spawn');
    // A spawned process may not listen on its port yet, so the request is repeated until it is
    // answered.
    await vi.waitFor(() => request('GET', '/status'), DRIVER_START_MS);
    const { sessionId } = await request<{ sessionId: string }>('POST', '/session', { capabilities: {} });
    session = `/session/${sessionId}`;
  } catch (error) {
    await stopPrograms();
    throw error;
  }
  const perform = (type: 'key' | 'pointer', actions: object[]) =>
    request<void>('POST', `${session}/actions`, { actions: [{ type, id: type, actions }] });

  return {
    goto: (url) => request('POST', `${session}/url`, { url }),
    // The function's source becomes an expression that is called with the sent arguments. A
    // promise it returns is awaited, and undefined arrives as null, as results travel as JSON.
    evaluate: (inPage, ...args) =>
      request('POST', `${session}/execute/sync`, { script: `return (${inPage})(...arguments)`, args }),
    move: ({ x, y }) => perform('pointer', [{ type: 'pointerMove', x: Math.round(x), y: Math.round(y) }]),
    click: ({ x, y }) =>
      perform('pointer', [
        { type: 'pointerMove', x: Math.round(x), y: Math.round(y) },
        { type: 'pointerDown', button: 0 },
        { type: 'pointerUp', button: 0 },
      ]),
    // Spreading splits by code points, so a character made of two UTF-16 units stays one key.
    type: (keys) =>
      perform(
        'key',
        [...keys].flatMap((value) => [
          { type: 'keyDown', value },
          { type: 'keyUp', value },
        ]),
      ),
    resize: (width, height) => request('POST', `${session}/window/rect`, { width, height }),
    // The driver's own screenshot command never returns.
    screenshot: (path) => {
      // Captures the whole display instead, and returns only once the command has ended.
      mkdirSync(dirname(path), { recursive: true });
      execFileSync('import', ['-window', 'root', path], { env });
    },
    // The programs are stopped even if the session can't be ended.
    close: () => request<void>('DELETE', session).finally(stopPrograms),
  };
}

async function stop(program: ChildProcess): Promise<void> {
  // For a process that has already ended, kill returns false, and waiting for its exit would never
  // finish.
  if (program.kill()) await once(program, 'exit');
}

async function freePort(): Promise<number> {
  // Port 0 lets the system choose a free one.
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = z.object({ port: z.number() }).parse(server.address());
  // The port must be released before the driver can listen on it.
  await once(server.close(), 'close');
  return port;
}
