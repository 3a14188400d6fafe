import { AppRegistry } from 'react-native';
import { App } from './src/app/App';
import { installErrorReporter } from './src/core/errorReporter';
import { ownUserId } from './src/session/ownUser';

installErrorReporter({ userId: ownUserId });
AppRegistry.registerComponent('veyapp', () => App);
