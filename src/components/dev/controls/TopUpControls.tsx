import { useState } from 'react';
import { TopUpForm } from '@/components/account/TopUpForm';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { createPracticeStore, type PracticeBuyer } from '../practiceStore';
import { ControlSection } from './ControlSection';

const BUYERS: readonly { key: PracticeBuyer; label: string }[] = [
  { key: 'pays', label: 'Pays' },
  { key: 'cancels', label: 'Cancels' },
  { key: 'asks a parent', label: 'Asks a parent' },
  { key: 'is offline', label: 'Is offline' },
];

const store = createPracticeStore();

/** The top-up form of iOS with a practice store. The server credits the purchases. */
export function TopUpControls() {
  const [buyer, setBuyer] = useState(store.buyer);
  return (
    <ControlSection title="Buying credit on iOS">
      <SegmentedTabs
        items={BUYERS}
        active={buyer}
        testIdPrefix="practice-buyer"
        onChange={(next) => {
          setBuyer(next);
          store.buyer = next;
        }}
      />
      <TopUpForm appStore={store.appStore} />
    </ControlSection>
  );
}
