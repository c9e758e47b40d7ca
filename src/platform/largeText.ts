/** Reads the large texts that phones keep in files beside the app's code. scripts/largeTexts.js writes them. */
import { Asset } from 'expo-asset';
import { File } from 'expo-file-system';
import mammoth from '@/assets/largeTexts/mammoth.txt';
import materialIcons from '@/assets/largeTexts/materialIcons.txt';
import mermaid from '@/assets/largeTexts/mermaid.txt';
import pdf from '@/assets/largeTexts/pdf.txt';
import pdfWorker from '@/assets/largeTexts/pdfWorker.txt';
import { InflightDedupe } from '@/utils/InflightDedupe';

const FILES = { mammoth, materialIcons, mermaid, pdf, pdfWorker };

const reads = new InflightDedupe<string>();

export function readLargeText(name: keyof typeof FILES): Promise<string> {
  // Android copies the file out of the app's package first. A second copy at the same time would cut the first one short.
  return reads.run(name, async () => {
    const asset = Asset.fromModule(FILES[name]);
    await asset.downloadAsync();
    return new File(asset.localUri ?? asset.uri).text();
  });
}
