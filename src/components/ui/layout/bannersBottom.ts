/** How far the banners reach down from the top of the window, for pages and notices that must leave them free. */
import { create } from 'zustand';

const useBottom = create(() => 0);

/** Returns 0 while there is no banner. */
export function useBannersBottom(): number {
  return useBottom();
}

export function setBannersBottom(bottom: number): void {
  useBottom.setState(bottom, true);
}
