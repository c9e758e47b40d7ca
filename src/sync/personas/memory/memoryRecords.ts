/** What a persona remembers and what it did, as its machine's memory plugin sends it. */
import { z } from 'zod';
import { type TextKey, t, textForKey } from '@/text';
import { asJsonObject } from '@/utils/json';
import { listOf, optionalFlag, optionalNumber, optionalText, readRows, textOrNull } from '@/utils/lenient';

/** Topics are loaded and shown in steps of this many. */
export const TOPIC_GROUP_PAGE = 20;

/** "private" is the memory of one project, "global" the one that personas share. */
export type MemoryScope = 'private' | 'global';

type ProjectDir = string | null | undefined;

const plainText = z.union([z.string(), z.number(), z.boolean()]).transform(String).catch('');

const ActivitySchema = z
  .object({
    id: z.string(),
    kind: z.enum(['dream', 'note', 'thread']).catch('note'),
    status: z.enum(['done', 'running', 'waiting', 'failed', 'stopped']).catch('done'),
    title: plainText,
    summary: plainText,
    /** Markdown. */
    body: plainText,
    /** The names of the memory topics that it changed. */
    pages: listOf(plainText),
    atMs: z.union([z.number(), z.string().trim().min(1)]).pipe(z.coerce.number()),
    /** The conversation of a thread. */
    sessionId: textOrNull,
    scope: optionalText,
  })
  .transform((item) => (item.kind === 'thread' ? item : { ...item, sessionId: null }));

export type MemoryActivityItem = z.infer<typeof ActivitySchema> & {
  /** Only threads have it. */
  startedAtMs?: number;
};

const TopicSchema = z.object({
  /** The path inside the memory. */
  path: z.string(),
  scope: z.string().catch('global'),
  group: z.string().catch(''),
  title: z.string().catch(''),
  description: textOrNull,
  type: textOrNull,
  mtimeMs: optionalNumber,
});

/** A page of the memory. */
export type MemoryTopic = z.infer<typeof TopicSchema>;

const SearchHitSchema = TopicSchema.omit({ description: true, type: true }).extend({
  /** The text around the match. */
  snippet: z.string().catch(''),
});

export type MemorySearchHit = z.infer<typeof SearchHitSchema>;

const SearchAnswerSchema = z.object({
  results: listOf(SearchHitSchema),
  total: z.number().catch(0),
  /** More pages match than the plugin has sent. */
  truncated: optionalFlag.transform((isCut) => isCut === true),
});

export type MemorySearchAnswer = z.infer<typeof SearchAnswerSchema>;

export type MemoryTopicGroup = { group: string; count: number; rows: readonly MemoryTopic[] };

export type MemoryTopicSections = {
  /** Whether the plugin sends the rest of a group on demand. */
  paged: boolean;
  groups: readonly MemoryTopicGroup[];
};

const TopicsAnswerSchema = z.object({
  topics: listOf(TopicSchema),
  groups: z
    .array(z.unknown())
    .transform((rows) => readRows(rows, z.object({ group: z.string(), count: z.number() })))
    .optional()
    .catch(undefined),
});

const ProposalSchema = z.object({
  id: z.string(),
  /** Plugins may name kinds that have no label. */
  kind: z.string().catch(''),
  status: z.string().catch(''),
  atMs: optionalNumber,
  /** The proposed change, in words. */
  action: z.string().catch(''),
  evidence: optionalText,
});

/** A change to the memory that the user may adopt. */
export type MemoryProposal = z.infer<typeof ProposalSchema> & { scope: MemoryScope };

/** Looked up as they are read, so that they follow the language. */
export const ACTIVITY_STATUS_LABEL: Readonly<Record<MemoryActivityItem['status'], string>> = {
  get done() {
    return t('i18nFinal.done');
  },
  get running() {
    return t('i18nFinal.running');
  },
  get waiting() {
    return t('i18nFinal.waiting');
  },
  get failed() {
    return t('i18nFinal.failed');
  },
  get stopped() {
    return t('i18nFinal.stopped');
  },
};

const PROPOSAL_KIND_LABEL = new Map<string, TextKey>([
  ['clarify', 'i18nFinal.clarify'],
  ['conflict', 'i18nFinal.conflict'],
  ['promote', 'i18nFinal.promote'],
  ['guard', 'i18nFinal.guard'],
  ['followup', 'i18nFinal.followup'],
  ['stale', 'i18nFinal.stale'],
  ['expire', 'i18nFinal.expire'],
  ['privacy', 'i18nFinal.privacy'],
  ['schedule', 'i18nFinal.schedule'],
  ['skillify', 'i18nFinal.skillify'],
]);

