/** The start-up screen, which lies over the app until a start has come to its end. */
const FADE_MS = 300;

export function keepSplash(): void {
  // The page brings its own (public/index.html) and nothing else takes it away.
}

export function hideSplash(): void {
  const screen = document.getElementById('startup');
  if (!screen || screen.classList.contains('leaving')) return;
  screen.classList.add('leaving');
  setTimeout(() => screen.remove(), FADE_MS);
}
