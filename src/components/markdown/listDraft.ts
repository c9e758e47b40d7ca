/** Collects the items of a list, with those of the lists within it. */
import type { ItemPlace, MarkdownBlock, MarkdownSpan } from './markdownModel';

export type ItemMarker = {
  /** The indentation in columns. */
  indent: number;
  /** Missing for a bullet. */
  number?: number;
  text: string;
};

const ITEM = /^([ \t]*)(?:[-*+•]|(\d{1,9})[.)])(?:[ \t]+(.*))?$/;
const TASK = /^\[([ xX])\][ \t]+(?=\S)/;
const TAB_COLUMNS = 4;
/** Agents indent by anything from two columns on; a single one happens by mistake. */
const NESTED_FROM_COLUMNS = 2;

export function itemMarker(line: string): ItemMarker | null {
  const [whole, , number, text = ''] = ITEM.exec(line) ?? [];
  if (whole === undefined) return null;
  return { indent: indentOf(line), number: number ? Number(number) : undefined, text };
}

export function indentOf(line: string): number {
  let columns = 0;
  for (const character of line) {
    if (character === ' ') columns += 1;
    else if (character === '\t') columns += TAB_COLUMNS - (columns % TAB_COLUMNS);
    else break;
  }
  return columns;
}

export function isInsideItem(line: string): boolean {
  return indentOf(line) >= NESTED_FROM_COLUMNS;
}

/** Finds the list that an item belongs to, by the indentation of its marker. */
export class ListLevels {
  private readonly levels: { indent: number; number?: number }[] = [];

  /** In how many lists a line with this indentation is, below one of their items. */
  depthBelow(indent: number): number {
    while (this.levels.length > 1 && indent <= (this.levels.at(-1)?.indent ?? 0)) this.levels.pop();
    return this.levels.length;
  }

  placeOf({ indent, number }: ItemMarker): { depth: number; number?: number } {
    while (this.levels.length > 1 && indent < (this.levels.at(-1)?.indent ?? 0)) this.levels.pop();
    const level = this.levels.at(-1);
    if (!level || indent >= level.indent + NESTED_FROM_COLUMNS) {
      this.levels.push({ indent, number });
      return { depth: this.levels.length - 1, number };
    }
    // Markdown may number every item with 1. Such a list is numbered consecutively.
    const isRepeated = number !== undefined && level.number !== undefined && number <= level.number;
    level.number = isRepeated ? (level.number ?? 0) + 1 : number;
    return { depth: this.levels.length - 1, number: level.number };
  }
}

export class ListDraft {
  private readonly texts: string[][] = [];
  private readonly places: ItemPlace[] = [];

  constructor(readonly isNumbered: boolean) {}

  addItem(text: string, place: { depth: number; number?: number }): void {
    const task = TASK.exec(text);
    this.texts.push([task ? text.slice(task[0].length) : text]);
    this.places.push(task ? { ...place, checked: task[1] !== ' ' } : place);
  }

  addLine(text: string): void {
    this.texts.at(-1)?.push(text);
  }

  finish(spansOf: (text: string) => MarkdownSpan[]): MarkdownBlock {
    const { isNumbered } = this;
    const items = this.texts.map((lines) => spansOf(lines.join('\n')));
    const isPlain = this.places.every(
      ({ depth, number, checked }) =>
        depth === 0 && checked === undefined && (number !== undefined) === isNumbered,
    );
    const places = isPlain ? undefined : { places: this.places };
    if (!isNumbered) return { type: 'list', items, ...places };
    const numbered = items.map((spans, index) => ({ number: this.places[index]?.number ?? 0, spans }));
    return { type: 'numbered-list', items: numbered, ...places };
  }
}
