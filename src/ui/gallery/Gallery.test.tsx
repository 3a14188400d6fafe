import { render, screen, userEvent } from '@testing-library/react-native';
import { Gallery } from './Gallery';

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
jest.mock('./pictures', () => ({ portraits: Array(9).fill('blob:portrait') }));

test('every component draws', async () => {
  const user = userEvent.setup();
  await render(<Gallery />);
  for (const page of ['控件', '表单', '选择', '列表', '联系人', '反馈', '外观', '深色']) {
    await user.press(screen.getByRole('tab', { name: page }));
    expect(screen.getByRole('tab', { name: page, selected: true })).toBeTruthy();
  }
});
