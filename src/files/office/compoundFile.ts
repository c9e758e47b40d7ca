/** Finds a stream in a compound file, the container in which old office programs stored their documents. */
import { joinBytes } from '@/utils/joinBytes';

const SIGNATURE = [0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1];
const HEADER_BYTES = 512;
const ENTRY_BYTES = 128;
/** A chain of sectors ends with a number above this. */
const SECTOR_MAX = 0xfffffffa;

export function isCompoundFile(bytes: Uint8Array): boolean {
  return SIGNATURE.every((byte, index) => bytes[index] === byte);
}

/** The first stream with one of these names, or null. */
export function compoundStream(bytes: Uint8Array, names: readonly string[]): Uint8Array | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const sectorBytes = 1 << view.getUint16(30, true);
  const miniBytes = 1 << view.getUint16(32, true);
  if (sectorBytes < 512 || sectorBytes > 4096 || miniBytes > sectorBytes)
    throw new Error('Not a compound file');

  const sector = (index: number) =>
    bytes.subarray((index + 1) * sectorBytes, Math.min(bytes.length, (index + 2) * sectorBytes));
  const numbersIn = (part: Uint8Array) => {
    const numbers = new DataView(part.buffer, part.byteOffset, part.byteLength);
    return Array.from({ length: Math.floor(part.length / 4) }, (_, index) =>
      numbers.getUint32(index * 4, true),
    );
  };
  const sectorCount = Math.ceil(bytes.length / sectorBytes);
  /** Joins the parts of a chain, which `table` links. `partsMax` ends a broken chain that runs in a circle. */
  const read = (
    start: number,
    table: readonly number[],
    part: (index: number) => Uint8Array,
    partsMax = sectorCount,
  ) => {
    const found: Uint8Array[] = [];
    for (let at = start; at < SECTOR_MAX && found.length < partsMax; at = table[at] ?? SECTOR_MAX)
      found.push(part(at));
    return joinBytes(found);
  };

  const tableSectors = numbersIn(bytes.subarray(76, HEADER_BYTES));
  for (let next = view.getUint32(68, true); next < SECTOR_MAX && tableSectors.length < sectorCount; ) {
    const more = numbersIn(sector(next));
    next = more.pop() ?? SECTOR_MAX;
    tableSectors.push(...more);
  }
  const table = tableSectors
    .filter((at) => at < SECTOR_MAX)
    .slice(0, sectorCount)
    .flatMap((index) => numbersIn(sector(index)));
  const directory = read(view.getUint32(48, true), table, sector);

  const entries = Array.from({ length: Math.floor(directory.length / ENTRY_BYTES) }, (_, index) => {
    const entry = new DataView(directory.buffer, directory.byteOffset + index * ENTRY_BYTES, ENTRY_BYTES);
    const length = Math.max(0, Math.min(64, entry.getUint16(64, true)) / 2 - 1);
    const name = Array.from({ length }, (_, letter) =>
      String.fromCharCode(entry.getUint16(letter * 2, true)),
    );
    return { name: name.join(''), start: entry.getUint32(116, true), size: entry.getUint32(120, true) };
  });
  const wanted = entries.find(({ name }) => names.includes(name));
  if (!wanted) return null;
  if (wanted.size >= view.getUint32(56, true)) {
    return read(wanted.start, table, sector).subarray(0, wanted.size);
  }
  // Small streams share the sectors of the first entry.
  const shared = read(entries[0]?.start ?? SECTOR_MAX, table, sector);
  const miniTable = numbersIn(read(view.getUint32(60, true), table, sector));
  const smallPart = (at: number) => shared.subarray(at * miniBytes, (at + 1) * miniBytes);
  return read(wanted.start, miniTable, smallPart, shared.length / miniBytes).subarray(0, wanted.size);
}
