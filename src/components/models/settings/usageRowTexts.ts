/** The texts for each task in the model settings, and the model that a task would use without the user's choice. */
import type { ModelSourcesData } from '@/sync/models/modelSources';
import type { UsageRowKey } from '@/sync/models/usageRows';
import type { TextKey } from '@/text';

export const USAGE_ROW_TEXTS = {
  chat: { title: 'modelV4.rowChat', description: 'modelV4.rowChatDesc', rule: 'modelV4.ruleChat' },
  light: { title: 'modelV4.rowLight', description: 'modelV4.rowLightDesc', rule: 'modelV4.ruleLight' },
  vision: { title: 'modelV4.rowVision', description: 'modelV4.rowVisionDesc', rule: 'modelV4.ruleVision' },
  image: { title: 'modelV4.rowImage', description: 'modelV4.rowImageDesc', rule: 'modelV4.ruleImage' },
  video: { title: 'modelV4.rowVideo', description: 'modelV4.rowVideoDesc', rule: 'modelV4.ruleVideo' },
} as const satisfies Record<UsageRowKey, Record<'title' | 'description' | 'rule', TextKey>>;

/**
 * Returns the data as if the machine chose the model of this task. For the chat model, only the machine knows
 * the result, so the data stays the same.
 */
export function autoOverride(data: ModelSourcesData, row: UsageRowKey): ModelSourcesData {
  switch (row) {
    case 'chat':
      return data;
    case 'light':
      return { ...data, lightModel: { ...data.lightModel, selected: null } };
    case 'vision':
    case 'image':
    case 'video': {
      const backend = data[`${row}Backend`];
      return backend ? { ...data, [`${row}Backend`]: { ...backend, selected: null } } : data;
    }
  }
}
