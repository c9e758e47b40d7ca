/**
 * Has a machine make a diagnostics bundle, and follows its progress. A job never outlives the dialog that started it.
 */
import { useEffect, useRef, useState } from 'react';
import { Modal } from '@/modal';
import {
  DIAGNOSTICS_PROGRESS_CAPABILITY,
  type DiagnosticsJobProgress,
  type DiagnosticsRequest,
  type DiagnosticsUploadResult,
  diagnosticsCancel,
  diagnosticsExport,
  diagnosticsProgress,
  diagnosticsStart,
  diagnosticsUpload,
  readDiagnosticsResult,
} from '@/sync/ops/diagnostics';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { pause } from '@/utils/pause';

const POLL_PAUSE_MS = 500;

export type BusyStage = {
  kind: 'busy';
  upload: boolean;
  /** Only a job reports its progress and can be cancelled. */
  asJob: boolean;
  jobId?: string;
  progress?: DiagnosticsJobProgress;
};

type DiagnosticsStage = { kind: 'edit' } | BusyStage | { kind: 'done'; result: DiagnosticsUploadResult };

const EDIT: DiagnosticsStage = { kind: 'edit' };

export function useDiagnosticsRun(machineId: string) {
  const asJob = useDaemonSupports(machineId, DIAGNOSTICS_PROGRESS_CAPABILITY);
  const [stage, setStage] = useState<DiagnosticsStage>(EDIT);
  const runs = useRef<ReturnType<typeof openRuns>>(null);

  useEffect(() => {
    const opened = openRuns(machineId, setStage);
    runs.current = opened;
    return opened.close;
  }, [machineId]);

  return {
    stage,
    run: (action: 'save' | 'upload', request: DiagnosticsRequest) =>
      void runs.current?.run(request, { kind: 'busy', upload: action === 'upload', asJob }),
    /** The stage changes once the machine reports the job as cancelled. */
    cancel: () => runs.current?.cancelJob(),
  };
}

function openRuns(machineId: string, show: (stage: DiagnosticsStage) => void) {
  const closing = new AbortController();
  const { signal } = closing;
  let running = false;
  /** Kept until the job is known to have ended: after a failed poll it may still be running. */
  let openJobId: string | null = null;

  const cancelJob = () => {
    // A job that can't be cancelled ends by itself.
    if (openJobId !== null) diagnosticsCancel(machineId, openJobId).catch(() => {});
  };

  const followJob = async (request: DiagnosticsRequest, busy: BusyStage): Promise<DiagnosticsStage> => {
    const { jobId } = await diagnosticsStart(machineId, request, busy.upload);
    openJobId = jobId;
    if (signal.aborted) cancelJob();
    else show({ ...busy, jobId });

    while (!signal.aborted) {
      const progress = await diagnosticsProgress(machineId, jobId);
      if (signal.aborted) break;
      const { stage, result, error } = progress;
      if (stage === 'done' || stage === 'cancelled' || stage === 'failed') {
        openJobId = null;
        if (stage === 'failed') throw new Error(error || t('diagnostics.exportFailed'));
        return stage === 'done' ? { kind: 'done', result: readDiagnosticsResult(result, busy.upload) } : EDIT;
      }
      show({ ...busy, jobId, progress });
      await pause(POLL_PAUSE_MS, signal);
    }
    return EDIT;
  };

  const requestOnce = async (
    request: DiagnosticsRequest,
    { upload }: BusyStage,
  ): Promise<DiagnosticsStage> => ({
    kind: 'done',
    result: upload
      ? await diagnosticsUpload(machineId, request)
      : { bundle: await diagnosticsExport(machineId, request) },
  });

  return {
    cancelJob,

    async run(request: DiagnosticsRequest, busy: BusyStage): Promise<void> {
      if (running) return;
      running = true;
      cancelJob();
      openJobId = null;
      show(busy);
      try {
        const outcome = await (busy.asJob ? followJob : requestOnce)(request, busy);
        if (!signal.aborted) show(outcome);
      } catch (error) {
        if (signal.aborted) return;
        show(EDIT);
        Modal.alert(t('diagnostics.exportFailed'), failureText(error));
      } finally {
        running = false;
      }
    },

    close() {
      closing.abort();
      cancelJob();
    },
  };
}
