import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef, type Ref, useState } from 'react';
import { emojiMarker } from '../../core/messages/content';
import { RichTextInput, type RichTextInputHandle } from './RichTextInput';

let text = '';

function Owner({ field }: { field: Ref<RichTextInputHandle> }) {
  const [value, setValue] = useState('');
  text = value;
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
