/** What the parts of the local platform share: the record store, the machine, and the ways to push events. */
import { z } from 'zod';

/** A file of JSON records, each under a text key. Writing a record costs the same however many there are. */
export type RecordStore = {
  get<T>(key: string): T | undefined;
  set(key: string, value: unknown): void;
  delete(key: string): void;
  /** The records whose key begins with the prefix, in the order in which their keys were first written. */
  entries<T>(prefix: string): [key: string, value: T][];
  close(): Promise<void>;
};

/** Sends events from a machine's daemon to the clients of its owner's account. */
export type ClientPush = {
  /** A persistent update of the account ("update"); the server adds id, sequence number and time. */
  update(body: { t: string } & Record<string, unknown>): void;
  /** A passing event ("ephemeral"). */
  ephemeral(payload: { type: string } & Record<string, unknown>): void;
  /** One of the session events that travel under names of their own. */
  session(
    event: 'message-appended' | 'update-state' | 'update-metadata' | 'session-alive',
    payload: { sid: string } & Record<string, unknown>,
  ): void;
  /** An event for the desktop host on this machine only, by its channel. */
  local(channel: string, payload: unknown): void;
};

/** A machine as the server lists it; the texts are JSON. */
export type MachineRow = {
  id: string;
  seq: number;
  createdAt: number;
  updatedAt: number;
  active: boolean;
  activeAt: number;
  metadata: string;
  metadataVersion: number;
  hostState: string | null;
  hostStateVersion: number;
};

export type OperationCall = {
  /** The machine's id, or the id of one of its sessions. */
  scope: string;
  /** The operation's name without its scope. */
  method: string;
  params: Record<string, unknown>;
  /** True when the call comes from the desktop host on the same computer, and so from the person at that computer. */
  isOwner?: boolean;
};

/** The update of a machine's background service, as the server answers it to clients. */
export type HostUpdateState = {
  target: { machineId: string };
  installedVersion: string;
  availableVersion: string;
  updateAvailable: boolean;
  operation: { status: string; sourceVersion: string; targetVersion: string } | null;
};

/**
 * The owner's computer, a laptop that can be switched off, a machine rented for the site of that name, or a computer of
 * that name which somebody connected.
 */
export type MachineRole =
  | { kind: 'desk' }
  | { kind: 'laptop' }
  | { kind: 'hosted'; site: string }
  | { kind: 'connected'; name: string };

/** The browser of one conversation, as its machine reports it. */
export type PaneSnapshot = {
  sessionId: string;
  tabs: { id: string; title?: string; url: string; order: number; kind: object; state: object }[];
  activeTabId: string | null;
  paneOpen: boolean;
  presentationRevision: number;
} & Record<string, unknown>;

/** What the desktop host uses of the browsers that the machine keeps. */
export type MachineBrowser = {
  /** Identifies the connection over which the host receives changes. */
  source: string;
  panes(): PaneSnapshot[];
  /** Fails with `OperationError` when the command or its tab is unknown. */
  run(sessionId: string, command: string, params: Record<string, unknown>): { presentationRevision: number };
};

/** One of the owner's computers: its daemon, its sessions and its agent. */
export type LocalMachine = {
  id: string;
  row(): MachineRow;
  /** The metadata as a client renamed it. */
  setMetadata(metadata: string): MachineRow;
  ownsSession(sessionId: string): boolean;
  browser: MachineBrowser;
  hostUpdate(): HostUpdateState;
  /** Returns false while an update runs, and when there is nothing newer. */
  startHostUpdate(): boolean;
  /** Fails with `OperationError` when the machine does not know the operation or refuses it. */
  call(call: OperationCall): Promise<unknown>;
  close(): Promise<void>;
};

/** Bytes, or the path of a file, which is read when it is fetched. */
export type OfferedFile = Buffer | string;

/** Hands a file to the server's relay, and returns the address at which a client can fetch it. */
export type OfferFile = (file: OfferedFile, mime: string) => string;

/** Writes texts into the key-value store of the owner's account, as an agent does for its user; null deletes one. */
export type WriteAccountValues = (values: Record<string, string | null>) => void;

export type SwitchLaptop = (on: boolean) => Promise<unknown>;

export type StartMachine = (options: {
  store: RecordStore;
  /** The folder in which the machine keeps its real files. */
  folder: string;
  push: ClientPush;
  /** The account that it belongs to. */
  ownerId: string;
  relay: OfferFile;
  /** The address at which a LiveKit server would have the rooms of calls and of remote control. */
  roomsUrl: string;
  /** The address at which a vendor of subscriptions would have its pages. */
  vendorUrl: string;
  /** Whether the machine has the long ready-made conversations. */
  withLongConversations: boolean;
  /** Defaults to the owner's computer. */
  role?: MachineRole;
  /** Only the owner's computer has `switchLaptop` and `writeAccountValues`. */
  switchLaptop?: SwitchLaptop;
  writeAccountValues?: WriteAccountValues;
  log: (line: string) => void;
}) => Promise<LocalMachine>;

/** The operation that makes a machine report a condition that it is not in. */
export const SIMULATE_CONDITION = 'simulate-condition';

export const MachineConditionSchema = z.strictObject({
  disk: z.enum(['ok', 'notice', 'urgent', 'critical']).optional(),
  /** Sessions that drive the desktop, or with `app` one application on it. */
  drivers: z.array(z.strictObject({ label: z.string(), app: z.string().optional() })).optional(),
  /** How far the machine's clock is ahead; below 0 it was set back. */
  clockOffsetMs: z.int().optional(),
});

export type MachineCondition = z.infer<typeof MachineConditionSchema>;

/** A refusal whose text reaches the client as it stands. */
export class OperationError extends Error {
  override name = 'OperationError';
}

/** The text of the refusal of an operation that the machine does not know. */
export const UNKNOWN_OPERATION = 'RPC method not available';
