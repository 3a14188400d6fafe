import '@expo/metro-runtime';
import { AppRegistry, type RootTag } from 'react-native';
import { App } from './src/app/App';
import { installErrorReporter } from './src/core/errorReporter';
import { ownUserId } from './src/session/ownUser';

installErrorReporter({ userId: ownUserId });
AppRegistry.registerComponent('veyapp', () => App);
// In a browser the tag is the element itself.
const rootTag = document.getElementById('root') as unknown as RootTag;
AppRegistry.runApplication('veyapp', { rootTag, initialProps: {} });
