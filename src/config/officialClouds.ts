/** The two official clouds, at the origins that the build supplies. */
import { buildSetting } from './buildSettings';

export type OfficialRegion = 'cn' | 'global';

export const OFFICIAL_CLOUD_URLS: Readonly<Record<OfficialRegion, string>> = {
  cn: buildSetting('NORVO_CLOUD_CN_URL') || 'https://cn.cloud.norvo.example',
  global: buildSetting('NORVO_CLOUD_GLOBAL_URL') || 'https://cloud.norvo.example',
};
