/** Counts what became of the recorded blocks of one stream, to find out where speech gets lost. */
import { z } from 'zod';

export type DictationBlockCounts = {
  /** Handed to the stream. */
  pushed: number;
  /** Written to the socket. */
  sent: number;
  /** Had to wait because an open stream's socket was not. */
  queuedNotOpen: number;
  /** How many of those were written later. */
  resent: number;
  /** Arrived after the end was requested. */
  droppedAfterFinish: number;
  droppedAfterFail: number;
};

const count = z.number().catch(0);
const ServerReportSchema = z.object({
  received: count,
  /** Holes in the numbering. */
  gaps: count,
  /** Blocks that the server dropped, by reason. */
  dropped: z.record(z.string(), count).catch({}),
});

export type DictationBlockSummary = DictationBlockCounts & {
  /** Whether the blocks were numbered. */
  seq: boolean;
  /** Blocks that still wait in the stream. */
  unsent: number;
  /** Taken by the socket and not transmitted yet. */
  socketUnsent: number;
  /** Missing unless the server reported it at the end of the stream. */
  server?: z.infer<typeof ServerReportSchema>;
  /** The server did not get, or did not use, all that was sent. */
  mismatch: boolean;
};

export function emptyBlockCounts(): DictationBlockCounts {
  return { pushed: 0, sent: 0, queuedNotOpen: 0, resent: 0, droppedAfterFinish: 0, droppedAfterFail: 0 };
}

/** `report` is what the server said of the blocks, if anything. */
export function summarizeDictationBlocks(
  state: DictationBlockCounts & { seq: boolean; unsent: number; socketUnsent: number },
  report: unknown,
): DictationBlockSummary {
  const server = ServerReportSchema.safeParse(report).data;
  if (!server) return { ...state, mismatch: false };
  const isWhole = server.received === state.sent && server.gaps <= 0 && droppedByServer(server) <= 0;
  return { ...state, server, mismatch: state.seq && !isWhole };
}

export function blockSummaryHasProblem(summary: DictationBlockSummary): boolean {
  const { mismatch, unsent, socketUnsent, droppedAfterFinish, droppedAfterFail } = summary;
  return mismatch || [unsent, socketUnsent, droppedAfterFinish, droppedAfterFail].some((lost) => lost > 0);
}

export function blockSummaryLine(summary: DictationBlockSummary): string {
  const { server, mismatch } = summary;
  const names = [
    'pushed',
    'sent',
    'queuedNotOpen',
    'resent',
    'unsent',
    'socketUnsent',
    'droppedAfterFinish',
    'droppedAfterFail',
  ] as const;
  const counts = names.map((name) => ` ${name}=${summary[name]}`).join('');
  const serverCounts = server
    ? `recv:${server.received}/gaps:${server.gaps}/dropped:${droppedByServer(server)}`
    : 'n/a';
  return `[voice-asr] blocks${counts} server=${serverCounts} mismatch=${mismatch}`;
}

function droppedByServer({ dropped }: z.infer<typeof ServerReportSchema>): number {
  return Object.values(dropped).reduce((sum, blocks) => sum + blocks, 0);
}
