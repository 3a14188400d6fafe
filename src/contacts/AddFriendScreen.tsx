import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useCurrentCompany } from '../auth/workspace/currentCompany';
import type { ScreenProps } from '../core/navigation/routes';
import { type FoundUser, friendApi } from '../im/people/friendApi';
import {
  AppText,
  type AppTheme,
  Avatar,
  BackButton,
  besideField,
  Checkbox,
  GroupedScreen,
  ListRow,
  LoadingState,
  RowSection,
  ScreenHeader,
  SearchBar,
  SearchEmpty,
  SettingsSection,
  useAction,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';
import { ApplyDialog } from './ApplyDialog';

export function AddFriendScreen({ inviteAsCustomer = false }: ScreenProps<'AddFriend'>) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const [query, setQuery] = useState('');
  const [isApplying, setIsApplying] = useState(false);
  const [asCustomer, setAsCustomer] = useState(inviteAsCustomer);
  const isInCompany = useCurrentCompany() !== undefined;
  /** Null when the search has found nobody. */
  const [found, setFound] = useState<FoundUser | null>();
  const name = found?.nickname || found?.username || '';

  /** Searched for last: an earlier search may still bring somebody, or fail. */
  const wanted = useRef('');
  const find = (keyword: string) =>
    friendApi.searchFriend(keyword).catch(error => {
      if (keyword === wanted.current) throw error;
      return null;
    });
  const search = useAction(find, {
    failureTitle: '搜索失败',
    failure: '网络异常，请稍后重试',
    itemOf: keyword => keyword,
    onDone: (user, keyword) => {
      if (keyword !== wanted.current) return;
      setFound(user?.nickname || user?.username || user?.phone ? user : null);
      setAsCustomer(inviteAsCustomer);
    },
  });
  const searchFor = (keyword: string) => {
    wanted.current = keyword;
    setFound(undefined);
    if (keyword) void search.run(keyword);
  };
  const type = (text: string) => {
    setQuery(text);
    if (text === '') searchFor('');
  };

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader title="添加朋友" left={<BackButton />} />
      <SearchBar
        value={query}
        onChangeText={type}
        onSubmitEditing={() => searchFor(query.trim())}
        placeholder="输入手机号或澄语号搜索"
        autoFocus
      />
      <ScrollView contentContainerStyle={styles.content} {...besideField}>
        {search.isBusy && found === undefined && <LoadingState style={styles.note} />}
        {found === null && <SearchEmpty title="未找到该用户" style={styles.note} />}
        {found && (
          <SettingsSection>
            <ListRow
              title={name}
              subtitle={found.account ? `澄语号：${found.account}` : `手机号：${found.phone}`}
              leading={<Avatar source={{ uri: found.avatar }} name={name} size={50} />}
              onPress={() => setIsApplying(true)}
            />
          </SettingsSection>
        )}
        {found && isInCompany && (
          <SettingsSection>
            <View style={styles.option}>
              <Checkbox label="邀请成为客户" checked={asCustomer} onChange={setAsCustomer} />
              <AppText variant="footnote" tone="tertiary">
                对方同意后成为你名下的客户
              </AppText>
            </View>
          </SettingsSection>
        )}
        <RowSection leadingWidth={24}>
          <ListRow
            title="扫一扫"
            subtitle="扫描二维码名片"
            leading={<Icon name="line-scan" />}
            onPress={() => navigation.navigate('Scan')}
          />
          <ListRow
            title="手机联系人"
            subtitle="添加手机通讯录中的好友"
            leading={<Icon name="contacts-outline" />}
            onPress={() => navigation.navigate('PhoneContacts')}
          />
          <ListRow
            title="我的二维码"
            leading={<Icon name="qrcode" />}
            onPress={() => navigation.navigate('MyQrCode')}
          />
        </RowSection>
      </ScrollView>
      <ApplyDialog
        visible={isApplying}
        asCustomer={asCustomer}
        onLeave={navigation.goBack}
        onClose={() => setIsApplying(false)}
        person={{ userId: found?.username ?? '', name }}
      />
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, gap: spacing.space4 },
    option: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space3 },
    note: { minHeight: 160 },
  });
