/*
 * Adds up the recorded token usage for the usage view: totals, and tables by model, category,
 * profile, conversation and day. The entries are filtered by period once, then each table groups
 * them by a name and sums every group. Tables that go through largestFirst begin with the largest
 * use of tokens, and the others keep the order in which their names first occur.
 */
import { z } from 'zod';
import { sumTokens, type UsageEntry } from '../usage';
import { describeModel } from './models';
import { type MachineParts, type Operations, operation } from './operation';

/** The app only compares conversations with each other, and needs no more of them. */
const MAX_CONVERSATIONS = 50;

export const usageOperations = ({ usage, store }: MachineParts): Operations => ({
  /** Returns all days on record, and everything else for the requested period only. */
  'get-local-usage': operation(z.object({ period: z.enum(['today', '7days', '30days']) }), ({ period }) => {
    const all = usage.entries();
    const inPeriod = all.filter((entry) => usage.isWithin(period, entry));
    const total = sumTokens(inPeriod);
    const modelOf = ({ modelId }: UsageEntry) => describeModel(store, modelId);
    // Two values become one text, because groups are keyed by a string. The table splits it again
    // at the slash, so neither value may contain one.
    const categoryOf = (entry: UsageEntry) => `${modelOf(entry).billing}/${modelOf(entry).requestPath}`;
    return {
      success: true,
      totalInput: total.input,
      totalOutput: total.output,
      totalCacheRead: total.cacheRead,
      totalCacheCreation: total.cacheCreation,
      totalCalls: countCalls(inPeriod),
      byModel: largestFirst(groupBy(inPeriod, ({ modelId }) => modelId)).map(([model, entries]) => ({
        model,
        calls: countCalls(entries),
        ...sumTokens(entries),
      })),
      byCategory: largestFirst(groupBy(inPeriod, categoryOf)).map(([category, entries]) => {
        const [billing, requestPath] = category.split('/');
        return { billing, requestPath, calls: countCalls(entries), ...sumTokens(entries) };
      }),
      byProfile: groupBy(inPeriod, ({ modelId }) => modelId).map(([profileId, entries]) => ({
        profileId,
        profileName: describeModel(store, profileId).name,
        models: [{ model: profileId, ...sumTokens(entries) }],
      })),
      bySession: largestFirst(groupBy(inPeriod, ({ sessionId }) => sessionId))
        .slice(0, MAX_CONVERSATIONS)
        .map(([sessionId, entries]) => ({
          sessionId,
          models: [...new Set(entries.map(({ modelId }) => modelId))],
          calls: countCalls(entries),
          ...sumTokens(entries),
        })),
      byDay: groupBy(all, ({ date }) => date).map(([date, entries]) => ({ date, ...sumTokens(entries) })),
    };
  }),
});

type Group = [name: string, entries: UsageEntry[]];

function groupBy(entries: UsageEntry[], nameOf: (entry: UsageEntry) => string): Group[] {
  const groups = new Map<string, UsageEntry[]>();
  // A Map keeps the order of insertion: entries for a, b, a give the groups a with two entries,
  // then b with one. The days therefore come in the order of the recorded entries.
  for (const entry of entries) groups.set(nameOf(entry), [...(groups.get(nameOf(entry)) ?? []), entry]);
  return [...groups];
}

function largestFirst(groups: Group[]): Group[] {
  // The size is the sum of all the token counts, cached ones included: 100 input, 20 output and
  // 300 cache read make 420.
  const size = ([, entries]: Group) =>
    Object.values(sumTokens(entries)).reduce((total, tokens) => total + tokens, 0);
  // Sorts the given array itself, which is fine as long as callers pass the new array that groupBy
  // returns.
  return groups.sort((a, b) => size(b) - size(a));
}

/**
 * One entry can stand for several calls, so the number of entries would be too low. No entries
 * give 0.
 */
const countCalls = (entries: UsageEntry[]) => entries.reduce((total, { calls }) => total + calls, 0);
