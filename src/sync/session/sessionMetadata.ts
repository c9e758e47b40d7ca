/** What a machine reports about one of its sessions. */
import { z } from 'zod';
import { lenient, optionalText } from '@/utils/lenient';

const ContextSnapshotSchema = z.object({
  source: z.string().optional(),
  boundaryKind: z.string().optional(),
  parentMessageCount: z.number().optional(),
  parentModelMessageCount: z.number().optional(),
  inheritedModelMessageCount: z.number().optional(),
  modelMessageCount: z.number().optional(),
  visibleHistoryMaterialized: z.boolean().optional(),
  inheritedVisibleMessageCount: z.number().optional(),
  /** Where the inherited part of the visible history ends. */
  inheritedVisibleLastMessageId: z.string().optional(),
  visibleMessageCount: z.number().optional(),
});

const SourceLabelsSchema = z.object({
  instanceName: z.string().nullish(),
  displayName: z.string().nullish(),
  displayNameLocalized: z.record(z.string(), z.string()).optional(),
  pluginName: z.string().nullish(),
});

const LiveCallRecordSchema = z.looseObject({
  duration: z.string().optional(),
  durationSecs: z.number().optional(),
  assignments: z.array(z.string()).optional(),
  decisions: z.array(z.string()).optional(),
  unresolved: z.array(z.string()).optional(),
  hasTranscript: z.boolean().optional(),
  endedAt: z.number().optional(),
});

export const MetadataSchema = z.object({
  /** The working directory. */
  path: z.string(),
  host: z.string(),
  vendor: z.string().optional(),
  version: z.string().optional(),
  name: z.string().optional(),
  avatarId: z.string().optional(),
  description: z.string().optional(),
  /** The history that the session took over from another one. */
  contextSnapshot: ContextSnapshotSchema.optional(),
  os: z.string().optional(),
  machineId: z.string().optional(),
  claudeSessionId: z.string().optional(),
  tools: z.array(z.string()).optional(),
  slashCommands: z.array(z.string()).optional(),
  homeDir: z.string().optional(),
  pelluHomeDir: z.string().optional(),
  hostPid: z.number().optional(),
  flavor: z.string().nullish(),
  modelId: z.string().optional(),
  /** The model's id when it is reached through the platform. */
  proxyModelId: z.string().optional(),
  permissionMode: z.string().optional(),
  source: z.string().optional(),
  scheduledTaskId: z.string().optional(),
  scheduledTaskName: z.string().optional(),
  scheduledTaskPrompt: z.string().optional(),
  pinned: z.boolean().optional(),
  manualSortKey: z.number().optional(),
  manualSortAt: z.number().optional(),
  /** The inbox source that the session serves. */
  dutySource: z.string().optional(),
  dutySources: z.array(z.string()).optional(),
  dutySourceLabels: z.record(z.string(), SourceLabelsSchema).optional(),
  liveMode: z.boolean().optional(),
  displayMode: lenient(z.enum(['compact', 'full'])),
  agentKind: z.string().optional(),
  /** The sessions of one continued conversation, the newest last. */
  continuationChain: z.array(z.string()).optional(),
  continuationVisibleFrom: optionalText,
  continuedByKind: lenient(z.literal('fresh')),
  /** The thread whose voice call this session records. */
  liveCallOf: z.string().optional(),
  liveCallRecord: LiveCallRecordSchema.optional(),
  /** The agent persona to which the conversation belongs. */
  wobbaId: optionalText,
  parentSessionId: optionalText,
  ownerSessionId: optionalText,
  summary: lenient(z.object({ text: z.string() })),
});

export type Metadata = z.infer<typeof MetadataSchema>;
