/**
 * The computations of the chat list for each event, in Node. A scroll event has 16 ms, of which they may take almost
 * nothing. Four times the rows may take about five times as long. A row that hasn't changed must stay the same object.
 */
import { buildChatRows } from '@/components/chat/list/buildChatRows';
import { ChatScrollEngine } from '@/components/chat/list/chatScrollEngine';
import { NativeScrollDriver } from '@/components/chat/list/nativeScrollDriver';
import { NO_STREAM_LINES, splitStreamLines } from '@/components/chat/live/streamLines';
import { filesOfReplies } from '@/components/chat/message/useReplyFiles';
import { buildTimelineChatItems, reconcileTimelineChatItems } from '@/sync/transcript/items/chatItems';
import { agentText, toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import { LIVE_BUFFER_MAX_CHARS } from '@/sync/transcript/live/liveStream';
import { type Measurement, medianMs, medianMsOfBoth } from './measure';

const ROUNDS = 9;
const SCROLL_EVENTS = 100_000;
const GROWTH_EVENTS = 10_000;
const VIEWPORT_PX = 800;
const PIECE_CHARS = 40;
const APPENDINGS = 201;

/**
 * Turns a total in milliseconds into microseconds for a single event: 50 ms for 100,000 events
 * gives 0.50 µs.
 */
const each = (totalMs: number, count: number) => `${((totalMs * 1000) / count).toFixed(2)} µs each`;

export const measurements: Measurement[] = [
  {
    name: 'chat: 100,000 scroll events',
    wanted: 'far below 16 ms each',
    run: async () => {
      // Neither the counter nor the engine is made anew for a round, so the count covers all
      // rounds together.
      let drawings = 0;
      const draw = () => void drawings++;
      // The loaders answer false without bringing messages, and the three drawing callbacks only
      // count. The measured time is therefore the list's own arithmetic, without loading or
      // rendering.
      const engine = new ChatScrollEngine('session', {
        loadOlderMessages: async () => false,
        loadNewerMessages: async () => false,
        loadLatestMessages: async () => false,
        transcript: () => ({
          messages: [],
          hasOlderMessages: true,
          hasNewerMessages: false,
          isLoadingOlder: false,
        }),
        showFarFromTail: draw,
        highlight: draw,
        showLoadingNewer: draw,
      });
      const driver = new NativeScrollDriver(false);
      const time = await medianMs(ROUNDS, () => {
        for (let event = 0; event < SCROLL_EVENTS; event++) {
          // The offset swings in steps of 10 px: 10,000 at event 0, down to 0 at event 1,000 and
          // back to 10,000 at event 2,000. The end lies at 20,000 − 800 = 19,200, so the reader
          // stays at least 9,200 px away from it.
          const metrics = {
            offsetY: Math.abs((event % 2000) - 1000) * 10,
            contentHeight: 20_000,
            viewportHeight: VIEWPORT_PX,
          };
          driver.scrolled(metrics);
          engine.moved(metrics);
        }
      });
      return [each(time, SCROLL_EVENTS), `${drawings} drawing asked for, by the button's first showing`];
    },
  },
  {
    name: 'chat: 10,000 growth events while following',
    wanted: 'far below 16 ms each',
    run: async () => {
      let pins = 0;
      // Unlike the scrolling case, each round starts with a new driver and a count of zero,
      // because the content has to grow from its smallest height again. The reported pins are
      // those of the last round.
      const time = await medianMs(ROUNDS, () => {
        pins = 0;
        const driver = new NativeScrollDriver(true);
        // Only scrollToOffset counts as a pin; a call of scrollToEnd would leave no trace in the
        // result.
        driver.attach({ scrollToOffset: () => void pins++, scrollToEnd: () => {} });
        driver.viewportResized(VIEWPORT_PX);
        // Counting from 1 makes the content taller than the viewport at the first event, 826 px
        // against 800. It ends at 260,800 px.
        for (let event = 1; event <= GROWTH_EVENTS; event++) driver.contentResized(VIEWPORT_PX + 26 * event);
      });
      return [each(time, GROWTH_EVENTS), `${pins} pins`];
    },
  },
  {
    name: 'chat: rows after one appended item, 5,000 items against 1,250',
    wanted: 'at most × 5; unchanged rows are kept',
    run: async () => {
      // Uses as many rows in total: a single short list would stay in the processor's cache from round to round.
      const few = Array.from({ length: 4 }, () => afterAppending(1250));
      const many = afterAppending(5000);
      const buildFew = () => few.map(({ build }) => build());
      const [manyMs, fewMs] = await medianMsOfBoth(APPENDINGS, many.build, buildFew);
      // The short lists are timed as a group, so their time is divided by four first: 2 ms for the
      // long list and 1.6 ms for the group give 2 / 0.4, or × 5.0.
      return [
        `× ${(manyMs / (fewMs / few.length)).toFixed(1)}, ${manyMs.toFixed(2)} ms`,
        `${many.newRows()} new row object, that of the item`,
      ];
    },
  },
  {
    name: 'chat: the same for 5,000 items of a fork',
    wanted: 'under 2 ms',
    run: async () => {
      const fork = afterAppending(5000, { isFork: true });
      return [
        `${(await medianMs(APPENDINGS, fork.build)).toFixed(2)} ms`,
        `${fork.newRows()} new row objects, the item's and the divider`,
      ];
    },
  },
  {
    name: 'chat: files of 50 replies among 5,000 messages and 500 files, one message appended',
    wanted: 'below 16 ms',
    run: async () => {
      // Every tenth message is a reply, m9, m19 and so on, which makes 500 replies among 4,500
      // tool calls.
      const messages = Array.from({ length: 5000 }, (_, at) =>
        at % 10 === 9
          ? agentText(`m${at}`, { text: `Wrote ${at}` })
          : toolCall(`m${at}`, { callId: `c${at}` }),
      );
      // The known calls are c10, c30 and so on up to c4990. Their numbers end in 0, so each
      // belongs to a tool call in the list and none falls on a reply.
      const artifacts = Array.from({ length: 500 }, (_, at) => ({
        id: `f${at}`,
        sessionId: 's',
        canonicalPath: `/work/${at}.md`,
        updatedAtMs: at,
        kind: 'file',
        status: 'available',
        // Every other file has no known tool call, so its replies are found by their text.
        toolCallId: at % 2 ? `c${at * 10}` : undefined,
      }));
      // flatMap filters and also narrows the type to agent texts. The last fifty replies are m4509
      // to m4999.
      const replies = messages
        .flatMap((message) => (message.kind === 'agent-text' ? message : []))
        .slice(-50);
      const [lifecycle, calls] = [new Map(), new Map()];
      const time = await medianMs(ROUNDS, () => {
        // A new array in each round stands for an arriving message, so nothing tied to the
        // identity of the previous array carries over. Within a round, the fifty replies share the
        // same array.
        const appended = [...messages, userText('new')];
        for (const reply of replies) filesOfReplies(appended)(lifecycle)(artifacts)(calls)(reply);
      });
      return [`${time.toFixed(2)} ms`];
    },
  },
  {
    name: 'chat: lines of a stream of 40 KB',
    wanted: 'far below 16 ms each',
    run: async () => {
      // Each line has 63 characters and a line break, except the last, which has no break: 640 ×
      // 64 − 1 = 40,959 characters.
      const whole = Array.from({ length: 640 }, (_, line) => `${line} `.padEnd(63, 'abc ')).join('\n');
      // Each text is what the live buffer holds after one more piece: it grows by 40 characters up
      // to the limit, then loses its beginning. The length 1023.975 is cut to 1,023, so the last
      // 39 characters are never used.
      const texts = Array.from({ length: whole.length / PIECE_CHARS }, (_, piece) =>
        whole.slice(0, (piece + 1) * PIECE_CHARS).slice(-LIVE_BUFFER_MAX_CHARS),
      );
      // Each split receives the state of the one before, as in a running stream, and each round
      // starts again without lines.
      const time = await medianMs(ROUNDS, () =>
        texts.reduce((state, text) => splitStreamLines(text, state), NO_STREAM_LINES),
      );
      return [each(time, texts.length), `pieces of ${PIECE_CHARS} characters`];
    },
  },
];

/**
 * Prepares a list just before and just after one message arrives. The last of the size + 1
 * messages is the arriving one; for both 1,250 and 5,000 it is an agent text, so the two sizes
 * compare like with like.
 */
function afterAppending(size: number, { isFork = false } = {}) {
  const kinds = [userText, (id: string) => toolCall(id), agentText];
  const messages = Array.from({ length: size + 1 }, (_, at) => (kinds[at % 3] ?? userText)(`m${at}`));
  // The message m500 exists at both sizes in use, so a fork has an inherited part and a part of
  // its own.
  const snapshot = { visibleHistoryMaterialized: isFork, inheritedVisibleLastMessageId: 'm500' };
  const earlier = messages.slice(0, -1);
  const items = buildTimelineChatItems(earlier);
  // The items are reconciled with the earlier ones here, outside the measured build.
  const chatItems = reconcileTimelineChatItems(items, buildTimelineChatItems(messages));
  // Holds the row objects from before the arrival. The set compares by identity, so a rebuilt row
  // counts as new even if its content is equal.
  const before = new Set(
    buildChatRows({ messages: earlier, chatItems: items, snapshot, compact: true }).rows,
  );
  const build = () => buildChatRows({ messages, chatItems, snapshot, compact: true }).rows;
  return { build, newRows: () => build().filter((row) => !before.has(row)).length };
}
