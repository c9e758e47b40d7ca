/** A video backend that the user adds with a key of their own. */
import { machineSaveVideoBackend } from '@/sync/ops/generationBackends';
import { isTypedKey } from '@/sync/ops/profileCredentials';
import { randomUUID } from '@/utils/randomUUID';

export type VideoBackendDraft = {
  id: string;
  protocol: 'ark-video-tasks' | 'dashscope-video-synthesis';
  model: string;
  baseUrl: string;
  credential: string;
  duration: string;
  resolution: string;
  aspectRatio: string;
  generateAudio: boolean;
};

export const newVideoBackend = (): VideoBackendDraft => ({
  id: randomUUID(),
  protocol: 'ark-video-tasks',
  model: '',
  baseUrl: '',
  credential: '',
  duration: '',
  resolution: '',
  aspectRatio: '',
  generateAudio: false,
});

/** Once the draft is saved, it stays as the beginning of another backend. A key that was typed doesn't. */
export const afterSave = (draft: VideoBackendDraft): VideoBackendDraft => ({
  ...draft,
  id: randomUUID(),
  credential: isTypedKey(draft.credential) ? '' : draft.credential,
});

export function saveVideoBackend(machineId: string, draft: VideoBackendDraft) {
  const { id, protocol, model, baseUrl, credential, duration } = draft;
  const { resolution, aspectRatio, generateAudio } = draft;
  const seconds = Number(duration);
  return machineSaveVideoBackend(machineId, {
    id,
    name: model,
    model,
    baseUrl,
    credentialRef: credential,
    protocol,
    defaultSpec: {
      prompt: 'default',
      durationSeconds: Number.isFinite(seconds) ? seconds : null,
      resolution,
      aspectRatio,
      generateAudio,
    },
  });
}
