import { render, screen } from '@testing-library/react-native';
import { Appearance, Text } from 'react-native';
import {
  type AppTheme,
  darkTheme,
  lightTheme,
  resolveTheme,
  ThemeProvider,
  useThemedStyles,
} from './theme';

test.each([
  ['system', 'dark', darkTheme],
  ['system', 'light', lightTheme],
  ['system', null, lightTheme],
  ['light', 'dark', lightTheme],
  ['dark', 'light', darkTheme],
])('mode "%s" on a device in %s', (mode, scheme, theme) => {
  expect(resolveTheme(mode, scheme)).toBe(theme);
});

test.each([
  [false, 'dark'],
  [true, 'auto'],
])(
  'what a phone draws itself follows the theme, or the device (%s)',
  async (followsDevice, scheme) => {
    const setScheme = jest.spyOn(Appearance, 'setColorScheme');
    await render(
      <ThemeProvider theme={darkTheme} followsDevice={followsDevice}>
        {null}
      </ThemeProvider>,
    );
    expect(setScheme).toHaveBeenLastCalledWith(scheme);
  },
);

const createStyles = jest.fn(({ name }: AppTheme) => ({ name }));
const Name = () => <Text>{useThemedStyles(createStyles).name}</Text>;

test('styles are made once for each theme, the light one without a provider', async () => {
  await render(
    <>
      <Name />
      <ThemeProvider theme={darkTheme}>
        <Name />
        <Name />
      </ThemeProvider>
    </>,
  );
  expect(screen.getAllByText(/./).map(text => text.props.children)).toEqual([
    'light',
    'dark',
    'dark',
  ]);
  expect(createStyles).toHaveBeenCalledTimes(2);
});
