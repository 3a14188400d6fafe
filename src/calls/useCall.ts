import { acceptCall, hangup, startCall, toggle, useCallStore } from './callService';

const OPERATIONS = {
  startCall,
  acceptCall,
  /** Ending a call that rings declines it. */
  rejectCall: hangup,
  hangup,
  toggleMute: () => toggle('isMuted'),
  toggleSpeaker: () => toggle('isSpeaker'),
  toggleCamera: () => toggle('isCameraEnabled'),
  switchCamera: () => toggle('isFrontCamera'),
};

export type CallController = ReturnType<typeof useCall>;

/** The one call as it changes, with all that the user can do to it. */
export const useCall = () => ({ ...useCallStore(), ...OPERATIONS });
