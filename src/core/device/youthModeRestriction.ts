import { showAlert } from '../../platform/dialogs/alert';
import { useYouthModeStore, YOUTH_MODE_REFUSAL } from './youthMode';

const YOUTH_MODE_RESTRICTIONS = {
  disabledFeatures: [
    'RED_PACKET',
    'TRANSFER',
    'REWARD',
    'ADD_STRANGER',
    'SCAN_QR',
    'NEARBY_PEOPLE',
    'SHAKE',
    'CIRCLE',
    'GROUP_SQUARE',
  ],
};

/** What youth mode leaves to the person; it follows the switch. */
export function useYouthModeRestriction() {
  const enabled = useYouthModeStore(state => state.enabled);
  const isFeatureAllowed = (feature: string) =>
    !enabled || !YOUTH_MODE_RESTRICTIONS.disabledFeatures.includes(feature);
  return {
    enabled,
    isFeatureAllowed,
    checkAndAlert: <Result>(feature: string, action: () => Result) =>
      isFeatureAllowed(feature) ? action() : showAlert('提示', YOUTH_MODE_REFUSAL),
  };
}
