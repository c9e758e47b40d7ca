/**
 * Avatar ids that name a vendor. The only vendor with a picture is the platform itself, which stands in for
 * all others.
 */
const PREFIX = 'vendor:';
const VENDOR = 'norvo';

/** The app's own icon. */
const APP_ICON =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAIAAAACACAMAAAD04JH5AAAAD1BMVEVMUnBucou3ucb9/f6nqrnKW8EKAAABhUlEQVR42u2aW27EMAhFDWT/a27VVlWT+sEwwP255x9yAshyHI9BCCGEEEIIIYQcEFUzVemKe3LZD1dP3BO1X7QjbvkeX7xQ/79hb3ThlucFg0ecZDTgu5oSitM0AW+qNAH7j0TiMgUMLmBwAcck1go48lULGFzA4AKKFjjk7BBQtMA2a4+AwQUMLmBwAYMLKFpgkdsKNyQug84KTLP3Ckz2B70Ck/xlAuI0KBOYbNSnTygUGK71oFJgNRdSIqCzRI4alFbAMwfFAucuVAscu1AuIIculAssayBtAvsudAhsJ7FFYPfl2iOwWQ+aBGQ5iU0C6xq0CawM+gQELRDft6YJDLjAgAs4JrFYQNAC8c/4vANHuMCAC+wnsUNANHikl3fgCK7A1qBJYMAFlnPQJRD/w5F34AgXGHCBAReYrYlZBxS+FU00byW8/71330V4CsTvMAR/w4vF4k6p/C9y78JblziiVzFSJuA+BlfIXN99/mc5L9X4NZ5rEEIIIYQQQgghJz4ADhQkmF0KmCIAAAAASUVORK5CYII=';

export function isVendorAvatarId(value: unknown): value is string {
  return typeof value === 'string' && value.startsWith(PREFIX);
}

export function getVendorFromAvatarId(id: unknown): typeof VENDOR | null {
  if (!isVendorAvatarId(id)) return null;
  return id.slice(PREFIX.length).toLowerCase() === VENDOR ? VENDOR : null;
}

export function getVendorIconSource(_vendor: string): { uri: string } {
  return { uri: APP_ICON };
}

export function getVendorAvatarId(_vendor: string): string {
  return PREFIX + VENDOR;
}
