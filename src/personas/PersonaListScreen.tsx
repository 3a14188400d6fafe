import { useNavigation } from '@react-navigation/native';
import { ActionBar, Button, Empty, GroupedScreen } from '../ui';
import { CardList } from './CardList';
import { PersonaCard } from './PersonaCard';
import { usePersonaList } from './queries';

export function PersonaListScreen() {
  const navigation = useNavigation();
  return (
    <GroupedScreen safeArea={false}>
      <CardList
        query={usePersonaList()}
        keyOf={({ id }) => id}
        renderItem={persona => <PersonaCard persona={persona} />}
        empty={<Empty description="还没有虚拟人格，点击下方按钮创建" />}
      />
      <ActionBar>
        <Button
          size="large"
          title="创建虚拟人格"
          onPress={() => navigation.navigate('PersonaCreate')}
        />
      </ActionBar>
    </GroupedScreen>
  );
}
