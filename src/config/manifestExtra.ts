import { asJsonObject, parseJson } from '@/utils/json';

/** One record of a manifest's `extra`; empty when the manifest or the record can't be read. */
export function readManifestExtra(manifest: unknown, key: string): Record<string, unknown> {
  return asJsonObject(asJsonObject(manifestFields(manifest).extra)[key]);
}

/** A manifest comes as an object or as its JSON text. */
export function manifestFields(manifest: unknown): Record<string, unknown> {
  return asJsonObject(typeof manifest === 'string' ? parseJson(manifest) : manifest);
}
