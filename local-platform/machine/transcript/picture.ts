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
function colour(hue: number, brightness: number): Colour {
  const part = (shift: number) => {
    const wave = 0.5 + 0.5 * Math.cos(((hue - shift) * Math.PI) / 180);
    return Math.min(255, Math.round(255 * brightness * (0.35 + 0.65 * wave)));
  };
  return [part(0), part(120), part(240)];
}

type Colour = readonly [red: number, green: number, blue: number];

/** Base64 of a PNG file. */
function png(width: number, height: number, colourAt: (x: number, y: number) => Colour): string {
  const header = Buffer.alloc(8);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  /** Each line begins with the number of its filter; 0 means none. */
  const lines = Buffer.alloc((1 + 3 * width) * height);
  for (let y = 0, at = 0; y < height; y++) {
    at += 1;
    for (let x = 0; x < width; x++, at += 3) {
      const pixel = colourAt(x, y);
      lines[at] = pixel[0];
      lines[at + 1] = pixel[1];
      lines[at + 2] = pixel[2];
    }
  }
  return Buffer.concat([
    SIGNATURE,
    chunk('IHDR', Buffer.concat([header, Buffer.from(TRUE_COLOUR_8_BIT)])),
    chunk('IDAT', deflateSync(lines, { level: 3 })),
    chunk('IEND', Buffer.alloc(0)),
  ]).toString('base64');
}

/** A sky in one hue over three ranges of hills, with a sun, as Base64 of a PNG file. */
export function paintedPicture(hue: number, width: number, height = width): string {
  const size = Math.min(width, height);
  const sky = Array.from({ length: height }, (_, y) =>
    colour(hue + (60 * y) / height, 1 - (0.4 * y) / height),
  );
  const hills = [0.55, 0.68, 0.82].map((top, range) => ({
    colour: colour(hue + 70 + 20 * range, 0.55 - 0.14 * range),
    /** The upper edge of the hills at each x coordinate. */
    edge: Array.from({ length: width }, (_, x) => {
      const along = x / size + range * 1.7;
      return top * height - size * (0.06 * Math.sin(along * 5) + 0.03 * Math.sin(along * 11 + range));
    }),
  }));
  const sun = { x: width * (0.2 + 0.6 * ((hue % 97) / 97)), y: height * 0.28, radius: size * 0.09 };
  const light: Colour = [255, 250, 225];
  return png(width, height, (x, y) => {
    for (let range = hills.length - 1; range >= 0; range--) {
      const hill = hills[range];
      if (hill && y >= (hill.edge[x] ?? height)) return hill.colour;
    }
    return Math.hypot(x - sun.x, y - sun.y) <= sun.radius ? light : (sky[y] ?? light);
  });
}

/** A window with a bar, a column and lines of text, like a screen from afar. */
export function paintedScreen(hue: number, width: number, height: number): string {
  const line = Math.round(height / 24);
  const ground: Colour = [250, 250, 250];
  const text: Colour = [90, 90, 100];
  const [bar, column] = [colour(hue, 0.5), colour(hue, 0.95)];
  return png(width, height, (x, y) => {
    if (y < 2 * line) return bar;
    const isColumn = x < width * 0.22;
    const number = Math.floor(y / line);
    const [from, to] = isColumn
      ? [0.03 * width, 0.16 * width]
      : [0.27 * width, width * (0.6 + 0.35 * Math.abs(Math.sin(number)))];
    const isText = number % 2 === 1 && number > 3 && y % line > line * 0.25 && y % line < line * 0.8;
    return isText && x > from && x < to ? text : isColumn ? column : ground;
  });
}
