/** Whether pictures are checked, and how strictly: the app's own setting, then the server's. */
import { APP_CONFIG } from '../../core/config';
import { StorageUtils } from '../../core/device/keyValue';
import { type NsfwGateConfig, parseRemoteNsfwSetting } from './rules';
import { webApi } from './webApi';

const NSFW_CONFIG_NAME = 'NSFW_GATE_SETTING';
const CACHE_KEY = 'nsfw_gate_setting_cache';

let remote: NsfwGateConfig | null = null;
let initialized: Promise<void> | undefined;

export function getNsfwGateConfig(): Required<NsfwGateConfig> {
  const { nsfwGate, nsfwThreshold } = APP_CONFIG.features;
  return {
    enabled: nsfwGate && (remote?.enabled ?? true),
    threshold: remote?.threshold ?? nsfwThreshold,
  };
}

/** Once for each start of the app. Never fails. */
export function initNsfwGateConfig(): Promise<void> {
  initialized ??= StorageUtils.getString(CACHE_KEY).then(cached => {
    remote = parseRemoteNsfwSetting(cached ?? '');
    return refreshNsfwGateConfig();
  });
  return initialized;
}

/** Without a usable answer the last one stays in force. */
export async function refreshNsfwGateConfig(): Promise<void> {
  const entries = await webApi.getWebConfigList().catch(() => []);
  const text = entries.find(({ name }) => name === NSFW_CONFIG_NAME)?.value ?? '';
  const setting = parseRemoteNsfwSetting(text);
  if (!setting) return;
  remote = setting;
  await StorageUtils.setString(CACHE_KEY, text);
}
