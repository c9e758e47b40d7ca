/**
 * The machine's vault. Values are sealed to its public key, so that it accepts new ones while it is locked. The master
 * password protects the private key.
 */
import { randomUUID, scryptSync } from 'node:crypto';
import sodium from 'libsodium-wrappers';
import { OperationError, type RecordStore } from '../contract';

/** A password or key that a new machine already has. Its value is made up, and so is stored in plain text. */
export type SeededSecret = { id: string; description?: string; value: string; usedDaysAgo?: number };

type Entry = {
  description: string | null;
  createdAtMs: number;
  updatedAtMs: number;
  lastUsedAtMs: number | null;
  value: { sealed: string } | { madeUp: string };
};

type Lock = { salt: string; publicKey: string; lockedKey: string; nonce: string };

/** The keys that protect the entries. A ready-made vault creates its keys when it first needs them. */
type VaultRecord = { lock: Lock | null };

/** A command with the variables that hold the secrets it uses. */
export type LentCommand = { command: string; values: Record<string, string> };

type PutAway = { record: VaultRecord; entries: [id: string, entry: Entry][] };

const REFERENCE_PREFIX = 'secret://vault/';
const REFERENCE = /secret:\/\/vault\/([\w./-]*\w)/g;
const variableOf = (id: string) => `SECRET_${Buffer.from(id).toString('hex')}`;
const HINT_LENGTH = 4;
const SALT_BYTES = 16;
const DAY_MS = 86_400_000;

/** The password of a new machine's vault. */
export const READY_PASSWORD = 'evergreen';

const VAULT_KEY = 'machine/vault';
const LEGACY_KEY = 'machine/legacy-vault';
const ENTRY_PREFIX = 'machine/vault-entry/';
const profileKey = (reference: string) => `machine/vault/${reference}`;

const toText = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64');
const toBytes = (text: string) => Uint8Array.from(Buffer.from(text, 'base64'));

/**
 * Returns a reference to the key. No model is really called with it, so only its last characters are stored, by which the
 * user recognises it.
 */
export function keepProfileKey(store: RecordStore, key: string): string {
  const reference = `${REFERENCE_PREFIX}${randomUUID()}`;
  store.set(profileKey(reference), key.slice(-HINT_LENGTH));
  return reference;
}

export class Vault {
  #isUnlocked = false;
  /** Opens the entries while the vault is unlocked. */
  #secretKey: Uint8Array | null = null;

  constructor(
    private readonly store: RecordStore,
    private readonly now: () => number,
    secrets: readonly SeededSecret[] | undefined,
  ) {
    if (!secrets || store.get(VAULT_KEY) || store.get(LEGACY_KEY)) return;
    store.set(VAULT_KEY, { lock: null } satisfies VaultRecord);
    this.#isUnlocked = true;
    for (const { id, description = null, value, usedDaysAgo } of secrets) {
      const createdAtMs = now() - 500 * DAY_MS;
      const lastUsedAtMs = usedDaysAgo === undefined ? null : now() - usedDaysAgo * DAY_MS;
      const entry = { description, createdAtMs, updatedAtMs: createdAtMs, lastUsedAtMs };
      this.#write(id, { ...entry, value: { madeUp: value } });
    }
  }

  status() {
    const initialized = !!this.store.get(VAULT_KEY);
    return {
      initialized,
      unlocked: this.#isUnlocked,
      legacyVaultAvailable: !initialized && !!this.store.get(LEGACY_KEY),
    };
  }

  list() {
    const entries = this.#entries().map(([id, { value: _, ...entry }]) => ({ id, ...entry }));
    return { entries, ids: entries.map(({ id }) => id) };
  }

  describe(id: string, description: string): void {
    this.#write(id, { ...this.#find(id), description: description || null });
  }

  delete(id: string): void {
    this.#find(id);
    this.store.delete(ENTRY_PREFIX + id);
  }

  async create(password: string): Promise<void> {
    if (this.store.get(VAULT_KEY)) throw new OperationError('There is a vault already.');
    await this.#protect(password);
  }

  async unlock(password: string): Promise<void> {
    const { salt, lockedKey, nonce } = await this.#lockOf();
    try {
      const key = derivedKey(password, toBytes(salt));
      this.#secretKey = sodium.crypto_secretbox_open_easy(toBytes(lockedKey), toBytes(nonce), key);
    } catch {
      throw new OperationError(
        `That is not the master password. That of the vault which a new machine has is “${READY_PASSWORD}”.`,
      );
    }
    this.#isUnlocked = true;
  }

  lock(): void {
    this.#isUnlocked = false;
    this.#secretKey = null;
  }

