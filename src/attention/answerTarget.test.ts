import { expect, test } from 'vitest';
import { resolveAnswerTarget } from './answerTarget';

const HERE = { promptMachineId: 'here', localMachineId: 'here', hasLocalIpc: true };

test.each([
  ['this computer', HERE, 'local'],
  ['this computer, which is not known yet', { ...HERE, localMachineId: null }, 'local'],
  ['another one', { ...HERE, promptMachineId: 'there' }, { machineId: 'there' }],
  ['a machine, seen from a browser', { ...HERE, hasLocalIpc: false }, { machineId: 'here' }],
  ['a machine that did not name itself', { ...HERE, promptMachineId: null }, { machineId: 'listed' }],
])('what %s asks is answered there', (_, place, target) => {
  expect(resolveAnswerTarget({ ...place, listTarget: { machineId: 'listed' } })).toEqual(target);
});
