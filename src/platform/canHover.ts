/** Whether the main pointer can hover, as a finger can't. It tells tablets that call themselves desktops. */
export const canHover = typeof matchMedia === 'function' && matchMedia('(hover: hover)').matches;
