/** Pictures, videos and files as messages. Keyed by the message: the list uses its rows again. */

import { useState } from 'react';
import { isHttpUrl } from '../../../core/webAddress';
import { useMessageStore } from '../../../im/messages/messageStore';
import { MediaPreview } from '../../../media/preview/MediaPreview';
import { type MediaPreviewItem, sourceMessageOf } from '../../../media/preview/previewItem';
import { FileMessage } from '../../../media/views/FileMessage';
import { ImageMessage } from '../../../media/views/ImageMessage';
import { VideoMessage } from '../../../media/views/VideoMessage';
import type { DisplayMessage } from '../../displayMessage';
import { type Room, useRoom } from '../../roomContext';
import type { MessageViewProps } from '../messageView';
import { fileOf } from './fileOf';

export const PictureBubble = (props: MessageViewProps) => (
  <Picture key={props.message.id} {...props} />
);

function Picture({ message, openMenu }: MessageViewProps) {
  const room = useRoom();
  const { uri, thumbnailUrl, width, height } = pictureOf(message);
  // An own picture stays as it showed while it was uploaded.
  const [thumbnailUri] = useState(isHttpUrl(uri) ? thumbnailUrl : uri);
  return (
    <ImageMessage
      images={[{ uri, thumbnailUri, width, height }]}
      uploadProgress={useUploadProgress(message)}
      onOpen={room ? () => previewPictures(room, message) : undefined}
      onImageLongPress={openMenu}
    />
  );
}

export function VideoBubble({ message, openMenu }: MessageViewProps) {
  const room = useRoom();
  const { duration, thumbnailUrl } = fileOf(message);
  const play = (room: Room) => (video: MediaPreviewItem) =>
    preview(room, [{ ...video, sourceMessage: sourceMessageOf(message.id, room) }], 0);
  return (
    <VideoMessage
      key={message.id}
      {...useAttachment(message)}
      duration={message.extra?.duration ?? duration}
      thumbnailUrl={thumbnailUrl}
      onOpen={room ? play(room) : undefined}
      onLongPress={openMenu}
    />
  );
}

export function FileBubble({ message, openMenu }: MessageViewProps) {
  return <FileMessage key={message.id} {...useAttachment(message)} onLongPress={openMenu} />;
}

function pictureOf(message: DisplayMessage): MediaPreviewItem {
  const { url, thumbnailUrl } = fileOf(message);
  const { width, height } = message.extra ?? {};
  return { type: 'image', uri: url, thumbnailUrl, width, height };
}

function useAttachment(message: DisplayMessage) {
  const { url: fileUrl, name: fileName, size: fileSize, mimeType } = fileOf(message);
  const uploadProgress = useUploadProgress(message);
  return { fileUrl, fileName, fileSize, mimeType, timestamp: message.timestamp, uploadProgress };
}

const useUploadProgress = ({ id, extra }: DisplayMessage) =>
  useMessageStore(({ uploadProgress }) => (extra?.uploading ? uploadProgress[id] : undefined));

/** A swipe leads to the other pictures that the room has loaded. */
function previewPictures(room: Room, tapped: DisplayMessage): void {
  const pictures = room.getMessages().filter(({ type }) => type === 'image');
  const items = pictures.map(message => ({
    ...pictureOf(message),
    sourceMessage: sourceMessageOf(message.id, room),
  }));
  preview(
    room,
    items,
    pictures.findIndex(({ id }) => id === tapped.id),
  );
}

/** Over the room, not in the bubble, which a new message may push off the screen. */
function preview(room: Room, items: MediaPreviewItem[], initialIndex: number): void {
  room.present(close => (
    <MediaPreview
      visible
      items={items}
      initialIndex={initialIndex}
      onClose={close}
      onLocateMessage={index => room.locate(items[index]?.sourceMessage?.id ?? '')}
    />
  ));
}
