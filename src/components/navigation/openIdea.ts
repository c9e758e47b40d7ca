import { create } from 'zustand';

/** The idea whose details are open. They are part of what the browser's Back returns to. */
export const useOpenIdea = create<{ id: string | null }>()(() => ({ id: null }));
