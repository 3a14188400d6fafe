import { useQuery } from '@tanstack/react-query';
import { StyleSheet } from 'react-native';
import { CachedImage } from '../../../media/views/CachedImage';
import { videoFiles } from '../../../platform/video/videoFiles';

/** The first frame of a video on the device; nothing for one that can't be played here. */
export function VideoStill({ path }: { path: string }) {
  const { data: frame } = useQuery({
    queryKey: ['videoStill', path],
    queryFn: () => videoFiles.frameAt(path, { seconds: 0, maxSide: 270 }),
    retry: false,
  });
  return (
    frame && <CachedImage uri={frame.path} resizeMode="cover" style={StyleSheet.absoluteFill} />
  );
}
