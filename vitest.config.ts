import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url));

export default defineConfig({
  resolve: {
    alias: [
      { find: /^@\//, replacement: `${path('./src')}/` },
      { find: /^react-native$/, replacement: 'react-native-web' },
      // Its main file is built for phones only.
      { find: /^react-native-svg$/, replacement: 'react-native-svg/lib/module/index.js' },
      { find: /^expo-image$/, replacement: path('./src/components/ui/expoImage.fixture.tsx') },
    ],
    extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.jsx', '.js', '.json'],
  },
  define: { __DEV__: 'false' },
  test: {
    // So that no test needs what another one left behind. A failure is repeated with `--sequence.seed`.
    // And a failure in a browser is described before its test closes the app.
    sequence: { shuffle: { tests: true }, hooks: 'list' },
    server: { deps: { inline: [/react-native/, /expo/] } },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,local-platform,scripts,plugins}/**/*.test.{ts,tsx}'],
          setupFiles: ['scripts/unitSetup.ts'],
          hookTimeout: 60_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['e2e/**/*.test.ts'],
          setupFiles: ['e2e/support/inOrder.ts', 'e2e/support/setup.ts'],
          testTimeout: 120_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
      {
        extends: true,
        test: {
          name: 'webkit',
          include: ['webkit-tests/**/*.test.ts'],
          setupFiles: ['e2e/support/inOrder.ts'],
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
});
