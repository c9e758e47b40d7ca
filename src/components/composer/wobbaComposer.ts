/**
 * The composer's features in the compact chat with a persona, and how sending, stopping and dictation share its
 * buttons.
 */
import type { IconName } from '@/components/ui/icons/Icon';
import type { StorageState } from '@/sync/store/types';
import { t } from '@/text';

type VoiceStatus = StorageState['realtimeStatus'];
type VoiceMode = StorageState['realtimeMode'];

export type WobbaVoicePhase = 'idle' | 'connecting' | 'recording' | 'finishing' | 'error';

/** The entries in the order in which the plus menu shows them. */
export const WOBBA_PLUS_ITEM_IDS = ['image', 'camera', 'file', 'call'] as const;

export type WobbaPlusItemId = (typeof WOBBA_PLUS_ITEM_IDS)[number];

export const WOBBA_PLUS_ICON: Record<WobbaPlusItemId, IconName> = {
  image: 'image-outline',
  camera: 'camera-outline',
  file: 'folder-open-outline',
  call: 'call-outline',
};

// The labels are getters, so that they follow the language.

export const WOBBA_PLUS_LABEL: Readonly<Record<WobbaPlusItemId, string>> = {
  get image() {
    return t('i18nWobba.image');
  },
  get camera() {
    return t('i18nWobba.takePhoto');
  },
  get file() {
    return t('i18nWobba.file');
  },
  get call() {
    return t('i18nWobba.voiceCall');
  },
};

export const WOBBA_VOICE_LABEL: Readonly<Record<WobbaVoicePhase, string>> = {
  get idle() {
    return t('i18nWobba.voiceInput');
  },
  get connecting() {
    return t('i18nWobba.voiceConnecting');
  },
  get recording() {
    return t('i18nWobba.stopDictation');
  },
  get finishing() {
    return t('i18nWobba.voiceTranscribing');
  },
  get error() {
    return t('i18nWobba.voiceRetry');
  },
};

export function wobbaPlusItemIds(offer: {
  platform: 'mobile' | 'desktop';
  canImage: boolean;
  cameraAvailable: boolean;
  canFile: boolean;
  canCall: boolean;
}): WobbaPlusItemId[] {
  const isOffered = {
    image: offer.canImage,
    camera: offer.platform === 'mobile' && offer.cameraAvailable,
    file: offer.canFile,
    call: offer.canCall,
  };
  return WOBBA_PLUS_ITEM_IDS.filter((id) => isOffered[id]);
}

/** A typed message can always be sent, even while the agent could be stopped. */
export function wobbaSendSlot({
  hasContent,
  canAbort,
}: {
  hasContent: boolean;
  canAbort: boolean;
}): 'abort' | 'send' {
  return canAbort && !hasContent ? 'abort' : 'send';
}

/** `mine`: the dictation belongs to this conversation. */
export function dictationSendBlocked({ mine, status }: { mine: boolean; status: VoiceStatus }): boolean {
  return mine && (status === 'connected' || status === 'connecting');
}

export function wobbaVoicePhase({
  mine,
  status,
  mode,
}: {
  mine: boolean;
  status: VoiceStatus;
  mode: VoiceMode;
}): WobbaVoicePhase {
  if (!mine || status === 'disconnected') return 'idle';
  if (status === 'connected') return 'recording';
  if (status === 'error') return 'error';
  return mode === 'speaking' ? 'finishing' : 'connecting';
}

export function showRecordingOverlay({
  micActive,
  wobbaIm,
}: {
  micActive: boolean;
  wobbaIm: boolean;
}): boolean {
  return micActive && !wobbaIm;
}

/** The characters with which a mention or a command starts. */
export function composerAutocompletePrefixes(compact: boolean): readonly string[] {
  return compact ? ['@'] : ['@', '/'];
}
