/*
 * Wires the dictation controller to the app: settings, server address, access token, log and
 * telemetry go in, and interim text comes out through the transcription callback.
 */
import { ensureFreshAccess } from '@/auth/tokenRefresh';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { storage } from '@/sync/store/storage';
import { frontendLog } from '@/utils/tauri';
import { reportDictationBlockSummary, reportDictationStreamFailure } from './dictationTelemetry';
import { getTranscriptionCallback } from './RealtimeSession';
import { StreamingDictationController } from './StreamingDictationController';

/** A take of dictation into the conversation that is being dictated into. */
export function createAppStreamingDictation(
  options: { onRollover?(index: number): void } = {},
): StreamingDictationController {
  return new StreamingDictationController({
    // Compared with `false`, so a setting that is still undefined leaves streaming on.
    isEnabled: () => storage.getState().localSettings.dictationStreaming !== false,
    getServerUrl: requireServerUrl,
    getToken: () => ensureFreshAccess(),
    // Looked up again for each text; while no callback is set, the text is dropped.
    onInterim: (text) => getTranscriptionCallback()?.(text, false),
    log: frontendLog,
    reportFailure: reportDictationStreamFailure,
    reportBlockSummary: reportDictationBlockSummary,
    ...options,
  });
}
