/*
 * Writes a page and a manifest with three entries into the values of the user's account, or clears
 * both. The page and the manifest are encoded alike and handed over in a single call to
 * `writeAccountValues`, whose result tells whether the account could be reached. Two of the
 * entries open the page and one opens a website.
 */
import type { Show } from '../show';

const PREFIX = 'uiplug/v1/garden/';

/** The page asks the app where it was opened, and opens a conversation. */
const MOON_PAGE = `<meta name="viewport" content="width=device-width, initial-scale=1">
<style>
  html { background: #111827; color: #f9fafb; font: 16px/1.5 system-ui, sans-serif; }
  body { margin: 0; min-height: 100vh; display: grid; place-content: center; justify-items: center; gap: 16px; }
  #moon { font-size: 96px; line-height: 1; }
  p { margin: 0 16px; text-align: center; opacity: .8; }
  button { padding: 8px 20px; border: 0; border-radius: 20px; font: inherit; cursor: pointer; }
</style>
<div id="moon"></div>
<p></p>
<button>Open the conversation</button>
<script>
  const MONTH_DAYS = 29.530588;
  const age = ((Date.now() - Date.UTC(2000, 0, 6, 18, 14)) / 86_400_000) % MONTH_DAYS;
  document.querySelector('#moon').textContent = [...'🌑🌒🌓🌔🌕🌖🌗🌘'][Math.round((age / MONTH_DAYS) * 8) % 8];
  norvo.call('platform.entry.context').then(({ slot }) => {
    document.querySelector('p').textContent = 'Day ' + Math.floor(age) + ' of the moon, opened from ' + slot;
  });
  document.querySelector('button').onclick = () => norvo.call('platform.session.open', { session_id: SESSION });
</script>`;

/**
 * Turns a value into JSON and its UTF-8 bytes into base64, so signs such as the moons of the page
 * survive the way.
 */
const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64');

export const ownEntries: Show = {
  words: ['entries'],
  about: 'adds a page and a website of your own to the app, or with “remove” takes them away',
  example: 'add my own entries',
  async run(steps, { words }) {
    const removes = /\bremove\b/i.test(words);
    // The id `moon` of the page appears in three places that must agree: in `pages`, in the
    // targets of the entries and at the end of the key under which the page is stored. The entry
    // “Beds” names a slot that the app does not have, and so it shows up in the list alone.
    const manifest = {
      schemaVersion: 1,
      slug: 'garden',
      rev: 0,
      updatedAt: new Date().toISOString(),
      title: 'Garden',
      pages: [{ id: 'moon', title: 'Moon' }],
      entries: [
        {
          id: 'moon',
          title: 'Moon',
          slot: 'composer-above',
          icon: 'moon-outline',
          target: { kind: 'page', page: 'moon' },
        },
        {
          id: 'weather',
          title: 'Weather',
          slot: 'nav-item',
          icon: 'cloud-outline',
          target: { kind: 'url', url: 'https://weather.norvo.example/garden' },
        },
        {
          id: 'beds',
          title: 'Beds',
          slot: 'garden-gate',
          target: { kind: 'page', page: 'moon' },
        },
      ],
    };
    // `SESSION` stands once in the page, as a bare word in the script. `JSON.stringify` puts the
    // id there with its quotation marks, which makes it a valid string; without them the script
    // would look for a variable.
    const html = MOON_PAGE.replace('SESSION', JSON.stringify(steps.sessionId));
    // A null takes the place of the encoded value when removing, under the same two keys, so
    // nothing is left of the page or the manifest.
    const isWritten = steps.writeAccountValues({
      [`${PREFIX}page/moon`]: removes ? null : encode({ html }),
      [`${PREFIX}manifest`]: removes ? null : encode(manifest),
    });
    // When the account could not be written, the run ends here, before it claims that entries were
    // added or removed.
    if (!isWritten) return steps.say('I cannot reach your account from here. Ask on your main computer.');
    await steps.say(
      removes
        ? 'They are gone.'
        : 'Open one of the threads: “Moon” now stands above its message field. “Weather” stands in the settings of a wide window, in the sidebar. “Skills” lists them all, also the one that the app has no place for.',
    );
  },
};
