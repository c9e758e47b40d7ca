const path = require('node:path');

/**
 * A Babel plugin that takes the texts out of a language's table, and leaves those that must be computed. A text with
 * blanks becomes a list, in which every second entry names the value to insert.
 */
module.exports = function withoutTexts() {
  return {
    pre(file) {
      file.metadata.texts = {};
    },
    visitor: {
      VariableDeclarator(table, { file, filename }) {
        // Each module has one table, which bears its name.
        if (table.node.id.name !== path.parse(filename).name) return;
        table.traverse({
          Function: (inner) => inner.skip(),
          ObjectProperty(entry) {
            const text = plainText(entry.node.value);
            // What follows a spread table replaces entries of it, and so must stay behind it.
            if (text === null || entry.parent.properties.some(({ type }) => type === 'SpreadElement')) return;
            const steps = [
              entry,
              ...entry.getAncestry().filter((step) => step !== entry && step.isObjectProperty()),
            ];
            const [name, ...groups] = steps.map(({ node: { key } }) => key.name ?? String(key.value));
            let texts = file.metadata.texts;
            for (const group of groups.reverse()) texts = texts[group] ??= {};
            texts[name] = text;
            entry.remove();
          },
        });
      },
    },
  };
};

/** Returns null for what must be computed. */
function plainText(node) {
  if (node.type === 'StringLiteral') return node.value;
  if (node.type === 'TemplateLiteral' && node.expressions.length === 0) return node.quasis[0].value.cooked;
  if (node.type !== 'ArrowFunctionExpression' || node.body.type !== 'TemplateLiteral') return null;
  const { quasis, expressions } = node.body;
  const values = node.params.flatMap(({ properties }) => properties ?? []);
  const names = new Map(values.map(({ key, value }) => [value?.name, key?.name]));
  if (!expressions.length || !expressions.every(({ name }) => names.get(name))) return null;
  return quasis.flatMap(({ value }, at) =>
    at ? [names.get(expressions[at - 1].name), value.cooked] : [value.cooked],
  );
}
