/**
 * Lists all that is wrong with a definition of the user's own entries. Nothing calls it yet, since the app only
 * switches and deletes them.
 */
import { asJsonObject, asText, isJsonObject } from '@/utils/json';
import { isAllowedHttpsUrl } from './publicAddress';
import { isSlotId, isSlug, isWellFormedSlotName, UI_SLOT_SCHEMA_VERSION } from './slotFormat';

/**
 * One thing that is wrong. The code gives the sort of problem, so one code can stand for many
 * messages.
 */
export type ValidationIssue = {
  code:
    | 'UI_SLOT_SCHEMA'
    | 'UI_SLOT_LIMIT'
    | 'UI_SLOT_PAGE_MISSING'
    | 'UI_SLOT_URL_NOT_ALLOWED'
    | 'UI_SLOT_SCOPE_NOT_ALLOWED';
  /** The place in the definition, such as `manifest.entries[0].slot`. */
  path: string;
  /**
   * In English whatever the app's language, and it may quote names or values from the definition.
   */
  message: string;
};

/**
 * The limits themselves are allowed: 8 pages pass and 9 don't. The page size counts UTF-8 bytes of
 * the HTML, not characters.
 */
export const LIMITS = { maxPages: 8, maxPageBytes: 524_288, maxEntries: 40, maxUrlTargets: 20 } as const;

/**
 * Any other field at the top of the manifest is reported by name. Being listed here doesn't mean
 * that the value is checked: title and updatedAt may hold anything.
 */
const MANIFEST_FIELDS = new Set(['schemaVersion', 'slug', 'rev', 'updatedAt', 'title', 'entries', 'pages']);
/** Belongs to the plugin that keeps the agents' memory. */
const RESERVED_SLOT = 'chat-header-memory';

/**
 * Adds an issue and returns, so a check that must not go on has to leave by itself.
 */
type Report = (code: ValidationIssue['code'], path: string, message: string) => void;

/** Empty for a valid definition: a manifest, and the HTML of its pages by their ids. */
export function validateDefinition(definition: unknown): ValidationIssue[] {
  const issues: ValidationIssue[] = [];
  const report: Report = (code, path, message) => issues.push({ code, path, message });
  // Anything but an object is treated as an empty definition, and so ends in the same issue as a
  // missing manifest.
  const { manifest, pages: bodies } = isJsonObject(definition) ? definition : {};
  if (!isJsonObject(manifest)) {
    report('UI_SLOT_SCHEMA', '', 'definition.manifest missing');
    return issues;
  }
  checkHead(manifest, report);
  const { pages, entries } = manifest;
  // Reported once, even if both are wrong. The one that isn't an array counts as empty below, so
  // the other is still checked; without a list of pages, each entry that opens a page is reported
  // as well.
  if (!Array.isArray(pages) || !Array.isArray(entries)) {
    report('UI_SLOT_SCHEMA', 'manifest', 'pages/entries must be arrays');
  }
  const pageList: unknown[] = Array.isArray(pages) ? pages : [];
  const entryList: unknown[] = Array.isArray(entries) ? entries : [];
  if (pageList.length > LIMITS.maxPages) {
    report('UI_SLOT_LIMIT', 'manifest.pages', `at most ${LIMITS.maxPages} pages`);
  }
  if (entryList.length > LIMITS.maxEntries) {
    report('UI_SLOT_LIMIT', 'manifest.entries', `at most ${LIMITS.maxEntries} entries`);
  }
  // Pages come first because the targets of entries are looked up among their ids.
  const pageIds = checkPages(pageList, asJsonObject(bodies), report);
  checkEntries(entryList, pageIds, report);
  return issues;
}

/**
 * Checks the manifest's own fields, apart from its two lists. Each check stands alone, so one bad
 * field doesn't hide another.
 */
function checkHead(manifest: Record<string, unknown>, report: Report): void {
  for (const field of Object.keys(manifest)) {
    if (MANIFEST_FIELDS.has(field)) continue;
    const message = `field not allowed in a user definition: ${field}`;
    report('UI_SLOT_SCOPE_NOT_ALLOWED', `manifest.${field}`, message);
  }
  const { schemaVersion, slug, rev } = manifest;
  if (schemaVersion !== UI_SLOT_SCHEMA_VERSION) {
    report('UI_SLOT_SCHEMA', 'manifest.schemaVersion', 'unsupported schemaVersion');
  }
  if (!isSlug(slug)) report('UI_SLOT_SCHEMA', 'manifest.slug', 'slug must match [a-z0-9-]{1,32}');
  // isInteger also turns down NaN, Infinity and fractions such as 0.5. Zero is valid.
  if (typeof rev !== 'number' || !Number.isInteger(rev) || rev < 0) {
    report('UI_SLOT_SCHEMA', 'manifest.rev', 'rev must be a non-negative integer');
  }
}

