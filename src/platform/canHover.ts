/** Whether the main pointer can hover, as a finger can't. This reveals tablets that claim to be desktops. */
export const canHover = typeof matchMedia === 'function' && matchMedia('(hover: hover)').matches;
