import { Button, type ButtonProps } from './Button';

export type RoundButtonProps = Pick<
  ButtonProps,
  'style' | 'textStyle' | 'disabled' | 'loading' | 'onPress' | 'action' | 'testID'
> & {
  title: string;
  size?: 'large' | 'normal' | 'small';
  display?: 'default' | 'inverted';
};

const SIZES = { large: 'large', normal: 'default', small: 'compact' } as const;

export function RoundButton({ title, size = 'large', display = 'default', ...rest }: RoundButtonProps) {
  return (
    <Button
      {...rest}
      label={title}
      size={SIZES[size]}
      variant={display === 'inverted' ? 'ghost' : 'primary'}
    />
  );
}
