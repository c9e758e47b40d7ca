/** The connections that carry clients' sockets, where they can be cut, or made to fall silent without closing. */
import type { EventEmitter } from 'node:events';
import type { Duplex } from 'node:stream';

export type SocketGate = ReturnType<typeof createSocketGate>;

export function createSocketGate() {
  const connections = new Set<Duplex>();
  let opened: Promise<void> = Promise.resolve();
  let open = () => {};

  return {
    /** Completes when the connection may speak; it is watched until `exchange` closes. */
    async enter(connection: Duplex, exchange: EventEmitter): Promise<void> {
      connections.add(connection);
      exchange.once('close', () => connections.delete(connection));
      await opened;
    },

    /** A long poll that waits already may still bring one answer: HTTP lifts the cork when it ends a response. */
    stall(): void {
      opened = new Promise((resolve) => {
        open = resolve;
      });
      for (const connection of connections) {
        connection.cork();
        connection.pause();
      }
    },

    release(): void {
      open();
      for (const connection of connections) {
        connection.uncork();
        connection.resume();
      }
    },

    cut(): void {
      for (const connection of connections) connection.destroy();
    },
  };
}
