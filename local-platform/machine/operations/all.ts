import { attachmentOperations } from './attachments';
import { backendOperations } from './backends';
import { cardOperations } from './cards';
import { controlOperations } from './controls';
import { diagnosticsOperations } from './diagnostics';
import { fileOperations } from './files';
import { ideaOperations } from './ideas';
import { inboxOperations } from './inbox';
import { informationOperations } from './information';
import { marketOperations } from './markets';
import { modelOperations } from './models';
import type { MachineParts, Operation } from './operation';
import { permissionOperations } from './permissions';
import { personaOperations } from './personas';
import { pluginOperations } from './plugins';
import { questionOperations } from './questions';
import { queueOperations } from './queue';
import { runOperations } from './runs';
import { scheduleOperations } from './schedules';
import { sessionOperations } from './sessions';
import { skillOperations } from './skills';
import { snapshotOperations } from './snapshot';
import { storageOperations } from './storage';
import { taskOperations } from './tasks';
import { toolOperations } from './tools';
import { transcriptOperations } from './transcript';
import { usageOperations } from './usage';

const FAMILIES = [
  informationOperations,
  modelOperations,
  backendOperations,
  usageOperations,
  snapshotOperations,
  sessionOperations,
  personaOperations,
  transcriptOperations,
  queueOperations,
  permissionOperations,
  questionOperations,
  cardOperations,
  controlOperations,
  fileOperations,
  attachmentOperations,
  runOperations,
  taskOperations,
  scheduleOperations,
  ideaOperations,
  toolOperations,
  inboxOperations,
  pluginOperations,
  skillOperations,
  marketOperations,
  diagnosticsOperations,
  storageOperations,
];

/** Every operation the machine knows, by its name. */
export const allOperations = (parts: MachineParts): Map<string, Operation> =>
  new Map(FAMILIES.flatMap((family) => Object.entries(family(parts))));
