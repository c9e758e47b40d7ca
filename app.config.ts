// Expo reads this file as plain JavaScript, for it can't compile with this TypeScript yet. The typed
// configuration stands in scripts/appConfig.ts.
require('tsx/cjs');

module.exports = require('./scripts/appConfig').default;
