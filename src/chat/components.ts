/**
 * What a chat is drawn with, under one import. It brings the code of all of them: who needs one
 * takes it from its own file.
 */
export { MediaPreview } from '../media/preview/MediaPreview';
export { VideoPlayerModal } from '../media/preview/VideoPlayerModal';
export { ImageMessage } from '../media/views/ImageMessage';
export { VideoMessage } from '../media/views/VideoMessage';
export { VoiceMessage } from '../media/voice/VoiceMessage';
export { AlphabetIndex } from '../people/AlphabetIndex';
export { PrivacyConsentModal } from '../signin/PrivacyConsentModal';
export { ContactItem, type ContactItemData } from '../ui/contacts/ContactItem';
export { SectionHeader } from '../ui/contacts/SectionHeader';
export { SearchBar } from '../ui/controls/SearchBar';
export { ChatBubble } from './messages/bubble/ChatBubble';
export { MessageList } from './messages/MessageList';
export { MessageActionSheet } from './messages/menu/MessageActionSheet';
export { ChatToolbar } from './toolbar/ChatToolbar';
export { VoiceRecorder } from './voice/VoiceRecorder';
