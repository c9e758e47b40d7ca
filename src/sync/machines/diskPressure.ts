/** How full a machine's disks are, and when the user is notified of it. */
import { z } from 'zod';
import { elapsedSince } from '@/utils/clock';
import { lenient, optionalFlag } from '@/utils/lenient';

const DiskLevelSchema = z.enum(['ok', 'notice', 'urgent', 'critical']);

export type DiskLevel = z.infer<typeof DiskLevelSchema>;

export const DISK_LEVEL_RANK: Readonly<Record<DiskLevel, number>> = {
  ok: 0,
  notice: 1,
  urgent: 2,
  critical: 3,
};

const VolumeSchema = z.object({
  label: z.string(),
  path: z.string(),
  freeBytes: z.number(),
  totalBytes: z.number(),
});

const DiskPressureSchema = z.object({
  level: DiskLevelSchema,
  /** The fullest volume. */
  worst: lenient(VolumeSchema),
  volumes: z.array(VolumeSchema.extend({ role: z.string(), level: DiskLevelSchema })).catch([]),
  /** The report is simulated, for development. */
  simulated: optionalFlag,
});

export type DiskPressure = z.infer<typeof DiskPressureSchema>;

/** When the user dismissed the hint, and its level at that time. */
export type DiskHintDismissal = { level: DiskLevel; atMs: number };

type Report = DiskPressure | null | undefined;
type Dismissal = DiskHintDismissal | null | undefined;

export const DISMISS_WINDOW_MS = 24 * 60 * 60 * 1000;

/** Takes the `diskPressure` of a machine's snapshot. */
export function readDiskPressure(value: unknown): DiskPressure | null {
  return DiskPressureSchema.safeParse(value).data ?? null;
}

/** Whether new work is likely to fail, so that the user must confirm it first. */
export function shouldSoftBlock(report: Report): boolean {
  return report?.level === 'critical';
}

export function storageNeedsAttention(report: Report): report is DiskPressure {
  return Boolean(report) && report?.level !== 'ok';
}

/** A dismissed hint comes back after a day, or when the level gets worse. */
export function shouldShowDiskHint(report: Report, dismissal: Dismissal, nowMs: number): boolean {
  if (!storageNeedsAttention(report)) return false;
  if (!dismissal) return true;
  const isWorse = DISK_LEVEL_RANK[report.level] > DISK_LEVEL_RANK[dismissal.level];
  return isWorse || elapsedSince(dismissal.atMs, nowMs) >= DISMISS_WINDOW_MS;
}

/** For agents. Users are shown `diskSize`. */
export function formatGb(bytes: number): string {
  // Rounded by hand: `toFixed` takes many a half for a little less and rounds it down.
  return `${(Math.round(bytes / 1e8) / 10).toFixed(1)} GB`;
}
