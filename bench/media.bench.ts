/**
 * Pictures from a session's files: loading a large one, and reading a picture's size, which must take the same time for
 * every picture.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fetchRelayFileToBase64, RELAY_OFFICE_MAX_BYTES } from '@/files/stream/relayFile';
import { imagePixelSizeFromBase64 } from '@/utils/imagePixelSize';
import { paintedPicture } from '../local-platform/machine/transcript/picture';
import { type Measurement, medianMs } from './measure';

const ROUNDS = 7;
const MIB = 1_048_576;

export const measurements: Measurement[] = [
  {
    name: 'a file of 32 MiB read into Base64',
    wanted: 'at most about 4 times a plain read',
    run: async () => {
      // Filled with a repeated word up to the largest size that the call below accepts, and kept
      // in memory, so no disk takes part in the times.
      const file = Buffer.alloc(RELAY_OFFICE_MAX_BYTES, 'garden');
      const server = createServer((_request, response) => response.end(file));
      // Waits for the server to listen, as it has no address before that.
      await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
      const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
      // The baseline reads the same bytes from the same server without encoding them, so the ratio
      // shows what Base64 adds to the transfer.
      const plain = await medianMs(ROUNDS, async () => (await fetch(url)).arrayBuffer());
      const encoded = await medianMs(ROUNDS, () =>
        fetchRelayFileToBase64({ url, maxBytes: RELAY_OFFICE_MAX_BYTES }),
      );
      server.close();
      return [`${Math.round(encoded)} ms, ${(encoded / plain).toFixed(1)} times a plain read`];
    },
  },
  {
    name: "the size of a picture of 10 MB, by its file's start",
    wanted: 'as fast as for one of 1 MB',
    run: async () => {
      const picture = paintedPicture(200, 640, 480);
      const sizeMs = (bytes: number) => {
        // Three bytes make four characters, so 1 MiB becomes 1,398,102 characters, rounded up. The
        // real picture stays at the start and only filling follows, so both sizes have the same
        // header.
        const base64 = picture.padEnd(Math.ceil((bytes * 4) / 3), 'A');
        return medianMs(50, () => {
          // A single call is too short to time well, so a round makes 100. The result is divided
          // by 100 again for one call; the ratio needs no such step.
          for (let time = 0; time < 100; time++) imagePixelSizeFromBase64(base64);
        });
      };
      const small = await sizeMs(MIB);
      const large = await sizeMs(10 * MIB);
      return [`${(large / 100).toFixed(2)} ms, ${(large / small).toFixed(1)} times that of 1 MB`];
    },
  },
];
