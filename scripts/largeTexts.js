/**
 * Large texts and tables that phones need late or never. Written to src/assets/largeTexts, they become files of the
 * app, which `src/platform/largeText.ts` reads when they are first needed. Otherwise they would be a third of the
 * app's bytecode.
 */
const { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } = require('node:fs');
const path = require('node:path');
const { transformSync } = require('@babel/core');
const { require: requireTypeScript } = require('tsx/cjs/api');
const withoutTexts = require('./withoutTexts');

const ROOT = path.join(__dirname, '..');
const FOLDER = path.join(ROOT, 'src/assets/largeTexts');
const TEXTS = path.join(ROOT, 'src/text');
const CHARACTER_MAPS = path.join(ROOT, 'src/components/files/viewer/characterMaps');
const OTHER_ICONS = path.join(ROOT, 'src/components/ui/icons/shapes/other.ts');
const FONT = '@mathjax/mathjax-newcm-font/js/svg';

/** Alphabets of the formula font that are not in its main file. */
const ALPHABETS = 'calligraphic double-struck fraktur math monospace sans-serif script shapes'.split(' ');

/** Written last, so that its time tells whether all others are there and up to date. */
const STAMP = path.join(FOLDER, 'stamp');

function writeLargeTexts() {
  if (isUpToDate()) return;
  mkdirSync(FOLDER, { recursive: true });
  const texts = {
    mammoth: scriptOf('mammoth/mammoth.browser.min.js'),
    mermaid: scriptOf('mermaid/dist/mermaid.min.js'),
    pdf: scriptOf('pdfjs-dist/legacy/build/pdf.min.mjs'),
    pdfWorker: scriptOf('pdfjs-dist/legacy/build/pdf.worker.min.mjs'),
    characterMaps: JSON.stringify(characterMaps()),
    materialIcons: JSON.stringify(require('@mdi/js')),
    otherIcons: JSON.stringify(requireTypeScript(OTHER_ICONS, __filename).otherIcons),
    ...formulaFont(),
  };
  for (const language of readdirSync(TEXTS, { withFileTypes: true })) {
    if (language.isDirectory() && language.name !== 'en') {
      const code = language.name.replace('zh', 'zh-');
      texts[code] = JSON.stringify(languageTexts(path.join(TEXTS, language.name)));
    }
  }
  for (const [name, text] of Object.entries(texts)) writeFileSync(path.join(FOLDER, `${name}.txt`), text);
  writeFileSync(STAMP, '');
}

function isUpToDate() {
  const written = statSync(STAMP, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const texts = readdirSync(TEXTS, { recursive: true }).map((file) => path.join(TEXTS, file));
  const modules = [__filename, require.resolve('./withoutTexts'), path.join(ROOT, 'package-lock.json')];
  const sources = [...texts, TEXTS, CHARACTER_MAPS, OTHER_ICONS, ...modules];
  return sources.every((file) => statSync(file).mtimeMs < written);
}

/** A script with non-ASCII characters would take twice the memory. */
function scriptOf(module) {
  return readFileSync(require.resolve(module), 'utf8').replace(
    /[^\0-\x7f]/g,
    (char) => `\\u${char.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
}

function characterMaps() {
  const files = readdirSync(CHARACTER_MAPS).filter((file) => file.endsWith('.json'));
  return Object.fromEntries(
    files.map((file) => [path.parse(file).name, require(path.join(CHARACTER_MAPS, file)).data]),
  );
}

function formulaFont() {
  const { MathJaxNewcmFont: font } = require(`${FONT}.js`);
  const texts = { formulaFont: JSON.stringify(font.defaultChars) };
  font.dynamicSetup = (_extension, alphabet, characters) => {
    texts[alphabet] = JSON.stringify(characters);
  };
  for (const alphabet of ALPHABETS) require(`${FONT}/dynamic/${alphabet}.js`);
  return texts;
}

function languageTexts(folder) {
  const texts = {};
  for (const file of readdirSync(folder).filter((name) => /(?<!\.test)\.ts$/.test(name))) {
    const filename = path.join(folder, file);
    const { metadata } = transformSync(readFileSync(filename, 'utf8'), {
      filename,
      configFile: false,
      babelrc: false,
      code: false,
      parserOpts: { plugins: ['typescript'] },
      plugins: [withoutTexts],
    });
    // A namespace may have texts in several files.
    for (const [name, entries] of Object.entries(metadata.texts))
      texts[name] = { ...texts[name], ...entries };
  }
  return texts;
}

module.exports = { writeLargeTexts, languageTexts };
