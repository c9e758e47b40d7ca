/**
 * The account's other devices that may use the machine's vault. Each one was approved at the machine itself, by its
 * code.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import sodium from 'libsodium-wrappers';
import { z } from 'zod';
import { OperationError, type RecordStore } from '../contract';
import type { Clock } from './clock';
import type { MachineEvents } from './events';

export const NewPairingSchema = z.object({
  deviceId: z.string(),
  devicePublicKey: z.string(),
  deviceName: z.string(),
  /** The digest of a nonce. The device reveals the nonce only after the machine has revealed its own. */
  commitment: z.string(),
});

const DeviceAuthSchema = z.object({
  deviceId: z.string(),
  ts: z.number(),
  nonce: z.string(),
  signature: z.string(),
});

/**
 * Lives in memory only, so a restart drops open pairings. Approved devices stay, since their keys
 * are in the store.
 */
type Pairing = z.infer<typeof NewPairingSchema> & {
  hostNonce: string;
  expiresAtMs: number;
  /** Null until the device has revealed its nonce. */
  code: string | null;
  /**
   * Expiry is not a stored state. status derives it from expiresAtMs.
   */
  state: 'awaiting-approval' | 'approved' | 'rejected';
};

type Keys = { publicKey: string; privateKey: string };

const VALID_MS = 120_000;
const DOMAIN = 'norvo.device-trust.v1';
const KEYS_KEY = 'machine/trust/keys';
/**
 * One key for each device id: pairing a device again replaces its earlier key.
 */
const deviceKey = (deviceId: string) => `machine/trust/device/${deviceId}`;

/**
 * Both sides must build the same bytes, so the order of the lines matters. statement('sas', 'a')
 * gives the domain, "sas" and "a" on three lines. The leading domain and purpose keep a signature
 * for one use from fitting another.
 */
const statement = (...lines: string[]) => Buffer.from([DOMAIN, ...lines].join('\n'));
const digest = (bytes: Uint8Array) => createHash('sha256').update(bytes);

/**
 * A pairing goes through start, reveal and decide in this order. Only an approval writes the
 * device's key to the store, and check accepts only keys found there.
 */
export class DeviceTrust {
  #pairings = new Map<string, Pairing>();
  #usedNonces = new Set<string>();

  constructor(
    private readonly store: RecordStore,
    private readonly machineId: string,
    private readonly accountId: string,
    private readonly events: MachineEvents,
    private readonly clock: Clock,
  ) {}

  async start(device: z.infer<typeof NewPairingSchema>) {
    const { publicKey } = await this.#keys();
    const pairId = randomUUID();
    // Sent out only after the device's commitment has arrived, so neither side can choose its
    // nonce to suit the other's.
    const hostNonce = randomBytes(32).toString('hex');
    const expiresAtMs = this.clock.now() + VALID_MS;
    this.#pairings.set(pairId, { ...device, hostNonce, expiresAtMs, code: null, state: 'awaiting-approval' });
    return { pairId, machineId: this.machineId, hostPublicKey: publicKey, hostNonce };
  }

  async reveal(pairId: string, deviceNonce: string) {
    const pairing = this.#find(pairId);
    // Hashes the decoded bytes, not the hex text. The commitment must be in lower-case hex, as
    // that is what digest returns.
    const isCommitted = digest(Buffer.from(deviceNonce, 'hex')).digest('hex') === pairing.commitment;
    if (!isCommitted || pairing.code) throw new OperationError('This is not what the device committed to.');
    const { publicKey } = await this.#keys();
    const hash = digest(statement('sas', publicKey, pairing.devicePublicKey, pairing.hostNonce, deviceNonce));
    // Takes the first four bytes as an unsigned number and keeps its last six digits. Bytes 00 0f
    // 42 47 are 1000007, which leaves 7 and gives "000007".
    const code = String(hash.digest().readUInt32BE(0) % 1_000_000).padStart(6, '0');
    pairing.code = code;
    // The pairing shows up for approval only now, because pending skips those without a code.
    this.events.pairingsChanged(this.pending());
    return { sas: code };
  }

