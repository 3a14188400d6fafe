import { Alert } from 'react-native';
import { showAlert } from './alert';

test('alerts wait for each other, and the back key cancels only one that can be cancelled', () => {
  const shown = jest.spyOn(Alert, 'alert').mockReturnValue();
  const pressed: string[] = [];
  const button = (text: string) => ({ text, onPress: () => pressed.push(text) });
  showAlert('说明', '', [button('知道了')]);
  showAlert('删除？', '', [{ ...button('取消'), style: 'cancel' }, button('删除')]);
  showAlert('提示');

  const [, , buttons, options] = shown.mock.lastCall ?? [];
  expect([shown.mock.calls.length, options?.cancelable]).toEqual([1, false]);
  buttons?.[0]?.onPress?.();
  // A dialog that closes is also dismissed.
  options?.onDismiss?.();

  expect(shown.mock.lastCall).toMatchObject(['删除？', '', [{}, {}], { cancelable: true }]);
  shown.mock.lastCall?.[3]?.onDismiss?.();
  expect(pressed).toEqual(['知道了', '取消']);
  expect(shown.mock.lastCall?.[0]).toBe('提示');
});
