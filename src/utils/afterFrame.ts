/** Runs once the next frame has been drawn. By then a list has caught up with what has grown in it, and measuring costs least. */
export function afterFrame(run: () => void): void {
  requestAnimationFrame(() => setTimeout(run));
}
