/** The system's on/off switch. */
export { Switch } from 'react-native';
