/**
 * A small HTTP server on the phone's loopback address, from which the system's players read what the app hands them. The app
 * answers its requests. Devices without the native module have no such server.
 */
import { errorText } from '@/utils/errorText';
import { fileStreamModule, type ProxyRequest } from './fileStreamModule';

export type { ProxyRequest };

export type ProxyStart = { ok: boolean; port: number; error?: string };

type Headers = Record<string, string>;

const native = fileStreamModule();

export function isProxySupported(): boolean {
  return native !== null;
}

/** Never rejects: an error is part of the result. */
export async function startProxy(port: number): Promise<ProxyStart> {
  if (!native) return { ok: false, port, error: 'native module unavailable' };
  try {
    return { port, ...(await native.start(port)) };
  } catch (error) {
    return { ok: false, port, error: errorText(error) };
  }
}

export async function stopProxy(): Promise<void> {
  await native?.stop();
}

export async function addProxyRoute(path: string): Promise<void> {
  await native?.addRoute(path);
}

export function addProxyRequestListener(
  listener: (request: ProxyRequest) => void,
): { remove(): void } | null {
  return native?.addListener('onRequest', listener) ?? null;
}

export async function respondProxy(
  uuid: string,
  status: number,
  statusText: string,
  headers: Headers,
  body: Uint8Array<ArrayBuffer>,
): Promise<void> {
  await native?.respond(uuid, status, statusText, headers, body);
}

/** Whether a response can be sent in parts. */
export function canStreamProxyResponse(): boolean {
  return Boolean(native?.beginResponse && native.appendResponse && native.endResponse);
}

export async function beginProxyResponse(
  uuid: string,
  status: number,
  statusText: string,
  headers: Headers,
): Promise<void> {
  await native?.beginResponse?.(uuid, status, statusText, headers);
}

/** Rejects once the player no longer reads the response. */
export async function appendProxyResponse(uuid: string, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  await native?.appendResponse?.(uuid, bytes);
}

export async function endProxyResponse(uuid: string): Promise<void> {
  await native?.endResponse?.(uuid);
}
