import { useQuery } from '@tanstack/react-query';
import { ScrollView } from 'react-native';
import { userApi } from '../../auth/userApi';
import { CodeCard } from '../../people/CodeCard';
import { GroupedScreen, useAppTheme } from '../../ui';

export function MyQrCodeScreen() {
  const { spacing } = useAppTheme();
  // Asked at each opening: name and picture may have changed.
  const query = useQuery({ queryKey: ['myQrcode'], queryFn: userApi.getMyQrcode, staleTime: 0 });
  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={{ padding: spacing.space6 }}>
        <CodeCard
          query={query}
          label="我的二维码"
          detail="扫一扫二维码，加我好友"
          hint="用 澄语 扫一扫，添加好友"
        />
      </ScrollView>
    </GroupedScreen>
  );
}
