import { z } from 'zod';
import { type MachineParts, type Operations, sessionOperation } from './operation';

export const browserOperations = ({ browser }: MachineParts): Operations => ({
  /** From clients on other devices; the desktop host beside the machine works the same tabs. */
  'browser-tab-command': sessionOperation(
    z.looseObject({ command: z.string() }),
    (sessionId, { command, ...params }) => browser.run(sessionId, command, params),
  ),
  'browser-viewer-endpoint': sessionOperation(z.object({ targetId: z.string() }), (sessionId, { targetId }) =>
    browser.viewerEndpoint(sessionId, targetId),
  ),
});
