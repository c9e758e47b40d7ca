/** Lists the images and files that came with a message, as the machine found them. */
import { existsSync, statSync } from 'node:fs';
import type { UserMessage } from '../../messages';

/** Empty for a message without images and files. */
export function receivedFiles({ images, attachments }: UserMessage): string {
  const lines = [
    ...images.map(
      ({ media_type, data }) => `an image to look at (${media_type}, ${sizeText(data.length * 0.75)})`,
    ),
    ...attachments.map(({ name, source }) => {
      const isThere = !!source && existsSync(source);
      return `**${name}** (${isThere ? sizeText(statSync(source).size) : 'which I cannot find'})`;
    }),
  ];
  return lines.length > 0 ? `I got:\n${lines.map((line) => `- ${line}`).join('\n')}` : '';
}

function sizeText(bytes: number): string {
  return bytes < 1024 ? `${Math.round(bytes)} B` : `${Math.round(bytes / 1024)} kB`;
}
