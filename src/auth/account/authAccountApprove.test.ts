/*
 * Approves one terminal link twice against a stubbed `fetch` that first breaks off and then
 * answers 409, since the first try may have reached the server although its answer was lost.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { setServerUrl } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { isUnansweredChange } from '@/utils/rpcError';
import { approveTerminalLink } from './authAccountApprove';

test('another try after a lost answer says that the request was already handled', async () => {
  setServerUrl('https://one.example');
  onTestFinished(() => void vi.unstubAllGlobals());
  const server = vi
    .fn()
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockResolvedValueOnce(Response.json({ error: 'already_approved' }, { status: 409 }));
  vi.stubGlobal('fetch', server);
  // Turns the rejection into a value, so that each try's error can be inspected.
  const approve = () =>
    approveTerminalLink('token', 'pellu://terminal?a2V5').catch((error: unknown) => error);

  expect(isUnansweredChange(await approve())).toBe(true);
  expect(await approve()).toHaveProperty('message', t('i18nWobba.requestHandled'));
});
