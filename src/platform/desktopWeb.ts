import { insideDesktopHost } from './desktopHost';

const desktopWeb = detectDesktopWeb();

/** True in a desktop browser and in the desktop host's window; false on phones and tablets, their browsers included. */
export function isDesktopWeb(): boolean {
  return desktopWeb;
}

function detectDesktopWeb(): boolean {
  if (typeof document === 'undefined') return false;
  if (insideDesktopHost()) return true;
  const { userAgent, maxTouchPoints } = navigator;
  // A tablet that asks for desktop pages calls itself a Macintosh, which has no touch screen.
  const disguisedTablet = /macintosh/i.test(userAgent) && maxTouchPoints > 1;
  return !disguisedTablet && !/android|iphone|ipad|ipod|mobile|tablet/i.test(userAgent);
}
