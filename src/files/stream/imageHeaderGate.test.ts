import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { admitImageBytes } from './imageHeaderGate';

const hex = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(' ', ''), 'hex'));
const words = (text: string) => new TextEncoder().encode(text);
const png = (width: string, height: string) =>
  hex(`89504e470d0a1a0a 0000000d49484452 ${width}${height} 0806000000`);
const sample = (name: string) => new Uint8Array(readFileSync(`local-platform/samples/${name}`));

it.each([
  ['a photo', sample('Evening sky.jpg')],
  ['a drawing', sample('Sprout.svg')],
  ['a drawing after a comment', words('\ufeff<?xml version="1.0"?><!-- a --><svg xmlns="a"/>')],
  ['a GIF', hex('474946383961 0100 0100 80')],
  ['a WebP', hex(`52494646 00000000 57454250 56503858 0a000000 00000000 ff0000 ff0000`)],
  ['a BMP whose rows begin at the top', hex(`424d ${'00'.repeat(16)} 0a000000 f6ffffff`)],
  ['an AVIF', hex('0000001c66747970 61766966 00000000 00000014 69737065 00000000 00000100 00000100')],
  ['an icon', hex('00000100 0100 1010')],
])('admits %s', (_what, bytes) => expect(admitImageBytes(bytes)).toEqual({ ok: true }));

it.each([
  ['a picture of 60,000 × 60,000 pixels', png('0000ea60', '0000ea60'), '60000 × 60000 pixels are too many'],
  ['a page that was sent in its place', words('<!doctype html><title>Not found</title>'), 'not a picture'],
  ['a photo that breaks off before its size', hex('ffd8ffe0'), 'not a picture'],
  ['nothing', new Uint8Array(), 'not a picture'],
])('refuses %s', (_what, bytes, reason) => expect(admitImageBytes(bytes)).toEqual({ ok: false, reason }));

it('admits the beginning of a photo whose size comes later', () => {
  expect(admitImageBytes(hex('ffd8ffe0'), { complete: false })).toEqual({ ok: true });
});
