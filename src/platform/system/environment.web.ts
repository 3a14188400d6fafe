/** The service that serves the page writes its settings into it. */
import type { EnvironmentSettings } from './environment.types';

export const environment = (globalThis as unknown as { __SETTINGS__: EnvironmentSettings })
  .__SETTINGS__;
