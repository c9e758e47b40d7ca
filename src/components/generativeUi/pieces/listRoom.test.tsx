import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { ListCount, useShownEntries } from './listRoom';

const MANY = Array.from({ length: 20_000 }, (_, index) => index);

function Shown() {
  return useShownEntries(MANY).length;
}

test.each([
  [1, 500],
  [4, 500],
  [200, 10],
  [4000, 5],
])('each of %d long lists draws %d entries', (lists, shown) => {
  const drawn = renderToStaticMarkup(
    <ListCount value={lists}>
      <Shown />
    </ListCount>,
  );
  expect(drawn).toBe(`${shown}`);
});
