import { isTypedKey } from '@/sync/ops/profileCredentials';
import { t } from '@/text';
import { ProfileField, type ProfileFieldProps } from './ProfileField';

/** An input for the name of a key in the machine's vault, or for the key itself, which is then hidden. */
export function VaultReferenceField({ value = '', ...field }: Omit<ProfileFieldProps, 'label'>) {
  return (
    <ProfileField
      {...field}
      value={value}
      secureTextEntry={isTypedKey(value)}
      label={t('i18nSettings.vaultReference')}
      placeholder="secret://vault/…"
    />
  );
}