  async keep(id: string, value: string): Promise<void> {
    const { publicKey } = await this.#lockOf();
    const sealed = toText(sodium.crypto_box_seal(value, toBytes(publicKey)));
    const at = this.now();
    const stored = this.store.get<Entry>(ENTRY_PREFIX + id);
    const entry = stored ?? { description: null, createdAtMs: at, lastUsedAtMs: null };
    this.#write(id, { ...entry, updatedAtMs: at, value: { sealed } });
  }

  /** Null while the vault is locked. */
  async read(id: string): Promise<string | null> {
    const { value } = this.#find(id);
    if (!this.#isUnlocked) return null;
    if ('madeUp' in value) return value.madeUp;
    const { publicKey } = await this.#lockOf();
    if (!this.#secretKey) return null;
    const opened = sodium.crypto_box_seal_open(toBytes(value.sealed), toBytes(publicKey), this.#secretKey);
    return new TextDecoder().decode(opened);
  }

  /**
   * Prepares a command that refers to entries. Each reference becomes a variable, so that the command gets the value without
   * anybody reading it.
   */
  async lend(command: string): Promise<LentCommand> {
    const values: Record<string, string> = {};
    for (const [, id = ''] of command.matchAll(REFERENCE)) {
      const value = await this.read(id);
      if (value === null) throw new OperationError('The vault is locked.');
      values[variableOf(id)] = value;
      this.#write(id, { ...this.#find(id), lastUsedAtMs: this.now() });
    }
    return { command: command.replace(REFERENCE, (_, id) => `\${${variableOf(id)}}`), values };
  }

  keepProfileKey(key: string): { reference: string } {
    return { reference: keepProfileKey(this.store, key) };
  }

  /** The last characters of the secret behind the reference, if there is one. Returns nothing for a named entry. */
  hint(reference: string): string | undefined {
    const isEntry = this.store.get(ENTRY_PREFIX + reference.slice(REFERENCE_PREFIX.length)) !== undefined;
    return this.store.get<string>(profileKey(reference)) ?? (isEntry ? '' : undefined);
  }

  /** Marks the vault as that of an earlier edition, so that a new one can be created or this one imported. */
  putAway(): boolean {
    const record = this.store.get<VaultRecord>(VAULT_KEY);
    if (!record) return false;
    const entries = this.#entries();
    this.store.set(LEGACY_KEY, { record, entries } satisfies PutAway);
    for (const [id] of entries) this.store.delete(ENTRY_PREFIX + id);
    this.store.delete(VAULT_KEY);
    this.lock();
    return true;
  }

  importLegacy(): void {
    const legacy = this.store.get<PutAway>(LEGACY_KEY);
    if (!legacy || this.store.get(VAULT_KEY)) throw new OperationError('There is no vault to import.');
    this.store.set(VAULT_KEY, legacy.record);
    for (const [id, entry] of legacy.entries) this.#write(id, entry);
  }

  async #lockOf(): Promise<Lock> {
    await sodium.ready;
    const record = this.store.get<VaultRecord>(VAULT_KEY);
    if (!record) throw new OperationError('There is no vault yet.');
    if (record.lock) return record.lock;
    const wasUnlocked = this.#isUnlocked;
    const lock = await this.#protect(READY_PASSWORD);
    if (!wasUnlocked) this.lock();
    return lock;
  }

  /** The vault is unlocked afterwards. */
  async #protect(password: string): Promise<Lock> {
    await sodium.ready;
    const { publicKey, privateKey } = sodium.crypto_box_keypair();
    const salt = sodium.randombytes_buf(SALT_BYTES);
    const nonce = sodium.randombytes_buf(sodium.crypto_secretbox_NONCEBYTES);
    const lockedKey = sodium.crypto_secretbox_easy(privateKey, nonce, derivedKey(password, salt));
    const lock = {
      salt: toText(salt),
      publicKey: toText(publicKey),
      lockedKey: toText(lockedKey),
      nonce: toText(nonce),
    };
    this.store.set(VAULT_KEY, { lock } satisfies VaultRecord);
    this.#secretKey = privateKey;
    this.#isUnlocked = true;
    return lock;
  }

  #entries(): [id: string, entry: Entry][] {
    return this.store
      .entries<Entry>(ENTRY_PREFIX)
      .map(([key, entry]) => [key.slice(ENTRY_PREFIX.length), entry]);
  }

  #find(id: string): Entry {
    const entry = this.store.get<Entry>(ENTRY_PREFIX + id);
    if (!entry) throw new OperationError(`The vault has no entry ${id}.`);
    return entry;
  }

  #write(id: string, entry: Entry): void {
    this.store.set(ENTRY_PREFIX + id, entry);
  }
}

/** The standard build of libsodium can't derive keys from passwords. */
function derivedKey(password: string, salt: Uint8Array): Uint8Array {
  return Uint8Array.from(scryptSync(password, salt, sodium.crypto_secretbox_KEYBYTES));
}
