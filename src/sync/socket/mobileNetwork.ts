/** Detects that the phone has moved to another network, where the old connection often dies without any event. */
import { isAppActive } from '@/platform/appState';
import { loadMobileNetModules } from '@/platform/deviceNetwork';
import { elapsedSince } from '@/utils/clock';
import { pause } from '@/utils/pause';
import { frontendLog } from '@/utils/tauri';

/** A phone at the edge of two networks would otherwise be probed without end. */
export const MOBILE_NETWORK_PROBE_COOLDOWN_MS = 15_000;

/** Phones report temporary addresses while they switch networks. */
const CONFIRM_SWITCH_AFTER_MS = 500;

const NO_ADDRESS = new Set([
  '',
  'unknown',
  'none',
  'null',
  'undefined',
  'localhost',
  '0.0.0.0',
  '::',
  '::1',
  '::ffff:0.0.0.0',
]);
const LOCAL_ADDRESS = /^(127\.|169\.254\.|fe80:|::ffff:127\.|::ffff:169\.254\.)/;
const NO_GENERATION = new Set(['', '0', 'unknown', 'none', 'null', 'undefined']);

/** Empty for no usable address. Of an IPv6 address only the network counts: phones change the rest at will. */
export function normalizeMobileIp(value: unknown): string {
  if (typeof value !== 'string') return '';
  const [text = ''] = value.split('%');
  const address = text.trim().toLowerCase();
  if (NO_ADDRESS.has(address) || LOCAL_ADDRESS.test(address)) return '';
  return address.includes(':') ? ipv6Network(address) : address;
}

export function normalizeCellularGeneration(value: unknown): string {
  const generation = String(value ?? '')
    .trim()
    .toLowerCase();
  return NO_GENERATION.has(generation) ? '' : generation;
}

/** The address and the cellular generation, either of them possibly empty; null when both are. */
function mobileNetworkSignature(ip: unknown, generation: unknown): string | null {
  const signature = `${normalizeMobileIp(ip)}|${normalizeCellularGeneration(generation)}`;
  return signature === '|' ? null : signature;
}

/** An address that appears or disappears is no switch: the phone may merely have failed to report it. */
export function didMobileNetworkSignatureSwitch(previous: string, next: string): boolean {
  const [before, after] = [signatureParts(previous), signatureParts(next)];
  if (before.ip && after.ip) return before.ip !== after.ip;
  if (before.ip || after.ip) return false;
  return Boolean(before.generation && after.generation) && before.generation !== after.generation;
}

/** Parts that the newer signature lacks are taken from the previous one. */
function mergeMobileNetworkSignatures(previous: string, next: string): string {
  const [before, after] = [signatureParts(previous), signatureParts(next)];
  return `${after.ip || before.ip}|${after.generation || before.generation}`;
}

/** The connection that is watched. */
export type WatchedTransport = {
  /** Returns a function that checks whether the current connection is still up; null when there is none. */
  capture(): (() => boolean) | null;
  /** Whether it is being probed or brought back already. */
  isBusy(): boolean;
  /** Whether it has just carried traffic. */
  isProven(): boolean;
  probe(reason: string): void;
};

export class MobileNetworkWatch {
  private lastMobileNetworkSignature: string | null = null;
  private lastMobileNetworkProbeAt = 0;
  /** The check that is under way. */
  private check: object | null = null;

  constructor(private readonly transport: WatchedTransport) {}

  async checkMobileNetworkSwitch(): Promise<void> {
    const isUp = this.transport.capture();
    if (this.check || !isUp || this.transport.isBusy() || !isAppActive()) return;
    const check = {};
    this.check = check;
    try {
      await this.compareNetworks(() => this.check === check && isUp());
    } finally {
      if (this.check === check) this.check = null;
    }
  }

  /** The next connection begins with whatever network it finds. */
  forget(): void {
    this.check = null;
    this.lastMobileNetworkSignature = null;
    this.lastMobileNetworkProbeAt = 0;
  }

  private async compareNetworks(isCurrent: () => boolean): Promise<void> {
    const sample = await sampleMobileNetworkSignature();
    if (sample === null || !isCurrent()) return;
    const previous = this.lastMobileNetworkSignature;
    if (previous === null || !didMobileNetworkSignatureSwitch(previous, sample)) {
      this.lastMobileNetworkSignature =
        previous === null ? sample : mergeMobileNetworkSignatures(previous, sample);
      return;
    }
    if (!this.needsProbe()) {
      this.lastMobileNetworkSignature = sample;
      return;
    }

    await pause(CONFIRM_SWITCH_AFTER_MS);
    if (!isCurrent()) return;
    const confirmed = await sampleMobileNetworkSignature();
    if (confirmed === null || !isCurrent() || !didMobileNetworkSignatureSwitch(previous, confirmed)) return;
    this.lastMobileNetworkSignature = confirmed;
    if (!this.needsProbe()) return;
    this.lastMobileNetworkProbeAt = Date.now();
    frontendLog(`[apiSocket] mobile network switch (${previous} -> ${confirmed}); probing transport`);
    this.transport.probe('mobile-network-switch');
  }

  private needsProbe(): boolean {
    return (
      !this.transport.isBusy() &&
      !this.transport.isProven() &&
      elapsedSince(this.lastMobileNetworkProbeAt) >= MOBILE_NETWORK_PROBE_COOLDOWN_MS
    );
  }
}

async function sampleMobileNetworkSignature(): Promise<string | null> {
  const { readIpAddress, readCellularGeneration } = await loadMobileNetModules();
  // A reader that fails counts like a missing one.
  const [ip, generation] = await Promise.all([
    readIpAddress?.().catch(() => null),
    readCellularGeneration?.().catch(() => null),
  ]);
  return mobileNetworkSignature(ip, generation);
}

function signatureParts(signature: string): { ip: string; generation: string } {
  const [ip = '', generation = ''] = signature.split('|');
  return { ip, generation };
}

function ipv6Network(address: string): string {
  const halves = address.split('::').map((half) => half.split(':').filter(Boolean));
  const [head = [], tail] = halves;
  if (halves.length > 2) return '';
  const zeros = tail ? Array<string>(Math.max(0, 8 - head.length - tail.length)).fill('0') : [];
  const groups = [...head, ...zeros, ...(tail ?? [])];
  if (groups.length < 4) return '';
  return `${groups.slice(0, 4).map(withoutLeadingZeros).join(':')}::/64`;
}

function withoutLeadingZeros(group: string): string {
  return /^[0-9a-f]+$/.test(group) ? Number.parseInt(group, 16).toString(16) : group;
}
