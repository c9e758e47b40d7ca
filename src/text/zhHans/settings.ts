export const settings = {
  settingsLanguage: { notTranslatedYet: '中文界面尚未完成，暂以英文显示。' },
};
