/*
 * Builds a machine from its parts and returns the handle through which a server drives it.
 * startMachineOn lays out the files, loads the identity and sessions from the store, creates the
 * services around them and gives these same instances to both Turns and the table of operations.
 * Requests enter through call, which finds the operation by name and checks its scope; changes go
 * out through push and the events made from it. startMachine adds the real clock, scheduled tasks
 * and a heartbeat.
 */
import { join } from 'node:path';
import { type LocalMachine, OperationError, type StartMachine, UNKNOWN_OPERATION } from '../contract';
import { AgentDefinitions } from './agentDefinitions';
import { AgentSetup } from './agentSetup';
import { beginningOf } from './beginnings';
import { BrowserPanes } from './browserPanes';
import { Cards } from './cards';
import { AdjustableClock, type Clock, realClock } from './clock';
import { Commands } from './commands';
import { Connectors } from './connectors';
import { DeviceTrust } from './deviceTrust';
import { Disk } from './disk';
import { createMachineEvents } from './events';
import { MachineFolder } from './files/folder';
import { ObjectStore } from './files/objects';
import { Goals } from './goals';
import { HostPlugins } from './hostPlugins';
import { HostUpdate } from './hostUpdate';
import { MachineIdentity } from './identity';
import { Memory } from './memory/memory';
import { allOperations } from './operations/all';
import { Permissions } from './permissions';
import { Personas } from './personas';
import { seedProfiles } from './profileSeed';
import { Questions } from './questions';
import { MessageQueue } from './queue';
import { SecretPrompts } from './secretPrompts';
import { readyConversations, seedConversations } from './seed';
import { SessionBook } from './sessions';
import { Skills } from './skills';
import { Subscriptions } from './subscriptions';
import { BackgroundWork } from './tasks/background';
import { Flows } from './tasks/flows';
import { Ideas } from './tasks/ideas';
import { Schedules } from './tasks/schedules';
import { WorkPlans } from './tasks/workPlans';
import { Turns } from './turns';
import { UsageLog } from './usage';
import { Vault } from './vault';

/** Clients consider a machine offline after 90 seconds without a heartbeat. */
const HEARTBEAT_MS = 30_000;

export type MachineOptions = Parameters<StartMachine>[0] & {
  clock: Clock;
  /** Whether scheduled tasks run when they are due. */
  keepsTime?: boolean;
};

