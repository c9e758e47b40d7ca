/**
 * Addresses under which a browser shows or saves somebody's file. They belong to the app: a file that the browser opened there
 * as a page could read the sign-in. So each one is media without scripts, or plain bytes.
 */
import { encodeBase64 } from '@/encryption/base64';

/** A type with a plus sign, such as that of a drawing, stands for markup. */
const MEDIA_TYPE = /^(?:image|audio|video)\/[a-z\d-]+(?:;|$)/;

/** For a file that is only saved. The caller releases the address with `URL.revokeObjectURL`. */
export function bytesAddress(file: Blob): string {
  const type = MEDIA_TYPE.test(file.type) ? file.type : 'application/octet-stream';
  return URL.createObjectURL(file.slice(0, file.size, type));
}

/** For a file that is shown. A drawing only shows with its own type, so it gets an address outside the app. */
export async function fileAddress(file: Blob): Promise<string> {
  if (!file.type.startsWith('image/svg+xml')) return bytesAddress(file);
  return `data:image/svg+xml;base64,${encodeBase64(new Uint8Array(await file.arrayBuffer()))}`;
}
