import { readLargeText } from '@/platform/largeText';

/** Resolves with the map in Base64, or with null if the format doesn't define it. */
export async function readCharacterMap(name: string): Promise<string | null> {
  const maps = new Map<string, string>(Object.entries(JSON.parse(await readLargeText('characterMaps'))));
  return maps.get(name) ?? null;
}
