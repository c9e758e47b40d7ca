/*
 * Checks how refreshes of the account's features share a request and which answers reach the
 * store. Requests stay open until a test resolves them by index, so answers can arrive out of
 * order. Each test starts with a refresh for null, which clears both the refresh under way and the
 * stored features.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { TokenStorage } from '@/auth/tokenStorage';
import { storage } from '../store/storage';
import { refreshAccountFeatures } from './accountFeatures';

const currentFeatures = () => storage.getState().accountFeatures;

/** A fake server whose answers the test triggers. */
function serverByHand() {
  const answers: ((features: unknown) => void)[] = [];
  const fetcher = vi.fn(
    () =>
      new Promise<Response>((resolve) => {
        answers.push((features) => resolve(Response.json({ features })));
      }),
  );
  return { fetcher, answers };
}

beforeEach(() => refreshAccountFeatures(null));

test('simultaneous refreshes share one answer, of which only flags count', async () => {
  const { fetcher, answers } = serverByHand();
  const refreshes = [refreshAccountFeatures(fetcher), refreshAccountFeatures(fetcher)];
  // The fetcher is called before the refresh first awaits, so the answer can be triggered already.
  answers[0]?.({ live: false, plan: 'gold' });
  await Promise.all(refreshes);
  expect(fetcher).toHaveBeenCalledExactlyOnceWith('/v1/features');
  expect(currentFeatures()).toEqual({ live: false });
});

test('an answer for an earlier account, or from before the server was lost, is dropped', async () => {
  const { fetcher, answers } = serverByHand();
  const first = refreshAccountFeatures(fetcher);
  // The change of account makes the next refresh send its own request, which is why answers[1]
  // exists.
  await TokenStorage.setCredentials(credentialsOf('eve'));
  const second = refreshAccountFeatures(fetcher);
  answers[1]?.({ live: true });
  await second;
  answers[0]?.({ live: false });
  await first;
  expect(currentFeatures()).toEqual({ live: true });

  const late = refreshAccountFeatures(fetcher);
  // Losing the server clears the refresh under way, so the answer that follows no longer matches
  // it.
  await refreshAccountFeatures(null);
  answers[2]?.({ live: false });
  await late;
  expect(currentFeatures()).toBeNull();
});
