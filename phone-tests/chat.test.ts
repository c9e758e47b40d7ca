/** A user signs in on a phone and talks with the agent. */
import { beforeAll, expect, jest, test } from '@jest/globals';
import { fireEvent, screen } from '@testing-library/react-native/pure';
import { Alert, PermissionsAndroid, Platform } from 'react-native';
import { outside } from './support/outside';
import {
  answerAlert,
  find,
  longPress,
  press,
  see,
  send,
  signIn,
  startApp,
  until,
  visit,
} from './support/phone';

// The app starts once for the whole file. The tests continue from one another in this order, from
// the sign-in to the sign-out, so one that is moved or run alone may lack its starting point.
beforeAll(startApp);

test('a user signs in and sees the welcome message', async () => {
  await signIn();
  await see('only a small stand-in');
});

test.each([
  ['essay 600', 'That is the end of the essay.'],
  ['markdown fast', 'That was the end of the page.'],
  ['album', 'from morning to evening'],
  ['workbench fast', 'Beds next year'],
  ['panel fast', 'Your garden, 6 beds'],
])('"%s" is answered', async (message, answer) => {
  await send(message);
  await see(answer);
});

test('a command runs once it is allowed', async () => {
  await send('run echo hello');
  await press('permission-allow');
  await see('Done. The output is above.');
});

test('formulas are typeset, and diagrams are drawn in a web view', async () => {
  await send('a formula');
  await find('markdown-math-block');
  // The same reply also holds a formula that can't be typeset. It must show as an error without
  // taking the good one with it.
  await find('markdown-math-error');
  await send('a diagram');
  await find('markdown-diagram-page');
});

test('a page of the agent sends a message only after the user has confirmed it', async () => {
  await send('a game, fast');
  const page = await find('html-widget-page');
  // The page's HTML carries a key and a nonce, which the test reads out to speak as the page
  // would. The nonce stands in a string within a string, hence the backslash before its quotation
  // mark.
  const [key = '', nonce] = [/const key = "(.+?)"/, /__norvoWidget: \\"(\w+)/].map(
    (mark) => mark.exec(page.props.source.html)?.[1],
  );
  const post = (text: string) => fireEvent(page, 'message', { nativeEvent: { data: key + text } });
  // `post` puts the key in front as well, so this message has it twice, whereas the request to
  // send has it once, before its JSON.
  post(`${key}press`);
  post(JSON.stringify({ __norvoWidget: nonce, type: 'send', text: 'The beans are up' }));
  await find('sandbox-send');
  // The button ignores presses until it has stood still for a moment.
  await until('the words to be sent', () => {
    // Presses again at each attempt and ends when the button has gone, which is the sign that a
    // press was accepted.
    const button = screen.queryByTestId('sandbox-send');
    if (button) fireEvent.press(button);
    return !button;
  });
  await see('The beans are up');
});

test('the return key accepts a suggestion, and the line break that the phone inserts is removed', async () => {
  // Reports the whole text with the cursor at its end, as a phone's text field does after a key.
  const type = async (text: string) =>
    fireEvent(await find('chat-composer'), 'change', {
      nativeEvent: { text, selection: { start: text.length, end: text.length } },
    });
  fireEvent(await find('chat-composer'), 'focus');
  await type('look at @READ');
  await find('composer-suggestions');
  // Prevents nothing: the line break arrives in the next change all the same, after the suggestion
  // has been accepted.
  const preventDefault = () => {};
  fireEvent(await find('chat-composer'), 'keyPress', { nativeEvent: { key: 'Enter' }, preventDefault });
  await type('look at @READ\n');
  expect((await find('chat-composer')).props.value).toBe('look at @README.md ');
  // The following tests use the same composer, so the text mustn't stay in it.
  await type('');
});

test('a photo from the library goes along with a message', async () => {
  await press('composer-plus-button');
  await press('composer-plus-menu-item-image');
  // The message can't be sent during the upload.
  await until('a message that can be sent', () =>
    screen.queryAllByRole('button', { name: 'Send', disabled: false }).at(-1),
  );
  await send('My garden');
  await see('an image to look at (image/jpeg');
});

test('a picture opens in the preview', async () => {
  await press('chat-image');
  await press('image-preview-close');
});

test('a long press on a reply opens its menu', async () => {
  await longPress('agent-bubble');
  await find('selection-menu');
});

test('dictated text appears in the composer', async () => {
  // Grants the microphone in advance, since nobody could answer the system's question here.
  jest.spyOn(PermissionsAndroid, 'request').mockResolvedValue('granted');
  await press('wobba-voice-button');
  const reads = (words: string) =>
    until(`"${words}"`, () => screen.queryByTestId('chat-composer')?.props.value.includes(words));
  // These words must appear while the dictation is still running. The second press ends it, and
  // only then is the closing text awaited.
  await reads('2 s');
  await press('wobba-voice-button');
  await reads('s in all');
});

test('a call gets as far as the rooms, of which this platform has none', async () => {
  // Without a match, `at(-1)` gives undefined and the waiting goes on. With several, the last one
  // is taken.
  fireEvent.press(await until('the button for calls', () => screen.queryAllByLabelText('Voice call').at(-1)));
  // The second argument of an alert is its message. Before the first alert there is no call, and
  // the result is undefined.
  const alertText = () => jest.mocked(Alert.alert).mock.lastCall?.[1];
  await until('the reason', () => alertText()?.includes('This local platform has no LiveKit server'));
});

test('an agent calls, and is declined', async () => {
  await send('call me');
  await find('incoming-call-reason');
  await press('incoming-call-decline');
  await until('the end of the ringing', () => screen.queryAllByTestId('incoming-call-screen').length === 0);
});

// After this test, the agent's open question blocks further messages.
test('a message sent over a dropped socket is answered', async () => {
  // The fault is set up before the message is sent, so that the message itself meets the dropped
  // connection.
  await outside.platform.faults.cause({ drop: 'network' });
  await send('decide');
  await see('Which plant gets the sunny bed?');
});

test('the drawer opens', async () => {
  // The bar isn't rendered while the drawer is closed, so finding it afterwards proves that the
  // press opened it.
  expect(screen.queryByTestId('account-bar')).toBeNull();
  await press('open-drawer');
  await find('account-bar');
});

test('credit is bought where the store sells it', async () => {
  await visit('/settings/topup');
  // Elsewhere than on iOS, the test ends with the notice that nothing can be bought.
  if (Platform.OS !== 'ios') return see('In-app top-up is unavailable in this version');
  await see('CN¥ 1');
  await press('topup-tier-100');
  // The balance includes the purchase: 212.50 before it and 100.00 from it make 312.50.
  await see('¥100.00 credited. Current balance: ¥312.50.');
});

// Stands last because it leaves the app at the login form, where the other tests could not go on.
test('the user signs out', async () => {
  await visit('/settings/account');
  await press('settings-account-logout');
  await answerAlert('Logout');
  await find('login-email-input');
});
