/** Loads the bundles of rarely used views when they first render. Nothing shows until then. */
import { type ComponentType, createContext, type FunctionComponent, use, useEffect, useState } from 'react';
import { errorText } from '@/utils/errorText';
import { firstScreen } from '@/utils/firstScreen';
import { frontendLog } from '@/utils/tauri';
import { showUnsaidFailure } from './unsaidFailure';

/** A component's loader. Each component has one such record, which also keeps what has loaded. */
export type ViewSource<Props> = {
  load: () => Promise<ComponentType<Props>>;
  loaded?: ComponentType<Props>;
};

/** For a dialog, which would stay empty if its `content` doesn't load. */
export const ContentFailureContext = createContext<{
  content: unknown;
  onFailure: (error: unknown) => void;
} | null>(null);

/** Unlike with `lazy`, a bundle that fails to load doesn't break the screen, and the next render tries again. */
export function onDemand<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  onFailure = sayAfterPress,
): FunctionComponent<Props> {
  const source: ViewSource<Props> = { load };
  return function OnDemand(props: Props) {
    const frame = use(ContentFailureContext);
    const Loaded = useViewSource(source, frame?.content === OnDemand ? frame.onFailure : onFailure);
    return Loaded && <Loaded {...props} />;
  };
}

/** Who has pressed something waits for its view. */
function sayAfterPress(error: unknown): void {
  if (globalThis.navigator?.userActivation?.isActive) void showUnsaidFailure(error);
}

/** For views that may soon have something to show but belong to no screen. They load after the first screen. */
export function afterFirstScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): FunctionComponent<Props> {
  const loadLater = async () => {
    await firstScreen();
    return load();
  };
  // No press has asked for them, and some render again at every key.
  return onDemand(loadLater, () => {});
}

/**
 * For a view that its neighbours wait for, so that all appear at once. Returns undefined while it loads, and
 * null if there is none or it failed to load.
 */
export function useViewSource<Props>(
  source: ViewSource<Props> | undefined,
  onFailure?: (error: unknown) => void,
): ComponentType<Props> | null | undefined {
  // The source record changes outside of React.
  'use no memo';
  const [last, setLast] = useState<{ source?: ViewSource<Props>; view?: ComponentType<Props> | null }>({});
  const view = source ? (source.loaded ?? (last.source === source ? last.view : undefined)) : null;
  useEffect(() => {
    if (!source || view) return;
    let isAwaited = true;
    source.load().then(
      (component) => {
        source.loaded = component;
        setLast({ source, view: component });
      },
      (error) => {
        frontendLog(`[onDemand] a bundle did not load: ${errorText(error)}`, 'warn');
        setLast((current) =>
          current.source === source && current.view === null ? current : { source, view: null },
        );
        if (isAwaited) onFailure?.(error);
      },
    );
    // Nothing else may render the view again, and a page would stay empty.
    const tryAgain = () => setLast((current) => ({ ...current }));
    globalThis.addEventListener?.('online', tryAgain);
    return () => {
      isAwaited = false;
      globalThis.removeEventListener?.('online', tryAgain);
    };
  });
  return view;
}
