import type { SystemPicker } from './systemPicker.types';

export const systemPicker: SystemPicker = null;
