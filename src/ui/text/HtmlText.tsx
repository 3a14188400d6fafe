import { View } from 'react-native';
import { lazyScreen } from '../screens/lazyScreen';

/** Few screens show HTML: its reader is fetched by the first that does. */
export const HtmlText = lazyScreen(async () => (await import('./HtmlContent')).HtmlContent, View);
