/**
 * The configuration with which Rspack builds the finished web app. A module that metro.config.js replaces must be
 * replaced here too.
 */
import { readFileSync, realpathSync } from 'node:fs';
import { resolve } from 'node:path';
import { rspack } from '@rspack/core';
import { getConfig } from 'expo/config/index.js';

const renderMemory = resolve('src/text/renderMemory.ts');

/** Expo's preset needs to know the target, and would otherwise remove the comments that name chunks. */
const babel = (caller) => ({
  loader: 'babel-loader',
  options: {
    cacheDirectory: true,
    sourceType: 'unambiguous',
    comments: true,
    caller: { platform: 'web', isDev: false, asyncRoutes: true, ...caller },
  },
});

/** Modules of packages that this app never uses, mostly views that it replaces with its own. */
const ROUTER = 'node_modules/expo-router/build';
const LISTS = 'node_modules/react-native-web/dist/vendor/react-native';
const ANIMATED = `${LISTS}/Animated`;
const ZOD = 'node_modules/zod/v4/core';
const UNREACHED = [
  `${ROUTER}/link/ExpoLink.js`,
  `${ROUTER}/link/elements.js`,
  `${ROUTER}/link/zoom/link-apple-zoom.js`,
  `${ROUTER}/link/zoom/link-apple-zoom-target.js`,
  `${ROUTER}/react-navigation/elements/Header/Header.js`,
  `${ROUTER}/react-navigation/elements/Header/HeaderBackButton.js`,
  `${ROUTER}/views/Sitemap.js`,
  `${ROUTER}/views/Toast.js`,
  `${ROUTER}/views/Unmatched.js`,
  `${ANIMATED}/AnimatedMock.js`,
  `${ANIMATED}/animations/DecayAnimation.js`,
  `${ANIMATED}/animations/SpringAnimation.js`,
  `${ANIMATED}/components/AnimatedFlatList.js`,
  `${ANIMATED}/components/AnimatedSectionList.js`,
  `${LISTS}/VirtualizedSectionList/index.js`,
  // Shapes are never pressed: what can be pressed lies around the drawing.
  'node_modules/react-native-svg/lib/module/lib/SvgTouchableMixin.js',
  // Metro's way to load bundles.
  'node_modules/expo/src/async-require/index.ts',
  // Schemas are never turned into JSON Schema.
  `${ZOD}/json-schema-processors.js`,
  `${ZOD}/to-json-schema.js`,
];

export function webConfig(folder) {
  const { exp } = getConfig(resolve('.'), { isPublicConfig: true });
  return {
    mode: 'production',
    entry: { entry: './src/entry.ts' },
    output: {
      path: resolve(folder),
      clean: true,
      publicPath: '/',
      filename: '_expo/[name]-[contenthash].js',
      assetModuleFilename: '_expo/[name]-[contenthash][ext]',
    },
    optimization: {
      splitChunks: {
        cacheGroups: {
          // One file instead of fifty. Every other screen is opened on top of the home, so the file is always needed.
          home: {
            name: 'home',
            chunks: 'async',
            enforce: true,
            test: (module, { chunkGraph }) =>
              chunkGraph.getModuleChunks(module).some(({ name }) => name === 'home'),
          },
        },
      },
    },
    resolve: {
      extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'],
      alias: {
        '@': resolve('src'),
        'react-native$': 'react-native-web',
        'expo-router/_ctx$': resolve('src/routeFiles.js'),
        [realpathSync(`${ROUTER}/head/ExpoHead.js`)]: resolve('scripts/withoutHead.mjs'),
        // Two packages bring a version each.
        '@react-native/normalize-colors$': resolve('node_modules/@react-native/normalize-colors'),
        // Fails the build when an update of a package renames one of these files.
        ...Object.fromEntries(UNREACHED.map((file) => [realpathSync(file), false])),
      },
    },
    module: {
      rules: [
        { test: /\.tsx?$/, include: resolve('src'), ...babel({ supportsReactCompiler: true }) },
        // These packages ship JSX or TypeScript.
        {
          test: /node_modules[\\/](@expo[\\/]|expo|react-native-(?!web[\\/])).*\.[jt]sx?$/,
          ...babel({ isNodeModule: true }),
        },
        {
          include: resolve('src'),
          exclude: renderMemory,
          resolve: { alias: { 'react/compiler-runtime$': renderMemory } },
        },
        {
          include: resolve(ROUTER),
          loader: resolve('scripts/esModules.cjs'),
        },
        // Lists are never animated.
        {
          include: resolve('node_modules/react-native-unistyles/lib/module/components/native/Animated.js'),
          resolve: { alias: { './FlatList$': false, './SectionList$': false } },
        },
        // The package doesn't declare this, and the home only uses a few of its shapes.
        { include: resolve('node_modules/react-native-svg'), sideEffects: false },
        { test: /\.(ttf|woff2|png|webp)$/, type: 'asset/resource' },
        // These libraries run separately from the app. See metroTransformer.js.
        { test: /(mermaid\.min\.js|pdf(\.worker)?\.min\.mjs)$/, type: 'asset/resource' },
      ],
    },
    node: { __filename: 'mock' },
    performance: false,
    plugins: [
      new rspack.DefinePlugin({
        __DEV__: 'false',
        'process.env.APP_MANIFEST': JSON.stringify(JSON.stringify(exp)),
      }),
      new rspack.BannerPlugin({ raw: true, entryOnly: true, banner: 'globalThis.process ??= { env: {} };' }),
      // Makes Chromium compile the file while it arrives. Added after the minifier, which would remove the comment.
      new rspack.BannerPlugin({
        raw: true,
        entryOnly: true,
        test: /\.js$/,
        banner: '//# allFunctionsCalledOnLoad',
        stage: rspack.Compilation.PROCESS_ASSETS_STAGE_OPTIMIZE_SIZE + 1,
      }),
      new rspack.HtmlRspackPlugin({
        minify: false,
        templateContent: readFileSync('public/index.html', 'utf8').replace('%WEB_TITLE%', exp.web.name),
      }),
      new rspack.CopyRspackPlugin({
        patterns: [{ from: 'public', globOptions: { ignore: ['**/index.html'] } }],
      }),
    ],
  };
}
