/*
 * Checks the diagnostics job from start to saved file, with two equal jobs of which one is
 * cancelled. The finished file is unzipped to see which parts it holds and that the address in the
 * note is hidden.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { expect, onTestFinished, test } from 'vitest';
import { startTestMachine } from './testMachine';

type Progress = { stage: string; result?: { path: string } };

test('a job saves what was selected, with addresses hidden, and a cancelled one saves nothing', async () => {
  const { onMachine, newSession, clock, end } = await startTestMachine();
  onTestFinished(end);
  const request = {
    sessionId: await newSession(),
    includeConversation: false,
    includeState: true,
    redactPii: true,
    userNote: 'Write to ada@example.org',
    upload: false,
  };
  const cancelled = await onMachine('diagnostics-start', request);
  const job = await onMachine('diagnostics-start', request);
  await onMachine('diagnostics-cancel', cancelled);

  let progress: Progress | undefined;
  await clock.until(() => {
    // The condition is synchronous, so each round only starts a request, and a later round sees
    // its answer.
    void onMachine<Progress>('diagnostics-progress', job).then((answer) => {
      progress = answer;
    });
    return progress?.stage === 'done';
  });

  const path = progress?.result?.path ?? '';
  const files = JSON.parse(gunzipSync(readFileSync(path)).toString());
  // The conversation was not selected, so it must not appear as a key at all.
  expect(Object.keys(files)).toEqual(['report', 'state']);
  expect(files.report.userNote).toBe('Write to [email]');
  expect(await onMachine('diagnostics-progress', cancelled)).toMatchObject({ stage: 'cancelled' });
  // The finished job's file is alone in its directory, so the cancelled job left none there.
  expect(readdirSync(dirname(path))).toHaveLength(1);
});
