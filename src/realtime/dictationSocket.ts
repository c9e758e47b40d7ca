/** The WebSocket of a dictation stream. */

export type DictationSocketEvents = {
  onOpen(): void;
  onMessage(data: unknown): void;
  onError(): void;
  /** The code is null when the platform reports none. */
  onClose(code: number | null): void;
};

export type DictationSocket = {
  isOpen(): boolean;
  send(data: string | Uint8Array<ArrayBuffer>): void;
  close(code: number): void;
  /** The number of frames that wait in the socket's buffer. */
  unsent(): number;
};

export type CreateDictationSocket = (url: string, events: DictationSocketEvents) => DictationSocket;

export const createDictationSocket: CreateDictationSocket = (url, events) => {
  const socket = new WebSocket(url);
  let frameBytes = 1;
  socket.binaryType = 'arraybuffer';
  socket.onopen = () => events.onOpen();
  socket.onmessage = ({ data }) => events.onMessage(data);
  socket.onerror = () => events.onError();
  socket.onclose = ({ code }) => events.onClose(typeof code === 'number' ? code : null);
  return {
    isOpen: () => socket.readyState === WebSocket.OPEN,
    send: (data) => {
      socket.send(data);
      if (typeof data !== 'string') frameBytes = data.byteLength || 1;
    },
    close: (code) => socket.close(code),
    // Platforms count bytes, if anything; the blocks of a take are all of one size.
    unsent: () => Math.ceil((socket.bufferedAmount || 0) / frameBytes),
  };
};

/**
 * A recorded block with its number in the stream: the number as 32 bits, then the samples, all of it little-endian.
 * This layout is unproven: only the local platform has ever read it.
 */
export function encodeBlockFrame(seq: number, block: Int16Array): Uint8Array<ArrayBuffer> {
  const frame = new Uint8Array(4 + block.byteLength);
  new DataView(frame.buffer).setUint32(0, seq, true);
  frame.set(new Uint8Array(block.buffer, block.byteOffset, block.byteLength), 4);
  return frame;
}
