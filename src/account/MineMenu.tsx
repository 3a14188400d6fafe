import { useNavigation } from '@react-navigation/native';
import { APP_CONFIG } from '../core/config';
import { navigateToWebView } from '../core/navigation/navigation';
import { environment } from '../platform/system/environment';
import { ListRow, RowSection } from '../ui';
import { Icon } from '../ui/icons/Icon';

/** The rows about the app itself. */
export function MineMenu() {
  const navigation = useNavigation();
  return (
    <RowSection leadingWidth={24}>
      <ListRow
        title="帮助"
        leading={<Icon name="help-circle-outline" />}
        onPress={() => navigation.navigate('HelpCenter')}
      />
      <ListRow
        title="关于我们"
        leading={<Icon name="information-outline" />}
        onPress={() => navigateToWebView(environment.aboutUrl, '关于我们')}
      />
      {APP_CONFIG.env !== 'prod' && (
        <ListRow
          title="开发"
          leading={<Icon name="code-tags" />}
          onPress={() => navigation.navigate('DeveloperTools')}
        />
      )}
      <ListRow
        title="设置"
        leading={<Icon name="cog-outline" />}
        onPress={() => navigation.navigate('Settings')}
      />
    </RowSection>
  );
}
