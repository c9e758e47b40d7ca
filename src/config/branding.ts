/** The names under which this build presents itself. */
import { platformName } from '@/platform/runningApp';
import { NORVO_BUILD_VARIANT } from './buildVariant';

type Branding = {
  productName: string;
  shortName: string;
  windowTitle: string;
  aboutText: string;
  /** The name under which the iOS store lists the app, where it differs. */
  iosStorefrontName: string | null;
};

const standard: Branding = {
  productName: 'NorvoHost',
  shortName: 'Norvo',
  windowTitle: 'NorvoHost',
  aboutText: 'NorvoHost — 随时随地指挥你电脑上的智能体',
  iosStorefrontName: 'Sorvi智能体',
};

const tulv: Branding = {
  productName: 'Tulv',
  shortName: 'Tulv',
  windowTitle: 'Tulv',
  aboutText: 'Tulv — 企业私有部署的智能体平台',
  iosStorefrontName: null,
};

/** By the value of the build variable. */
export const GENERATED_BRANDING: ReadonlyMap<string, Branding> = new Map([
  ['standard', standard],
  ['tulv', tulv],
  ['grell', tulv],
  [
    'global',
    {
      ...standard,
      aboutText: 'NorvoHost — your agents at work on your own machines, wherever you are',
      iosStorefrontName: 'Norvo',
    },
  ],
  [
    'orlet',
    {
      productName: 'Norvo Orlet',
      shortName: 'Orlet',
      windowTitle: 'Norvo Orlet',
      aboutText: 'Norvo Orlet — 放在家里的智能体盒子',
      iosStorefrontName: null,
    },
  ],
  [
    'vessu',
    {
      productName: 'Norvo Vessu',
      shortName: 'Norvo',
      windowTitle: 'Norvo Vessu',
      aboutText: 'Norvo Vessu — 微信里的专属智能体服务',
      iosStorefrontName: null,
    },
  ],
]);

const row = GENERATED_BRANDING.get(NORVO_BUILD_VARIANT) ?? standard;
const storefrontName = platformName() === 'ios' ? row.iosStorefrontName : null;

export const PRODUCT_NAME = storefrontName ?? row.productName;
export const WINDOW_TITLE = storefrontName ?? row.windowTitle;
export const SHORT_NAME = row.shortName;
export const ABOUT_TEXT = row.aboutText;
