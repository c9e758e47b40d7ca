/** A Babel plugin that turns `import()`, which Jest lacks, into `require`: a phone has only one bundle too. */
module.exports = ({ template }) => ({
  visitor: {
    CallExpression(call) {
      if (call.node.callee.type !== 'Import') return;
      const [name] = call.node.arguments;
      call.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${name}))`);
    },
  },
});
