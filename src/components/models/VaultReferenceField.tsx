import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { useHidingField } from '@/platform/hidingField';
import { isTypedKey } from '@/sync/ops/profileCredentials';
import { t } from '@/text';
import { ProfileField, type ProfileFieldProps } from './ProfileField';

/** An input for the name of a key in the machine's vault, or for the key itself, which is then hidden. */
export function VaultReferenceField({ value = '', ...field }: Omit<ProfileFieldProps, 'label' | 'ref'>) {
  const input = useRef<TextInput>(null);
  const hiding = useHidingField(input, isTypedKey(value));
  return (
    <ProfileField
      {...field}
      {...hiding}
      ref={input}
      value={value}
      accessibilityLabel={t('i18nSettings.vaultReference')}
      placeholder="secret://vault/…"
    />
  );
}
