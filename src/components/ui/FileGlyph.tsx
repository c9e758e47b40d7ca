import { SvgXml } from 'react-native-svg';
import { useUnistyles } from 'react-native-unistyles';
import { getIcon } from 'seti-icons';
import { basename } from '@/sync/attachments/fileNames';

/** These colours depend on whether the theme is light or dark, and on nothing else in it. */
const COLORS = {
  blue: { light: '#268bd2', dark: '#268bd2' },
  grey: { light: '#6b7280', dark: '#eee' },
  'grey-light': { light: '#9ca3af', dark: '#839496' },
  green: { light: '#059669', dark: '#4bae4f' },
  orange: { light: '#d97706', dark: '#cb4b16' },
  pink: { light: '#db2777', dark: '#d33682' },
  purple: { light: '#7c3aed', dark: '#6c71c4' },
  red: { light: '#dc2626', dark: '#dc322f' },
  white: { light: '#374151', dark: '#fdf6e3' },
  yellow: { light: '#eab308', dark: '#ffcb29' },
  ignore: { light: '#9ca3af', dark: '#586e75' },
};

const EXTENSION = /\.[^.]*$/;

/** The icon set draws its glyphs with a wide margin, which the smaller view box cuts off. */
const WITH_MARGIN = 'viewBox="0 0 32 32"';
const WITHOUT_MARGIN = 'viewBox="4 4 24 24"';

export function FileGlyph({ fileName, size }: { fileName: string; size: number }) {
  const { theme } = useUnistyles();
  const { svg, color } = getIcon(basename(fileName).replace(EXTENSION, (written) => written.toLowerCase()));
  return (
    <SvgXml
      xml={svg.replace(WITH_MARGIN, WITHOUT_MARGIN)}
      width={size}
      height={size}
      fill={COLORS[color][theme.dark ? 'dark' : 'light']}
    />
  );
}
