import { flushSync } from 'react-dom';

/** Renders the state that `update` sets before it returns, for what must stand before the browser's next event. */
export const renderNow: (update: () => void) => void = flushSync;
