import { NewConversationButton } from './NewConversationButton';
import { ProductHeader } from './ProductHeader';

/** The top of the sidebar, which keeps clear of the safe area itself and has no window controls at its right. */
export function HomeHeader() {
  return (
    <ProductHeader
      safeAreaEnabled={false}
      headerStyle={{ paddingRight: 0 }}
      headerRight={() => <NewConversationButton size={28} />}
    />
  );
}
