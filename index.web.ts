import '@expo/metro-runtime';
import { AppRegistry } from 'react-native';
import { App } from './src/app/App';

const rootTag = document.getElementById('root');
if (!rootTag) throw new Error('the page has no #root');

AppRegistry.registerComponent('veyapp', () => App);
AppRegistry.runApplication('veyapp', { rootTag });
