/** Splits code into runs of one colour each. Code that can't be parsed, or would take too long, stays one plain run. */
import { lazyModule } from '@/utils/lazyModule';

/** `type` is the tokenizer's name for the run, such as "keyword", or "plain". */
export type HighlightToken = { text: string; type: string };

/** The part of the tokenizer's result that is used here. */
type SyntaxNode = {
  type: string;
  value?: string;
  properties?: { className?: unknown };
  children?: readonly SyntaxNode[];
};

/** A longer text stays plain, and needs no grammars. */
export const TOKENIZED_MAX_CHARS = 65_536;
const RUNS_MAX = 10_000;

/** A view that shows code renders again once they are loaded. */
export const syntaxGrammars = lazyModule('the syntax grammars', () => import('./syntaxGrammars'));

/** The joined texts of the runs are the code. Everything is plain until the grammars are loaded. */
export function highlightCode(text: string, language: string | undefined): HighlightToken[] {
  const plain = [{ text, type: 'plain' }];
  const tokenizer = syntaxGrammars.loaded()?.refractor;
  if (!tokenizer || !language || text.length > TOKENIZED_MAX_CHARS) return plain;
  try {
    const runs: HighlightToken[] = [];
    collect(tokenizer.highlight(text, language === 'yml' ? 'yaml' : language).children, 'plain', runs);
    return runs.length > RUNS_MAX ? plain : runs;
  } catch {
    // The language is unknown, or its grammar has a fault.
    return plain;
  }
}

function collect(nodes: readonly SyntaxNode[], type: string, runs: HighlightToken[]): void {
  for (const node of nodes) {
    if (node.type === 'text') runs.push({ text: node.value ?? '', type });
    else collect(node.children ?? [], ownType(node) ?? type, runs);
  }
}

function ownType({ properties }: SyntaxNode): string | undefined {
  const names: unknown[] = Array.isArray(properties?.className) ? properties.className : [];
  return names.find((name): name is string => typeof name === 'string' && name !== 'token');
}
