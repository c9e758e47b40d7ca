/**
 * The computation of the window's layout in every frame while an edge is dragged, compared with a copy of the same
 * inputs through JSON.
 */
import { layoutInput } from '@/components/ui/layout/layoutInput.fixture';
import { layoutWriter } from '@/components/ui/layout/windowLayoutStore';
import { type Measurement, medianMs } from './measure';

const ROUNDS = 9;
const FRAMES = 10_000;

export const measurements: Measurement[] = [
  {
    name: `window layout, ${FRAMES} frames of an edge drag`,
    wanted: 'far below 16 ms a frame',
    run: async () => {
      const inputs = Array.from({ length: FRAMES }, (_, frame) =>
        layoutInput({ pane: { open: true }, drag: { sidebarWidth: null, paneWidth: 460 + (frame % 500) } }),
      );
      const copy = await medianMs(ROUNDS, () => {
        for (const input of inputs) JSON.parse(JSON.stringify(input));
      });
      const layout = await medianMs(ROUNDS, () => {
        for (const input of inputs) layoutWriter.apply(input);
      });
      return [`${layout.toFixed(1)} ms, ${(layout / copy).toFixed(2)} times a JSON copy`];
    },
  },
];
