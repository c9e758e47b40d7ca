/*
 * Checks which reports about a pane's presentation are let in, by their revision, and what is kept
 * of them in storage. Each test gets a new admission over a stubbed storage, whose map it can read
 * and empty.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { stubWindowStorage } from './desktopHost.fixture';
import type { PanePresentation } from './paneTabs';
import { createPanePresentationAdmission, type PresentationObservation } from './presentationAdmission';

const HINT = 'norvo.panePresentation.hint.v4';
const docked: PanePresentation = { mode: 'docked' };
const fullscreen: PanePresentation = { mode: 'fullscreen', tabId: 'a' };

let kept: Map<string, string>;
let admission: ReturnType<typeof createPanePresentationAdmission>;

beforeEach(() => {
  kept = stubWindowStorage();
  admission = createPanePresentationAdmission((sessionId) => `scope of ${sessionId}`);
});

const seen = (revision: number, changes: Partial<PresentationObservation> = {}) => ({
  revision,
  open: true,
  presentation: docked,
  dismissed: false,
  ...changes,
});

test('only a number that the host can have given counts as a revision', () => {
  // The first value is one above the largest u32, 4,294,967,295, which is itself admitted below.
  // With a bad revision, admit answers with a closed pane at revision 0, though it was told that
  // the pane is open, while commit throws.
  for (const revision of [4_294_967_296, -1, 1.5, '7', undefined]) {
    expect(admission.admit('s', revision, true)).toEqual(seen(0, { open: false, dismissed: true }));
  }
  expect(() => admission.commit('s', seen(4_294_967_296))).toThrow('canonical u32 presentationRevision');
  expect([admission.read('s'), kept.size]).toEqual([undefined, 0]);
  expect(admission.admit('s', 4_294_967_295, true, docked)).toMatchObject(seen(4_294_967_295));
});

test('a late report changes nothing', () => {
  admission.commit('s', seen(7));
  // Emptied so that a write by the late commit would show. The late admit, by contrast, stores the
  // known observation of revision 7 again.
  kept.clear();
  expect(admission.commit('s', seen(5, { open: false, dismissed: true }))).toEqual(seen(7));
  expect(kept.size).toBe(0);
  expect(admission.admit('s', 5, false)).toEqual({ ...seen(7), persistence: 'stored' });
  expect(JSON.parse(kept.get(HINT) ?? '')).toEqual({ scope: 'scope of s', observation: seen(7) });
  expect(admission.admit('s', 8)).toMatchObject(seen(8));
});

test('of one change, closed beats docked, and docked beats the whole screen, in whatever order they come', () => {
  const reports: [boolean, PanePresentation | undefined][] = [
    [true, fullscreen],
    [true, docked],
    [false, docked],
  ];
  const finalOf = (order: number[]) => {
    // All reports share revision 3, so what one order has left behind would otherwise decide the
    // next.
    admission.clear();
    for (const index of order) admission.admit('s', 3, ...(reports[index] ?? [true, docked]));
    return admission.read('s');
  };
  for (const order of [
    [0, 1, 2],
    [2, 1, 0],
    [1, 2, 0],
  ])
    expect(finalOf(order)).toMatchObject({ dismissed: true });
  for (const order of [
    [0, 1],
    [1, 0],
  ])
    expect(finalOf(order)).toEqual(seen(3));
});

test('reports when the other windows could not be notified', () => {
  vi.stubGlobal('localStorage', undefined);
  expect(admission.commit('s', seen(1)).persistence).toBe('volatile');
  // The observation still holds in this window although it could not be stored.
  expect(admission.read('s')).toEqual(seen(1));
});
