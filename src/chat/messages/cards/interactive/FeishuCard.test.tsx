import { fireEvent, render, screen } from '@testing-library/react-native';
import { FeishuCard } from './FeishuCard';

const FORM = JSON.stringify({
  body: {
    elements: [
      { tag: 'input', element_id: 'note', label: '备注' },
      { tag: 'button', text: '报名', value: 'join' },
    ],
  },
});

test('what is still being typed is reported before the button, and once', async () => {
  const reports: unknown[] = [];
  await render(<FeishuCard content={FORM} onAction={({ value }) => reports.push(value)} />);
  const note = screen.getByLabelText('备注');
  const press = () => fireEvent.press(screen.getByRole('button', { name: '报名' }));

  // The keyboard stays up: on a phone the press doesn't end the typing.
  await fireEvent.changeText(note, '不吃辣');
  await press();
  await press();
  expect(reports).toEqual(['不吃辣', 'join', 'join']);

  await fireEvent(note, 'blur');
  expect(reports).toHaveLength(3);
  await fireEvent.changeText(note, '');
  await fireEvent(note, 'blur');
  await press();
  expect(reports.slice(3)).toEqual(['', 'join']);
});

test('what is still being typed as the card leaves the screen is reported too', async () => {
  const report = jest.fn();
  const { unmount } = await render(<FeishuCard content={FORM} onAction={report} />);
  // On a phone going back doesn't end the typing either.
  await fireEvent.changeText(screen.getByLabelText('备注'), '不吃辣');
  await unmount();
  expect(report.mock.calls).toMatchObject([[{ elementId: 'note', value: '不吃辣' }]]);
});
