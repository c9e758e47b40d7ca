import { crc32, deflateSync } from 'node:zlib';

const SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
const TRUE_COLOUR_8_BIT = [8, 2, 0, 0, 0];

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const frame = Buffer.alloc(body.length + 8);
  frame.writeUInt32BE(data.length, 0);
  body.copy(frame, 4);
  frame.writeUInt32BE(crc32(body), body.length + 4);
  return frame;
}

/** Red, green and blue of a hue in degrees at a brightness from 0 to 1. */
function colour(hue: number, brightness: number): number[] {
  return [0, 120, 240].map((shift) => {
    const wave = 0.5 + 0.5 * Math.cos(((hue - shift) * Math.PI) / 180);
    return Math.round(255 * brightness * (0.35 + 0.65 * wave));
  });
}

/** A square picture of a sky in one hue, brighter towards the top, as Base64 of a PNG file. */
export function paintedPicture(hue: number, size: number): string {
  const header = Buffer.alloc(8);
  header.writeUInt32BE(size, 0);
  header.writeUInt32BE(size, 4);
  const lines = Array.from({ length: size }, (_, y) => {
    const pixel = colour(hue + (60 * y) / size, 1 - (0.6 * y) / size);
    return [0, ...Array.from({ length: size }, () => pixel).flat()];
  });
  return Buffer.concat([
    SIGNATURE,
    chunk('IHDR', Buffer.concat([header, Buffer.from(TRUE_COLOUR_8_BIT)])),
    chunk('IDAT', deflateSync(Buffer.from(lines.flat()))),
    chunk('IEND', Buffer.alloc(0)),
  ]).toString('base64');
}
