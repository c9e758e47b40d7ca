/** The connectors of this machine: a mail box and a chat channel. Where each is mounted stands in the conversations. */
import { z } from 'zod';
import type { SessionRecord } from '../sessionRecord';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const PLUGIN = 'connectors';
const CONNECTED_AT_SECONDS = 1_767_225_600;

const TEMPLATES = [
  { templateId: 'email', displayName: 'Email', displayNameLocalized: { de: 'E-Mail', zh: '邮箱' } },
  { templateId: 'chat', displayName: 'Team chat' },
].map((template) => ({ ...template, pluginId: PLUGIN, pluginName: 'Connectors' }));

/** The agent's shows receive their messages from these. */
const SOURCES = [
  { id: 'work-email', templateId: 'email', displayName: 'Work email' },
  { id: 'garden-chat', templateId: 'chat', displayName: 'Garden chat' },
].map((source) => ({ ...source, pluginId: PLUGIN, createdAt: CONNECTED_AT_SECONDS }));

const sourceSchema = z.object({ source: z.enum(SOURCES.map(({ id }) => id)) });

export const inboxOperations = ({ sessions }: MachineParts): Operations => {
  const mountedIn = ({ view }: SessionRecord) => view.metadata.dutySources ?? [];
  const unmount = (source: string) => {
    for (const record of sessions.records()) {
      const mounted = mountedIn(record);
      if (!mounted.includes(source)) continue;
      sessions.changeMetadata(record.view.id, { dutySources: mounted.filter((id) => id !== source) });
    }
  };
  return {
    'inbox-connector-templates': operation(NO_PARAMS, () => ({ success: true, data: TEMPLATES })),
    'inbox-subscription-list': operation(NO_PARAMS, () => ({ success: true, data: SOURCES })),
    'inbox-source-status': operation(NO_PARAMS, () => ({
      success: true,
      data: SOURCES.map(({ id }) => ({ source: id, state: 'receiving' })),
    })),
    'inbox-source-sessions': operation(NO_PARAMS, () => ({
      success: true,
      data: sessions.records().flatMap((record) =>
        mountedIn(record).map((source) => ({
          source,
          sessionId: record.view.id,
          displayName: SOURCES.find(({ id }) => id === source)?.displayName,
        })),
      ),
    })),

    /** A source delivers into one conversation at a time. */
    'inbox-bind-source': operation(
      sourceSchema.extend({ sessionId: z.string() }),
      ({ source, sessionId }) => {
        const others = mountedIn(sessions.record(sessionId)).filter((id) => id !== source);
        unmount(source);
        sessions.changeMetadata(sessionId, { dutySources: [...others, source] });
        return { success: true };
      },
    ),
    'inbox-unbind-source': operation(sourceSchema, ({ source }) => {
      unmount(source);
      return { success: true };
    }),
  };
};
