/** What the platform hands to each family of routes. */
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
  /** Everything that clients reported since the platform started. */
  clientEvents: ClientEvent[];
  /** The events that only the desktop host on the machine hears; gives the function that ends it. */
  onLocalEvent(listener: LocalListener): () => void;
  /** Closes the sockets of an account that is gone. */
  disconnect(userId: string): void;
  /** Whoever knows it may use the desktop host, and with it the machine. */
  desktopSecret: string;
  /** Signs the defaults that the server publishes for its clients; without it there are none. */
  clientConfigKey?: KeyObject;
  log(line: string): void;
};
