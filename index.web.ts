// Fetches what `import()` asks for.
import 'expo';
import { AppRegistry, type RootTag } from 'react-native';
import { App } from './src/app/App';
import { useAuthStore } from './src/auth/authStore';
import { installErrorReporter } from './src/core/reporting/errorReporter';
import { keepListsDrawing } from './src/platform/screen/listDrawing.web';
import { fillInIdleCallbacks } from './src/platform/system/idleCallbacks.web';

/** What is not chosen is left out of the bundle. */
const Root =
  process.env.EXPO_PUBLIC_ROOT === 'gallery'
    ? (require('./src/ui/gallery/Gallery') as typeof import('./src/ui/gallery/Gallery')).Gallery
    : App;

installErrorReporter({ userId: () => useAuthStore.getState().user?.id ?? '' });
keepListsDrawing();
fillInIdleCallbacks();
AppRegistry.registerComponent('veyapp', () => Root);
// In a browser the tag is the element itself.
const rootTag = document.getElementById('root') as unknown as RootTag;
AppRegistry.runApplication('veyapp', { rootTag, initialProps: {} });