  status(pairId: string) {
    const { state, expiresAtMs } = this.#find(pairId);
    // Only a pairing that still waits can expire. An approved or rejected one keeps its state
    // after its time is up.
    return { state: state === 'awaiting-approval' && expiresAtMs <= this.clock.now() ? 'expired' : state };
  }

  pending() {
    const open = [...this.#pairings].filter(
      ([, { state, code, expiresAtMs }]) =>
        state === 'awaiting-approval' && code && expiresAtMs > this.clock.now(),
    );
    return {
      pending: open.map(([pairId, { deviceName, deviceId, expiresAtMs }]) => ({
        pairId,
        deviceName,
        deviceId,
        expiresAtMs,
      })),
    };
  }

  /** A wrong code ends the pairing, so that nobody can try one code after another. */
  decide(pairId: string, code: string, approve: boolean) {
    const pairing = this.#find(pairId);
    // Going through status also turns away expired and already decided pairings. Before the reveal
    // the code is null, which no entered text equals.
    const isRight = pairing.code === code && this.status(pairId).state === 'awaiting-approval';
    pairing.state = approve && isRight ? 'approved' : 'rejected';
    if (pairing.state === 'approved') this.store.set(deviceKey(pairing.deviceId), pairing.devicePublicKey);
    this.events.pairingsChanged(this.pending());
    return approve && !isRight ? { success: false, error: 'The code is wrong.' } : { success: true };
  }

  /** Fails unless a trusted device has signed the request just now. */
  async check(auth: unknown, purpose: string, fields: string[]): Promise<void> {
    // libsodium loads asynchronously, and its functions can be used only after this.
    await sodium.ready;
    const { data } = DeviceAuthSchema.safeParse(auth);
    const publicKey = data && this.store.get<string>(deviceKey(data.deviceId));
    // A malformed request and an unknown device get the same error.
    if (!data || !publicKey) throw new OperationError('This device is not paired with this computer.');
    const { deviceId, ts, nonce, signature } = data;
    // Binds the signature to this machine, account, device and purpose. The fields must come in
    // the order in which the device signed them.
    const signed = statement(purpose, this.machineId, this.accountId, deviceId, String(ts), nonce, ...fields);
    const isGenuine = sodium.crypto_sign_verify_detached(
      Buffer.from(signature, 'base64'),
      signed,
      Buffer.from(publicKey, 'base64'),
    );
    if (!isGenuine || this.#usedNonces.has(nonce)) throw new OperationError('The signature is not valid.');
    // Recorded only after the signature has passed, so a failed request does not use up its nonce.
    this.#usedNonces.add(nonce);
  }

  /** Returns a signature that proves to devices that a key comes from this machine. */
  async sign(...fields: string[]): Promise<string> {
    const { privateKey } = await this.#keys();
    const signature = sodium.crypto_sign_detached(statement(...fields), Buffer.from(privateKey, 'base64'));
    return Buffer.from(signature).toString('base64');
  }

  async #keys(): Promise<Keys> {
    await sodium.ready;
    // Creates the pair on first use and then keeps it, since paired devices know this machine by
    // its public key. Nothing is awaited between reading and saving, so two first calls at once
    // still share one pair.
    const stored = this.store.get<Keys>(KEYS_KEY);
    if (stored) return stored;
    const { publicKey, privateKey } = sodium.crypto_sign_keypair();
    const keys = {
      publicKey: Buffer.from(publicKey).toString('base64'),
      privateKey: Buffer.from(privateKey).toString('base64'),
    };
    this.store.set(KEYS_KEY, keys);
    return keys;
  }

  #find(pairId: string): Pairing {
    const pairing = this.#pairings.get(pairId);
    if (!pairing) throw new OperationError('There is no such pairing.');
    return pairing;
  }
}
