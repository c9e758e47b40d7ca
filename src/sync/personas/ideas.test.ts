/*
 * Checks how ideas are requested, decided on and turned into text, with the RPC client replaced by
 * a mock. Each request test sets the mock's answer, calls the real function, and then looks at the
 * parameters sent or at the parsed result. The remaining tests call the helpers directly and need
 * no answer.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { rpcCall } from '@/rpc/client';
import { decideIdea, ideaDraftText, ideasRpcTarget, isHandledIdea, listIdeas, statusLabel } from './ideas';

vi.mock('@/rpc/client', () => ({ rpcCall: vi.fn() }));

const answer = vi.mocked(rpcCall);
beforeEach(() => answer.mockReset());

const IDEA = { id: 'i', ownerId: 'w', revision: 'r7', title: 'Dig', status: 'proposed', checkpoint: 3 };

describe('the machine is asked', () => {
  test('for the ideas, in its own order', async () => {
    // Only the id is required of a row, so the second one is dropped, while 'bare' stays and has
    // empty strings for its texts.
    answer.mockResolvedValue({ success: true, ideas: [IDEA, { title: 'without an id' }, { id: 'bare' }] });
    const ideas = await listIdeas('w', { machineId: 'm' });
    expect(answer).toHaveBeenCalledWith('idea-list', { ownerId: 'w' }, { machineId: 'm' });
    expect(ideas.map(({ id }) => id)).toEqual(['i', 'bare']);
    // Texts that are missing must not break the list.
    expect(ideas.map(ideaDraftText)).toEqual(['Dig', '']);
  });

  test('to decide, on the revision that the user saw', async () => {
    answer.mockResolvedValue({ success: true, idea: { ...IDEA, status: 'accepted' } });
    expect(await decideIdea(IDEA, 'accepted', 'local')).toMatchObject({ status: 'accepted', checkpoint: 3 });
    const params = { ownerId: 'w', ideaId: 'i', expectedRevision: 'r7', decision: 'accepted' };
    expect(answer).toHaveBeenCalledWith('idea-decide', params, 'local');
  });

  // Columns are the answer, the error of listIdeas and the error of decideIdea. A bare success
  // still fails, because the list or the idea is missing from it; a refusal passes on its own
  // text.
  test.each([
    [{ success: true }, 'The computer did not send its ideas.', 'The answer of the computer was incomplete.'],
    [{ success: false, error: 'Busy' }, 'Busy', 'Busy'],
    [null, 'The computer did not send its ideas.', 'The answer of the computer was incomplete.'],
  ])('and %j is a failure', async (given, ofList, ofDecision) => {
    // Not the "once" variant, since both calls below need the same answer.
    answer.mockResolvedValue(given);
    await expect(listIdeas('w', 'local')).rejects.toThrow(ofList);
    await expect(decideIdea(IDEA, 'deferred', 'local')).rejects.toThrow(ofDecision);
  });
});

// Columns are hasLocalDaemon, the session's machine, the local machine and the target. 'local'
// needs a local host and a session that is on this machine or names none.
test.each([
  [false, '', null, null],
  [false, 'far', 'here', { machineId: 'far' }],
  [true, 'far', 'here', { machineId: 'far' }],
  [true, 'here', 'here', 'local'],
  [true, '', null, 'local'],
])(
  'with a local host: %s, of machine %j beside %j, the target is %j',
  (hasLocalDaemon, session, local, target) => {
    expect(ideasRpcTarget({ hasLocalDaemon, sessionMachineId: session, localMachineId: local })).toEqual(
      target,
    );
  },
);

test('an accepted idea becomes a draft without stray blanks', () => {
  expect(ideaDraftText({ title: ' Dig ', minimalAction: '\nFind a spade ' })).toBe('Dig\n\nFind a spade');
});

test('an unknown status is still to be decided', () => {
  expect(statusLabel('archived')).toBe('To be confirmed');
  expect(isHandledIdea({ status: 'archived' })).toBe(false);
});
