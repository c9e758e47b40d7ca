/** Has a machine pack what its developers need to look into a failure: in one call, or as a job with progress. */
import { z } from 'zod';
import { lenient, optionalText } from '@/utils/lenient';
import { askMachine, type MachineAnswer, throwIfRefused } from './envelope';

export const DIAGNOSTICS_PROGRESS_CAPABILITY = 'diagnostics-progress.v1';

export const DEFAULT_DIAGNOSTICS_OPTIONS = {
  includeLogs: true,
  includeIncidents: true,
  includeConversation: true,
  includeState: true,
  includeCrashReports: true,
  redactPii: true,
};

export type DiagnosticsOptions = typeof DEFAULT_DIAGNOSTICS_OPTIONS;

export type DiagnosticsRequest = DiagnosticsOptions & {
  sessionId: string;
  turnId?: string;
  errorCode?: string;
  errorMessage: string;
  userNote?: string;
};

const count = z.number().catch(0);

const DiagnosticsBundleSchema = z.object({
  /** The path on the machine. */
  path: z.string().min(1),
  sizeBytes: count,
  /** The number of files in it. */
  entries: count,
  /** The files of which only a part was packed. */
  truncated: z.array(z.unknown()).catch([]),
  /** How often something was hidden, by its kind. */
  redaction: lenient(z.record(z.string(), count)),
});

export type DiagnosticsBundle = z.infer<typeof DiagnosticsBundleSchema>;

const DiagnosticsUploadResultSchema = z.object({
  bundle: DiagnosticsBundleSchema,
  upload: lenient(z.object({ ticket: z.string() })),
  /** The bundle is saved all the same. */
  uploadError: optionalText,
});

export type DiagnosticsUploadResult = z.infer<typeof DiagnosticsUploadResultSchema>;

const DiagnosticsJobProgressSchema = z.object({
  /** "collect", "redact", "pack", "encrypt", "upload", then "done", "failed" or "cancelled"; newer machines may know more. */
  stage: z.string(),
  filesDone: count,
  filesTotal: count,
  bytesDone: count,
  bytesTotal: count,
  /** Set once the job is done; `readDiagnosticsResult` reads it. */
  result: z.unknown().optional(),
  error: optionalText,
});

export type DiagnosticsJobProgress = z.infer<typeof DiagnosticsJobProgressSchema>;

const StartedJobSchema = z.object({ jobId: z.string().min(1) });

export function diagnosticsStart(
  machineId: string,
  request: DiagnosticsRequest,
  upload: boolean,
): Promise<{ jobId: string }> {
  return ask(machineId, 'diagnostics-start', { ...request, upload }, StartedJobSchema);
}

export function diagnosticsProgress(machineId: string, jobId: string): Promise<DiagnosticsJobProgress> {
  return ask(machineId, 'diagnostics-progress', { jobId }, DiagnosticsJobProgressSchema);
}

export function diagnosticsCancel(machineId: string, jobId: string): Promise<MachineAnswer> {
  return askMachine(machineId, 'diagnostics-cancel', { jobId });
}

export function diagnosticsExport(
  machineId: string,
  request: DiagnosticsRequest,
): Promise<DiagnosticsBundle> {
  return ask(machineId, 'diagnostics-export', request, DiagnosticsBundleSchema);
}

export function diagnosticsUpload(
  machineId: string,
  request: DiagnosticsRequest,
): Promise<DiagnosticsUploadResult> {
  return ask(machineId, 'diagnostics-upload', request, DiagnosticsUploadResultSchema);
}

/** What a finished job made; a job that only saves gives the bare bundle. */
export function readDiagnosticsResult(result: unknown, upload: boolean): DiagnosticsUploadResult {
  return read('diagnostics-progress', upload ? result : { bundle: result }, DiagnosticsUploadResultSchema);
}

async function ask<T>(
  machineId: string,
  method: string,
  params: Record<string, unknown>,
  schema: z.ZodType<T>,
): Promise<T> {
  return read(
    method,
    throwIfRefused(await askMachine(machineId, method, params), `${method} failed`),
    schema,
  );
}

function read<T>(method: string, answer: unknown, schema: z.ZodType<T>): T {
  const { success, data } = schema.safeParse(answer);
  if (!success) throw new Error(`${method} gave an unreadable answer`);
  return data;
}
