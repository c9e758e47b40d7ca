/** The tests of a file share one app and walk on from where the last one left it, so they aren't shuffled like unit tests. */
import { beforeAll } from 'vitest';

// biome-ignore lint/correctness/noEmptyPattern: Vitest reads from the parameter's pattern which fixtures a hook needs.
beforeAll(({}, file) => {
  // All projects of a run have the same setting for this.
  Object.assign(file, { shuffle: false });
});
