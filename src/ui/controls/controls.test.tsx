import { fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { keyboard } from '../../platform/input/keyboard';
import { device } from '../../platform/system/device';
import {
  Badge,
  Button,
  Checkbox,
  Empty,
  Input,
  ListRow,
  NetworkError,
  SearchInput,
  SegmentedControl,
  SwitchRow,
} from '..';

const user = userEvent.setup();

function ShortName({ given = '' }) {
  const [name, setName] = useState(given);
  return (
    <>
      <Input label="昵称" maxLength={4} value={name} onChangeText={setName} />
      <Badge value={name} />
    </>
  );
}

test.each([
  [99, '99'],
  [100, '99+'],
  ['120', '120'],
  [0, '0'],
])('a badge shows %p as "%s"', async (value, text) => {
  await render(<Badge value={value} />);
  expect(screen.getByText(text)).toBeTruthy();
});

test('pinyin is not counted against the limit of an iPhone’s field', async () => {
  await render(<ShortName />);
  const field = screen.getByLabelText('昵称');
  for (const text of ['shenzhen', '深圳市南山']) {
    await fireEvent.changeText(field, text);
    expect(field).toHaveDisplayValue(text);
  }
  expect(screen.getByText('深圳市南')).toBeOnTheScreen();
  await fireEvent(field, 'blur');
  expect(field).toHaveDisplayValue('深圳市南');
});

test('latin letters that an iPhone’s Chinese keyboard parts are reported as they were typed', async () => {
  await render(<ShortName />);
  const field = screen.getByLabelText('昵称');
  await fireEvent.changeText(field, 'o\u2006k');
  expect(field).toHaveDisplayValue('o\u2006k');
  expect(screen.getByText('ok')).toBeOnTheScreen();
});

test('a browser lets a word run over the limit while it is composed, and must cut it afterwards', async () => {
  const { restore } = jest.replaceProperty(device, 'os', 'android');
  await render(<ShortName />);
  const field = screen.getByLabelText('昵称');
  await fireEvent.changeText(field, 'shenzhen');
  expect(field).toHaveProp('maxLength', 4);
  restore();
});

test('a field of numbers reads what a Chinese keyboard writes, and takes no blanks', async () => {
  const change = jest.fn();
  const kind = 'numbers-and-punctuation';
  await render(<Input label="时间" keyboardType={kind} onChangeText={change} />);
  await fireEvent.changeText(screen.getByLabelText('时间'), ' ０９：３０');
  expect(change).toHaveBeenCalledWith('09:30');
});

test('a longer text that was written elsewhere keeps its end when it is changed', async () => {
  await render(<ShortName given="深圳市南山区" />);
  for (const text of ['深圳市山区', '深圳市福山区', '深圳市福田山区']) {
    await fireEvent.changeText(screen.getByLabelText('昵称'), text);
  }
  expect(screen.getByText('深圳市福山区')).toBeOnTheScreen();
});

test.each([
  ['a phone’s own key hands in no form', false, 0],
  ['Enter on real keys hands in the form', true, 1],
])('%s', async (_, hasKeys, times) => {
  const asked = jest.spyOn(keyboard, 'hasKeys').mockReturnValue(hasKeys);
  const save = jest.fn();
  await render(<Input label="标题" onEnter={save} />);
  await user.type(screen.getByLabelText('标题'), '周会', { submitEditing: true });
  expect(save).toHaveBeenCalledTimes(times);
  asked.mockRestore();
});

test('a busy button says so and takes no press', async () => {
  const onPress = jest.fn();
  await render(<Button title="提交" loading onPress={onPress} />);
  const button = screen.getByRole('button', { name: '提交', busy: true, disabled: true });
  await user.press(button);
  expect(onPress).not.toHaveBeenCalled();
});

test('check boxes and switches report the opposite of what they show', async () => {
  const onChange = jest.fn();
  await render(
    <>
      <Checkbox label="全部" checked indeterminate onChange={onChange} />
      <SwitchRow label="免打扰" value={false} onValueChange={onChange} />
      <SwitchRow label="停用" value disabled onValueChange={onChange} />
    </>,
  );
  await user.press(screen.getByRole('checkbox', { name: '全部', checked: 'mixed' }));
  await user.press(screen.getByRole('switch', { name: '免打扰', checked: false }));
  await user.press(screen.getByRole('switch', { name: '停用' }));
  expect(onChange.mock.calls).toEqual([[false], [true]]);
});

test.each([
  ['what stands below it and at its end', undefined, '项目组，3'],
  ['nothing twice that its label names', '入群申请，3 条', '项目组'],
])('beside its name, a row says %s', async (_, accessibilityLabel, said) => {
  const row = { title: '入群申请', subtitle: '项目组', accessibilityLabel };
  await render(<ListRow {...row} trailing={<Badge value={3} />} onPress={() => {}} />);
  expect(screen.getByRole('button')).toHaveProp('accessibilityHint', said);
});

test('tabs may have none selected, and report each press', async () => {
  const onChange = jest.fn();
  const options = [
    { value: 'day', label: '日' },
    { value: 'week', label: '周' },
  ];
  await render(<SegmentedControl value="year" options={options} onChange={onChange} />);
  expect(screen.queryByRole('tab', { selected: true })).toBeNull();
  await user.press(screen.getByRole('tab', { name: '周' }));
  expect(onChange).toHaveBeenCalledWith('week');
});

test('a password can be shown, and stays as it is typed', async () => {
  await render(<Input label="密码" password value="secret" rightIcon={<Badge value="!" />} />);
  const isMasked = () => screen.getByLabelText('密码').props.secureTextEntry;
  expect(isMasked()).toBe(true);
  await user.press(screen.getByRole('button', { name: '显示密码' }));
  expect(isMasked()).toBe(false);
  expect(screen.getByLabelText('密码')).toHaveProp('autoCapitalize', 'none');
  expect(screen.getByRole('button', { name: '隐藏密码' })).toBeTruthy();
  expect(screen.queryByText('!')).toBeNull();
});

test('an error takes the place of the hint below a field; an empty one is none', async () => {
  await render(<Input label="手机号" helper="11 位" error="" />);
  expect(screen.getByText('11 位')).toBeTruthy();
  await screen.rerender(<Input label="手机号" helper="11 位" error="格式不对" />);
  expect(screen.queryByText('11 位')).toBeNull();
  expect(screen.getByLabelText('手机号')).toHaveProp('accessibilityHint', '格式不对');
});

test('a search is cleared by its button, which is there when there is something to clear', async () => {
  const onChangeText = jest.fn();
  await render(<SearchInput value="" onChangeText={onChangeText} />);
  expect(screen.queryByRole('button')).toBeNull();
  await screen.rerender(<SearchInput value="周" onChangeText={onChangeText} />);
  await user.press(screen.getByRole('button', { name: '清除搜索' }));
  expect(onChangeText).toHaveBeenCalledWith('');
});

test('a row is a button when there is something to press', async () => {
  const onPress = jest.fn();
  await render(
    <>
      <ListRow title="版本" />
      <ListRow title="设置" onPress={onPress} />
      <ListRow title="停用" disabled onPress={onPress} />
    </>,
  );
  expect(screen.queryByRole('button', { name: '版本' })).toBeNull();
  await user.press(screen.getByRole('button', { name: '停用' }));
  expect(onPress).not.toHaveBeenCalled();
  await user.press(screen.getByRole('button', { name: '设置' }));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('an empty page offers a button only with something to do', async () => {
  await render(
    <>
      <Empty buttonText="新建" />
      <NetworkError />
    </>,
  );
  expect(screen.queryByRole('button')).toBeNull();
  await screen.rerender(<NetworkError title="连不上" onButtonPress={() => {}} />);
  expect(screen.getByText('连不上')).toBeTruthy();
  expect(screen.getByRole('button', { name: '重新加载' })).toBeTruthy();
});
