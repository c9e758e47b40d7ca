import { expect, test } from 'vitest';
import { attachmentFromFile } from '@/sync/attachments/composerAttachments';
import { SHARE_UNTRUSTED_MARKER } from '@/sync/share/shareMessage';
import { queuedMessagePreview, queuedPanelLayout } from './queuedMessages';

test('two messages show, and a toggle reveals the others', () => {
  expect(queuedPanelLayout(2, false)).toEqual({
    visibleCount: 2,
    hiddenCount: 0,
    showToggle: false,
    scrollable: false,
  });
  expect(queuedPanelLayout(5, false)).toMatchObject({ visibleCount: 2, hiddenCount: 3, showToggle: true });
  expect(queuedPanelLayout(5, true)).toMatchObject({ visibleCount: 5, hiddenCount: 0, scrollable: true });
  // The queue has shrunk while the panel was expanded.
  expect(queuedPanelLayout(2, true)).toMatchObject({ visibleCount: 2, showToggle: false, scrollable: false });
});

const skill = (name: string) => ({ id: name, name, description: '' });
const image = { uri: 'data:,', media_type: 'image/png', data: '' };

const files = ['plan.pdf', 'beans.txt'].map((name) => attachmentFromFile({ id: name, name }));

test.each([
  [['pdf', 'maps'], 'where is it', [], files, '@pdf @maps where is it'],
  [['pdf'], '', [image], [], '@pdf'],
  [[], ' ', [image, image], files, '2 images'],
  [[], '', [], files, 'plan.pdf, beans.txt'],
  [[], '', [], [], ' '],
  // The answer of a form may contain a password.
  [[], 'Sign in\n\n```norvo-submit\n{}\n```', [], [], 'Sign in'],
  [[], `Keep this\n\n${SHARE_UNTRUSTED_MARKER}\n{"files":["plan.pdf"]}`, [], files, 'Keep this'],
])(
  'skills %o, text "%s", images %o and files %o show as "%s"',
  (names, text, images, attachments, preview) => {
    expect(queuedMessagePreview({ skills: names.map(skill), text, images, attachments })).toBe(preview);
  },
);
