import { AppRegistry, LogBox } from 'react-native';
import { App } from './src/app/App';
import { ownUserId } from './src/auth/ownUser';
import { installErrorReporter } from './src/core/reporting/errorReporter';

// Failures are read in the log, not over the screen.
LogBox.ignoreAllLogs();
installErrorReporter({ userId: ownUserId });
AppRegistry.registerComponent('veyapp', () => App);
