import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { iPhone } from '../../../test/doubles/iPhoneModal';
import { openRoute } from '../../core/navigation/navigation';
import { MediaPreview } from './MediaPreview';

jest.mock('react-native/Libraries/Modal/Modal', () => require('../../../test/doubles/iPhoneModal'));
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
jest.mock('../../core/navigation/navigation');
jest.mock('../../im/people/friendSync');

function Page() {
  const [isOpen, setIsOpen] = useState(true);
  const items = [{ type: 'image' as const, uri: 'https://a.cn/a.jpg' }];
  return isOpen && <MediaPreview visible items={items} onClose={() => setIsOpen(false)} />;
}

test('an iPhone is rid of the preview when its sheet leads to another screen', async () => {
  await render(<Page />);
  for (const name of ['转发', '转发给朋友']) {
    await userEvent.press(await screen.findByRole('button', { name }));
  }
  await waitFor(() => expect(openRoute).toHaveBeenCalledWith('ForwardMessage', expect.anything()));
  await waitFor(() => expect(iPhone).toEqual({ presented: [], lost: [] }));
});
