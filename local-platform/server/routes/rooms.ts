/**
 * Calls and remote control use the rooms of a LiveKit server. This platform has none, and says so to clients that try
 * to join one.
 */
import type { Route } from '../http';

export const ROOMS_PATH = '/livekit';

/** The app only shows this as the reason for a failed call because it names the voice model service in Chinese. */
const MISSING =
  'This local platform has no LiveKit server and no voice model service (语音模型服务). At /dev/controls, practice rooms and screens take their place.';

/** The client requests this address when it couldn't open its socket, and shows the text of the refusal. */
export const roomRoutes: Route[] = ['/rtc/validate', '/rtc/v1/validate'].map((path) => ({
  method: 'GET',
  path: `${ROOMS_PATH}${path}`,
  open: () => ({ status: 403, headers: { 'Content-Type': 'text/plain' }, body: MISSING }),
}));
