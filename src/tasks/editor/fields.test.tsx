import { render, screen, userEvent } from '@testing-library/react-native';
import { DuePresets } from './fields';

test('a form that is left open over midnight means the new day by "今天"', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(new Date('2028-02-28T23:59').getTime());
  const onChange = jest.fn();
  const { rerender } = await render(<DuePresets value="" onChange={onChange} />);
  clock.mockReturnValue(new Date('2028-02-29T00:01').getTime());
  await rerender(<DuePresets value="" onChange={onChange} />);
  await userEvent.press(screen.getByText('今天 18:00'));
  expect(onChange).toHaveBeenCalledWith('2028-02-29 18:00:00');
});
