/** Only the bundler can list a folder of pictures. */
export { emojiPicture } from '../../src/platform/media/emojiPictures.web';
