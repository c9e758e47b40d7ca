/** Reports failures of streamed dictation to the server's operators. */
import { lazyModule } from '@/utils/lazyModule';
import type { SegmentFailureReport } from './DictationSegment';
import { blockSummaryHasProblem, type DictationBlockSummary } from './dictationBlocks';

const tracking = lazyModule('telemetry', () => import('@/track/tracking'));

export function reportDictationStreamFailure(report: SegmentFailureReport): void {
  const { kind, closeCode, sinceLastTextMs } = report;
  // Null becomes -1, which keeps "unknown" apart from a real 0, such as text that arrived just
  // now.
  const props = { ...report, closeCode: closeCode ?? -1, sinceLastTextMs: sinceLastTextMs ?? -1 };
  tracking.whenLoaded(({ trackEvent }) =>
    trackEvent({ name: 'voice.asr_stream_failed', ok: false, error: kind, props }),
  );
}

export function reportDictationBlockSummary(summary: DictationBlockSummary & { segment: number }): void {
  // Summaries without a problem are not reported at all.
  if (!blockSummaryHasProblem(summary)) return;
  // `server` is an object or missing, so it is taken out and its two numbers are added flat, each
  // -1 without a server report.
  const { server, mismatch, seq: _seq, ...counts } = summary;
  const props = { ...counts, serverReceived: server?.received ?? -1, serverGaps: server?.gaps ?? -1 };
  // A mismatch takes precedence; whatever else made the summary a problem is reported as
  // `local_drop`.
  const error = mismatch ? 'mismatch' : 'local_drop';
  tracking.whenLoaded(({ trackEvent }) =>
    trackEvent({ name: 'voice.asr_block_mismatch', ok: false, error, props }),
  );
}
