/** The tables of characters that fonts of older Chinese, Japanese and Korean PDFs name. See scripts/pdfCharacterMaps.mjs. */
import { isJsonObject } from '@/utils/json';

/** Resolves with the map in Base64, or with null if the format doesn't define it. */
export async function readCharacterMap(name: string): Promise<string | null> {
  const maps = require.context('./characterMaps', false, /\.json$/, 'lazy');
  const file = `./${name}.json`;
  const map = maps.keys().includes(file) ? await maps(file) : null;
  return isJsonObject(map) && typeof map.data === 'string' ? map.data : null;
}
