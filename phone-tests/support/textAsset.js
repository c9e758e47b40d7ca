/** The bundler makes a text a file of the app. Here its path is imported, for which `packageFiles.ts` has the file. */
module.exports = { process: (_source, file) => ({ code: `module.exports = ${JSON.stringify(file)};` }) };
