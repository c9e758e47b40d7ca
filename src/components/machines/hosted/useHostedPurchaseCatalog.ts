/** The regions in which machines can be rented, and the configurations of the chosen region. */
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { fetchHostPlans, fetchSiteRegions } from '@/sync/api/apiHostedMachines';
import type { SiteRegion } from '@/sync/machines/hostedMachines';
import type { HostPlan } from '@/sync/machines/hostedPlans';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';

/**
 * These constants keep the same identity between renders while nothing is loaded. A new array
 * literal each time would look like a change to memoised children and effects.
 */
const NO_REGIONS: readonly SiteRegion[] = [];
const NO_PLANS: readonly HostPlan[] = [];

export function useHostedPurchaseCatalog(
  /** The region that the user chose. Null for the one that the server suggests. */
  chosenId: string | null,
  setChosenId: (id: string | null) => void,
) {
  const offer = useKeyedLoad('regions', () => fetchSiteRegions());
  const regions = offer.data?.regions ?? NO_REGIONS;
  const isOffered = (id: string | null | undefined) => regions.some(({ regionId }) => regionId === id);
  // The server's suggestion counts only if it is in the list of regions.
  const defaultId = isOffered(offer.data?.defaultRegionId) ? offer.data?.defaultRegionId : null;
  // With regions a and b and the default a, choosing b gives b, and choosing an unknown c gives a.
  // If the default isn't in the list, the result is null even when the chosen region is.
  const regionId = (defaultId && isOffered(chosenId) ? chosenId : defaultId) ?? null;
  const ofRegion = useKeyedLoad(regionId, (id) => fetchHostPlans(id));

  // The earliest failed step wins: the regions, then the lack of a usable default, then the plans.
  const error = () => {
    if (offer.error) return t('i18nFinal.regionsFailed', { error: failureWords(offer.error) });
    if (offer.data && !regionId) return t('i18nFinal.invalidRegion');
    return ofRegion.error && t('i18nFinal.plansFailed', { error: failureWords(ofRegion.error) });
  };
  return {
    regions,
    regionId,
    plans: ofRegion.data ?? NO_PLANS,
    loading: offer.loading || ofRegion.loading,
    /** A text for the user. */
    error: error(),
    // Ignores unknown regions and the current one, so setChosenId is called only for a real
    // change.
    selectRegion: (id: string) => {
      if (isOffered(id) && id !== regionId) setChosenId(id);
    },
    // Drops the user's choice as well, so the selection returns to the server's suggestion.
    retry: () => {
      setChosenId(null);
      void offer.reload();
      void ofRegion.reload();
    },
  };
}
