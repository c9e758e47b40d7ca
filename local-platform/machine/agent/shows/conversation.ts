/** Everything that the app shows around the messages of a conversation. */
import type { Show } from '../show';

/**
 * The spoken words go to `callUser`; the explanation follows as an ordinary message, so the
 * conversation has an answer even when the call is not taken.
 */
export const ring: Show = {
  words: ['call me', 'ring me'],
  about: 'calls you',
  example: 'call me',
  async run(steps) {
    steps.callUser('The runner beans have arrived. Where shall I have them put?');
    await steps.say(
      'I am calling you. This platform has no LiveKit server, so it can only ring. Once you have switched on practice rooms under **Calls** at **/dev/controls**, it also comes up.',
    );
  },
};

export const voiceCall: Show = {
  words: ['phone call', 'voice call'],
  about: 'keeps the record of a voice call, which you can open',
  example: 'show a phone call',
  async run(steps) {
    // The record is made from fixed values and does not depend on an earlier call. It is stored
    // before the thanks that refer to it.
    steps.recordCall({
      duration: '12:05',
      assignments: ['Order three bags of runner beans', 'Ask Ash for the long ladder'],
      decisions: ['The south bed rests this year'],
    });
    await steps.say('Thank you for the call. I have written down what we agreed on.');
  },
};

export const oldVersion: Show = {
  words: ['old version', 'outdated'],
  about: 'pretends to run on a computer whose software is too old',
  example: 'pretend to be outdated',
  async run(steps) {
    // The version is set first, because the sentence after it describes the effect as already
    // there.
    steps.pretendVersion('0.9.12');
    await steps.say('This conversation now says that its computer needs an update.');
  },
};
