import { openCardUrl } from '../core/navigation/navigation';
import { extractFirstUrl } from '../core/webAddress';
import type { MessageHit } from './hits';

export const openFirstLink = ({ text }: MessageHit) => openCardUrl(extractFirstUrl(text) ?? '');
