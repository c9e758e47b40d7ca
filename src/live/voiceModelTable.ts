/** The realtime voice models that machines accept, with their voices. The first of each list is the default. */
import type { TextKey } from '@/text';

/** Labels are names and shown as they stand; hints are keys of texts. */
export type VoiceTimbre = { id: string; label: string; hint: TextKey };
type VoiceSeries = { hint: TextKey; timbres: readonly [VoiceTimbre, ...VoiceTimbre[]] };
export type VoiceModelEntry = VoiceSeries & { id: string; label: string };

const AUDIO_NEW: VoiceSeries = {
  hint: 'i18nLive.qwen31Hint',
  timbres: [
    { id: 'longanlingxin_v3.1', label: '龙安灵心', hint: 'i18nLive.warmDefault' },
    { id: 'longanqian_v3.1', label: '龙安倩', hint: 'i18nLive.female' },
    { id: 'longanhuan_v3.1', label: '龙安欢', hint: 'i18nLive.energeticFemale' },
    { id: 'longanfengyue_v3.1', label: '龙安风悦', hint: 'i18nLive.friendlyFemale' },
    { id: 'xunanchuan_v3.1', label: '许南川', hint: 'i18nLive.male' },
    { id: 'beth_v3.1', label: 'Beth', hint: 'i18nLive.americanFemale' },
    { id: 'betty_v3.1', label: 'Betty', hint: 'i18nLive.americanFemale' },
    { id: 'cally_v3.1', label: 'Cally', hint: 'i18nLive.americanFemale' },
  ],
};

const OMNI_LEGACY: VoiceSeries = {
  hint: 'i18nLive.qwen35Hint',
  timbres: [
    { id: 'Tina', label: '甜甜', hint: 'i18nLive.sweetDefault' },
    { id: 'Serena', label: '苏瑶', hint: 'i18nLive.gentleFemale' },
    { id: 'Ethan', label: '晨煦', hint: 'i18nLive.brightMale' },
    { id: 'Jennifer', label: '詹妮弗', hint: 'i18nLive.americanFemale' },
    { id: 'Ryan', label: '甜茶', hint: 'i18nLive.dramaticMale' },
    { id: 'Katerina', label: '卡捷琳娜', hint: 'i18nLive.matureFemale' },
    { id: 'Dylan', label: '晓东', hint: 'i18nLive.beijingMale' },
    { id: 'Sunny', label: '晴儿', hint: 'i18nLive.sichuanFemale' },
    { id: 'Peter', label: '李彼得', hint: 'i18nLive.tianjinMale' },
    { id: 'Kiki', label: '阿清', hint: 'i18nLive.cantoneseFemale' },
    { id: 'Eric', label: '程川', hint: 'i18nLive.sichuanMale' },
  ],
};

/** What machines accept as the model of a call. */
export const VOICE_MODELS: readonly [VoiceModelEntry, ...VoiceModelEntry[]] = [
  { id: 'qwen-audio-3.1-realtime-plus', label: 'Qwen Audio 3.1 Realtime Plus', ...AUDIO_NEW },
  { id: 'qwen3.5-omni-plus-realtime', label: 'Qwen3.5 Omni Plus', ...OMNI_LEGACY },
];
