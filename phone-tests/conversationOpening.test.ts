/** A long conversation opens on its newest messages. */
import { beforeAll, expect, test } from '@jest/globals';
import { screen, waitFor } from '@testing-library/react-native/pure';
import { find, press, signIn, startApp, until, visit } from './support/phone';

beforeAll(async () => {
  await startApp();
  await signIn();
});

test('the whole first page is rendered before the list has a size', async () => {
  await visit('/session/long-conversation');
  // The list gives each rendered cell its row's id as `cellKey`, so a row without such an element
  // has not been rendered.
  const isRendered = ({ id }: { id: string }) => screen.UNSAFE_queryAllByProps({ cellKey: id }).length > 0;
  // Doesn't use `find`, which reports sizes to the list.
  const rows: { id: string }[] = await waitFor(() => {
    const { data } = screen.getByTestId('chat-list').props;
    // Makes the waiting go on until the page has loaded. With an empty list, the comparison below
    // would be 0 with 0 and prove nothing.
    expect(data.length).toBeGreaterThan(40);
    return data;
  });
  expect(rows.filter(isRendered).length).toBe(rows.length);
});

test('a link to a conversation shows it, whichever tab is open', async () => {
  // Opens another tab first, so that the link has a screen to replace and doesn't merely find the
  // chat already in front.
  await visit('/');
  await press('tab-ideas');
  await find('screen-ideas');
  await visit('/session/empty-conversation');
  await until('the end of the tab', () => screen.queryAllByTestId('screen-ideas').length === 0);
  await find('chat-composer');
});
