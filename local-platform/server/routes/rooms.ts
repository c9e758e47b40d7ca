/** Calls and remote control meet in the rooms of a LiveKit server, and this platform has none: a client that asks is told so. */
import type { Route } from '../http';

export const ROOMS_PATH = '/livekit';

/** The app shows a call's failure in these words because they name the voice model service. */
const MISSING =
  'This local platform has no LiveKit server and no voice model service. At /dev/controls, practice rooms and screens take their place.';

/** The client asks here when it could not open its socket, and shows the text of a refusal. */
export const roomRoutes: Route[] = ['/rtc/validate', '/rtc/v1/validate'].map((path) => ({
  method: 'GET',
  path: `${ROOMS_PATH}${path}`,
  open: () => ({ status: 403, headers: { 'Content-Type': 'text/plain' }, body: MISSING }),
}));
