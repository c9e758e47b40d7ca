import { expect, test } from 'vitest';
import { imagesAfterAttachmentRemoved, pairedAttachmentForImage } from './pairedAttachments';

test('an image and its file are named and removed together', () => {
  const image = { uri: 'data:a', media_type: 'image/jpeg', data: 'AAAA' };
  const nameOf = (name: string | undefined, id: string) =>
    pairedAttachmentForImage({ ...image, name }, id, 5).name;
  expect([nameOf('clipboard.png', 'ab-12cd-34'), nameOf('/tmp/bed.v2.png', 'x')]).toEqual([
    'image-5-ab12cd.jpg',
    'bed.v2.jpg',
  ]);
  expect(nameOf(undefined, '-')).not.toBe(nameOf(undefined, '-'));

  const [first, second, named] = [{ ...image }, { ...image }, { ...image, id: 'b' }];
  const remaining = (id: string) =>
    imagesAfterAttachmentRemoved([named, first, second], pairedAttachmentForImage(image, id));
  expect([remaining('b'), remaining('other')]).toEqual([
    [first, second],
    [named, second],
  ]);
});
