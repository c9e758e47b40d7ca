/** Typesets each formula once, and one at a time, so that a page full of them stays responsive. */
import { useEffect, useState } from 'react';
import { AsyncLock } from '@/utils/AsyncLock';
import { errorText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { lazyModule } from '@/utils/lazyModule';
import { RecentMap } from '@/utils/RecentMap';
import { frontendLog } from '@/utils/tauri';
import type { Formula } from './typesetTex';

const typesetter = lazyModule('the typesetter', async () => {
  // The font is loaded first: evaluating both together would take too long for one task.
  await import('@mathjax/mathjax-newcm-font/js/svg.js');
  return import('./typesetTex');
});
/** The typeset formulas; null for those that can't be typeset. */
const known = new RecentMap<string, Formula | null>(200);
const running = new InflightDedupe<Formula | null>();
const queue = new AsyncLock();

/** Undefined until the formula is typeset, null if it can't be. */
export function useFormula(tex: string, display: boolean): Formula | null | undefined {
  const key = `${display ? 'display' : 'inline'} ${tex}`;
  const [last, setLast] = useState(() => ({ key, formula: known.get(key) }));
  const formula = last.key === key ? last.formula : known.peek(key);
  const isMissing = formula === undefined;
  useEffect(() => {
    if (!isMissing) return;
    let isShown = true;
    running
      .run(key, () => queue.inLock(() => setFormula(key, tex, display)))
      .then(
        (set) => isShown && setLast({ key, formula: set }),
        (error) => frontendLog(`[formulas] no typesetter: ${errorText(error)}`, 'warn'),
      );
    return () => {
      isShown = false;
    };
  }, [isMissing, key, tex, display]);
  return formula;
}

async function setFormula(key: string, tex: string, display: boolean): Promise<Formula | null> {
  const { typesetTex } = await typesetter.load();
  // Each formula gets a task of its own, so that the page can render and handle input in between.
  await new Promise((resolve) => setTimeout(resolve, 0));
  const formula = await typesetTex(tex, display).catch(() => null);
  known.set(key, formula);
  return formula;
}
