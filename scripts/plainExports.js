/**
 * A Babel plugin that exports constants as plain values. The bundler would write a function for each, which returns it: six
 * times the bytecode. It is for modules without import cycles, where nobody reads a constant before it is set.
 */
module.exports = function plainExports({ types, template }) {
  const markModule = template.statement(`Object.defineProperty(exports, '__esModule', { value: true });`);
  const exportValue = template.statement('exports.NAME = NAME;');
  const namesOf = (declaration) => Object.keys(types.getBindingIdentifiers(declaration));

  return {
    visitor: {
      Program: {
        // Last, when the other plugins are done with the exports.
        exit({ node: program, scope }) {
          const isConstant = ({ type, declaration }) =>
            type === 'ExportNamedDeclaration' &&
            (types.isVariableDeclaration(declaration) || types.isClassDeclaration(declaration)) &&
            namesOf(declaration).every((name) => scope.getBinding(name)?.constant);

          const constants = new Set(program.body.filter(isConstant));
          if (constants.size === 0) return;
          program.body = program.body.flatMap((node) => {
            if (!constants.has(node)) return node;
            const { declaration } = node;
            return [declaration, ...namesOf(declaration).map((name) => exportValue({ NAME: name }))];
          });
          // The bundler marks a module only if it sees an export.
          const isMarked = program.body.some((node) => types.isExportDeclaration(node));
          if (!isMarked) program.body.unshift(markModule());
        },
      },
    },
  };
};
