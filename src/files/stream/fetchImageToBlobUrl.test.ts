import { expect, it } from 'vitest';
import { fetchImageToBlobUrl, revokeImageBlobUrl } from './fetchImageToBlobUrl';

const SVG = '<svg xmlns="http://www.w3.org/2000/svg"/>';

const fetchOf = (text: string, mime = 'image/svg+xml') =>
  fetchImageToBlobUrl({
    url: 'https://relay/1',
    maxBytes: SVG.length,
    fetchImpl: async () => new Response(text, { headers: { 'content-type': mime } }),
  });

it('gives a picture that just fits an address of its own', async () => {
  const image = await fetchOf(SVG, 'image/png');
  if (!image.ok) throw new Error(image.error);
  expect(await (await fetch(image.blobUrl)).text()).toBe(SVG);
  expect(image.mime).toBe('image/png');
  revokeImageBlobUrl(image.blobUrl);
  await expect(fetch(image.blobUrl)).rejects.toThrow();
});

it.each([
  ['image/svg+xml', `data:image/svg+xml;base64,${btoa(SVG)}`, 'image/svg+xml'],
  ['text/html', expect.stringMatching(/^blob:/), 'application/octet-stream'],
  ['image/other+xml', expect.stringMatching(/^blob:/), 'application/octet-stream'],
])('%s opens as no page of the app, where its scripts could run', async (mime, blobUrl, type) => {
  const image = await fetchOf(SVG, mime);
  expect(image).toMatchObject({ blobUrl });
  if (image.ok) expect((await fetch(image.blobUrl)).headers.get('content-type')).toBe(type);
});

it.each([
  [`${SVG} `, `image too large: exceeds the ${SVG.length} byte cap`],
  ['a text', 'not a picture'],
])('makes no address for %j', async (text, error) => {
  expect(await fetchOf(text)).toMatchObject({ ok: false, error, aborted: false });
});
