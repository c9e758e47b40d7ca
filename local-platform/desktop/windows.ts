/**
 * The open windows of the desktop host. Each is a browser tab that receives the host's events over one lasting
 * connection.
 */
import { Readable } from 'node:stream';
import type { Reply } from '../server/http';
import type { LocalListener } from '../server/machines';

export type HostEvent = { event: string; payload: unknown };

type HostMessage =
  | HostEvent
  /** Calls a function that the page has passed to the host, such as the receiving end of a channel. */
  | { callback: number; data: unknown }
  /** The answer to a call that took long. */
  | { call: number; data: unknown };

export type DesktopWindows = ReturnType<typeof openWindows>;

export function openWindows(onLocalEvent: (listener: LocalListener) => () => void) {
  const streams = new Map<string, Readable>();
  const write = (stream: Readable, message: HostMessage) =>
    stream.push(`data: ${JSON.stringify(message)}\n\n`);

  return {
    connect(windowId: string, greeting: HostEvent[]): Reply {
      const stream = new Readable({ read() {} });
      streams.set(windowId, stream);
      for (const event of greeting) write(stream, event);
      const endLocalEvents = onLocalEvent((event, payload) => write(stream, { event, payload }));
      return {
        headers: { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' },
        body: stream,
        afterwards() {
          endLocalEvents();
          // The window may have connected again before its old connection was found dead.
          if (streams.get(windowId) === stream) streams.delete(windowId);
        },
      };
    },

    /** Sends an event to every window. */
    emit(event: string, payload: unknown): void {
      for (const stream of streams.values()) write(stream, { event, payload });
    },

    /** Returns the function that sends to one window; null when that window isn't connected. */
    reach(windowId: string): ((message: HostMessage) => void) | null {
      const stream = streams.get(windowId);
      return stream ? (message) => write(stream, message) : null;
    },
  };
}
