/**
 * The one door to the curve arithmetic, for `import()`. With two, the bundler would move what they share into the
 * bundle that every page loads first.
 */
export { getPublicKeyForBox } from './libsodium';
export { verifyEd25519 } from './signatures';
