/** A video backend that the user adds with a key of their own. */
import { machineSaveVideoBackend } from '@/sync/ops/generationBackends';
import { storeProfileCredential } from '@/sync/ops/profileCredentials';
import { randomUUID } from '@/utils/randomUUID';

export type VideoBackendDraft = {
  protocol: 'ark-video-tasks' | 'dashscope-video-synthesis';
  model: string;
  baseUrl: string;
  credential: string;
  duration: string;
  resolution: string;
  aspectRatio: string;
  generateAudio: boolean;
};

export const EMPTY_VIDEO_BACKEND: VideoBackendDraft = {
  protocol: 'ark-video-tasks',
  model: '',
  baseUrl: '',
  credential: '',
  duration: '',
  resolution: '',
  aspectRatio: '',
  generateAudio: false,
};

/** Each call adds another backend. If the user typed the key itself, it is sealed into the vault. */
export async function saveVideoBackend(machineId: string, draft: VideoBackendDraft) {
  const { protocol, model, baseUrl, credential, duration, resolution, aspectRatio, generateAudio } = draft;
  const seconds = Number(duration);
  return machineSaveVideoBackend(machineId, {
    id: randomUUID(),
    name: model,
    model,
    baseUrl,
    credentialRef: await storeProfileCredential(machineId, credential),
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
