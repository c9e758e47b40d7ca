/** For what few ever see: its bundle loads when it is first drawn, and nothing shows until then. */
import { type ComponentType, useEffect, useState } from 'react';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

/** Unlike `lazy`, a bundle that can't be had takes no screen down with it, and the next drawing asks for it again. */
export function onDemand<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  'use no memo';
  let loaded: ComponentType<Props> | null = null;

  return function OnDemand(props: Props) {
    'use no memo';
    const [Loaded, setLoaded] = useState(() => loaded);
    useEffect(() => {
      if (Loaded) return;
      load().then(
        (component) => {
          loaded = component;
          setLoaded(() => component);
        },
        (error) => frontendLog(`[onDemand] a bundle did not load: ${errorText(error)}`, 'warn'),
      );
    });
    return Loaded && <Loaded {...props} />;
  };
}
