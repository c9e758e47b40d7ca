/** The native part of Expo's `fetch`, based on Node's, so that its JavaScript part runs as on a phone. */
import { outside } from './outside';

const { network } = outside;

class NativeResponse extends expo.SharedObject {
  received = { headers: new Map<string, string>(), status: 0, statusText: '', url: '', redirected: false };
  read = async () => new ArrayBuffer(0);

  get _rawHeaders() {
    return [...this.received.headers];
  }
  get status() {
    return this.received.status;
  }
  get statusText() {
    return this.received.statusText;
  }
  get url() {
    return this.received.url;
  }
  get redirected() {
    return this.received.redirected;
  }

  /** Returned bytes mean that the body is complete. They are copied into the sandbox's own `Uint8Array`. */
  async startStreaming() {
    return Uint8Array.from(new Uint8Array(await this.read()));
  }
  cancelStreaming() {}
  async arrayBuffer() {
    return (await this.startStreaming()).buffer;
  }
  async text() {
    return Buffer.from(await this.read()).toString();
  }
}

class NativeRequest {
  private readonly abort = new network.AbortController();

  constructor(private readonly response: NativeResponse) {}

  async start(url: string, { method, headers, redirect }: RequestInit, body: RequestInit['body']) {
    const answer = await network.fetch(url, { method, headers, redirect, body, signal: this.abort.signal });
    const { status, statusText, redirected } = answer;
    this.response.received = {
      headers: new Map(answer.headers),
      status,
      statusText,
      url: answer.url,
      redirected,
    };
    this.response.read = () => answer.arrayBuffer();
  }

  cancel() {
    this.abort.abort();
  }
}

export const nativeFetch = { NativeRequest, NativeResponse };
