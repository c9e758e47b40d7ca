import { expect, test } from 'vitest';
import { plainExcerpt } from './plainExcerpt';

// The first excerpt begins within a key, whose remaining `":` is dropped. The last one has a pipe
// and a quoted word before a colon, yet stays unchanged: no second pipe or rule makes a table, and
// no JSON value begins with the `d` of `done`.
test.each([
  ['":10,"goal":150,"harvest":[{"plant":"Beans","kg":3}', '10, goal: 150, harvest: plant: Beans, kg: 3'],
  ['eview":"Hello! Your order 41 has left', 'Hello! Your order 41 has left'],
  ['Is this one good for us? {"lin', 'Is this one good for us?'],
  ['Look: ```ui {"type":"text","text":"Beans"} ``` Good?', 'Look: type: text, text: Beans Good?'],
  ['s | kg | |:--|---:| | **Beans** | 3 | | Peas |', 's · kg · Beans · 3 · Peas'],
  ['## Plan See [the notes](https://a.example/b) and `init_all`', 'Plan See the notes and init_all'],
  ['ls | grep "beans", then say "hi": done', 'ls | grep "beans", then say "hi": done'],
])('%s reads %s', (excerpt, words) => {
  expect(plainExcerpt(excerpt)).toBe(words);
});
