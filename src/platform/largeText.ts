/** Reads the large texts that phones keep in files beside the app's code. scripts/largeTexts.js writes them. */
import { Asset } from 'expo-asset';
import { File } from 'expo-file-system';
import calligraphic from '@/assets/largeTexts/calligraphic.txt';
import characterMaps from '@/assets/largeTexts/characterMaps.txt';
import de from '@/assets/largeTexts/de.txt';
import doubleStruck from '@/assets/largeTexts/double-struck.txt';
import es from '@/assets/largeTexts/es.txt';
import formulaFont from '@/assets/largeTexts/formulaFont.txt';
import fr from '@/assets/largeTexts/fr.txt';
import fraktur from '@/assets/largeTexts/fraktur.txt';
import it from '@/assets/largeTexts/it.txt';
import ja from '@/assets/largeTexts/ja.txt';
import ko from '@/assets/largeTexts/ko.txt';
import mammoth from '@/assets/largeTexts/mammoth.txt';
import materialIcons from '@/assets/largeTexts/materialIcons.txt';
import math from '@/assets/largeTexts/math.txt';
import mermaid from '@/assets/largeTexts/mermaid.txt';
import monospace from '@/assets/largeTexts/monospace.txt';
import otherIcons from '@/assets/largeTexts/otherIcons.txt';
import pdf from '@/assets/largeTexts/pdf.txt';
import pdfWorker from '@/assets/largeTexts/pdfWorker.txt';
import pt from '@/assets/largeTexts/pt.txt';
import ru from '@/assets/largeTexts/ru.txt';
import sansSerif from '@/assets/largeTexts/sans-serif.txt';
import script from '@/assets/largeTexts/script.txt';
import shapes from '@/assets/largeTexts/shapes.txt';
import zhHans from '@/assets/largeTexts/zh-Hans.txt';
import zhHant from '@/assets/largeTexts/zh-Hant.txt';
import { InflightDedupe } from '@/utils/InflightDedupe';

const FILES = {
  characterMaps,
  mammoth,
  materialIcons,
  mermaid,
  otherIcons,
  pdf,
  pdfWorker,
  // Languages
  ...{ de, es, fr, it, ja, ko, pt, ru, 'zh-Hans': zhHans, 'zh-Hant': zhHant },
  // The formula font
  ...{ formulaFont, calligraphic, 'double-struck': doubleStruck, fraktur, math, monospace },
  ...{ 'sans-serif': sansSerif, script, shapes },
};

const reads = new InflightDedupe<string>();

export function readLargeText(name: keyof typeof FILES): Promise<string> {
  // Android copies the file out of the app's package first. A second copy at the same time would cut the first one short.
  return reads.run(name, async () => {
    const asset = Asset.fromModule(FILES[name]);
    await asset.downloadAsync();
    return new File(asset.localUri ?? asset.uri).text();
  });
}
