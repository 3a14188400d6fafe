import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef, type Ref, useState } from 'react';
import { TextInput } from 'react-native';
import { emojiMarker } from '../../core/messages/content';
import { device } from '../../platform/system/device';
import { RichTextInput, type RichTextInputHandle } from './RichTextInput';

let text = '';
let write: (text: string) => void;

function Owner({ field }: { field: Ref<RichTextInputHandle> }) {
  const [value, setValue] = useState('');
  text = value;
  write = setValue;
  return <RichTextInput ref={field} aria-label="输入框" value={value} onChangeText={setValue} />;
}

test('after a big emoji that was deleted the next one is small again', async () => {
  const handle = createRef<RichTextInputHandle>();
  await render(<Owner field={handle} />);
  await act(() => handle.current?.insertEmoji('1f600', true));
  expect(text).toBe(emojiMarker('1f600', true));

  // Backspace takes what can be seen.
  const field = screen.getByLabelText('输入框');
  const left = field.props.value.replace('😀', '');
  await fireEvent(field, 'change', { nativeEvent: { text: left } });
  expect(text).toBe('');
  await act(() => handle.current?.insertEmoji('1f600', false));
  expect(text).toBe(emojiMarker('1f600'));
});

test('on Android a name that was picked within the text has the caret behind it', async () => {
  const { restore } = jest.replaceProperty(device, 'os', 'android');
  const setSelection = jest.fn();
  Object.assign(TextInput.prototype, { setSelection });
  await render(<Owner field={createRef()} />);
  const nativeEvent = { text: '请@看一下', selection: { start: 2, end: 2 } };
  await fireEvent(screen.getByLabelText('输入框'), 'change', { nativeEvent });
  await act(() => write('请@王芳 看一下'));
  expect(setSelection).toHaveBeenCalledWith(5, 5);
  restore();
});

test('a letter typed while the phone has yet to empty the field brings nothing back', async () => {
  await render(<Owner field={createRef()} />);
  const type = (typed: string) =>
    fireEvent(screen.getByLabelText('输入框'), 'change', { nativeEvent: { text: typed } });
  await type('在吗');
  await act(() => write(''));
  for (const late of ['在吗n', '在吗ni']) await type(late);
  expect(text).toBe('ni');
  await type('你');
  await act(() => write(''));
  for (const next of ['你', '你好']) await type(next);
  expect(text).toBe('你好');
});