const TOPIC_GROUP_LABEL = new Map<string, TextKey>([
  ['knowledge', 'i18nFinal.knowledge'],
  ['workflow', 'i18nFinal.workflow'],
  ['project', 'i18nFinal.project'],
  ['incidents', 'i18nFinal.incidents'],
  ['reference', 'i18nFinal.reference'],
  ['feedback', 'i18nFinal.feedback'],
  ['user', 'i18nFinal.aboutYou'],
  ['favorites', 'i18nFinal.favorites'],
]);

export function proposalKindLabel(kind: string): string {
  return textForKey(PROPOSAL_KIND_LABEL.get(kind) ?? 'i18nWobba.organizeSuggestion');
}

export function topicGroupLabel(group: string): string {
  const key = TOPIC_GROUP_LABEL.get(group);
  return key ? textForKey(key) : group;
}

export function memoryModeLabel(mode: string | null | undefined): string {
  return mode === 'independent' ? t('i18nFinal.independentMemory') : t('i18nFinal.sharedMemory');
}

/** For requests about all that a persona knows: each row of the answer names its own scope. */
export function scopeParams(projectDir: ProjectDir) {
  return projectDir ? { project_dir: projectDir } : { scope: 'global' };
}

/** For requests about one of the two memories. */
export function singleScopeParams(scope: string, projectDir: ProjectDir) {
  return projectDir && scope === 'private'
    ? { project_dir: projectDir, scope: 'private' }
    : { scope: 'global' };
}

export function memoryScopes(projectDir: ProjectDir): readonly MemoryScope[] {
  return projectDir ? ['private', 'global'] : ['global'];
}

/** An entry without a usable time is left out: it has no place in the timeline. */
export function readActivity(data: unknown): MemoryActivityItem[] {
  return readRows(asJsonObject(data).items, ActivitySchema);
}

export function readTopics(data: unknown): MemoryTopic[] {
  return readRows(asJsonObject(data).topics, TopicSchema);
}

export function readSearchAnswer(data: unknown): MemorySearchAnswer {
  return SearchAnswerSchema.parse(asJsonObject(data));
}

export function readProposals(data: unknown, scope: MemoryScope): MemoryProposal[] {
  return readRows(asJsonObject(data).proposals, ProposalSchema).map((proposal) => ({ ...proposal, scope }));
}

/** An id that is in several lists keeps the item of the first one. Newest first. */
export function mergeActivity(...lists: readonly (readonly MemoryActivityItem[])[]): MemoryActivityItem[] {
  const items = new Map<string, MemoryActivityItem>();
  for (const item of lists.flat()) {
    if (!items.has(item.id)) items.set(item.id, item);
  }
  return [...items.values()].sort((a, b) => b.atMs - a.atMs || a.id.localeCompare(b.id));
}

/** The proposals that are still open, newest first. */
export function pendingProposals(proposals: readonly MemoryProposal[]): MemoryProposal[] {
  return proposals.filter(({ status }) => status === 'pending').sort((a, b) => (b.atMs ?? 0) - (a.atMs ?? 0));
}

/** Older plugins send no counts: their answer contains all topics. */
export function topicSections(data: unknown): MemoryTopicSections {
  const { topics, groups: counts } = TopicsAnswerSchema.parse(asJsonObject(data));
  const rowsByGroup = new Map<string, MemoryTopic[]>();
  for (const topic of topics) {
    const rows = rowsByGroup.get(topic.group);
    if (rows) rows.push(topic);
    else rowsByGroup.set(topic.group, [topic]);
  }
  return counts
    ? { paged: true, groups: counts.map((group) => ({ ...group, rows: rowsByGroup.get(group.group) ?? [] })) }
    : {
        paged: false,
        groups: [...rowsByGroup].map(([group, rows]) => ({ group, count: rows.length, rows })),
      };
}

/** Appends the topics that the list doesn't have yet. */
export function appendTopicRows(
  rows: readonly MemoryTopic[],
  added: readonly MemoryTopic[],
): readonly MemoryTopic[] {
  const idOf = ({ scope, path }: MemoryTopic) => `${scope}:${path}`;
  const knownIds = new Set(rows.map(idOf));
  return [...rows, ...added.filter((topic) => !knownIds.has(idOf(topic)))];
}

/** Whether the group must load before it can show this many rows. */
export function needsTopicFetch({ paged }: MemoryTopicSections, group: MemoryTopicGroup, limit: number) {
  return paged && group.rows.length < Math.min(limit, group.count);
}

export function hitAsTopic({ snippet: _, ...hit }: MemorySearchHit): MemoryTopic {
  return { ...hit, description: null, type: null };
}

/** A page without the block of facts about itself with which it may begin. */
export function stripFrontmatter(page: string): string {
  const end = page.startsWith('---\n') ? page.indexOf('\n---', 4) : -1;
  return end < 0 ? page : page.slice(end + 4).replace(/^\s*\n/, '');
}
