/**
 * Simulates incoming calls, which ring, notify and time out like real ones, and tests features that only
 * phones have in a call.
 */
import { useState } from 'react';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { clearAndroidOngoing, showAndroidOngoing } from '@/live/androidCallNotifications';
import { dispatchIncoming } from '@/live/incomingCalls';
import { setProximity } from '@/platform/callScreen';
import { t } from '@/text';
import { randomUUID } from '@/utils/randomUUID';

const LATER_MS = 10_000;

export function IncomingCallDemoScreen() {
  const [isProximityOn, setProximityOn] = useState(false);
  return (
    <ItemList>
      <ItemGroup title={t('i18nLive.incoming')}>
        <Item title={t('i18nLive.demoNow')} onPress={fakeRing} testID="demo-ring-now" />
        <Item title={t('i18nLive.demoLater')} onPress={() => setTimeout(fakeRing, LATER_MS)} />
      </ItemGroup>
      <ItemGroup title={t('i18nLive.demoSystem')}>
        <Item
          title={t('i18nLive.demoOngoing')}
          onPress={() => void showAndroidOngoing(t('i18nLive.demoCaller'), Date.now())}
        />
        <Item title={t('i18nLive.demoClear')} onPress={() => void clearAndroidOngoing()} />
        <Item
          title={t(isProximityOn ? 'i18nLive.demoProximityOff' : 'i18nLive.demoProximityOn')}
          onPress={() => {
            setProximity(!isProximityOn);
            setProximityOn(!isProximityOn);
          }}
        />
      </ItemGroup>
    </ItemList>
  );
}

function fakeRing(): void {
  const now = Date.now();
  dispatchIncoming({
    type: 'ring',
    now,
    call: {
      callUuid: randomUUID(),
      callerName: t('i18nLive.demoCaller'),
      contactId: 'dev-demo',
      machineId: null,
      reportId: null,
      reason: t('i18nLive.demoReason'),
      sentAt: now,
    },
  });
}
