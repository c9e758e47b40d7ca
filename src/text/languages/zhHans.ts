/** The Simplified Chinese texts. Today those of the model settings; all others show in English. */
import { modelV4ZhHans } from '../modelSettings/simplifiedChinese';

export const zhHans = {
  settingsLanguage: { notTranslatedYet: '中文界面尚未完成，暂以英文显示。' },
  modelV4: modelV4ZhHans,
};
