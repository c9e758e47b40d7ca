import { useEffect, useRef } from 'react';
import { announce } from '@/platform/announce';

/** Has screen readers say a text when it changes. What it is at first, they read with everything around it. */
export function useAnnouncedChange(text: string | undefined): void {
  const known = useRef(text);
  useEffect(() => {
    if (text && text !== known.current) announce(text);
    known.current = text;
  }, [text]);
}
