/** The open windows of the desktop host: tabs that hear the host over one lasting connection each. */
import { Readable } from 'node:stream';
import type { Reply } from '../server/http';
import type { LocalListener } from '../server/machines';

export type HostEvent = { event: string; payload: unknown };

type HostMessage =
  | HostEvent
  /** For a function that the page handed over, such as the far end of a channel. */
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
          // The window may have connected anew before its old connection was found dead.
          if (streams.get(windowId) === stream) streams.delete(windowId);
        },
      };
    },

    /** Tells every window. */
    tell(event: string, payload: unknown): void {
      for (const stream of streams.values()) write(stream, { event, payload });
    },

    /** The way to a single window; null when it does not listen. */
    reach(windowId: string): ((message: HostMessage) => void) | null {
      const stream = streams.get(windowId);
      return stream ? (message) => write(stream, message) : null;
    },
  };
}
