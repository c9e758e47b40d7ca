/** The connections of clients' sockets. They can be cut, or stalled without being closed. */
import type { EventEmitter } from 'node:events';
import type { Duplex } from 'node:stream';

export type SocketGate = ReturnType<typeof createSocketGate>;

export function createSocketGate() {
  const connections = new Set<Duplex>();
  let opened: Promise<void> = Promise.resolve();
  let open = () => {};

  return {
    /** Resolves when the connection may transmit. It is tracked until `exchange` closes. */
    async enter(connection: Duplex, exchange: EventEmitter): Promise<void> {
      connections.add(connection);
      exchange.once('close', () => connections.delete(connection));
      await opened;
    },

    /**
     * A long poll that is already waiting may still deliver one answer, because HTTP uncorks the connection when a
     * response ends.
     */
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
