/*
 * Checks the pure rules behind the list of skills: grouping, permitted actions, badges, sync
 * status, unreadable folders, download counts and conflicts. Most tests pass the enterprise switch
 * explicitly, so that their results don't depend on the edition being built. The tables name just
 * the fields that matter to a case, and the skill helper fills in the rest.
 */
import { expect, test } from 'vitest';
import type { EnterpriseSkillsStatus, Skill } from '../ops/skills';
import { enterpriseSkillsEnabledFor, groupSkills, skillActions, skillStatusBadgeKeys } from './skillGroups';
import { formatDownloads, isSkillConflict, legacyBrowserSkills } from './skillHub';
import { enterpriseStatusView, skillLoadIssuesView } from './skillListViews';

/**
 * Later fields win, so a test can replace the id, the name or the enabled state.
 */
const skill = (fields: Partial<Skill>): Skill => ({ id: 'a', name: 'A', enabled: true, ...fields });

test('only a private deployment has skills of an organisation; elsewhere they are ordinary ones', () => {
  // "toString" is no edition but a member that every plain object inherits; it must not be taken
  // for one.
  const enabled = ['tulv', 'grell', 'standard', 'global', 'toString'].filter(enterpriseSkillsEnabledFor);
  expect(enabled).toEqual(['tulv', 'grell']);
  const handedOut = skill({ source: 'enterprise', shadowedByEnterprise: true });
  const list = [skill({ source: 'builtin' }), handedOut, skill({ source: 'plugin' }), skill({ source: 'x' })];
  // Turns the groups into lines such as "plugin 1", which checks their order along with their
  // sizes.
  const sizes = (withEnterprise: boolean) =>
    Object.entries(groupSkills(list, withEnterprise)).map(([group, { length }]) => `${group} ${length}`);
  expect(sizes(true)).toEqual(['enterprise 1', 'plugin 1', 'installed 1', 'builtin 1']);
  // The handed-out skill moves to the installed group beside the one with the unknown source "x",
  // which makes 2.
  expect(sizes(false)).toEqual(['enterprise 0', 'plugin 1', 'installed 2', 'builtin 1']);
  expect(skillActions(handedOut, false)).toEqual({ locked: false, canDelete: true, canToggle: true });
  // The skill does carry shadowedByEnterprise, but that badge needs the enterprise switch as well.
  expect(skillStatusBadgeKeys(handedOut, false)).toEqual([]);
});

// The three booleans are locked, canDelete and canToggle. In the last case the input names
// modifiedLocally first, yet the badge for overriding comes first: the order is that of the rule,
// not of the fields.
test.each([
  [{ source: 'plugin', locked: true }, [true, false, false], ['skills.enterpriseLocked']],
  [{ source: 'builtin', essential: true }, [false, false, false], ['skills.essentialSkill']],
  [{ source: 'user', essential: true }, [false, true, false], ['skills.essentialSkill']],
  [
    { source: 'user', modifiedLocally: true, overridesBuiltin: true },
    [false, true, true],
    ['skills.overridesBuiltin', 'skills.modifiedLocally'],
  ],
])('what can be done with %j', (fields, [locked, canDelete, canToggle], badges) => {
  expect(skillActions(skill(fields), true)).toEqual({ locked, canDelete, canToggle });
  expect(skillStatusBadgeKeys(skill(fields), true)).toEqual(badges);
});

// The expected string joins tone, message key and canSync. Several cases pit two fields against
// each other: a missing key wins over outcome "ok", and "skipped" wins over an earlier success. An
// empty error code is unknown and leaves syncing possible.
test.each<[EnterpriseSkillsStatus | undefined, string]>([
  [undefined, 'idle skills.enterpriseSyncNever true'],
  [{ publicKeyBaked: true }, 'idle skills.enterpriseSyncNever true'],
  [
    { publicKeyBaked: false, state: { lastOutcome: 'ok' } },
    'error skills.enterpriseErrPublicKeyMissing false',
  ],
  [{ state: { lastOutcome: 'error', lastErrorCode: '' } }, 'error skills.enterpriseErrUnknown true'],
  [
    { state: { lastOutcome: 'error', lastErrorCode: 'signature_invalid' } },
    'error skills.enterpriseErrSignature true',
  ],
  [
    { state: { lastOutcome: 'error', lastErrorCode: 'public_key_missing' } },
    'error skills.enterpriseErrPublicKeyMissing false',
  ],
  [{ state: { lastOutcome: 'skipped', lastSuccessAt: 1 } }, 'idle skills.enterpriseSyncLoginFirst true'],
  [{ state: { lastSuccessAt: 1 } }, 'ok skills.enterpriseSyncOk true'],
])('the sync of an organisation with %j', (status, shown) => {
  const { tone, messageKey, canSync } = enterpriseStatusView(status);
  expect(`${tone} ${messageKey} ${canSync}`).toBe(shown);
});

test('folders that could not be read count even when the machine does not name them', () => {
  expect(skillLoadIssuesView({ loadErrors: [], loadErrorsOmitted: 3 })).toEqual({
    total: 3,
    rows: [],
    omitted: 3,
  });
  // The count of -2 is raised to 0, and with no rows the total is 0, hence null.
  expect(skillLoadIssuesView({ loadErrors: [], loadErrorsOmitted: -2 })).toBeNull();
  expect(skillLoadIssuesView({ loadErrorsOmitted: 3 })).toBeNull();
});

test('downloads are counted in thousands and ten thousands', () => {
  // The unit is chosen before rounding, so 9999 becomes 9.999 and then "10.0k", not "1.0w". 12,345
  // gives 1.2345 and rounds down to 1.2; 12,500 gives 1.25 and rounds up to 1.3.
  const shown = [999, 1000, 9999, 10_000, 12_345, 12_500].map(formatDownloads);
  expect(shown).toEqual(['999', '1.0k', '10.0k', '1.0w', '1.2w', '1.3w']);
});

test('an older browsing skill is known by its id or its name, while it is on', () => {
  // The second matches by its name in lower case, though its id is unknown. The third has a listed
  // id but is switched off, so it is left out.
  const skills = [
    skill({ id: 'social-scout' }),
    skill({ id: 'b', name: 'Agent-Browser' }),
    skill({ id: 'agent_browser', enabled: false }),
    skill({ id: 'c' }),
  ];
  expect(legacyBrowserSkills(skills).map(({ id }) => id)).toEqual(['social-scout', 'b']);
});

// A conflict needs both a failure and one of the known phrases within the error text; an answer
// without any error text is none.
test('only some refusals can be answered by replacing the skill', () => {
  expect(isSkillConflict({ success: false, error: 'It was modified locally.' })).toBe(true);
  expect(isSkillConflict({ success: false, error: 'offline' })).toBe(false);
  expect(isSkillConflict({ success: true })).toBe(false);
});
