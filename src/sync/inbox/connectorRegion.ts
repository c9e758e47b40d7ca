/** Some kinds of connector can't run in every region. */
import type { ConnectorTemplate } from '../ops/inboxSources';

export type RegionConstraint = NonNullable<ConnectorTemplate['regionConstraint']>;

/** By driver, the first constraint that applies. */
export function regionConstraintsForDrivers(
  templates: readonly ConnectorTemplate[],
  drivers: readonly string[],
): RegionConstraint[] {
  // Keyed by driver to keep one constraint for each; the result follows the order of the
  // templates, not that of `drivers`.
  const found = new Map<string, RegionConstraint>();
  for (const { driver, regionConstraint } of templates) {
    // A constraint that excludes nothing is passed over, so a later template with the same driver
    // can still supply one.
    if (!driver || !regionConstraint?.excludedRegions.length) continue;
    if (drivers.includes(driver) && !found.has(driver)) found.set(driver, regionConstraint);
  }
  return [...found.values()];
}

/** `blocking` is the constraint that leaves no target at all. */
export function applyRegionConstraints<Target extends { regionId?: string }>(
  targets: readonly Target[],
  constraints: readonly RegionConstraint[],
): { eligible: readonly Target[]; blocking?: RegionConstraint } {
  // A target without a region is never excluded.
  const isExcluded = ({ regionId }: Target, by: readonly RegionConstraint[]) =>
    !!regionId && by.some(({ excludedRegions }) => excludedRegions.includes(regionId));
  const eligible = targets.filter((target) => !isExcluded(target, constraints));
  if (eligible.length > 0 || targets.length === 0) return { eligible };
  // Prefers a constraint that rules out every target alone. If one excludes region A and another
  // B, and the targets lie in both, none does, and the first is named.
  const ofAll = constraints.find((constraint) => targets.every((target) => isExcluded(target, [constraint])));
  return { eligible, blocking: ofAll ?? constraints[0] };
}
