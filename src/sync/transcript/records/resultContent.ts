/**
 * The result of a tool: a text, or a list of blocks. The texts of a list are shown, and any other block leaves a mark,
 * such as "[image]".
 */
import { oneOrList, openRecord, optional, type ReadBy, text } from './fieldReaders';

const readBlock = openRecord({ type: text, text: optional(text) });
type ResultBlock = ReadBy<typeof readBlock>;

export const readResultContent = oneOrList(text, readBlock);
export type ResultContent = ReadBy<typeof readResultContent>;

export function onlyTexts(blocks: readonly ResultBlock[]): boolean {
  return blocks.every((block) => block.type === 'text');
}

/** Texts are pieces of one text; with something else among them, each block has a line of its own. */
export function joinedBlocks(blocks: readonly ResultBlock[]): string {
  return blocks.map((block) => block.text ?? `[${block.type}]`).join(onlyTexts(blocks) ? '' : '\n');
}
