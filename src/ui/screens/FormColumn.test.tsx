import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, StyleSheet, View } from 'react-native';
import { device } from '../../platform/system/device';
import { FormColumn } from './FormColumn';

const [WINDOW, HEADER, KEYBOARD] = [844, 100, 300];

// Never both: the form would end far above the keyboard.
test.each([
  ['android', 'gives way by the whole height of the keyboard', KEYBOARD, false],
  ['ios', 'leaves that to the system, which follows the caret', undefined, true],
] as const)('below a header, a form on %s %s', async (os, _, paddingBottom, isSystems) => {
  jest.replaceProperty(device, 'os', os);
  const { prototype } = View as unknown as { prototype: { measureInWindow: jest.Mock } };
  prototype.measureInWindow.mockImplementation(report => report(0, HEADER));
  await render(<FormColumn>{null}</FormColumn>);

  const measured = () => screen.container.queryAll(element => element.props.onLayout);
  const layout = { x: 0, y: 0, width: 390, height: WINDOW - HEADER };
  for (const view of measured()) {
    await fireEvent(view, 'layout', { persist() {}, nativeEvent: { layout } });
  }
  const endCoordinates = { screenY: WINDOW - KEYBOARD, height: KEYBOARD };
  await act(async () => DeviceEventEmitter.emit('keyboardWillShow', { endCoordinates }));
  const [column] = screen.container.queryAll(({ type }) => type === 'RCTScrollView');
  expect(column?.props.automaticallyAdjustKeyboardInsets).toBe(isSystems);
  expect(StyleSheet.flatten(measured().at(-1)?.props.style)?.paddingBottom).toBe(paddingBottom);
});
