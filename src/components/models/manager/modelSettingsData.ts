/** Converts what a machine lists to the data of the model settings. */
import { managedModelsOffered } from '@/config/editionFeatures';
import { storedDefaultModel } from '@/sync/models/defaultModel';
import type { MediaBackendInfo } from '@/sync/models/modelBackends';
import { filterProxyModelsForAuth } from '@/sync/models/modelFilters';
import { type ModelSourcesData, modelSourceLabels } from '@/sync/models/modelSources';
import type { ProfileList } from '@/sync/ops/models';

export function modelSettingsData(list: ProfileList, signedIn: boolean): ModelSourcesData {
  const showsManaged = managedModelsOffered();
  const stored = storedDefaultModel(list);
  const offered = (backend: MediaBackendInfo | undefined) =>
    backend && {
      ...backend,
      candidates: backend.candidates.filter(({ kind }) => showsManaged || kind !== 'managed'),
    };
  return {
    profiles: filterProxyModelsForAuth(list.profiles, showsManaged),
    defaultProfileId: stored?.id ?? 'default',
    defaultProfileValid: stored?.valid,
    defaultIsAutomatic: list.defaultIsAutomatic,
    lightModel: list.lightModel,
    visionBackend: offered(list.visionBackend),
    imageBackend: offered(list.imageBackend),
    videoBackend: offered(list.videoBackend),
    signedIn,
    labels: modelSourceLabels(),
  };
}
