/** A file's path as a parameter of a route. Routers decode percent signs once or twice, so it holds none. */
import { decodeBase64, encodeBase64 } from '@/encryption/base64';

export function encodePathParam(path: string): string {
  return encodeBase64(new TextEncoder().encode(path), 'base64url');
}

/** Throws if the text is no such parameter. */
export function decodeFilePath(parameter: string): string {
  return new TextDecoder().decode(decodeBase64(parameter, 'base64url'));
}
