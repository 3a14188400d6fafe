import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, View } from 'react-native';
import { FormColumn } from './FormColumn';

test('below a header, a form gives way by the whole height of the keyboard', async () => {
  const [window, header, keyboard] = [844, 100, 300];
  const { prototype } = View as unknown as { prototype: { measureInWindow: jest.Mock } };
  prototype.measureInWindow.mockImplementation(report => report(0, header));
  await render(<FormColumn>{null}</FormColumn>);

  const measured = () => screen.container.queryAll(element => element.props.onLayout);
  const layout = { x: 0, y: 0, width: 390, height: window - header };
  for (const view of measured()) {
    await fireEvent(view, 'layout', { persist() {}, nativeEvent: { layout } });
  }
  const endCoordinates = { screenY: window - keyboard, height: keyboard };
  await act(async () => DeviceEventEmitter.emit('keyboardWillShow', { endCoordinates }));
  expect(measured().at(-1)).toHaveStyle({ paddingBottom: keyboard });
});
