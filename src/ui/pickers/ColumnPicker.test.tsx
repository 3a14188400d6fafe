import { fireEvent, render, screen } from '@testing-library/react-native';
import { ColumnPicker } from './ColumnPicker';

test.each([
  ['its choice', ['天', '周', '月'], '周', '周', '月'],
  [
    'what follows a value that is not offered',
    ['09:00', '09:30', '10:00'],
    '09:10',
    '09:30',
    '10:00',
  ],
])(
  'Tab stops in a column at %s, and the arrows go on from there',
  async (_, options, value, stop, next) => {
    const onChange = jest.fn();
    await render(<ColumnPicker columns={[{ title: '列', options, value, onChange }]} />);
    const stops = screen.getAllByRole('radio').filter(({ props }) => props.tabIndex === 0);
    expect(stops.map(({ props }) => props.accessibilityLabel)).toEqual([stop]);
    // Whoever has turned the column since has the focus elsewhere.
    await fireEvent(screen.getByRole('radio', { name: options[0] }), 'keyDown', {
      nativeEvent: { key: 'ArrowDown' },
      preventDefault() {},
    });
    expect(onChange.mock.calls).toEqual([[next]]);
  },
);

test('a column chooses the row on which it comes to rest, if it was turned by hand', async () => {
  jest.useFakeTimers();
  const onChange = jest.fn();
  const options = ['天', '周', '月', '年'];
  await render(<ColumnPicker columns={[{ title: '列', options, value: '天', onChange }]} />);
  const column = screen.getByLabelText('列');
  const scroll = async (y: number) => {
    await fireEvent(column, 'scroll', { nativeEvent: { contentOffset: { y } } });
    jest.advanceTimersByTime(1000);
  };
  // As a screen reader does.
  await scroll(132);
  await fireEvent(column, 'scrollBeginDrag');
  await scroll(44);
  expect(onChange).not.toHaveBeenCalled();
  await scroll(80);
  await fireEvent(column, 'scrollEndDrag');
  await scroll(88);
  expect(onChange.mock.calls).toEqual([['月']]);
  // Touched only: what a tap has chosen elsewhere stays.
  await fireEvent(column, 'scrollBeginDrag');
  await scroll(100);
  await fireEvent(column, 'scrollEndDrag');
  await scroll(88);
  expect(onChange).toHaveBeenCalledTimes(1);
  // Turned away and back, which the finger may do in one go.
  await fireEvent(column, 'scrollBeginDrag');
  await scroll(132);
  await scroll(88);
  await fireEvent(column, 'scrollEndDrag');
  await scroll(88);
  expect(onChange.mock.calls).toEqual([['月'], ['月']]);
  jest.useRealTimers();
});
