import { AppRegistry, LogBox } from 'react-native';
import { App } from './src/app/App';
import { useAuthStore } from './src/auth/authStore';
import { installErrorReporter } from './src/core/reporting/errorReporter';

// Failures are read in the log, not over the screen.
LogBox.ignoreAllLogs();
installErrorReporter({ userId: () => useAuthStore.getState().user?.id ?? '' });
AppRegistry.registerComponent('veyapp', () => App);
