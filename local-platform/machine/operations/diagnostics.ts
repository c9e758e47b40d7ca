/**
 * Diagnostics bundles, which are real files in the machine's folder. Nobody receives an upload, and the answer says so.
 */
import { randomUUID } from 'node:crypto';
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { gzipSync } from 'node:zlib';
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type MachineParts, type Operations, operation } from './operation';

/**
 * Loose, so further fields of the client are accepted and end up in the bundle's report.
 */
const RequestSchema = z.looseObject({
  sessionId: z.string(),
  includeConversation: z.boolean(),
  includeState: z.boolean(),
  redactPii: z.boolean(),
});
const JobSchema = z.object({ jobId: z.string() });

type Request = z.infer<typeof RequestSchema>;
/**
 * The progress of one job. The stage passes through the working stages and ends as 'done',
 * 'failed' or 'cancelled'. The result exists only after 'done', the error only after 'failed'.
 */
type Job = { stage: string; filesDone: number; filesTotal: number; result?: unknown; error?: string };

/**
 * The order is the order of work, and membership also decides whether a job can still be
 * cancelled.
 */
const WORKING_STAGES = ['collect', 'redact', 'pack'];
/** Long enough for a person to see each stage and to cancel. */
const STAGE_MS = 400;
/**
 * Only the latest rows are collected if a conversation has more.
 */
const ROWS_MAX = 1000;
const EMAIL_ADDRESS = /[\w.+-]{1,64}@[\w-]+(?:\.[\w-]+)+/g;
const NO_UPLOAD = 'diagnostics-upload-not-configured';

export function diagnosticsOperations({ sessions, identity, folder, clock }: MachineParts): Operations {
  // Jobs live in memory only, so their ids mean nothing after a restart.
  const jobs = new Map<string, Job>();

  // Gathers the contents without writing anything. The report is part of each bundle; state and
  // conversation are added on request, as spreading false adds no field.
  const collect = (request: Request) => {
    const transcript = sessions.transcript(request.sessionId);
    // With 1,250 rows this is 250, so rows 250 to 1,249 are read and the conversation is marked as
    // truncated. With 1,000 or fewer it is 0.
    const first = Math.max(0, transcript.count - ROWS_MAX);
    const rows = Array.from({ length: transcript.count - first }, (_, index) => transcript.at(first + index));
    return {
      files: {
        report: request,
        ...(request.includeState && { state: identity.hostInfo() }),
        ...(request.includeConversation && { conversation: rows }),
      },
      truncated: request.includeConversation && first > 0 ? ['conversation'] : [],
    };
  };

  const save = async ({ files, truncated }: ReturnType<typeof collect>) => {
    const text = JSON.stringify(files);
    const { redactPii } = files.report;
    // The replacement runs over the serialized text, so it covers the report, the state and the
    // conversation in one pass.
    const bytes = gzipSync(redactPii ? text.replace(EMAIL_ADDRESS, '[email]') : text);
    const path = folder.resolve(`~/.pellu/diagnostics/${randomUUID().slice(0, 8)}.json.gz`);
    await mkdir(dirname(path), { recursive: true });
    await writeFile(path, bytes);
    // Counted in the original text, because the replaced one no longer holds the addresses.
    const redaction = { email: redactPii ? (text.match(EMAIL_ADDRESS)?.length ?? 0) : 0 };
    return { path, sizeBytes: bytes.length, entries: Object.keys(files).length, truncated, redaction };
  };

  // Changes the job object in place, which is how the progress request sees each step. The stages
  // only take time; the bundle is written after the last one.
  const work = async (job: Job, collected: ReturnType<typeof collect>, upload: boolean) => {
    for (const [index, stage] of WORKING_STAGES.entries()) {
      // Rounds up, so two files show 1, 2, 2 over the three stages, and the last stage reaches the
      // total.
      const filesDone = Math.ceil((job.filesTotal * (index + 1)) / WORKING_STAGES.length);
      Object.assign(job, { stage, filesDone });
      await clock.sleep(STAGE_MS);
      // A cancel can arrive during the sleep. Without this check the next stage would overwrite
      // 'cancelled' and the bundle would still be written.
      if (job.stage === 'cancelled') return;
    }
    const bundle = await save(collected);
    Object.assign(job, { stage: 'done', result: upload ? { bundle, uploadError: NO_UPLOAD } : bundle });
  };

  const jobOf = (jobId: string) => {
    const job = jobs.get(jobId);
    if (!job) throw new OperationError('diagnostics job not found');
    return job;
  };

  return {
    'diagnostics-export': operation(RequestSchema, (request) => save(collect(request))),

    'diagnostics-upload': operation(RequestSchema, async (request) => ({
      bundle: await save(collect(request)),
      uploadError: NO_UPLOAD,
    })),

    'diagnostics-start': operation(
      RequestSchema.extend({ upload: z.boolean() }),
      ({ upload, ...request }) => {
        // Collected before the job exists, so an error here fails the request itself. The upload
        // flag has been split off and doesn't appear in the report.
        const collected = collect(request);
        const jobId = randomUUID();
        const job: Job = { stage: 'collect', filesDone: 0, filesTotal: Object.keys(collected.files).length };
        jobs.set(jobId, job);
        // Not awaited, so the client gets the job's id at once. The catch turns an error into the
        // 'failed' stage; otherwise it would be an unhandled rejection.
        work(job, collected, upload).catch((error) =>
          Object.assign(job, { stage: 'failed', error: String(error) }),
        );
        return { jobId };
      },
    ),

    'diagnostics-progress': operation(JobSchema, ({ jobId }) => ({
      ...jobOf(jobId),
      bytesDone: 0,
      bytesTotal: 0,
    })),

    'diagnostics-cancel': operation(JobSchema, ({ jobId }) => {
      const job = jobOf(jobId);
      // A job that has already ended keeps its stage, and the request still succeeds.
      if (WORKING_STAGES.includes(job.stage)) job.stage = 'cancelled';
      return { success: true };
    }),
  };
}
