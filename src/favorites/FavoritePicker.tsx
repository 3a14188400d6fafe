import { BackButton, Screen, ScreenHeader } from '../ui';
import { Overlay } from '../ui/overlays/Overlay';
import { FavoriteList } from './FavoriteList';
import type { FavoriteItem } from './favoriteItem';

const TITLE = '选择收藏';

/** Over the whole screen. A tap hands the favourite over and does nothing else. */
export function FavoritePicker(props: { onSelectItem(item: FavoriteItem): void; onClose(): void }) {
  return (
    <Overlay visible title={TITLE} onClose={props.onClose} style={null}>
      <Screen safeArea={false}>
        <ScreenHeader title={TITLE} left={<BackButton onPress={props.onClose} />} />
        <FavoriteList onPress={props.onSelectItem} />
      </Screen>
    </Overlay>
  );
}
