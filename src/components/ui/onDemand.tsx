/** Loads the bundles of rarely used views when they first render. Nothing shows until then. */
import { type ComponentType, createContext, type FunctionComponent, use, useEffect, useState } from 'react';
import { isPageOutdated } from '@/platform/pageVersion';
import { errorText } from '@/utils/errorText';
import { firstScreen } from '@/utils/firstScreen';
import { pause } from '@/utils/pause';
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

/** Unlike with `lazy`, a bundle that fails to load doesn't break the screen, and loads later. */
export function onDemand<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  onFailure = sayAfterPress,
): FunctionComponent<Props> {
  const source: ViewSource<Props> = { load };
  return function OnDemand(props: Props) {
    const frame = use(ContentFailureContext);
    const tell = frame?.content === OnDemand ? frame.onFailure : onFailure;
    const Loaded = useViewSource(source, tell, props);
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

/** The pauses before further tries grow from the first to the last of these. */
const FIRST_PAUSE_MS = 1_000;
const LAST_PAUSE_MS = 8_000;

/**
 * For a view that its neighbours wait for, so that all appear at once. Returns undefined while it loads, and
 * null if there is none or it failed to load. It is then tried again until it loads, and at once with new props.
 */
export function useViewSource<Props>(
  source: ViewSource<Props> | undefined,
  onFailure?: (error: unknown) => void,
  props?: Props,
): ComponentType<Props> | null | undefined {
  // The source record changes outside of React.
  'use no memo';
  const [last, setLast] = useState<{ source?: ViewSource<Props>; view?: ComponentType<Props> | null }>({});
  const view = source ? (source.loaded ?? (last.source === source ? last.view : undefined)) : null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: new props may come from a press that waits for the view
  useEffect(() => {
    if (!source || view) return;
    const mounted = new AbortController();
    const { signal } = mounted;
    const loadUntilThere = async () => {
      for (let pauseMs = FIRST_PAUSE_MS; ; pauseMs = Math.min(pauseMs * 2, LAST_PAUSE_MS)) {
        try {
          source.loaded = await source.load();
          return setLast({ source, view: source.loaded });
        } catch (error) {
          frontendLog(`[onDemand] a bundle did not load: ${errorText(error)}`, 'warn');
          if (signal.aborted) return;
          setLast({ source, view: null });
          if (pauseMs === FIRST_PAUSE_MS) onFailure?.(error);
        }
        await pause(pauseMs, signal);
        // The bundles of an outdated page never come back. The user is offered a reload instead.
        if (signal.aborted || (await isPageOutdated())) return;
      }
    };
    void loadUntilThere();
    return () => mounted.abort();
  }, [source, onFailure, props]);
  return view;
}
