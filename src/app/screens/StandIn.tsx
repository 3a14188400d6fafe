import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { IconButton } from '../../ui/controls/IconButton';
import { Screen } from '../../ui/screens/Screen';
import { ScreenHeader } from '../../ui/screens/ScreenHeader';

/** The page that shows in place of a screen which would have drawn the way back itself. */
export function StandIn({ children }: { children: ReactNode }) {
  const navigation = useNavigation();
  return (
    <Screen safeArea={false}>
      <StackHeader title="" goBack={navigation.canGoBack() ? navigation.goBack : undefined} />
      {children}
    </Screen>
  );
}

export function StackHeader({ title, goBack }: { title: string; goBack?: () => void }) {
  const back = goBack && (
    <IconButton icon="arrow-left" accessibilityLabel="返回" onPress={() => goBack()} />
  );
  return <ScreenHeader title={title} left={back} />;
}
