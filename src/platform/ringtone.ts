/** Plays the ringtone in a loop, until the returned function is called. */
export function playRingtone(): () => void {
  const player = new Audio('/ringtone-loop.wav');
  player.loop = true;
  // A browser may keep a page silent until the user has touched it.
  player.play().catch(() => {});
  return () => {
    player.pause();
    // Releases the file.
    player.removeAttribute('src');
  };
}
