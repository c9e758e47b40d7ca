import { useWindowValue } from '@/hooks/useWindowValue';

const NARROW_WINDOW = 640;

/** Whether the model settings stack content that is otherwise shown side by side. */
export const useIsNarrowWindow = () => useWindowValue((window) => window.width < NARROW_WINDOW);
