import { z } from 'zod';
import { type MachineParts, type Operations, sessionOperation } from './operation';

export const browserOperations = ({ browser }: MachineParts): Operations => ({
  /**
   * Sent by clients on other devices. The desktop host on this machine controls the same tabs with its own commands.
   */
  'browser-tab-command': sessionOperation(
    z.looseObject({ command: z.string() }),
    (sessionId, { command, ...params }) => browser.run(sessionId, command, params),
  ),
  'browser-viewer-endpoint': sessionOperation(z.object({ targetId: z.string() }), (sessionId, { targetId }) =>
    browser.viewerEndpoint(sessionId, targetId),
  ),
});
