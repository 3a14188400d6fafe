import { render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { Markdown } from './Markdown';

test('nothing that nests stands in a row, which a phone lays out twice at each level', async () => {
  await render(<Markdown source={'> 1. - > - 底'} />);
  const around = [];
  for (let view = screen.getByText('底').parent; view; view = view.parent) {
    around.push(StyleSheet.flatten(view.props.style)?.flexDirection);
  }
  expect(around.length).toBeGreaterThan(5);
  expect(around).not.toContain('row');
});
