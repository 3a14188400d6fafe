/** What the toolbar under the input offers. */

import type { ComponentType } from 'react';
import { openRoute } from '../../core/navigation/navigation';
import { isBotSession } from '../../im/people/bots';
import { isBot } from '../../im/people/friendStore';
import { pickFile, pickMedia, takePhoto } from '../../media/pick/pick';
import { offerCall } from '../room/features/call';
import { pickFavorite } from '../room/features/favorites';
import { openSearch } from '../room/features/openSearch';
import { openScheduleMenu } from '../room/features/plans';
import type { Room } from '../roomContext';
import { sendPicked } from './sendPicked';
import {
  CallIcon,
  CameraIcon,
  FileIcon,
  glyph,
  LocationIcon,
  PhotoIcon,
  ScheduleIcon,
  type ToolIconProps,
} from './toolIcons';

export interface Tool {
  label: string;
  Icon: ComponentType<ToolIconProps>;
  /** Always, when left out. */
  isOffered?(room: Room): boolean;
  /** The toolbar has closed by then. */
  run(room: Room): unknown;
}

/** In the order of the grid. */
export const TOOLS: readonly Tool[] = [
  { label: '相册', Icon: PhotoIcon, run: room => sendPicked(pickMedia({ limit: 9 }), room) },
  { label: '相机', Icon: CameraIcon, run: room => sendPicked(takePhoto(), room) },
  { label: '位置', Icon: LocationIcon, run: () => openRoute('LocationPicker') },
  { label: '文件', Icon: FileIcon, run: room => sendPicked(pickFile(), room) },
  {
    label: '通话',
    Icon: CallIcon,
    isOffered: ({ peer }) => peer.isGroup || !isBotSession(peer.id),
    run: offerCall,
  },
  { label: '搜索', Icon: glyph('magnify'), run: openSearch },
  {
    label: '日程',
    Icon: ScheduleIcon,
    isOffered: ({ peer }) => peer.isGroup || !isBot(peer.id),
    run: openScheduleMenu,
  },
  { label: '收藏', Icon: glyph('star-outline'), run: pickFavorite },
];
