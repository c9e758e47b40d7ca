/*
 * Prints, for whole words, partial paths, misspellings and nonsense, the median time of a search
 * in an index of 50,000 made-up paths, and up to three found paths.
 */
import { filesAndFolders, indexOf } from '@/sync/suggestionFile';
import { medianMs } from './measure';
const WORDS = ['account', 'button', 'conversation', 'editor', 'invoice', 'layout', 'message', 'session', 'theme'];
const word = (n: number) => WORDS[n % WORDS.length];
/**
 * 32 neighbouring numbers share a folder: 100 gives
 * `src/account/editor-3/buttonsession100.test.tsx`.
 */
const paths = Array.from({ length: 50000 }, (_, n) => `src/${word(n >> 8)}/${word(n >> 5)}-${n >> 5}/${word(n)}${word(n >> 2)}${n}.test.tsx`);
async function main(){
const index = indexOf(filesAndFolders(paths));
for (const q of ['message', 's', 'src/', 'src/theme/inv', 'edit 4711', 'converastion', 'srcx', 'qqqqqqqqqq','conversationx', 'test.tsy', 'acbdefghij'])
  console.log(q, (await medianMs(9, () => index.search(q, 5))).toFixed(1), index.search(q,3).map(f=>f.fullPath));
}
void main();
