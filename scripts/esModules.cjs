/**
 * The router is published as CommonJS, of which Rspack keeps every module and every export. This turns what TypeScript
 * has written back into the ES modules that it came from, so that the build contains only what the app uses.
 */
const REQUIRED = String.raw`(?:__import\w+\()?require\("([^"]+)"\)\)?`;
const IMPORT = new RegExp(`^(?:const|var) (\\w+) = ${REQUIRED};$`, 'gm');
const EXPORTED_IMPORT = new RegExp(`^exports\\.(\\w+) = ${REQUIRED};$`, 'gm');
const EXPORTED_MEMBER = /^Object\.defineProperty\(exports, "(\w+)", .* return (\w+)\.(\w+); \} \}\);$/gm;

module.exports = (source) => {
  const paths = Object.fromEntries(Array.from(source.matchAll(IMPORT), ([, name, path]) => [name, path]));
  const exported = new Set();
  const code = source
    .replace(/^var __\w+ = \(this && [\s\S]*?^\}.*;$/gm, '')
    .replace(/^Object\.defineProperty\(exports, "__esModule".*$/m, '')
    .replace(/^(exports\.\w+ = )+void 0;$/gm, '')
    .replace(IMPORT, 'import * as $1 from "$2";')
    .replace(/^require\(("[^"]+")\);$/gm, 'import $1;')
    .replace(/^__exportStar\(require\(("[^"]+")\), exports\);$/gm, 'export * from $1;')
    .replace(EXPORTED_IMPORT, 'export * as $1 from "$2";')
    .replace(
      EXPORTED_MEMBER,
      (_, name, from, member) => `export { ${member} as ${name} } from "${paths[from]}";`,
    )
    // A function can be used before its module has run, which an import cycle needs.
    .replace(/^exports\.(\w+) = (\w+);$/gm, (whole, name, local) =>
      new RegExp(`^(async )?function\\*? ${local}\\b`, 'm').test(source)
        ? `export { ${local} as ${name} };`
        : whole,
    )
    .replace(/^exports\.(\w+) = /gm, 'var exports_$1 = ')
    .replace(/\bexports[._](\w+)/g, (_, name) => {
      exported.add(name);
      return `exports_${name}`;
    });
  const names = [...exported];
  return names.length === 0
    ? code
    : `${code}
var ${names.map((name) => `exports_${name}`).join(', ')};
export { ${names.map((name) => `exports_${name} as ${name}`).join(', ')} };`;
};
