/** Browsers have an event for a rejected promise that nobody has caught. On phones, the script runtime tracks them. */
import { expect, jest, test } from '@jest/globals';
import { render, screen } from '@testing-library/react-native';
import { createElement } from 'react';
import '@/theme/themeBootstrap';
import { WindowLayer } from '@/components/ui/layer/WindowLayer';
import { RpcError } from '@/utils/rpcError';

test('a press whose call the machine refuses says so, although nobody has caught the failure', async () => {
  const enablePromiseRejectionTracker =
    jest.fn<(options: { onUnhandled: (id: number, reason: unknown) => void }) => void>();
  Object.assign(globalThis, { HermesInternal: { enablePromiseRejectionTracker } });
  require('@/components/ui/unsaidFailure');
  render(createElement(WindowLayer, { visible: true, onRequestClose: () => {}, children: null }));
  const report = enablePromiseRejectionTracker.mock.lastCall?.[0].onUnhandled;
  const log = jest.spyOn(console, 'error').mockReturnValue();
  report?.(1, new TypeError('a is not a function'));
  expect(log).toHaveBeenCalledTimes(1);
  report?.(2, new RpcError('refused', 'The disk is full'));
  expect(await screen.findByText('The disk is full')).toBeTruthy();
});
