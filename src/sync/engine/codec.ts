/**
 * Turns the records that the server keeps as opaque text into values and back. The text is plain JSON.
 *
 * An unreadable text becomes null, or undefined for a host state, of which null is a valid value. The caller then keeps its
 * current record, with its version.
 */
import type { z } from 'zod';
import { parseJson } from '@/utils/json';
import { randomUUID } from '@/utils/randomUUID';
import { type AgentState, AgentStateSchema } from '../session/agentState';
import { type MachineMetadata, MachineMetadataSchema } from '../session/machineMetadata';
import { type Metadata, MetadataSchema } from '../session/sessionMetadata';
import { type DecodedMessage, EncryptionCache } from './codecCache';
import type { ApiMessage } from './updateSchemas';

type MaybeText = string | null | undefined;

/** The values that come with the ids are not used. */
type IdPairs = Iterable<readonly [id: string, value: unknown]>;

/**
 * Hands out one codec per session and per machine, and gives them all the same cache. Because the
 * cache lives here and not in the codecs, a codec that is dropped and created again would still
 * find its old records unless they are cleared as well.
 */
export class Encryption {
  readonly sessionEncryptions = new Map<string, SessionEncryption>();
  readonly machineEncryptions = new Map<string, MachineEncryption>();
  readonly cache = new EncryptionCache();
  /** Identifies this run of the app to the analytics, but no person. */
  readonly anonID = randomUUID().replaceAll('-', '').slice(0, 16);

  static async create(): Promise<Encryption> {
    return new Encryption();
  }

  getSessionEncryption(sessionId: string): SessionEncryption {
    return getOrCreate(
      this.sessionEncryptions,
      sessionId,
      () => new SessionEncryption(sessionId, this.cache),
    );
  }

  getMachineEncryption(machineId: string): MachineEncryption {
    return getOrCreate(
      this.machineEncryptions,
      machineId,
      () => new MachineEncryption(machineId, this.cache),
    );
  }

  /**
   * Creates the missing codecs ahead of their first use. Ids that have one already keep it, and so
   * keep their cached records.
   */
  async initializeSessions(sessions: IdPairs): Promise<void> {
    for (const [id] of sessions) this.getSessionEncryption(id);
  }

  async initializeMachines(machines: IdPairs): Promise<void> {
    for (const [id] of machines) this.getMachineEncryption(id);
  }

  /**
   * Removing first is what makes this a fresh start: getSessionEncryption alone would return the
   * existing codec and leave its cached versions in place. The key has no effect.
   */
  async reinitializeSession(sessionId: string, _key?: unknown): Promise<void> {
    this.removeSessionEncryption(sessionId);
    this.getSessionEncryption(sessionId);
  }

  /**
   * Both steps are needed, since the session's decoded metadata and agent states are in the shared
   * cache, not in the codec that is deleted.
   */
  removeSessionEncryption(sessionId: string): void {
    this.sessionEncryptions.delete(sessionId);
    this.cache.clearSessionCache(sessionId);
  }

  /**
   * The encode and decode fields here and in the classes below hold plain functions that don't use
   * "this", so they can be passed on without their object. Both are async, so a value that
   * JSON.stringify refuses, such as a cycle, rejects the promise instead of throwing at the call.
   */
  readonly encryptRaw = encode;
  readonly decryptRaw = decode;

  async encryptEncryptionKey(key: Uint8Array): Promise<Uint8Array> {
    return key;
  }

  async decryptEncryptionKey(_text: string): Promise<Uint8Array> {
    return new Uint8Array();
  }

  generateId(): string {
    return randomUUID();
  }
}

export class SessionEncryption {
  readonly encryptRaw = encode;
  readonly encryptRawRecord = encode;
  readonly encryptMetadata = encode;
  readonly encryptAgentState = encode;
  readonly decryptRaw = decode;

  constructor(
    readonly sessionId: string,
    private readonly cache: EncryptionCache,
  ) {}

  /**
   * Looks in the cache by session and version, but takes the hit only if it was read from this
   * same text. Otherwise the text is parsed, and a valid result replaces what the version held. A
   * failure leaves the cache as it was.
   */
  async decryptMetadata(version: number, text: MaybeText): Promise<Metadata | null> {
    const cached = this.cache.getCachedMetadata(this.sessionId, version);
    if (isReadFrom(cached, text)) return cached;
    const metadata = readRecord(MetadataSchema, text);
    if (metadata) this.cache.setCachedMetadata(this.sessionId, version, metadata);
    return metadata;
  }

