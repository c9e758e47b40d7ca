import { afterAll, vi } from 'vitest';

// A view may still be loading a module when its test ends. If the worker were closed then, the import would reject, and
// the error would fail a run in which every test passed.
afterAll(() => vi.dynamicImportSettled());
