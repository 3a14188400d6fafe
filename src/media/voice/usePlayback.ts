import { useEffect, useEffectEvent, useState } from 'react';
import { logError } from '../../core/log';
import { endRecording, holdRecording } from '../../platform/audio/oneRecording';
import { playRecording } from '../../platform/audio/playback';
import { FileCacheType } from '../../storage';
import { useFileCache } from '../../storage/fileCache/useFileCache';
import { showToast } from '../../ui';

/** From the cache where the recording is there, else from the network. */
export function usePlayback(uri: string) {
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
    return () => {
      letGo();
      stop();
    };
  }, [isPlaying]);
  return { isPlaying, toggle: () => setIsPlaying(!isPlaying) };
}