/** Returns the ids that entries may open. */
function checkPages(
  pages: readonly unknown[],
  bodies: Record<string, unknown>,
  report: Report,
): ReadonlySet<unknown> {
  // Holds unknown values because a target's page is looked up as it was written. Whatever isn't a
  // declared id is just not found.
  const ids = new Set<unknown>();
  for (const [index, page] of pages.entries()) {
    if (!isJsonObject(page) || !isSlotId(page.id) || typeof page.title !== 'string') {
      report('UI_SLOT_SCHEMA', `manifest.pages[${index}]`, 'page needs id + title');
      // A page without a usable id can't be opened, so its id stays out of the set and an entry
      // that names it is reported too.
      continue;
    }
    const { id } = page;
    // Added before the body is checked, so a page without HTML is reported once, here, and not
    // again for each entry that opens it.
    ids.add(id);
    // Only the object's own keys count. A page called "constructor" would otherwise find what
    // every object inherits.
    const body = Object.hasOwn(bodies, id) ? bodies[id] : undefined;
    // An empty string is a valid body; only a missing one or one that isn't text is reported.
    if (!isJsonObject(body) || typeof body.html !== 'string') {
      report('UI_SLOT_PAGE_MISSING', `pages.${id}`, `html body missing for page ${id}`);
    } else if (new TextEncoder().encode(body.html).length > LIMITS.maxPageBytes) {
      // Encoding gives the real size: a letter such as "é" has length 1 but takes two bytes.
      report('UI_SLOT_LIMIT', `pages.${id}`, `page larger than ${LIMITS.maxPageBytes} bytes`);
    }
  }
  return ids;
}

/**
 * Checks each entry by itself, then the two rules that span the list: ids must be unique, and URL
 * targets are limited in number.
 */
function checkEntries(entries: readonly unknown[], pageIds: ReadonlySet<unknown>, report: Report): void {
  const ids = new Set<string>();
  let urlTargets = 0;
  for (const [index, entry] of entries.entries()) {
    const path = `manifest.entries[${index}]`;
    if (!isJsonObject(entry) || !isSlotId(entry.id) || typeof entry.title !== 'string' || !entry.title) {
      report('UI_SLOT_SCHEMA', path, 'entry needs id + title');
      // Nothing else of such an entry is looked at: its slot and target give no issues, and its
      // URL isn't counted.
      continue;
    }
    const { id, slot, target } = entry;
    // The first entry with an id passes and each later one is reported, at its own index. Its slot
    // and target are checked all the same.
    if (ids.has(id)) report('UI_SLOT_SCHEMA', path, `duplicate entry id ${id}`);
    ids.add(id);
    // Tests the form of the name only. A slot that this app doesn't have is valid, though nothing
    // is shown there.
    if (!isWellFormedSlotName(slot)) {
      report('UI_SLOT_SCHEMA', `${path}.slot`, 'slot must match [a-z0-9][a-z0-9-]{0,47}');
    } else if (slot === RESERVED_SLOT) {
      report('UI_SLOT_SCOPE_NOT_ALLOWED', `${path}.slot`, `slot is reserved: ${RESERVED_SLOT}`);
    }
    checkTarget(target, `${path}.target`, pageIds, report);
    // Counts by kind alone, so a URL that was refused just above still takes up one of the 20.
    if (isJsonObject(target) && target.kind === 'url') urlTargets += 1;
  }
  // Reported once for the whole list and after all entries, since no single entry is at fault.
  if (urlTargets > LIMITS.maxUrlTargets) {
    report('UI_SLOT_LIMIT', 'manifest.entries', `at most ${LIMITS.maxUrlTargets} URL targets`);
  }
}

/**
 * Branches on the kind of target, so a target gives one issue at most. The path is that of the
 * target, to which the field at fault is added.
 */
function checkTarget(target: unknown, path: string, pageIds: ReadonlySet<unknown>, report: Report): void {
  // Also covers null, text and arrays.
  if (!isJsonObject(target)) {
    report('UI_SLOT_SCHEMA', path, 'target missing');
  } else if (target.kind === 'page') {
    if (!pageIds.has(target.page)) {
      report('UI_SLOT_PAGE_MISSING', `${path}.page`, 'target page is not declared');
    }
  } else if (target.kind === 'url') {
    // The same test decides in slotState whether an entry with a URL is shown.
    if (!isAllowedHttpsUrl(target.url)) {
      report('UI_SLOT_URL_NOT_ALLOWED', `${path}.url`, 'only public https URLs are allowed');
    }
  } else {
    // Takes in every other kind, also a missing one or one that isn't text. asText is needed
    // because an object such as {"toString":1} would throw if put into the template directly.
    const message = `target kind not allowed: ${asText(target.kind)} (user definitions have no backend)`;
    report('UI_SLOT_SCOPE_NOT_ALLOWED', `${path}.kind`, message);
  }
}
