import { act, render, screen } from '@testing-library/react-native';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { FADE, iPhone } from '../../../test/doubles/iPhoneModal';
import { ModalLayer } from './modalLayer';
import { closeDialogs, coverDialogs, dialogsSettled } from './turns';

jest.mock('react-native/Libraries/Modal/Modal', () => require('../../../test/doubles/iPhoneModal'));

const onClose = jest.fn();
const dialog = (name: string, inside?: ReactNode, visible = true) => (
  <ModalLayer key={name} visible={visible} label={name} onClose={() => onClose(name)}>
    {inside}
  </ModalLayer>
);
const closed = (name: string, inside?: ReactNode) => dialog(name, inside, false);

const pass = (time: number) => act(() => jest.advanceTimersByTimeAsync(time));
const seen = () => iPhone.presented.map(({ name }) => name);
const draw = (...dialogs: ReactNode[]) => screen.rerender(<View>{dialogs}</View>);
const show = async (...dialogs: ReactNode[]) => {
  await draw(...dialogs);
  // Each that leaves or comes takes its time.
  for (let fading = 0; fading < 4; fading += 1) await pass(FADE);
};

beforeEach(async () => {
  jest.useFakeTimers();
  onClose.mockClear();
  await render(<View />);
});
afterEach(async () => {
  await pass(5000);
  expect(iPhone).toEqual({ presented: [], lost: [] });
});

test.each<[string, before: ReactNode[], after: ReactNode[]]>([
  ['that is closed', [dialog('menu')], [closed('menu'), dialog('times')]],
  ['that is closed, and stands behind it', [dialog('menu')], [dialog('times'), closed('menu')]],
  ['that is taken out of the page', [dialog('menu')], [dialog('times')]],
  [
    'that is closed with what stands in it',
    [dialog('picture', dialog('actions'))],
    [closed('picture', closed('actions')), dialog('times')],
  ],
])('a dialog is seen after one %s', async (_, before, after) => {
  await show(...before);
  await show(...after);
  expect(seen()).toEqual(['times']);
  expect(onClose).not.toHaveBeenCalled();
});

test('a dialog that comes beside another has that closed first', async () => {
  await show(dialog('note'));
  await show(dialog('note'), dialog('choice'));
  expect(onClose.mock.calls).toEqual([['note']]);
  await show(closed('note'), dialog('choice'));
  expect(seen()).toEqual(['choice']);

  // Opened again while it still fades out.
  await show(dialog('note'), closed('choice'));
  await draw(closed('note'), dialog('choice'));
  await show(dialog('note'), dialog('choice'));
  expect(onClose).toHaveBeenLastCalledWith('choice');
});

test('a dialog that is closed while it fades in leaves all the same', async () => {
  await draw(dialog('loading'));
  await show(closed('loading'));
  expect(seen()).toEqual([]);
});

test.each([
  ['open when a call rings', [dialog('note', dialog('times'))]],
  ['opened behind a call', []],
])('a dialog that is %s is seen when that is over', async (_, before) => {
  await show(...before);
  const uncover = await act(coverDialogs);
  await show(dialog('note', dialog('times')));
  expect(seen()).toEqual([]);
  uncover();
  await show(dialog('note', dialog('times')));
  expect(seen()).toEqual(['note', 'times']);
  expect(onClose).not.toHaveBeenCalled();
  await show(closed('note', closed('times')));
});

function Picture() {
  const [open, setOpen] = useState(['picture', 'actions']);
  const layer = (name: string, inside?: ReactNode) => (
    <ModalLayer
      visible={open.includes(name)}
      label={name}
      onClose={() => setOpen(names => names.filter(other => other !== name))}
    >
      {inside}
    </ModalLayer>
  );
  return layer('picture', layer('actions'));
}

test('a share or a picker of the system comes when the dialogs have left', async () => {
  const came = jest.fn();
  await show(<Picture key="picture" />);
  void closeDialogs().then(() => came('share'));
  await pass(1);
  await pass(FADE);
  expect(seen()).toEqual(['picture']);
  void dialogsSettled().then(() => came('camera'));
  await pass(FADE - 1);
  expect(came).not.toHaveBeenCalled();
  await pass(1);
  expect(came).toHaveBeenCalledTimes(2);
});
