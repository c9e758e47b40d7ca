/** Functions that packages call on phones, and that have nothing to do there. phoneModules.js lists their modules. */
const idle = () => {};

module.exports = { createFROST: idle, createOPRF: idle, setupURLPolyfill: idle, shim: idle };
