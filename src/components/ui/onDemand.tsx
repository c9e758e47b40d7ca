/** For what few ever see: its bundle loads when it is first drawn, and nothing shows until then. */
import { type ComponentType, type FunctionComponent, useEffect, useState } from 'react';
import { loadTexts } from '@/text';
import { errorText } from '@/utils/errorText';
import { firstScreen } from '@/utils/firstScreen';
import { frontendLog } from '@/utils/tauri';

/** A component and where to get it. Each has one such record, which keeps what was loaded. */
export type ViewSource<Props> = {
  load: () => Promise<ComponentType<Props>>;
  loaded?: ComponentType<Props>;
};

/** Unlike `lazy`, a bundle that can't be had takes no screen down with it, and the next drawing asks for it again. */
export function onDemand<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): FunctionComponent<Props> {
  const source: ViewSource<Props> = { load };
  return function OnDemand(props: Props) {
    const Loaded = useViewSource(source);
    return Loaded && <Loaded {...props} />;
  };
}

/**
 * For what may have something to say soon, but belongs to no screen: it loads once the first screen stands, with the texts
 * that the home does without.
 */
export function afterFirstScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): FunctionComponent<Props> {
  return onDemand(async () => {
    await firstScreen();
    const [view] = await Promise.all([load(), loadTexts('pages').catch(() => {})]);
    return view;
  });
}

/**
 * For a view that its neighbours wait for, so that they appear in one piece. Undefined while it loads, null when there
 * is none or it can't be had.
 */
export function useViewSource<Props>(
  source: ViewSource<Props> | undefined,
): ComponentType<Props> | null | undefined {
  // The record changes outside of React.
  'use no memo';
  const [last, setLast] = useState<{ source?: ViewSource<Props>; view?: ComponentType<Props> | null }>({});
  const view = source ? (source.loaded ?? (last.source === source ? last.view : undefined)) : null;
  useEffect(() => {
    if (!source || view) return;
    source.load().then(
      (component) => {
        source.loaded = component;
        setLast({ source, view: component });
      },
      (error) => {
        frontendLog(`[onDemand] a bundle did not load: ${errorText(error)}`, 'warn');
        setLast((held) => (held.source === source && held.view === null ? held : { source, view: null }));
      },
    );
  });
  return view;
}
