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
    await fireEvent(screen.getByRole('radio', { name: stop }), 'keyDown', {
      nativeEvent: { key: 'ArrowDown' },
      preventDefault() {},
    });
    expect(onChange.mock.calls).toEqual([[next]]);
  },
);
