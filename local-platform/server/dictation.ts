/** The stream on which clients dictate. Speech isn't recognised here: the answer describes the measured sound. */
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { z } from 'zod';
import type { Faults } from './faults';
import type { SignedIn } from './realtime';
import type { SocketGate } from './socketGate';
import { readSamples, SoundMeter } from './soundMeter';

export const DICTATION_PATH = '/v1/voice/dictation/stream';

const MessageSchema = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('start'),
    token: z.string(),
    sampleRate: z.int().min(8000).max(48_000),
    seq: z.boolean().default(false),
  }),
  z.object({ type: z.literal('stop'), blocks: z.int().optional() }),
]);

/** The number of a numbered block takes this many bytes before its samples. */
const NUMBER_BYTES = 4;

export function openDictation({
  gate,
  authenticate,
  faults,
}: {
  gate: SocketGate;
  authenticate: (token: unknown) => SignedIn | null;
  faults: Faults;
}) {
  const server = new WebSocketServer({ noServer: true });
  return {
    async upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): Promise<void> {
      await gate.enter(connection, connection);
      if (connection.destroyed) return;
      server.handleUpgrade(request, connection, head, (socket) => listen(socket, { authenticate, faults }));
    },
  };
}

function listen(
  socket: WebSocket,
  { authenticate, faults }: { authenticate: (token: unknown) => SignedIn | null; faults: Faults },
): void {
  let meter: SoundMeter | null = null;
  let isNumbered = false;
  let shown = '';
  const blocks = { received: 0, gaps: 0, dropped: {} };
  let expected = 0;

  const answer = (message: object) => socket.send(JSON.stringify(message));
  const refuse = (error: string) => {
    answer({ type: 'error', error });
    socket.close();
  };

  const receiveSound = (frame: Buffer) => {
    if (!meter) return refuse('Sound came before the start');
    if (isNumbered) {
      if (frame.length < NUMBER_BYTES) return refuse('Bad request');
      const number = frame.readUInt32LE(0);
      if (number !== expected) blocks.gaps += 1;
      expected = number + 1;
    }
    blocks.received += 1;
    meter.add(readSamples(isNumbered ? frame.subarray(NUMBER_BYTES) : frame));
    if (faults.takeSpeechBreak(meter.seconds * 1000)) return socket.terminate();
    const text = meter.textSoFar();
    if (text !== shown) answer({ type: 'partial', text });
    shown = text;
  };

  const obey = (text: string) => {
    const message = MessageSchema.safeParse(parse(text)).data;
    if (message?.type === 'start') {
      if (!authenticate(message.token)) return refuse('Unauthorized');
      meter = new SoundMeter(message.sampleRate);
      isNumbered = message.seq;
      answer({ type: 'ready', seq: isNumbered });
    } else if (message && meter) {
      answer({ type: 'done', text: meter.text(), ...(isNumbered && { blocks }) });
      socket.close();
    } else {
      refuse('Bad request');
    }
  };

  socket.on('message', (data, isBinary) => {
    // Messages that arrived before the stream was ended are still emitted.
    if (socket.readyState !== socket.OPEN) return;
    if (!isBinary) obey(String(data));
    else if (Buffer.isBuffer(data)) receiveSound(data);
  });
  socket.on('error', () => socket.terminate());
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
