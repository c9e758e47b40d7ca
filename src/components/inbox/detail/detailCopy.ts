import type { LanguageCode } from '@/text';

const english = {
  tryIt: 'Try it',
  account: 'Account',
  connectedAt: 'Connected',
  authorize: 'Authorization & Sign-in',
  switchHint: 'Tap a Wobba below to mount or switch in one step',
  default: 'Default',
  mounted: 'Mounted',
};

const simplifiedChinese: typeof english = {
  tryIt: '试试看',
  account: '账号',
  connectedAt: '连接时间',
  authorize: '授权与登录设置',
  switchHint: '点选下方对话即可一键切换挂载目标',
  default: '默认',
  mounted: '当前挂载',
};

const traditionalChinese: typeof english = {
  tryIt: '試試看',
  account: '帳號 / 標識',
  connectedAt: '連接時間',
  authorize: '重新授權 / 登錄設置',
  switchHint: '點選下方 Wobba 即可一鍵切換掛載對話',
  default: '默認',
  mounted: '當前掛載',
};

/** The product fixes these texts: these languages have them, all others show English. */
export function detailExtraCopy(language: LanguageCode): typeof english {
  if (language === 'zh-Hans') return simplifiedChinese;
  return language === 'zh-Hant' ? traditionalChinese : english;
}
