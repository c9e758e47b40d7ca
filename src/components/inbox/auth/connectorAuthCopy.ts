import type { LanguageCode } from '@/text';

const english = {
  deviceAuthTitle: 'Device Authorization',
  connectedBadge: 'Authorized',
  checkingBadge: 'Checking authorization…',
  waitingBadge: 'Waiting for authorization',
  deviceCodeLabel: 'Verification code',
  openNativeApp: 'Quick sign-in with installed App',
  openNativeAppShort: 'Open App',
  nativeAppBanner: 'Use installed App for one-tap authorization',
  launchHostAuth: 'Launch host login',
  continueWithAgent: 'Select Bot / Guided setup',
  openExternalBrowser: 'Open in browser',
  recheckStatus: 'Refresh status',
  done: 'Done',
};

const simplifiedChinese: typeof english = {
  deviceAuthTitle: '设备授权',
  connectedBadge: '授权成功',
  checkingBadge: '正在检测授权状态…',
  waitingBadge: '等待完成授权',
  deviceCodeLabel: '设备授权码',
  openNativeApp: '使用本机 App 快速授权',
  openNativeAppShort: '打开',
  nativeAppBanner: '使用本机 App 授权快速登录',
  launchHostAuth: '唤起本机授权登录',
  continueWithAgent: '选择机器人 / Agent 引导接入',
  openExternalBrowser: '在系统浏览器打开',
  recheckStatus: '刷新状态',
  done: '完成',
};

const traditionalChinese: typeof english = {
  deviceAuthTitle: '設備授權',
  connectedBadge: '授權成功',
  checkingBadge: '正在檢測授權狀態…',
  waitingBadge: '等待完成授權',
  deviceCodeLabel: '設備授權碼',
  openNativeApp: '使用本機 App 快速授權',
  openNativeAppShort: '打開 App',
  nativeAppBanner: '使用本機 App 授權快速登錄',
  launchHostAuth: '喚起本機授權登錄',
  continueWithAgent: '選擇機器人 / Agent 引導接入',
  openExternalBrowser: '在系統瀏覽器打開',
  recheckStatus: '刷新狀態',
  done: '完成',
};

/** The product fixes the texts of the authorization sheet: these languages have them, all others show English. */
export function connectorAuthCopy(language: LanguageCode): typeof english {
  if (language === 'zh-Hans') return simplifiedChinese;
  return language === 'zh-Hant' ? traditionalChinese : english;
}
