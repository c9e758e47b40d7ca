/** The tables of characters that fonts of older Chinese, Japanese and Korean PDFs name. See scripts/pdfCharacterMaps.mjs. */
import { isJsonObject } from '@/utils/json';

/** In Base64. Null for one that the format doesn't define. */
export async function readCharacterMap(name: string): Promise<string | null> {
  const maps = require.context('./characterMaps', false, /\.json$/, 'lazy');
  const file = `./${name}.json`;
  const map = maps.keys().includes(file) ? await maps(file) : null;
  return isJsonObject(map) && typeof map.data === 'string' ? map.data : null;
}
