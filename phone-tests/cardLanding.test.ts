/** A tapped notification brings its card to the user, within the details of the conversation. */
import { test } from '@jest/globals';
import { act } from '@testing-library/react-native/pure';
import { find, see, send, signIn, startApp, until, visit } from './support/phone';

test('a card opens in its task, from whichever screen is in front', async () => {
  await startApp();
  await signIn();
  // Loaded only now, because the entry decides the order in which modules load.
  const { useDecisionDockStore }: typeof import('@/attention/decisionDockStore') =
    require('@/attention/decisionDockStore');
  const { openRequest }: typeof import('@/components/navigation/openRequest') =
    require('@/components/navigation/openRequest');
  await send('buy the seeds');
  const { id, sessionId, sourceMachineId } = await until('a card', () =>
    useDecisionDockStore.getState().cards.find(({ status }) => status === 'pending'),
  );

  await visit('/settings/account');
  const request = { machineId: sourceMachineId ?? '', requestId: id, ownerSessionId: sessionId ?? '' };
  await act(async () => openRequest(request));
  await find('task-panel-detail');
  await see('Order the seeds for spring?');
});
