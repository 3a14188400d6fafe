import { render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { StyleSheet, Text } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { Overlay } from '../overlays/Overlay';
import { ActionBar } from './ActionBar';
import { RoomBelow } from './roomBelow';
import { Screen } from './Screen';

const SYSTEM_BAR = 48;
const insets = { top: 24, right: 0, bottom: SYSTEM_BAR, left: 0 };

const list = <Text>list</Text>;
const bar = (
  <ActionBar>
    <Text>list</Text>
  </ActionBar>
);

/** How far above the bottom edge something ends that stands last on its page. */
function roomBelow(text: string): number {
  let room = 0;
  for (let at = screen.getByText(text).parent; at; at = at.parent) {
    const { paddingBottom = 0, marginBottom = 0 } = StyleSheet.flatten(at.props.style) ?? {};
    room += Number(paddingBottom) + Number(marginBottom);
  }
  return room;
}

const PAGES: Record<string, ReactElement> = {
  'a page': <Screen safeArea={false}>{list}</Screen>,
  'the bar of a page': <Screen safeArea={false}>{bar}</Screen>,
  'a bar on a page that reaches the edge': <Screen reachesEdge>{bar}</Screen>,
  'a page above the tabs': (
    <RoomBelow value={0}>
      <Screen safeArea={false}>{list}</Screen>
    </RoomBelow>
  ),
  'a page in a dialog above the tabs': (
    <RoomBelow value={0}>
      <Overlay visible style={null}>
        <Screen safeArea={false}>{list}</Screen>
      </Overlay>
    </RoomBelow>
  ),
};

test.each(Object.entries(PAGES))("%s ends above the system's bar", async (name, page) => {
  await render(<SafeAreaInsetsContext value={insets}>{page}</SafeAreaInsetsContext>);
  expect(roomBelow('list')).toBe(name === 'a page above the tabs' ? 0 : SYSTEM_BAR);
});
