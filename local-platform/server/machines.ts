/**
 * The machines of all accounts: the owner's computer, the owner's laptop once it has been switched on, rented machines,
 * and computers that users connected themselves.
 */
import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { z } from 'zod';
import {
  type LocalMachine,
  type MachineRole,
  type MachineRow,
  type OfferFile,
  type RecordStore,
  type StartMachine,
  UNKNOWN_OPERATION,
} from '../contract';
import { recordsUnder } from '../store';
import type { Faults } from './faults';
import { type CallAnswer, connectMachine, type MachineLink } from './machineLink';
import type { Pushes } from './pushes';
import { writeKeyValues } from './routes/keyValues';

export type LocalListener = (channel: string, payload: unknown) => void;

export type Machines = Awaited<ReturnType<typeof connectMachines>>;

const CallSchema = z.object({
  /** The scope, a colon and the operation's name. */
  method: z.string(),
  params: z.record(z.string(), z.unknown()).nullish(),
  targetMachineId: z.string().nullish(),
  omit: z.array(z.string()).optional(),
  where: z.object({ path: z.string(), key: z.string(), values: z.array(z.unknown()) }).optional(),
});

const MetadataChangeSchema = z.object({
  machineId: z.string(),
  metadata: z.string(),
  expectedVersion: z.number(),
});

const NOT_AVAILABLE: CallAnswer = { ok: false, error: UNKNOWN_OPERATION };

const LAPTOP = 'laptop';
/** When the laptop was switched off, null while it is on; there is no record before its first start. */
const LAPTOP_OFF_KEY = 'server/laptop-off-since';

/** A computer that a user has connected, stored under its id. */
type ConnectedComputer = { userId: string; name: string };

const CONNECTED = 'server/connected/';
const CONNECTED_NAME = 'home-computer';

