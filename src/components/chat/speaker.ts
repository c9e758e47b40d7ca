/** Names who speaks in a conversation, for screen readers. */
import { createContext, use } from 'react';
import { lineageWobbaOf, wobbaOfConversation } from '@/sync/personas/wobbaLookup';
import { type ThreadsByWobba, UNNAMED_WOBBA, type WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';

type Personas = { wobbas: readonly WobbaRecord[]; threadsByWobba: ThreadsByWobba };

/** The persona's name, also in its threads; that of any other agent is "Agent". */
export function agentNameOf(sessionId: string, personas: Personas = useWobbaStore.getState()): string {
  const { wobbas, threadsByWobba } = personas;
  const wobba =
    wobbaOfConversation(sessionId, wobbas) ??
    lineageWobbaOf(sessionId, wobbas, threadsByWobba, storage.getState().sessions);
  return wobba ? wobba.name.trim() || UNNAMED_WOBBA : t('sessionSearch.kindAgent');
}

/** The agent of the conversation around the caller. */
export const AgentNameContext = createContext<string | null>(null);

/** What makes a part of the transcript an article, which says who wrote it, and when. */
export function useArticle(side: 'user' | 'agent', createdAt: number) {
  const agent = use(AgentNameContext) ?? t('sessionSearch.kindAgent');
  const speaker = side === 'user' ? t('sessionSearch.kindUser') : agent;
  return {
    role: 'article',
    'aria-label': t('common.list', { labels: [speaker, formatMoment(createdAt)] }),
  } as const;
}
