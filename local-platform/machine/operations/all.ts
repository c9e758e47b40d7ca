import { attachmentOperations } from './attachments';
import { controlOperations } from './controls';
import { fileOperations } from './files';
import { informationOperations } from './information';
import type { MachineParts, Operation } from './operation';
import { permissionOperations } from './permissions';
import { questionOperations } from './questions';
import { queueOperations } from './queue';
import { sessionOperations } from './sessions';
import { transcriptOperations } from './transcript';

const FAMILIES = [
  informationOperations,
  sessionOperations,
  transcriptOperations,
  queueOperations,
  permissionOperations,
  questionOperations,
  controlOperations,
  fileOperations,
  attachmentOperations,
];

/** Every operation the machine knows, by its name. */
export const allOperations = (parts: MachineParts): Map<string, Operation> =>
  new Map(FAMILIES.flatMap((family) => Object.entries(family(parts))));
