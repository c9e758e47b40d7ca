/** What the type check can't see of a translation: that its texts insert the same values as the English ones. */
import { beforeAll, describe, expect, test } from 'vitest';
import { en } from './en';
import { languageTables } from './languageTables';
import { findEntry, type TextEntry, type TextTable } from './textTable';

type Value = string | number | boolean | readonly string[] | null;

/** Values that only choose a form, such as a plural, and the ones that are no text. */
const NO_TEXT: Record<string, readonly Value[]> = {
  code: [7],
  enabled: [true, false],
  labels: [['‹labels›']],
  month: [1],
  multiple: [true, false],
  switchable: [true, false],
};

/** What an entry says when every value names itself, such as "‹count› files", and when there is one of each. */
function said(entry: TextEntry): string[] {
  if (typeof entry === 'string') return [entry];
  const rounds: ((name: string) => Value)[] = [
    (name) => NO_TEXT[name]?.[0] ?? `‹${name}›`,
    (name) => NO_TEXT[name]?.at(-1) ?? `‹${name}›`,
    (name) => NO_TEXT[name]?.[0] ?? (/count|seconds|minutes|files/i.test(name) ? 1 : `‹${name}›`),
  ];
  return rounds.map((pick) => entry(new Proxy({}, { get: (_, name) => pick(String(name)) })));
}

const insertedIn = (text: string) => [...new Set(text.match(/‹\w+›/g))].sort().join(' ');
const edgesOf = (text: string) => [text.match(/^\s*/)?.[0], text.match(/\s*$/)?.[0]];
/** Chinese and Japanese put no blank between sentences, and none beside a bracket or colon of full width. */
const withoutLatinBlanks = (text: string) => text.replace(/^ (?=[(A-Z])|(?<=:) $/g, '');

/** Such as "item(s)" and "elemento/i". */
const TWO_IN_ONE = /\p{L}\((?:s|es|e|en|n|ns)\)|[a-z]{3}[aoe]\/[ie]\b/u;

function keysOf(table: TextTable, path = ''): string[] {
  return Object.entries(table).flatMap(([step, entry]) =>
    typeof entry === 'object' ? keysOf(entry, `${path}${step}.`) : `${path}${step}`,
  );
}

const textAt = (table: TextTable, key: string): string[] => {
  const entry = findEntry(table, key);
  if (entry === undefined || typeof entry === 'object') throw new Error(`No text under ${key}`);
  return said(entry);
};

/** Texts that say what to press or where to go, each with the key of the name that they quote. */
const QUOTED: [text: string, name: string][] = [
  ['loadError.timeoutHint', 'loadError.retry'],
  ['loadError.offlineHint', 'loadError.retry'],
  ['loadError.networkHint', 'loadError.retry'],
  ['loadError.authHint', 'loadError.retry'],
  ['loadError.failedHint', 'loadError.retry'],
  ['loadError.failedHint', 'loadError.details'],
  ['connect.restoreQrStep2', 'settings.title'],
  ['connect.restoreQrStep3', 'settingsAccount.linkNewDevice'],
  ['site.rebootRequestedHint', 'site.checkStatus'],
  ['site.resultUnknown', 'site.checkStatus'],
  ['settingsUi.secretsHint', 'settingsUi.showValue'],
  ['settingsUi.emptyVault', 'settingsUi.add'],
  ['thread.archiveProjectConfirmMessage', 'settingsArchivedThreads.title'],
  ['inbox.connectedEmpty', 'inbox.tabAvailable'],
  ['connectorMigration.noSitesHint', 'i18nSettings.sites'],
];

const tables: Record<string, () => Promise<TextTable>> = { en: async () => en, ...languageTables };

describe.each(Object.entries(tables))('%s', (code, load) => {
  let table: TextTable;
  beforeAll(async () => {
    table = await load();
  });

  const blanksOf = (text: string) => String(edgesOf(/^(zh|ja)/.test(code) ? withoutLatinBlanks(text) : text));

  test('inserts the values that English inserts, and keeps the blanks around a part of a sentence', () => {
    const differences = keysOf(en).flatMap((key) => {
      const [english, translated] = [textAt(en, key), textAt(table, key)];
      const isSame = english.every((text, round) => {
        const other = translated[round] ?? '';
        return insertedIn(text) === insertedIn(other) && blanksOf(text) === blanksOf(other);
      });
      return isSame ? [] : [{ key, english, translated }];
    });
    expect(differences).toEqual([]);
  });

  test('has a form for one and a form for several', () => {
    const undecided = keysOf(en).flatMap((key) => textAt(table, key).filter((text) => TWO_IN_ONE.test(text)));
    expect(undecided).toEqual([]);
  });

  test('names buttons and pages as they are labelled', () => {
    // Within a sentence, a name may lose its capital: "ouvrez les détails".
    const firstOf = (key: string) => textAt(table, key)[0]?.toLowerCase() ?? '';
    // A text that stays in English on purpose names the page in English too.
    const isKeptInEnglish = (key: string) => table !== en && findEntry(table, key) === findEntry(en, key);
    const wrong = QUOTED.filter(
      ([text, name]) => !isKeptInEnglish(text) && !firstOf(text).includes(firstOf(name)),
    );
    expect(wrong).toEqual([]);
  });
});