export async function connectMachines(options: {
  startMachine: StartMachine;
  store: RecordStore;
  folder: string;
  withLongConversations: boolean;
  withLaptop: boolean;
  ownerId: string;
  pushes: Pushes;
  relay: OfferFile;
  roomsUrl: string;
  vendorUrl: string;
  faults: Faults;
  onLocalEvent: LocalListener;
  log: (line: string) => void;
}) {
  const { startMachine, store, folder, ownerId, pushes, faults, log } = options;
  const { relay, roomsUrl, vendorUrl } = options;
  const line = { pushes, faults, log };
  const surroundings = { relay, roomsUrl, vendorUrl, log };

  /** Adds a machine with records and a folder of its own. */
  const connectFurther = (
    userId: string,
    place: string,
    role: MachineRole,
    power?: Parameters<typeof connectMachine>[0]['power'],
  ) =>
    connectMachine({
      ...line,
      ownerId: userId,
      power,
      start: (push) =>
        startMachine({
          ...surroundings,
          ownerId: userId,
          store: recordsUnder(store, place),
          folder: join(folder, place),
          push,
          withLongConversations: false,
          role,
        }),
    });

  const connectLaptop = () =>
    connectFurther(
      ownerId,
      LAPTOP,
      { kind: 'laptop' },
      {
        get: () => store.get<number | null>(LAPTOP_OFF_KEY) ?? null,
        set: (offSince) => store.set(LAPTOP_OFF_KEY, offSince),
      },
    );

  let laptop: Promise<MachineLink> | null = null;
  const switchLaptop = async (on: boolean): Promise<LocalMachine> => {
    if (!laptop) {
      store.set(LAPTOP_OFF_KEY, on ? null : Date.now());
      laptop = connectLaptop();
      signOn(await laptop);
    }
    const link = await laptop;
    await link.switch(on);
    return link.machine;
  };

  const signOn = (link: MachineLink): LocalMachine => {
    links.push(link);
    pushes.update(link.ownerId, { t: 'new-machine', machineId: link.machine.id });
    return link.machine;
  };

  const startConnected = (id: string, { userId, name }: ConnectedComputer) =>
    connectFurther(userId, `connected/${id}`, { kind: 'connected', name });

  const first = await connectMachine({
    ...line,
    ownerId,
    lineDownSince: () => faults.standing.machineOfflineSince,
    onLocalEvent: options.onLocalEvent,
    start: (push) =>
      startMachine({
        ...surroundings,
        ownerId,
        store,
        folder: join(folder, 'machine'),
        push,
        withLongConversations: options.withLongConversations,
        switchLaptop,
        writeAccountValues: (values) => {
          writeKeyValues(
            { store, pushes },
            ownerId,
            Object.entries(values).map(([key, value]) => ({ key, value })),
          );
        },
      }),
  });
  const links: MachineLink[] = [first];
  if (options.withLaptop || store.get(LAPTOP_OFF_KEY) !== undefined) {
    laptop = connectLaptop();
    links.push(await laptop);
  }
  for (const [key, computer] of store.entries<ConnectedComputer>(CONNECTED)) {
    links.push(await startConnected(key.slice(CONNECTED.length), computer));
  }

  const linksOf = (userId: string) => links.filter((link) => link.ownerId === userId);
  const linkOf = (userId: string, machineId: string) =>
    linksOf(userId).find((link) => link.row()?.id === machineId);

  return {
    /** The computer on which the platform runs. */
    machine: first.machine,
    announce: first.announce,
    switchLaptop,

    rows: (userId: string): MachineRow[] => linksOf(userId).flatMap((link) => link.row() ?? []),

    /** All machines except this computer, which alone has the desktop app. */
    withoutDesktop: (): LocalMachine[] => links.slice(1).map(({ machine }) => machine),

    /** Finds one of the account's machines. */
    find: (userId: string, machineId: string): LocalMachine | undefined => linkOf(userId, machineId)?.machine,

    isOnline: (userId: string, machineId: string): boolean =>
      linkOf(userId, machineId)?.row()?.active ?? false,

    /** Never rejects: the answer contains any failure. */
    async call(userId: string, request: unknown): Promise<CallAnswer> {
      const parsed = CallSchema.safeParse(request);
      if (!parsed.success) return { ok: false, error: `Invalid call: ${parsed.error.issues[0]?.message}` };
      const { method: scoped, params, targetMachineId, ...trim } = parsed.data;
      const [scope = '', method = ''] = scoped.split(/:(.*)/s);
      const link = linksOf(userId).find(
        ({ machine, row }) =>
          row() &&
          (scope === machine.id || machine.ownsSession(scope)) &&
          (!targetMachineId || targetMachineId === machine.id),
      );
      if (link) return link.call({ scope, method, params: params ?? {}, trim });
      log(`No machine answers for ${scoped}`);
      return NOT_AVAILABLE;
    },

    changeMetadata(userId: string, request: unknown) {
      const parsed = MetadataChangeSchema.safeParse(request);
      const machine = parsed.success && linkOf(userId, parsed.data.machineId)?.machine;
      if (!parsed.success || !machine) return { result: 'error', message: 'Machine not found' };
      const row = machine.row();
      const mismatch = row.metadataVersion !== parsed.data.expectedVersion;
      const { metadata, metadataVersion: version } = mismatch
        ? row
        : machine.setMetadata(parsed.data.metadata);
      if (!mismatch) {
        pushes.update(userId, {
          t: 'update-machine',
          machineId: machine.id,
          metadata: { version, value: metadata },
        });
      }
      return { result: mismatch ? 'version-mismatch' : 'success', version, metadata };
    },

    remove(userId: string, machineId: string): boolean {
      const link = linkOf(userId, machineId);
      link?.remove();
      return link !== undefined;
    },

    /** Starts a rented machine and adds it to the account. */
    async startHosted(userId: string, hostedId: string, site: string): Promise<LocalMachine> {
      return signOn(await connectFurther(userId, `hosted/${hostedId}`, { kind: 'hosted', site }));
    },

    /** Starts a new computer, which a user has added to the account. */
    async connect(userId: string): Promise<{ name: string }> {
      const known = store
        .entries<ConnectedComputer>(CONNECTED)
        .filter(([, computer]) => computer.userId === userId).length;
      const name = known === 0 ? CONNECTED_NAME : `${CONNECTED_NAME}-${known + 1}`;
      const id = randomUUID();
      store.set(CONNECTED + id, { userId, name });
      signOn(await startConnected(id, { userId, name }));
      return { name };
    },

    async endHosted(machineId: string): Promise<void> {
      const index = links.findIndex(({ machine }) => machine.id === machineId);
      const [link] = index < 0 ? [] : links.splice(index, 1);
      await link?.close();
    },

    async close(): Promise<void> {
      await Promise.all(links.map((link) => link.close()));
    },
  };
}
