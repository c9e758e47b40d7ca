import { expect, test } from 'vitest';
import { resolveForcedUpdate } from './forcedUpdate';
import { resolveUpdateNotice } from './updateNotice';

const NO_OTA = { updateAvailable: false, mandatory: false, mandatoryPending: false, message: null };
const FORCED = { available: true, force: true, updateUrl: 'market://app', latestVersion: '3' };

test.each([
  [FORCED, { mandatory: true, updateAvailable: true }, { kind: 'native', version: '3' }, 'none'],
  [{ ...FORCED, minVersion: '2' }, {}, { kind: 'native', version: '2' }, 'none'],
  [{ ...FORCED, updateUrl: '' }, {}, { kind: 'none' }, 'none'],
  [{ ...FORCED, force: false }, { mandatoryPending: true }, { kind: 'ota-downloading' }, 'none'],
  [null, { mandatory: true, updateAvailable: true, mandatoryPending: true }, { kind: 'ota-ready' }, 'none'],
  [null, { updateAvailable: true }, { kind: 'none' }, 'ota'],
])('%j with %j requires %j and announces %s', (native, change, required, announced) => {
  const ota = { ...NO_OTA, ...change };
  expect(resolveForcedUpdate({ native, ota })).toMatchObject(required);
  expect(resolveUpdateNotice({ desktop: { available: false }, ota }).kind).toBe(announced);
});
