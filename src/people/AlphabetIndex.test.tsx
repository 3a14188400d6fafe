import { fireEvent, render, screen } from '@testing-library/react-native';
import { AlphabetIndex } from './AlphabetIndex';

test('a finger that slides off the column still chooses by its height', async () => {
  const slid: string[] = [];
  await render(
    <AlphabetIndex onLetterPress={letter => slid.push(letter)} onLetterSlide={l => slid.push(l)} />,
  );
  const column = screen.getByRole('button', { name: '字母 A' }).parent?.parent;
  if (!column) throw new Error('No column');
  await fireEvent(column, 'responderGrant', { nativeEvent: { pageY: 220, locationY: 20 } });
  // Android: 3 points below the top of the row beside the column.
  await fireEvent(column, 'responderMove', { nativeEvent: { pageY: 252, locationY: 3 } });
  expect(slid).toEqual(['A', 'C']);
});
