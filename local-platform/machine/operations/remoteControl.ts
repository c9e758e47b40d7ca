/*
 * Hands out remote control sessions with a room address and a viewer token, and keeps track of
 * them in memory until they are stopped or their time is up. No timer ends a session: its end time
 * is compared with the machine's clock whenever the status is asked for.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const DEFAULT_TTL_SECS = 3600;

/** Remote control works up to the point at which the machine would show its screen in a room. */
export const remoteControlOperations = ({ clock, roomsUrl }: MachineParts): Operations => {
  const sessions = new Map<string, { mode: string; endsAt: number }>();
  // A session whose end equals the current time no longer counts as open.
  const open = () => [...sessions].filter(([, { endsAt }]) => endsAt > clock.now());

  return {
    'remote-control-start': operation(
      z.object({
        mode: z.enum(['control', 'view']).default('control'),
        ttlSecs: z.number().default(DEFAULT_TTL_SECS),
        targetId: z.string().optional(),
        browserSessionId: z.string().optional(),
      }),
      ({ mode, ttlSecs }) => {
        const sessionId = randomUUID();
        // The lifetime comes in seconds and the clock runs in milliseconds, so the default of 3600
        // adds 3,600,000.
        sessions.set(sessionId, { mode, endsAt: clock.now() + ttlSecs * 1000 });
        return { livekitUrl: roomsUrl, viewerToken: `viewer-${sessionId}`, mode, sessionId };
      },
    ),

    'remote-control-status': operation(NO_PARAMS, () => ({
      success: true,
      sessions: open().map(([sessionId, { mode }]) => ({ sessionId, mode })),
    })),

    /** Without an id, every open session ends. */
    'remote-control-stop': operation(z.object({ sessionId: z.string().optional() }), ({ sessionId }) => {
      // An empty id counts as none, so it too clears all sessions.
      if (sessionId) sessions.delete(sessionId);
      else sessions.clear();
      return { success: true };
    }),
  };
};
