import { extractPureUserId } from '../core/ids';
import { type Routes, texts } from '../core/navigation/routes';
import { asOneOf, asText, asTextList } from '../core/read';

interface Params {
  /** With `remoteUserId`, a person or a group, it places a call; without, it shows the ringing one. */
  CallScreen:
    | {
        remoteUserId?: string;
        remoteUserName?: string;
        remoteUserAvatar?: string;
        callType?: 'audio' | 'video';
        callMode?: 'single' | 'group';
        groupId?: string;
        participantIds?: string[];
        participantNames?: string[];
      }
    | undefined;
  RobotFace: { personaUsername: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const callsRoutes: Routes<keyof Params> = {
  CallScreen: {
    presentation: 'fullScreenModal',
    animation: 'fade',
    gestureEnabled: false,
    isMainRoad: true,
    isKept: true,
    read: given => ({
      ...texts([], ['remoteUserName', 'remoteUserAvatar', 'groupId'])(given),
      remoteUserId: extractPureUserId(asText(given.remoteUserId)),
      callType: asOneOf(given.callType, ['audio', 'video']),
      callMode: asOneOf(given.callMode, ['single', 'group']),
      participantIds: asTextList(given.participantIds),
      participantNames: asTextList(given.participantNames),
    }),
    load: async () => (await import('./CallScreen')).CallScreen,
  },
  RobotFace: {
    isKept: true,
    read: texts(['personaUsername']),
    load: async () => (await import('./voice/RobotFaceScreen')).RobotFaceScreen,
  },
};
