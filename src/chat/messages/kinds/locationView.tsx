import { openRoute } from '../../../core/navigation/navigation';
import { LocationCard } from '../../../media/location/LocationCard';
import { readLocationData } from '../../../media/location/locationData';
import type { DisplayMessage } from '../../displayMessage';
import type { MessageView } from '../messageView';

const addressOf = ({ content, extra }: DisplayMessage) => extra?.address || content || '位置';

export const locationView: MessageView = {
  frame: 'bare',
  Content: ({ message }) => (
    <LocationCard {...readLocationData(message.extra)} address={addressOf(message)} />
  ),
  onPress(message) {
    const place = readLocationData(message.extra);
    if (place) openRoute('LocationDetail', { ...place, address: addressOf(message) });
  },
};
