import { useUnistyles } from 'react-native-unistyles';
import { fileExtension } from '@/utils/filePreview';
import { Icon, type IconName } from './icons/Icon';

/** The kind of a file has the same colour in every theme of one appearance. */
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

type Look = readonly [glyph: IconName, color: keyof typeof COLORS];

const KINDS: readonly (readonly [...Look, extensions: string])[] = [
  ['image-outline', 'purple', 'png jpg jpeg webp gif svg bmp ico avif heic heif'],
  ['film-outline', 'pink', 'mp4 mov webm m4v mkv avi'],
  ['musical-notes-outline', 'purple', 'mp3 wav ogg m4a flac aac'],
  ['document-text-outline', 'red', 'pdf'],
  ['document-text-outline', 'blue', 'doc docx md markdown rtf'],
  ['document-text-outline', 'white', 'txt text log'],
  ['grid-outline', 'green', 'xls xlsx csv tsv'],
  ['easel-outline', 'orange', 'ppt pptx'],
  ['archive-outline', 'grey-light', 'zip tar gz rar 7z'],
  ['globe-outline', 'orange', 'html htm'],
  ['terminal-outline', 'green', 'sh bash zsh'],
  ['code-slash-outline', 'blue', 'ts tsx py go c cc cpp cxx h hpp cs css scss less sql php'],
  ['code-slash-outline', 'yellow', 'js jsx mjs cjs json'],
  ['code-slash-outline', 'orange', 'rs java kt swift rb xml'],
  ['settings-outline', 'grey-light', 'yaml yml toml ini conf env makefile dockerfile'],
  ['git-branch-outline', 'ignore', 'gitignore gitattributes'],
];

const LOOKS = new Map<string, Look>(
  KINDS.flatMap(([glyph, color, extensions]) =>
    extensions.split(' ').map((extension) => [extension, [glyph, color]]),
  ),
);
const ANY_FILE: Look = ['document-outline', 'grey'];

/** `fileName` may be a whole path. */
export function FileIcon({ fileName, size = 24 }: { fileName: string; size?: number }) {
  const { theme } = useUnistyles();
  const [glyph, color] = LOOKS.get(fileExtension(fileName)) ?? ANY_FILE;
  return <Icon name={glyph} size={size} color={COLORS[color][theme.dark ? 'dark' : 'light']} />;
}
