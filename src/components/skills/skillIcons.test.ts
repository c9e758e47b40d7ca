import { expect, test } from 'vitest';
import { getSkillIcon } from './skillIcons';

test('the first matching word in the id decides the icon, else the whole id decides the colour', () => {
  expect(getSkillIcon('PDF-reader')).toEqual({ icon: 'reader-outline', color: '#82E0AA' });
  // The hash of this id overflows 32 bits and becomes negative.
  expect(getSkillIcon('haiku-of-the-day')).toEqual({ icon: 'flash-outline', color: '#96CEB4' });
});
