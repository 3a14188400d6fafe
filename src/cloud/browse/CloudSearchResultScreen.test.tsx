import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent } from '@testing-library/react-native';
import { getCurrentRouteSnapshot, setNavigationRef } from '../../core/navigation/navigation';
import { queryClient } from '../../core/query/queryClient';
import { CloudSearchResultScreen } from './CloudSearchResultScreen';

const Stack = createNativeStackNavigator();

test('the open route names what is searched for, since the assistant works on that', async () => {
  await render(
    <QueryClientProvider client={queryClient}>
      <NavigationContainer ref={setNavigationRef}>
        <Stack.Navigator screenOptions={{ headerShown: false }}>
          <Stack.Screen name="CloudSearchResult">{() => <CloudSearchResultScreen />}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </QueryClientProvider>,
  );
  await userEvent.type(screen.getByLabelText('搜索'), '报价');
  expect(getCurrentRouteSnapshot()).toMatchObject({ params: { keyword: '报价' } });
});