  /** Without a text there are no requests, which is no failure. */
  async decryptAgentState(version: number, text: MaybeText): Promise<AgentState | null> {
    // Comes before the cache lookup, so that an empty text never returns the record that an
    // earlier text left under this version. The result is a new object each time and is not
    // stored.
    if (!text) return {};
    const cached = this.cache.getCachedAgentState(this.sessionId, version);
    if (isReadFrom(cached, text)) return cached;
    const agentState = readRecord(AgentStateSchema, text);
    if (agentState) this.cache.setCachedAgentState(this.sessionId, version, agentState);
    return agentState;
  }

  async decryptMessages(
    messages: readonly (ApiMessage | null | undefined)[],
  ): Promise<(DecodedMessage | null)[]> {
    // The result has the length and order of the input, with null in the place of a missing
    // message, so callers can match the two by index.
    return messages.map((message) => (message ? this.readMessage(message) : null));
  }

  async decryptMessage(message: ApiMessage | null | undefined): Promise<DecodedMessage | null> {
    return message ? this.readMessage(message) : null;
  }

  private readMessage({ id, seq, content, createdAt }: ApiMessage): DecodedMessage {
    // Messages have no version: the id alone decides, and the text is not compared. While an id is
    // cached, each read of it returns the same object.
    const cached = this.cache.getCachedMessage(id);
    if (cached) return cached;
    // Content of another type and broken JSON both end as null. The message around it is still
    // cached, so unlike metadata, a failed text is not tried again while its entry lasts.
    const value = content.t === 'plaintext' ? (parseJson(content.c) ?? null) : null;
    const message = { id, seq, content: value, createdAt };
    this.cache.setCachedMessage(message);
    return message;
  }
}

export class MachineEncryption {
  readonly encryptRaw = encode;
  readonly encryptMetadata = encode;
  readonly encryptHostState = encode;
  readonly decryptRaw = decode;

  constructor(
    readonly machineId: string,
    private readonly cache: EncryptionCache,
  ) {}

  async decryptMetadata(version: number, text: MaybeText): Promise<MachineMetadata | null> {
    const cached = this.cache.getCachedMachineMetadata(this.machineId, version);
    if (isReadFrom(cached, text)) return cached;
    const metadata = readRecord(MachineMetadataSchema, text);
    if (metadata) this.cache.setCachedMachineMetadata(this.machineId, version, metadata);
    return metadata;
  }

  async decryptHostState(version: number, text: MaybeText): Promise<unknown> {
    if (!text) return null;
    const cached = this.cache.getCachedHostState(this.machineId, version);
    // Compared with undefined and not by truth, because null, 0 and false are values that a host
    // state may have. The version alone decides here; such values could not be keys of
    // sourceTexts.
    if (cached !== undefined) return cached;
    const hostState = parseJson(text);
    if (hostState !== undefined) this.cache.setCachedHostState(this.machineId, version, hostState);
    return hostState;
  }
}

async function encode(value: unknown): Promise<string> {
  return JSON.stringify(value);
}

/**
 * Broken JSON and the valid text "null" both give null here, so a caller can't tell them apart.
 */
async function decode(text: MaybeText): Promise<unknown> {
  return parseJson(text) ?? null;
}

/**
 * Remembers for each decoded record the text it came from. The keys are held weakly, so a text can
 * be freed once the cache and the callers have let go of its record. A copy of a record has no
 * entry.
 */
const sourceTexts = new WeakMap<object, MaybeText>();

/**
 * Broken JSON needs no check of its own, provided that the schema refuses undefined: safeParse
 * reports a mismatch without throwing, and its missing data becomes null.
 */
function readRecord<T extends object>(schema: z.ZodType<T>, text: MaybeText): T | null {
  const record = schema.safeParse(parseJson(text)).data ?? null;
  if (record) sourceTexts.set(record, text);
  return record;
}

/** After a restart, an agent may count from 1 again, so that one version stands for two different records. */
function isReadFrom<T extends object>(record: T | null, text: MaybeText): record is T {
  // If version 7 was cached from one text and now arrives with another, the texts differ and the
  // caller parses again. Without this, the older record would be returned for the new text.
  return record !== null && sourceTexts.get(record) === text;
}

/**
 * Calls create only for an id that has no codec. Setting an existing codec again changes nothing,
 * not even its place in the map's order.
 */
function getOrCreate<T>(codecs: Map<string, T>, id: string, create: () => T): T {
  const codec = codecs.get(id) ?? create();
  codecs.set(id, codec);
  return codec;
}
