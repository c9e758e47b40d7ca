/** A reference of the platform's colours. */

export type Swatch = {
  name: string;
  color: string;
  /** Black by default. */
  textColor?: string;
};

export type ColourPair = { name: string; bg: string; text: string };

type ColourSection =
  | { title: string; kind: 'swatches'; entries: readonly Swatch[] }
  | { title: string; kind: 'pairs'; entries: readonly ColourPair[] };

const WHITE = '#FFF';

export const colourSections: readonly ColourSection[] = [
  {
    title: 'iOS System Colors',
    kind: 'swatches',
    entries: [
      { name: 'Blue (Default Tint)', color: '#007AFF', textColor: WHITE },
      { name: 'Green (Success)', color: '#34C759', textColor: WHITE },
      { name: 'Orange (Warning)', color: '#FF9500', textColor: WHITE },
      { name: 'Red (Destructive)', color: '#FF3B30', textColor: WHITE },
      { name: 'Purple', color: '#AF52DE', textColor: WHITE },
      { name: 'Pink', color: '#FF2D55', textColor: WHITE },
      { name: 'Indigo', color: '#5856D6', textColor: WHITE },
      { name: 'Teal', color: '#5AC8FA', textColor: WHITE },
      { name: 'Yellow', color: '#FFCC00' },
    ],
  },
  {
    title: 'Gray Scale',
    kind: 'swatches',
    entries: [
      { name: 'Label', color: '#000000', textColor: WHITE },
      { name: 'Secondary Label', color: '#3C3C43', textColor: WHITE },
      { name: 'Tertiary Label', color: '#3C3C43', textColor: WHITE },
      { name: 'Quaternary Label', color: '#3C3C43', textColor: WHITE },
      { name: 'Placeholder Text', color: '#C7C7CC' },
      { name: 'Separator', color: '#C6C6C8' },
      { name: 'Opaque Separator', color: '#C6C6C8' },
      { name: 'System Gray', color: '#8E8E93', textColor: WHITE },
      { name: 'System Gray 2', color: '#AEAEB2' },
      { name: 'System Gray 3', color: '#C7C7CC' },
      { name: 'System Gray 4', color: '#D1D1D6' },
      { name: 'System Gray 5', color: '#E5E5EA' },
      { name: 'System Gray 6', color: '#F2F2F7' },
    ],
  },
  {
    title: 'Backgrounds',
    kind: 'swatches',
    entries: [
      { name: 'System Background', color: '#FFFFFF' },
      { name: 'Secondary System Background', color: '#F2F2F7' },
      { name: 'Tertiary System Background', color: '#FFFFFF' },
      { name: 'System Grouped Background', color: '#F2F2F7' },
      { name: 'Secondary System Grouped', color: '#FFFFFF' },
    ],
  },
  {
    title: 'Component Colors',
    kind: 'pairs',
    entries: [
      { name: 'List Item', bg: '#FFFFFF', text: '#000000' },
      { name: 'List Item (Pressed)', bg: '#D1D1D6', text: '#000000' },
      { name: 'List Item (Selected)', bg: '#007AFF', text: '#FFFFFF' },
      { name: 'List Item (Destructive)', bg: '#FFFFFF', text: '#FF3B30' },
      { name: 'List Group Header', bg: 'transparent', text: '#8E8E93' },
    ],
  },
];

/** Names of utility classes, with their colours. */
export const utilityClasses: readonly Swatch[] = [
  { name: 'bg-blue-500', color: '#3b82f6', textColor: WHITE },
  { name: 'bg-green-500', color: '#10b981', textColor: WHITE },
  { name: 'bg-red-500', color: '#ef4444', textColor: WHITE },
  { name: 'bg-gray-100', color: '#f3f4f6', textColor: '#111827' },
  { name: 'bg-gray-200', color: '#e5e7eb', textColor: '#111827' },
  { name: 'bg-gray-800', color: '#1f2937', textColor: WHITE },
];

export const colourConstants = `// System colors
const tint = '#007AFF';
const success = '#34C759';
const warning = '#FF9500';
const destructive = '#FF3B30';

// Gray scale
const label = '#000000';
const secondaryLabel = '#8E8E93';
const separator = '#C6C6C8';
const systemGray = '#8E8E93';

// Backgrounds
const background = '#FFFFFF';
const groupedBackground = '#F2F2F7';`;
