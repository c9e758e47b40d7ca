/**
 * The remote screen is dark in every theme, because the picture of another computer would otherwise be hard to
 * distinguish from the app.
 */
export const REMOTE_COLORS = {
  behindPicture: '#000000',
  toolbar: '#141416',
  line: '#2c2c30',
  button: '#2a2a2e',
  buttonHover: '#38383d',
  danger: '#b3261e',
  dangerHover: '#c9362d',
  title: '#ffffff',
  status: '#a1a1aa',
  dim: 'rgba(0, 0, 0, 0.7)',
  pointerRing: '#ffffff',
  pointer: 'rgba(59, 130, 246, 0.6)',
};
