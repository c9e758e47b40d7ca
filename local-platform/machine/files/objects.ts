import { createHash, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { OperationError } from '../../contract';

type Upload = { name: string; size: number; sha256: string; chunks: Buffer[] };

export type UploadStart = { name: string; size: number; sha256: string };

const TAG_CHARS = 8;

const hashOf = (bytes: Buffer) => createHash('sha256').update(bytes).digest('hex');

/**
 * The files that came with messages: pictures, which clients read by id, and uploads, which the agent finds by path.
 */
export class ObjectStore {
  #uploads = new Map<string, Upload>();

  constructor(private readonly folder: string) {}

  /** Stores a picture under its hash, so that a repeated message stores it only once. Returns its id. */
  savePicture(base64: string): { objectId: string; size: number } {
    const bytes = Buffer.from(base64, 'base64');
    const objectId = hashOf(bytes);
    this.#write(objectId, bytes);
    return { objectId, size: bytes.length };
  }

  /** Null when there is no such object. */
  readPicture(objectId: string): Buffer | null {
    const path = join(this.folder, basename(objectId));
    return existsSync(path) ? readFileSync(path) : null;
  }

  beginUpload(start: UploadStart): { uploadId: string; alreadyPresent: boolean } {
    const uploadId = randomUUID();
    this.#uploads.set(uploadId, { ...start, chunks: [] });
    return { uploadId, alreadyPresent: existsSync(this.#uploadPath(start)) };
  }

  putChunk(uploadId: string, seq: number, base64: string): void {
    const { chunks } = this.#upload(uploadId);
    if (seq !== chunks.length) {
      throw new OperationError(`out-of-order chunk: expected seq ${chunks.length}, got ${seq}`);
    }
    chunks.push(Buffer.from(base64, 'base64'));
  }

  commitUpload(uploadId: string): { objectId: string; path: string; size: number } {
    const upload = this.#upload(uploadId);
    const path = this.#uploadPath(upload);
    if (upload.chunks.length > 0) {
      const bytes = Buffer.concat(upload.chunks);
      if (hashOf(bytes) !== upload.sha256)
        throw new OperationError('the uploaded bytes do not match their hash');
      this.#write(basename(path), bytes);
    }
    this.#uploads.delete(uploadId);
    return { objectId: upload.sha256, path, size: statSync(path).size };
  }

  #upload(uploadId: string): Upload {
    const upload = this.#uploads.get(uploadId);
    if (!upload) throw new OperationError('upload not found');
    return upload;
  }

  /** Clients leave out the tag before the name when they show the file. */
  #uploadPath({ sha256, name }: UploadStart): string {
    return join(this.folder, `${sha256.slice(0, TAG_CHARS)}-${basename(name)}`);
  }

  #write(name: string, bytes: Buffer): void {
    mkdirSync(this.folder, { recursive: true });
    writeFileSync(join(this.folder, name), bytes);
  }
}
