/** What the app reads of an update's manifest, which comes as the publisher wrote it. */
import { isJsonObject } from '@/utils/json';

export function manifestUpdateId(manifest: unknown): string | null {
  const id = isJsonObject(manifest) ? manifest.id : null;
  return typeof id === 'string' && id ? id.toLowerCase() : null;
}

/** The app must not be used without this update. */
export function isMandatoryOtaManifest(manifest: unknown): boolean {
  const { mandatory } = metadataOf(manifest);
  return mandatory === true || mandatory === 'true';
}

/** The publisher's message to the user about the update. */
export function otaManifestMessage(manifest: unknown): string | null {
  const { message } = metadataOf(manifest);
  return (typeof message === 'string' && message.trim()) || null;
}

function metadataOf(manifest: unknown): Record<string, unknown> {
  return isJsonObject(manifest) && isJsonObject(manifest.metadata) ? manifest.metadata : {};
}
