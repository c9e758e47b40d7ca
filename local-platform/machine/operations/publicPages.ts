/** Public pages of plugins. Each reads parts of one conversation, over a channel that the user has to allow first. */
import { createHash, randomUUID } from 'node:crypto';
import { z } from 'zod';
import { OperationError } from '../../contract';
import { readableText } from '../transcript/rows';
import { type MachineParts, type Operations, operation } from './operation';

/**
 * The names in the proposal carry a version suffix, while public-page-call switches on the bare
 * method name. A new method therefore needs an entry here and a case there.
 */
const CAPABILITIES = ['sessions.summary.v1', 'sessions.outputs.v1'];
const ACCESS_MS = 60 * 60 * 1000;
/** Stays the same, since no document changes while the machine runs. */
const EPOCH = 1;

/**
 * expiresAt is in milliseconds of the machine's clock. The digest belongs to the html that was
 * handed out with the channel, and approval is checked against it.
 */
type Channel = { sessionId: string; digest: string; expiresAt: number; approved: boolean };

const ofChannel = z.object({ channel: z.string() });

export const publicPageOperations = ({ plugins, sessions, clock }: MachineParts): Operations => {
  // Held in memory for as long as this set of operations lives, so a restart of the machine drops
  // the channels and their approvals.
  const channels = new Map<string, Channel>();

  // The texts of the assistant's rows, oldest index first. An empty array from the callback makes
  // flatMap drop the row, which covers other roles, missing rows and replies without readable
  // text.
  const replies = (sessionId: string) => {
    const transcript = sessions.transcript(sessionId);
    return Array.from({ length: transcript.count }, (_, index) => transcript.at(index)).flatMap((row) =>
      row?.role === 'assistant' ? readableText(row) || [] : [],
    );
  };

  return {
    'public-page-prepare': operation(
      z.object({ pluginId: z.string(), pageId: z.string(), sessionId: z.string() }),
      ({ pluginId, pageId, sessionId }) => {
        const html = plugins.page(pluginId, pageId);
        if (!html) return { success: false, error: `There is no page ${pluginId}/${pageId}.` };
        const { path } = sessions.view(sessionId).metadata;
        const channel = randomUUID();
        const digest = createHash('sha256').update(html).digest('hex');
        const expiresAt = clock.now() + ACCESS_MS;
        channels.set(channel, { sessionId, digest, expiresAt, approved: false });
        // The page gets seconds, the map keeps milliseconds. Rounding down means that the page is
        // not told a later end than the real one: 1,700,000,000,900 ms becomes 1,700,000,000 s.
        const proposal = { capabilities: CAPABILITIES, expiresAt: Math.floor(expiresAt / 1000) };
        const page = { pluginId, pageId, sessionId, workdir: path, documentEpoch: EPOCH, digest, html };
        return { success: true, data: { channel, ...page, proposal } };
      },
    ),

    'public-page-approve': operation(
      ofChannel.extend({ digest: z.string(), documentEpoch: z.number(), confirm: z.literal(true) }),
      ({ channel, digest, documentEpoch }) => {
        const opened = channels.get(channel);
        if (!opened) throw new OperationError('The channel is closed.');
        // A digest or epoch that doesn't match is no error. It sets the flag to false, which also
        // takes back an approval given earlier on the same channel.
        opened.approved = digest === opened.digest && documentEpoch === EPOCH;
        return { approved: opened.approved };
      },
    ),

    'public-page-call': operation(
      ofChannel.extend({ request: z.object({ apiVersion: z.literal(1), method: z.string() }) }),
      ({ channel, request }) => {
        // An unknown channel yields an empty object, so it fails the same check and gets the same
        // error as one that is unapproved or expired. At exactly expiresAt, access still holds.
        const { approved, expiresAt, sessionId } = channels.get(channel) ?? {};
        if (!approved || !sessionId || clock.now() > (expiresAt ?? 0)) {
          throw new OperationError('The page has no access.');
        }
        switch (request.method) {
          case 'sessions.summary': {
            const title = sessions.view(sessionId).metadata.name;
            return { title, messages: sessions.transcript(sessionId).count };
          }
          case 'sessions.outputs':
            return replies(sessionId);
          default:
            throw new OperationError(`There is no ${request.method}.`);
        }
      },
    ),

    'public-page-close': operation(ofChannel, ({ channel }) => {
      // Deleting an unknown channel does nothing, so closing twice succeeds as well.
      channels.delete(channel);
      return { success: true };
    }),
  };
};
