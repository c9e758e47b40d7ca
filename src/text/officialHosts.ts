/** The host names of the official clouds, as the texts of several languages show them. */
import { OFFICIAL_CLOUD_URLS } from '@/config/officialClouds';

export const CN_CLOUD_HOST = hostOf(OFFICIAL_CLOUD_URLS.cn);
export const GLOBAL_CLOUD_HOST = hostOf(OFFICIAL_CLOUD_URLS.global);

/** Not through `URL`, which would stop the whole app on a badly written build setting. */
function hostOf(url: string): string {
  return url.replace(/^\w+:\/\//, '').replace(/\/.*$/, '');
}
