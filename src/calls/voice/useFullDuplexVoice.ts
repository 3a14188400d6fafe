import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import { type Call, isActive } from '../callMachine';
import { useCallStore } from '../callService';
import { isMuted } from './conversationState';
import { VoiceConversation } from './VoiceConversation';

const needsMicrophone = (call: Call) => isActive(call) && call.callState !== 'ringing';

/** A conversation that lives while its screen is in front, or until a call takes the microphone. */
export function useFullDuplexVoice({ personaUsername }: { personaUsername: string }) {
  const conversation = useMemo(() => new VoiceConversation(personaUsername), [personaUsername]);
  const shown = useStore(conversation.store);
  const isInFront = useIsFocused();

  useEffect(() => {
    const yieldToCall = () => conversation.breakOff('语音对话已因通话结束');
    if (needsMicrophone(useCallStore.getState())) yieldToCall();
    return useCallStore.subscribe((call, before) => {
      if (needsMicrophone(call) && !needsMicrophone(before)) yieldToCall();
    });
  }, [conversation]);

  useEffect(() => {
    if (!isInFront) return;
    if (!conversation.store.getState().isBrokenOff) void conversation.connect();
    return () => conversation.disconnect();
  }, [conversation, isInFront]);

  return {
    ...shown,
    isMuted: isMuted(shown),
    connect: () => conversation.connect(),
    mute: () => conversation.mute(),
    unmute: () => conversation.unmute(),
  };
}
