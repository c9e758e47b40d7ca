import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url));

export default defineConfig({
  resolve: {
    alias: [
      { find: /^@\//, replacement: `${path('./src')}/` },
      { find: /^react-native$/, replacement: 'react-native-web' },
    ],
    extensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.jsx', '.js', '.json'],
  },
  define: { __DEV__: 'false' },
  test: {
    include: ['{src,local-platform,scripts}/**/*.test.{ts,tsx}'],
    server: { deps: { inline: [/react-native/, /expo/] } },
  },
});
