/** Two taps in one place. In browsers, clicks are counted at the document, which phones lack. */
import { expect, jest, test } from '@jest/globals';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createElement, useState } from 'react';
import '@/theme/themeBootstrap';
import { InlineUiBlock } from '@/components/generativeUi/inline/InlineUiBlock';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { afterFrame } from '@/utils/afterFrame';

const onSend = jest.fn();
const actions = { author: 'agent' as const, onSend, onOpenUrl: () => {} };
const tap = (label: string) => {
  const button = screen.getByRole('button', { name: label });
  // Each tap reports the same point, so two in a row count as taps in one place, even if they meet
  // different buttons.
  fireEvent.press(button, { currentTarget: button, nativeEvent: { pageX: 0, pageY: 0 } });
};
/** Longer than the two taps of a double tap are apart. */
const rest = async () => {
  // Lets a frame pass, then stops the clock 500 ms further on. Taps between two rests thus happen
  // at the same instant, and a second rest starts from the stopped time and adds another 500 ms.
  await act(() => new Promise<void>(afterFrame));
  const now = performance.now();
  jest.spyOn(performance, 'now').mockReturnValue(now + 500);
};

test('the second tap on a drawn button counts something up, but neither sends again nor presses what has appeared there', async () => {
  // `Order` appears in the step in which `Next` disappears, so a hasty second tap on `Next` would
  // land on it.
  const wizard = {
    state: { beds: 0, step: 1 },
    body: [
      { type: 'button', label: 'Add', set: { beds: 'beds + 1' } },
      { type: 'button', label: 'Next', set: { step: 2 }, if: 'step == 1' },
      { type: 'button', label: 'Order', message: 'Order {beds}', if: 'step == 2' },
    ],
  };
  render(createElement(InlineUiBlock, { source: JSON.stringify(wizard), incomplete: false, actions }));
  // The test renderer lays nothing out, so the block has to be told its width.
  fireEvent(screen.getByTestId('inline-ui'), 'layout', { nativeEvent: { layout: { width: 300 } } });
  // Both taps count: `beds` goes from 0 to 1 to 2, which is the number in the order at the end.
  tap('Add');
  tap('Add');
  await rest();
  tap('Next');
  // The button is already there and is found, but this tap comes at the same instant as the one on
  // `Next` and must do nothing.
  tap('Order');
  expect(onSend).not.toHaveBeenCalled();
  await rest();
  tap('Order');
  tap('Order');
  // After the rest, the first tap sends and the second is ignored, which leaves a single message.
  expect(onSend.mock.calls).toEqual([['Order 2']]);
});

test('quick taps in one place remove row after row of a list that moves up', () => {
  const List = () => {
    const [rows, setRows] = useState(['first', 'second', 'third']);
    // With the row as its key, the next row stays a component of its own when it moves up, and the
    // second tap is the first that it gets.
    return rows.map((row) =>
      createElement(PlainPressable, {
        key: row,
        accessibilityLabel: row,
        onPress: () => setRows(rows.filter((other) => other !== row)),
      }),
    );
  };
  render(createElement(List));
  tap('first');
  tap('second');
  // `first` and `second` are gone, and `third` is left.
  expect(screen.getAllByRole('button')).toHaveLength(1);
});