/** Starts the machine with the caller's clock. */
export async function startMachineOn(options: MachineOptions): Promise<LocalMachine> {
  const { store, push, log, withLongConversations, role = { kind: 'desk' } } = options;
  // The services below share this one adjustable clock, so use it rather than options.clock when
  // adding another.
  const clock = new AdjustableClock(options.clock);
  const folder = new MachineFolder(options.folder);
  const beginning = beginningOf(role);
  const project = await beginning.layOutFiles(folder.root);
  // Comes before the events and the sessions, which need its id. Creating it also counts a start
  // in the store.
  const identity = new MachineIdentity(store, folder.root, clock.now, beginning.host);
  const events = createMachineEvents(push, identity.id, clock.now());
  // Dated from the machine's stored creation time, so the conversations keep their times over
  // restarts.
  const ready = readyConversations(identity.row().createdAt);
  // The last argument tells which sessions to hide: ready-made ones when the option is off. The
  // book knows their ids in either case, but they are seeded below only when it is on.
  const sessions = new SessionBook(
    store,
    identity,
    events,
    clock,
    ready,
    (sessionId) => !withLongConversations && ready.has(sessionId),
  );
  seedConversations(store, sessions, project, beginning, withLongConversations ? ready : new Map());

  const permissions = new Permissions(sessions, clock);
  const questions = new Questions(identity.id, events, clock);
  const cards = new Cards(store, identity.id, events, clock);
  const background = new BackgroundWork(events, clock);
  const vault = new Vault(store, clock.now, beginning.secrets);
  const commands = new Commands(background, vault);
  const queue = new MessageQueue(store);
  const goals = new Goals(sessions, clock);
  const objects = new ObjectStore(join(identity.toolHomeDir, 'objects'));
  const personas = new Personas(store, sessions, events, clock, cards, folder.root, project, beginning);
  const plans = new WorkPlans(store, sessions, personas, cards, events, clock);
  // turns is declared further down, because it needs schedules itself. The callback may therefore
  // run only after that line; keepTime, which starts the schedule, is called at the end.
  const schedules = new Schedules(store, events, clock, project, (task) => turns.runScheduled(task));
  const secrets = new SecretPrompts(identity.id, sessions, personas, cards, vault, events, clock);
  const browser = new BrowserPanes(store, events);
  const plugins = new HostPlugins(store);
  // What Turns and the operations have in common. Turns is built from this object, so it can't be
  // one of its members and is added for the operations separately.
  const parts = {
    sessions,
    browser,
    setup: new AgentSetup(store, sessions),
    definitions: new AgentDefinitions(identity.toolHomeDir, project, beginning.agents),
    permissions,
    questions,
    cards,
    personas,
    commands,
    background,
    plans,
    disk: new Disk(store, folder.root, clock.now, beginning.disk),
    skills: new Skills(store, plugins, clock.now, identity.toolHomeDir),
    flows: new Flows(store),
    ideas: new Ideas(store),
    memory: new Memory(store, clock, folder.root),
    schedules,
    usage: new UsageLog(store, clock, beginning.hasUsedModels === true),
    events,
    clock,
    queue,
    goals,
    objects,
    log,
    store,
    vault,
    secrets,
    connectors: new Connectors(store, sessions, plugins, clock),
    switchLaptop: options.switchLaptop,
    writeAccountValues: options.writeAccountValues,
  };
  const turns: Turns = new Turns(parts);
  const operations = allOperations({
    ...parts,
    relay: options.relay,
    roomsUrl: options.roomsUrl,
    identity,
    folder,
    turns,
    vault,
    trust: new DeviceTrust(store, identity.id, options.ownerId, events, clock),
    plugins,
    subscriptions: new Subscriptions(store, options.vendorUrl),
  });
  const hostUpdate = new HostUpdate(identity, clock, () => {
    // Read when the update has finished, not when the machine starts, so the message carries the
    // raised version numbers along with the new metadata and host state.
    const { id, metadata, metadataVersion, hostState, hostStateVersion } = identity.row();
    push.update({
      t: 'update-machine',
      machineId: id,
      metadata: { version: metadataVersion, value: metadata },
      hostState: { version: hostStateVersion, value: hostState },
    });
  });
  beginning.seedTasks(store, plans, schedules, clock.now());
  seedProfiles(store, vault, beginning.profiles);
  turns.recover();
  // Not awaited, so that starting the machine doesn't wait for the schedule. Without keepsTime, as
  // with a caller that drives its own clock, due tasks aren't started from here.
  if (options.keepsTime) void schedules.keepTime();

  return {
    id: identity.id,
    // Wrapped in functions because identity reads private fields through this; a detached method
    // would throw.
    row: () => identity.row(),
    setMetadata: (metadata) => identity.setMetadata(metadata),
    ownsSession: (sessionId) => sessions.has(sessionId),
    browser,
    hostUpdate: () => hostUpdate.state(),
    startHostUpdate: () => hostUpdate.start(),
    // The scope is either the machine's id or a session's. The operation receives null for the
    // machine and the session's id otherwise, so a call with scope welcome passes welcome on. An
    // unknown method is reported before an unknown scope.
    async call({ scope, method, params, isOwner = false }) {
      const operation = operations.get(method);
      if (!operation) throw new OperationError(UNKNOWN_OPERATION);
      if (scope !== identity.id && !sessions.has(scope)) throw new OperationError('session not found');
      return operation(params, scope === identity.id ? null : scope, isOwner);
    },
    async close() {
      // Turns end first and are awaited, since they work with the commands, cards and schedules
      // that are closed after them.
      await turns.close();
      commands.close();
      cards.close();
      schedules.close();
      hostUpdate.close();
      await browser.close();
    },
  };
}

export const startMachine: StartMachine = async (options) => {
  const machine = await startMachineOn({ ...options, clock: realClock, keepsTime: true });
  const sendHeartbeat = () =>
    options.push.ephemeral({ type: 'machine-activity', id: machine.id, active: true, activeAt: Date.now() });
  // The first one goes out after 30 seconds, not at once. Three intervals fit into the 90 seconds
  // that clients wait, so one lost heartbeat doesn't make the machine look offline.
  const heartbeat = setInterval(sendHeartbeat, HEARTBEAT_MS);
  return {
    ...machine,
    async close() {
      // Stops the heartbeat first, so that a machine which is still closing no longer reports
      // itself as active.
      clearInterval(heartbeat);
      await machine.close();
    },
  };
};
