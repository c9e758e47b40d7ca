/** A page's connection over the Chrome DevTools Protocol: numbered calls with their answers, and events. */
import { asJsonObject, parseJson } from '@/utils/json';

type Fields = Readonly<Record<string, unknown>>;

export type DevToolsConnection = {
  /** Rejects when the page refuses the call, or when the connection ends before the answer. */
  call(method: string, params?: Fields): Promise<Fields>;
  close(): void;
};

/** Resolves once the page can be controlled. `onClosed` is called when the connection ends without `close`. */
export function connectDevTools(
  url: string,
  { onEvent, onClosed }: { onEvent(method: string, params: Fields): void; onClosed(): void },
): Promise<DevToolsConnection> {
  const socket = new WebSocket(url);
  const calls = new Map<number, { resolve(result: Fields): void; reject(error: Error): void }>();
  let lastId = 0;
  let isClosing = false;

  const connection: DevToolsConnection = {
    call: (method, params = {}) =>
      new Promise((resolve, reject) => {
        if (socket.readyState !== WebSocket.OPEN) return reject(new Error(`${method}: no connection`));
        const id = ++lastId;
        calls.set(id, { resolve, reject });
        socket.send(JSON.stringify({ id, method, params }));
      }),
    close() {
      isClosing = true;
      socket.close();
    },
  };

  socket.addEventListener('message', ({ data }) => {
    const { id, method, params, result, error } = asJsonObject(parseJson(data));
    if (typeof method === 'string') return onEvent(method, asJsonObject(params));
    const call = typeof id === 'number' ? calls.get(id) : undefined;
    if (!call) return;
    calls.delete(Number(id));
    if (error === undefined) call.resolve(asJsonObject(result));
    else call.reject(new Error(String(asJsonObject(error).message)));
  });

  return new Promise((resolve, reject) => {
    socket.addEventListener('open', () => resolve(connection));
    socket.addEventListener('close', ({ code }) => {
      const ended = new Error(`The connection to the page ended (${code})`);
      reject(ended);
      for (const call of calls.values()) call.reject(ended);
      calls.clear();
      if (!isClosing) onClosed();
    });
  });
}
