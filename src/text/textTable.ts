/** A text table: namespaces of keys whose leaves are texts, or functions that build a text from named values. */
export type TextTable = { readonly [step: string]: TextEntry | TextTable };

// Written as a method, whose parameter is compared both ways, so that each entry may name the fields it needs.
export type TextEntry = string | { build(params?: object): string }['build'];

/** The values that an entry inserts: as they come, since the caller has formatted them. */
export type TextParams<Name extends string> = Readonly<Record<Name, string | number>>;

/** Every dotted path to a text of a table. */
export type KeyOf<Table> = {
  [Step in keyof Table & string]: Table[Step] extends TextEntry ? Step : `${Step}.${KeyOf<Table[Step]>}`;
}[keyof Table & string];

/** The text, text function or type of entry at a dotted path. */
export type EntryAt<Table, Key extends string> = Key extends keyof Table
  ? Table[Key]
  : Key extends `${infer Step}.${infer Rest}`
    ? Step extends keyof Table
      ? EntryAt<Table[Step], Rest>
      : never
    : never;

/**
 * The English texts in another language: each entry again, as a text or as a function of the same values.
 * A missing, unknown or misspelt entry fails the type check.
 */
export type Translation<English> = {
  readonly [Step in keyof English]: English[Step] extends string
    ? string
    : English[Step] extends (params: infer Params) => string
      ? (params: Params) => string
      : Translation<English[Step]>;
};

/** Only a table's own members count: "constructor" is no key. */
export function findEntry(table: TextTable, key: string): TextEntry | TextTable | undefined {
  let found: TextEntry | TextTable | undefined = table;
  for (const step of key.split('.')) {
    if (typeof found !== 'object' || !Object.hasOwn(found, step)) return undefined;
    found = found[step];
  }
  return found;
}
