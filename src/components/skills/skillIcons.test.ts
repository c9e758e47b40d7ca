import { expect, test } from 'vitest';
import { getSkillIcon } from './skillIcons';

test('an icon goes by the first word that fits, else the colour by the whole id', () => {
  expect(getSkillIcon('PDF-reader')).toEqual({ icon: 'reader-outline', color: '#82E0AA' });
  // Its hash has left the range of 32 bits and come back as a negative number.
  expect(getSkillIcon('haiku-of-the-day')).toEqual({ icon: 'flash-outline', color: '#96CEB4' });
});
