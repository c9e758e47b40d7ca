/** The phone tests: the real app under a test renderer, once with iOS's module resolution and once with Android's. */
const path = require('node:path');

const support = (file) => path.join(__dirname, 'support', file);

function project(platform) {
  const { watchPlugins: _, ...preset } = require(`jest-expo/${platform}/jest-preset`);
  const [reactNativeSetup, ...expoSetup] = preset.setupFiles;
  const caller = {
    name: 'metro',
    bundler: 'metro',
    platform,
    engine: 'hermes',
    routerRoot: 'src/app',
    // Without these two the React compiler is silently off.
    supportsReactCompiler: true,
    isDev: true,
  };
  return {
    ...preset,
    displayName: platform,
    rootDir: path.join(__dirname, '..'),
    roots: ['<rootDir>/phone-tests', '<rootDir>/src'],
    testMatch: ['<rootDir>/phone-tests/**/*.test.ts'],
    testEnvironment: support('environment.ts'),
    runner: support('runner.js'),
    resolver: support('resolver.js'),
    transform: {
      // Before the preset's own rule for assets.
      '\\.txt$': support('textAsset.js'),
      ...preset.transform,
      '\\.[jt]sx?$': ['babel-jest', { caller, plugins: [support('importAsRequire.js')] }],
    },
    // These packages ship only ES modules.
    transformIgnorePatterns: preset.transformIgnorePatterns.map((rule) =>
      rule.replace('(.pnpm|', '(@noble|'),
    ),
    setupFiles: [
      reactNativeSetup,
      support('phoneGlobals.ts'),
      ...expoSetup,
      'react-native-unistyles/mocks',
      'react-native-gesture-handler/jestSetup',
      support('nativeModules.ts'),
    ],
  };
}

module.exports = {
  projects: ['ios', 'android'].map(project),
  // Each worker needs more than a gigabyte for the app and a platform.
  maxWorkers: 2,
  // When the cache is empty, a worker's first start of the app also compiles the libraries.
  testTimeout: 300_000,
};
