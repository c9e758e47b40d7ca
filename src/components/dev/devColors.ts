/** Colours for states and actions on the developer screens. They are the same in every theme. */
export const devColors = {
  blue: '#007AFF',
  green: '#34C759',
  orange: '#FF9500',
  red: '#FF3B30',
  coral: '#FF6B6B',
  grey: '#8E8E93',
} as const;
