/** The URLs of a conversation's detail panel and of the pages that open from it. */
import { z } from 'zod';
import type { MemoryActivityItem, MemoryTopic } from '@/sync/personas/memory/memoryRecords';
import { isJsonObject, parseJson } from '@/utils/json';
import { listOf, optionalNumber, optionalText, textOrNull } from '@/utils/lenient';
import type { DetailFocus } from './detailSections';

export type ProgressViewMode = 'items' | 'workspaces';

/** The card of a notification, which the panel should show. */
export type DetailsLanding = { id: number; cardId: string };

export type DetailsParams = {
  /** The name of a tab. The panel ignores a name that it doesn't have. */
  section?: string;
  focus?: DetailFocus;
  viewMode?: ProgressViewMode;
  landing?: DetailsLanding;
  machineId?: string;
};

export type DetailItem =
  { kind: 'activity'; item: MemoryActivityItem } | { kind: 'topic'; topic: MemoryTopic };

type Optional<Value> = Value | null | undefined;

const text = z.string().catch('');

const ActivitySchema = z.looseObject({
  id: text,
  kind: z.enum(['thread', 'dream', 'note']).catch('note'),
  status: z.enum(['done', 'running', 'waiting', 'failed', 'stopped']).catch('done'),
  title: text,
  summary: text,
  body: text,
  pages: listOf(z.string()),
  atMs: z.number().catch(0),
  sessionId: textOrNull,
  scope: optionalText,
  startedAtMs: optionalNumber,
});

const TopicSchema = z.looseObject({
  path: text,
  scope: text,
  group: text,
  title: text,
  description: textOrNull,
  type: textOrNull,
  mtimeMs: optionalNumber,
});

export function detailsHref(
  sessionId: string,
  {
    section,
    focus,
    viewMode,
    machineId,
    landing,
  }: { [Name in keyof DetailsParams]?: Optional<DetailsParams[Name]> } = {},
) {
  const landingParams = landing ? { landingId: String(landing.id), landingCard: landing.cardId } : {};
  return {
    pathname: '/session/[id]/details',
    params: { id: sessionId, ...given({ section, focus, viewMode, machineId, ...landingParams }) },
  } as const;
}

/** `back` is the title of the page that the user comes from. */
export function taskHref(sessionId: string, taskId: string, back?: Optional<string>) {
  return {
    pathname: '/session/[id]/task/[taskId]',
    params: { id: sessionId, taskId, ...given({ back }) },
  } as const;
}

export function cardHref(
  sessionId: string,
  cardId: string,
  taskId?: Optional<string>,
  back?: Optional<string>,
) {
  return {
    pathname: '/session/[id]/card/[cardId]',
    params: { id: sessionId, cardId, ...given({ taskId, back }) },
  } as const;
}

export function taskThreadHref(
  sessionId: string,
  threadId: string,
  title?: Optional<string>,
  back?: Optional<string>,
  machineId?: Optional<string>,
) {
  return {
    pathname: '/session/[id]/task-thread/[threadId]',
    params: { id: sessionId, threadId, ...given({ title, back, machineId }) },
  } as const;
}

export function newTaskHref(sessionId: string) {
  return { pathname: '/session/[id]/new-task', params: { id: sessionId } } as const;
}

export function detailItemHref(sessionId: string, item: DetailItem) {
  return {
    pathname: '/session/[id]/detail-item',
    params: { id: sessionId, item: JSON.stringify(item) },
  } as const;
}

/** Anyone can write a URL: invalid parameters count as missing. */
export function parseDetailsParams(params: Readonly<Record<string, unknown>>): DetailsParams {
  const text = (name: string) => {
    const value = params[name];
    return typeof value === 'string' ? value : undefined;
  };
  const [focus, viewMode, landingCard, landingId] = [
    text('focus'),
    text('viewMode'),
    text('landingCard'),
    Number(text('landingId')),
  ];
  const hasLanding = landingCard && Number.isFinite(landingId) && landingId > 0;
  return {
    section: text('section'),
    focus: focus === 'waiting' || focus === 'running' ? focus : undefined,
    viewMode: viewMode === 'items' || viewMode === 'workspaces' ? viewMode : undefined,
    landing: hasLanding ? { id: landingId, cardId: landingCard } : undefined,
    machineId: text('machineId'),
  };
}

/** Parses a detail item, and only checks its kind. */
export function parseDetailItem(
  value: unknown,
): { kind: DetailItem['kind']; item?: unknown; topic?: unknown } | null {
  const parsed = typeof value === 'string' ? parseJson(value) : null;
  if (!isJsonObject(parsed)) return null;
  const { kind } = parsed;
  return kind === 'activity' || kind === 'topic' ? { ...parsed, kind } : null;
}

/** Returns null if the item or its record is missing. Missing fields of a record get defaults. */
export function readDetailItem(value: unknown): DetailItem | null {
  const parsed = parseDetailItem(value);
  if (parsed?.kind === 'activity') {
    const item = ActivitySchema.safeParse(parsed.item).data;
    return item ? { kind: 'activity', item } : null;
  }
  const topic = TopicSchema.safeParse(parsed?.topic).data;
  return topic ? { kind: 'topic', topic } : null;
}

/** Leaves out missing and empty values. */
function given(params: Readonly<Record<string, Optional<string>>>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(params).flatMap(([name, value]) => (value ? [[name, value] as const] : [])),
  );
}
