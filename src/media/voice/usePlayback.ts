import { useEffect, useEffectEvent, useState } from 'react';
import { create } from 'zustand';
import { logError } from '../../core/log';
import { endRecording, holdRecording } from '../../platform/audio/oneRecording';
import { playRecording } from '../../platform/audio/playback';
import { FileCacheType } from '../../storage';
import { useFileCache } from '../../storage/fileCache/useFileCache';
import { showToast } from '../../ui';

const useHeard = create<{ id?: string }>(() => ({}));

/** The message that is heard. Its sound ends with its bubble, so a list must not take that away. */
export const useHeardMessage = () => useHeard(({ id }) => id);

/** From the cache where the recording is there, else from the network. */
export function usePlayback(uri: string, id?: string) {
  const { localPath } = useFileCache(uri, FileCacheType.VOICE, true);
  const [isPlaying, setIsPlaying] = useState(false);
  // A copy that arrives meanwhile doesn't cut off what is being heard.
  const play = useEffectEvent(() =>
    playRecording(localPath ?? uri, error => {
      setIsPlaying(false);
      if (!error) return;
      logError('Failed to load sound:', error);
      showToast('语音播放失败');
    }),
  );
  useEffect(() => {
    if (!isPlaying) return;
    endRecording();
    const stop = play();
    const letGo = holdRecording(() => {
      stop();
      setIsPlaying(false);
    });
    useHeard.setState({ id });
    return () => {
      letGo();
      stop();
      // The next one may have begun.
      if (useHeard.getState().id === id) useHeard.setState({ id: undefined });
    };
  }, [isPlaying, id]);
  return { isPlaying, toggle: () => setIsPlaying(!isPlaying) };
}
