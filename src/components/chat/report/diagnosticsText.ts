/** How far a diagnostics bundle has come and what is in it, in figures and words. */
import type { DiagnosticsBundle, DiagnosticsJobProgress } from '@/sync/ops/diagnostics';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';

const KIB = 1024;
const MIB = 1024 * KIB;

export function diagnosticsSteps(upload: boolean): string[] {
  return ['collect', 'redact', 'pack', ...(upload ? ['encrypt', 'upload'] : []), 'done'];
}

/** From 0 to 1. Only a finished job fills the bar. */
export function diagnosticsFraction(progress: DiagnosticsJobProgress, upload: boolean): number {
  switch (progress.stage) {
    case 'collect':
    case 'redact':
    case 'pack':
      return share(progress.filesDone, progress.filesTotal) * (upload ? 0.6 : 1) * 0.99;
    case 'encrypt':
      return 0.62;
    case 'upload':
      return 0.65 + 0.34 * share(progress.bytesDone, progress.bytesTotal);
    case 'done':
      return 1;
    default:
      return 0;
  }
}

export function diagnosticsStageLabel(progress: DiagnosticsJobProgress): string | undefined {
  const { stage, filesDone, filesTotal, bytesDone, bytesTotal } = progress;
  switch (stage) {
    case 'collect':
    case 'redact':
    case 'pack':
      return t(`diagnostics.${stage}Progress`, {
        progress: filesTotal > 0 ? `（${filesDone}/${filesTotal}）` : '',
      });
    case 'upload':
      return bytesTotal > 0
        ? t('diagnostics.uploadProgress', { done: mebibytes(bytesDone), total: mebibytes(bytesTotal) })
        : t('diagnostics.upload');
    case 'encrypt':
    case 'done':
    case 'failed':
    case 'cancelled':
      return t(`diagnostics.${stage}`);
    default:
      return undefined;
  }
}

export function describeUploadError(error: string): string {
  if (error.includes('diagnostics-not-signed-in')) return t('diagnostics.uploadSignInRequired');
  if (error.includes('diagnostics-upload-not-configured')) return t('diagnostics.uploadUnavailable');
  return t('diagnostics.uploadFailed', { error });
}

export function bundleSummary({ sizeBytes, entries, redaction, truncated }: DiagnosticsBundle): string {
  const summary = t('diagnostics.bundleSummary', {
    size: formatBytes(sizeBytes),
    files: entries,
    redactions: redactionTotal(redaction),
  });
  return truncated.length > 0
    ? summary + t('diagnostics.truncatedFiles', { count: truncated.length })
    : summary;
}

export function formatBytes(bytes: number): string {
  if (bytes < KIB) return `${bytes} B`;
  return bytes < MIB ? `${formatNumber(bytes / KIB, 1)} KB` : `${mebibytes(bytes)} MB`;
}

export function redactionTotal(redaction: DiagnosticsBundle['redaction']): number {
  return Object.values(redaction ?? {}).reduce((sum, count) => sum + count, 0);
}

function share(done: number, total: number): number {
  return total > 0 ? Math.min(1, done / total) : 0;
}

function mebibytes(bytes: number): string {
  return formatNumber(bytes / MIB, 1);
}
