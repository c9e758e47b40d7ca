import { afterAll, vi } from 'vitest';

// A view may still be loading a module when its test ends. Closing the worker then would reject that import, and the
// error would fail a run in which every test passed.
afterAll(() => vi.dynamicImportSettled());
