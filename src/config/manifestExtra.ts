/** One record of a manifest's `extra`; empty when the manifest or the record can't be read. */
export function readManifestExtra(manifest: unknown, key: string): Record<string, unknown> {
  return asRecord(asRecord(asRecord(parseText(manifest)).extra)[key]);
}

function parseText(manifest: unknown): unknown {
  if (typeof manifest !== 'string') return manifest;
  try {
    return JSON.parse(manifest);
  } catch {
    return null;
  }
}

function asRecord(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : {};
}
