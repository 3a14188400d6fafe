import { AppRegistry, LogBox } from 'react-native';
import { App } from './src/app/App';
import { installErrorReporter } from './src/core/errorReporter';
import { ownUserId } from './src/session/ownUser';

// Failures are read in the log, not over the screen.
LogBox.ignoreAllLogs();
installErrorReporter({ userId: ownUserId });
AppRegistry.registerComponent('veyapp', () => App);
