import { asJsonObject, parseJson } from '@/utils/json';

/** One record of a manifest's `extra`; empty when the manifest or the record can't be read. */
export function readManifestExtra(manifest: unknown, key: string): Record<string, unknown> {
  return asJsonObject(asJsonObject(asJsonObject(parseText(manifest)).extra)[key]);
}

function parseText(manifest: unknown): unknown {
  return typeof manifest === 'string' ? parseJson(manifest) : manifest;
}
