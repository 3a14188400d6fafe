import { act, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import type { showAlert } from '../../platform/dialogs/alert';
import type { MapProps } from '../../platform/pages/map.types';
import type { Coordinates } from '../../platform/privacy/location.types';
import { LocationPickerScreen } from './LocationPickerScreen';
import { locate } from './locate';

let mockMap: MapProps | undefined;
const mockHandBack = jest.fn();
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
jest.mock('../../core/navigation/results', () => ({ useHandBack: () => mockHandBack }));
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: (...[, , buttons]: Parameters<typeof showAlert>) => buttons?.at(-1)?.onPress?.(),
}));
jest.mock('./MapView', () => ({
  MapView(props: MapProps) {
    mockMap = props;
  },
}));
// It has yet to come when the place is sent.
jest.mock('./useAddress', () => ({ useAddress: () => undefined, addressAt: async () => '某地' }));
jest.mock('./locate');

test('a place chosen on the map is sent, even if the phone is found after that', async () => {
  const at = (degrees: number): Coordinates => ({ latitude: degrees, longitude: degrees });
  jest.mocked(locate).mockResolvedValueOnce(at(1));
  await render(<LocationPickerScreen />);
  expect(mockMap?.center).toEqual(at(1));

  const phone = Promise.withResolvers<Coordinates>();
  jest.mocked(locate).mockReturnValueOnce(phone.promise);
  const pressing = userEvent.press(screen.getByLabelText('重新定位'));
  await waitFor(() => expect(locate).toHaveBeenCalledTimes(2));
  await act(async () => mockMap?.onSettle?.(at(2)));
  phone.resolve(at(3));
  await pressing;
  await userEvent.press(screen.getByText('发送'));
  expect(mockHandBack).toHaveBeenCalledWith({ locationData: { ...at(2), address: '某地' } });
});
