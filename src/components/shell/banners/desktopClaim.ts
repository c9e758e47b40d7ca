/** Reads from a machine's snapshot which agents control this computer's desktop. */
import { z } from 'zod';
import { t } from '@/text';

const SHORT_ID_CHARS = 8;

// A holder counts even if its record is malformed, since the user must be able to stop it.
const HolderSchema = z.object({
  sessionId: z.string().catch(''),
  label: z.string().catch(''),
  /** "app" stands for one application in the background, and anything else for the whole desktop. */
  kind: z.string().catch(''),
  app: z.string().catch(''),
  sinceMs: z.number().catch(Number.POSITIVE_INFINITY),
});

const DesktopClaimSchema = z.object({
  holders: z.array(HolderSchema).catch([]),
  /** Until this time, no agent may take control after an emergency stop. */
  cooldownUntilMs: z.number().catch(0),
});

export type DesktopClaim = z.infer<typeof DesktopClaimSchema>;

export type DesktopClaimLine =
  | { kind: 'stopped'; seconds: number }
  | { kind: 'driving'; holder: z.infer<typeof HolderSchema>; minutes: number };

export function readDesktopClaim(value: unknown): DesktopClaim | null {
  return DesktopClaimSchema.safeParse(value).data ?? null;
}

export function desktopClaimBannerLines(claim: DesktopClaim | null, now: number): DesktopClaimLine[] {
  if (!claim) return [];
  const driving = claim.holders.map(
    (holder): DesktopClaimLine => ({
      kind: 'driving',
      holder,
      minutes: Math.max(0, Math.floor((now - holder.sinceMs) / 60_000)),
    }),
  );
  const seconds = Math.ceil((claim.cooldownUntilMs - now) / 1000);
  return seconds > 0 ? [{ kind: 'stopped', seconds }, ...driving] : driving;
}

export function desktopClaimText(line: DesktopClaimLine): string {
  if (line.kind === 'stopped') return t('storage.desktopClaimStopped', { seconds: line.seconds });
  const { label, sessionId, kind, app } = line.holder;
  const who = label || sessionId.slice(0, SHORT_ID_CHARS);
  return kind === 'app'
    ? t('storage.desktopClaimDrivingApp', { who, app })
    : t('storage.desktopClaimDriving', { who, minutes: line.minutes });
}
