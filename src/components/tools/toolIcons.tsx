/** The glyphs of the known tools. */
import type { ReactNode } from 'react';
import { Icon, type IconName } from '@/components/ui/icons/Icon';

export type ToolIcon = (size?: number, color?: string) => ReactNode;

export const ICON_TERMINAL = toolIcon('octicon-terminal');
export const ICON_SEARCH = toolIcon('octicon-search');
export const ICON_READ = toolIcon('octicon-eye');
export const ICON_EDIT = toolIcon('octicon-file-diff');
export const ICON_WEB = toolIcon('globe-outline');
export const ICON_TODO = toolIcon('bulb-outline');
export const ICON_QUESTION = toolIcon('help-circle-outline');
export const ICON_DISPATCH = toolIcon('octicon-workflow');
export const ICON_IMAGE = toolIcon('image-outline');
export const ICON_COMPUTER = toolIcon('desktop-outline');
export const ICON_PHONE = toolIcon('phone-portrait-outline');
export const ICON_SCHEDULE = toolIcon('time-outline');
export const ICON_SKILL = toolIcon('flash-outline');
export const ICON_TASK = toolIcon('octicon-rocket');

function toolIcon(name: IconName): ToolIcon {
  return (size = 24, color = '#000') => <Icon name={name} size={size} color={color} />;
}
