/*
 * Sends one message into a session and relays what comes of it to the caller's channel. While the
 * command runs, a listener checks local events against the known shapes, skips those of other
 * sessions, and turns the rest into delivery, stream, error and finish events. The same listener
 * tells the command whether the message was new and when its turn ended, so it has to be in place
 * before the machine is called.
 */
import { z } from 'zod';
import type { StreamItem } from '../../machine/transcript/rows';
import { type Commands, command, type HostParts } from '../command';

/**
 * Fields not listed here pass through the loose object and reach the machine with the message, as
 * `text` does.
 */
const SendSchema = z.looseObject({
  sessionId: z.string(),
  localId: z.string(),
  displayText: z.string().nullish(),
  onEvent: z.custom<(event: { event: string; data: unknown }) => void>(
    (value) => typeof value === 'function',
  ),
});

const ofSession = { sessionId: z.string() };
const NewsSchema = z.discriminatedUnion('channel', [
  z.object({ channel: z.literal('local-session:transient'), ...ofSession, payload: z.string() }),
  z.object({
    channel: z.literal('local-session:message-appended'),
    ...ofSession,
    message: z.object({ id: z.string(), role: z.string(), text: z.string() }),
  }),
  z.object({ channel: z.literal('local-session:alive'), ...ofSession, thinking: z.boolean() }),
]);

const itemOf = (record: string): StreamItem => JSON.parse(record).content.data;

export const messageCommands = ({ machines: { machine }, onLocalEvent }: HostParts): Commands => ({
  /** Streams the reply to the channel, and completes when the turn that received the message is over. */
  send_message_local: command(SendSchema, async (args) => {
    const { sessionId, localId, displayText, onEvent, ...message } = args;
    let delivered = false;
    let endTurn = () => {};
    // The listener settles this promise. If the turn ends before the machine's call returns, the
    // later await simply finishes at once.
    const turnOver = new Promise<void>((resolve) => {
      endTurn = resolve;
    });

    const endNews = onLocalEvent((channel, payload) => {
      // The channel comes last so that a payload field of the same name can't replace it. A
      // payload of no known shape leaves `news` undefined, and the next line drops it.
      const { data: news } = NewsSchema.safeParse({ ...Object(payload), channel });
      if (news?.sessionId !== sessionId) return;
      if (news.channel === 'local-session:transient') {
        const data = itemOf(news.payload);
        onEvent({ event: data.type, data });
      } else if (news.channel === 'local-session:alive') {
        // While thinking is true the turn still runs. The change to false ends it.
        if (news.thinking) return;
        onEvent({ event: 'finished', data: {} });
        endTurn();
      } else if (news.message.id === localId) {
        delivered = true;
        onEvent({ event: 'delivered', data: {} });
      } else if (news.message.role === 'assistant') {
        const data = itemOf(news.message.text);
        if (data.type === 'error') onEvent({ event: 'error', data });
      }
    });
    try {
      const params = { ...message, id: localId, displayText: displayText ?? undefined };
      await machine.call({ scope: sessionId, method: 'send-message-local', params });
      // A message that the machine already has starts no turn.
      if (delivered) await turnOver;
    } finally {
      endNews();
    }
  }),
});
