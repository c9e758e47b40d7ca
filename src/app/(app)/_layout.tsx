export { AppStack as default } from '@/components/shell/stack/AppStack';

/**
 * Keeps `index` beneath a screen opened by link, for going back.
 */
export const unstable_settings = { initialRouteName: 'index' };
