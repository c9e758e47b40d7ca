/*
 * Gathers the operations of all families into one map, from which a request can be served by its
 * name. Each family is a function that takes the machine's parts and returns an object of named
 * operations. `allOperations` calls every family once with the same parts, so operations of
 * different families work on the same state. A further call builds new operations, and whatever a
 * family sets up for itself is then set up again.
 */
import { agentsElsewhereOperations } from './agentsElsewhere';
import { attachmentOperations } from './attachments';
import { backendOperations } from './backends';
import { browserOperations } from './browser';
import { callOperations } from './calls';
import { cardOperations } from './cards';
import { controlOperations } from './controls';
import { diagnosticsOperations } from './diagnostics';
import { fileOperations } from './files';
import { ideaOperations } from './ideas';
import { inboxOperations } from './inbox';
import { informationOperations } from './information';
import { marketOperations } from './markets';
import { modelSourceOperations } from './modelSources';
import { modelOperations } from './models';
import type { MachineParts, Operation } from './operation';
import { permissionOperations } from './permissions';
import { personaOperations } from './personas';
import { pluginOperations } from './plugins';
import { publicPageOperations } from './publicPages';
import { questionOperations } from './questions';
import { queueOperations } from './queue';
import { remoteControlOperations } from './remoteControl';
import { runOperations } from './runs';
import { scheduleOperations } from './schedules';
import { searchOperations } from './search';
import { secretOperations } from './secrets';
import { sessionOperations } from './sessions';
import { skillOperations } from './skills';
import { snapshotOperations } from './snapshot';
import { storageOperations } from './storage';
import { subscriptionOperations } from './subscriptions';
import { taskOperations } from './tasks';
import { toolOperations } from './tools';
import { transcriptOperations } from './transcript';
import { usageOperations } from './usage';
import { vaultOperations } from './vault';

/**
 * A family takes part only when it stands in this list; the import alone adds nothing. Names must
 * be unique across families: when two use the same one, the later family in the list silently
 * wins, because a `Map` keeps the last entry for a key. Otherwise the order has no effect on which
 * operation a name leads to.
 */
const FAMILIES = [
  informationOperations,
  modelOperations,
  modelSourceOperations,
  backendOperations,
  subscriptionOperations,
  searchOperations,
  usageOperations,
  snapshotOperations,
  sessionOperations,
  personaOperations,
  transcriptOperations,
  queueOperations,
  permissionOperations,
  questionOperations,
  cardOperations,
  browserOperations,
  callOperations,
  remoteControlOperations,
  controlOperations,
  fileOperations,
  attachmentOperations,
  runOperations,
  taskOperations,
  scheduleOperations,
  ideaOperations,
  toolOperations,
  vaultOperations,
  secretOperations,
  inboxOperations,
  pluginOperations,
  publicPageOperations,
  skillOperations,
  marketOperations,
  agentsElsewhereOperations,
  diagnosticsOperations,
  storageOperations,
];

/** Every operation of the machine, by name. */
export const allOperations = (parts: MachineParts): Map<string, Operation> =>
  new Map(FAMILIES.flatMap((family) => Object.entries(family(parts))));
