/** The voice of a call, as the account's settings choose it. */
import type { Settings } from '@/sync/settings/accountSettings';
import { VOICE_MODELS, type VoiceModelEntry, type VoiceTimbre } from './voiceModelTable';

export { VOICE_MODELS, type VoiceModelEntry, type VoiceTimbre };

export function resolveVoiceModel(modelId: string | null): VoiceModelEntry {
  return VOICE_MODELS.find(({ id }) => id === modelId) ?? VOICE_MODELS[0];
}

export function resolveVoiceTimbre({ timbres }: VoiceModelEntry, timbreId: string | null): VoiceTimbre {
  return timbres.find(({ id }) => id === timbreId) ?? timbres[0];
}

/** A choice that the catalogue no longer has is left out, and the machine takes its own default. */
export function liveVoiceParams({ voiceModel, voiceTimbre }: Pick<Settings, 'voiceModel' | 'voiceTimbre'>): {
  model?: string;
  voice?: string;
} {
  const model = resolveVoiceModel(voiceModel);
  return {
    ...(model.id === voiceModel && { model: model.id }),
    ...(voiceTimbre && resolveVoiceTimbre(model, voiceTimbre).id === voiceTimbre && { voice: voiceTimbre }),
  };
}

/** The profile to which the voice model hands heavy work; without one, the machine's own default. */
export function delegateModelFor(profileId: string | null): string | undefined {
  return profileId?.trim() || undefined;
}
