/** The services that the routes use. */
import type { KeyObject } from 'node:crypto';
import type { RecordStore } from '../contract';
import type { Accounts } from './accounts';
import type { Balance } from './balance';
import type { ClientEvent } from './clientEvents';
import type { Connections } from './connections';
import type { Faults } from './faults';
import type { Hosted } from './hosted';
import type { LocalListener, Machines } from './machines';
import type { People } from './people';
import type { Pushes } from './pushes';
import type { Relay } from './relay';
import type { Tokens } from './tokens';

export type Services = {
  store: RecordStore;
  /** The address of this server. */
  origin: string;
  accounts: Accounts;
  connections: Connections;
  people: People;
  tokens: Tokens;
  pushes: Pushes;
  machines: Machines;
  balance: Balance;
  hosted: Hosted;
  relay: Relay;
  faults: Faults;
  /** All telemetry events that clients have sent since the platform started. */
  clientEvents: ClientEvent[];
  /** Subscribes to the events for the desktop host on this machine. Returns the function that unsubscribes. */
  onLocalEvent(listener: LocalListener): () => void;
  /** Closes the sockets of a deleted account. */
  disconnect(userId: string): void;
  /** Gives access to the desktop host, and so to the machine. */
  desktopSecret: string;
  /** Signs the defaults that the server publishes for its clients. Without it, none are published. */
  clientConfigKey?: KeyObject;
  log(line: string): void;
};
