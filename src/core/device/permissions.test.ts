import { showAlert } from '../../platform/dialogs/alert';
import { permissions as system } from '../../platform/privacy/permissions';
import { requirePermission } from './permissions';

jest.mock('../../platform/system/device', () => ({ device: { os: 'android' } }));
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: jest.fn((title, _, buttons) => title === '权限使用说明' && buttons[0].onPress()),
}));

const WORDS = { title: '无法通话', ability: '相机' };

test('only what is missing is explained and asked for; a refusal says how to take it back', async () => {
  jest.spyOn(system, 'check').mockImplementation(async name => name === 'RECORD_AUDIO');
  const ask = jest.spyOn(system, 'requestMultiple').mockResolvedValue({ CAMERA: 'denied' });

  expect(await requirePermission(['RECORD_AUDIO'], WORDS)).toBe(true);
  expect(showAlert).not.toHaveBeenCalled();

  expect(await requirePermission(['RECORD_AUDIO', 'CAMERA'], WORDS)).toBe(false);
  expect(ask.mock.calls).toEqual([[['CAMERA']]]);
  expect(jest.mocked(showAlert).mock.calls.map(([, message]) => message)).toEqual([
    expect.stringMatching(/^相机：.*$/),
    '请在系统设置中允许应用使用相机。',
  ]);
});
