import { StyleSheet, View } from 'react-native';
import { Answers, FormColumn, Input, Labelled, SaveBar, SelectField, Textarea } from '..';
import { Sample } from './Sample';

export function Forms() {
  const ignore = () => {};
  return (
    <>
      <Sample name="FormColumn" fillsWidth>
        <View style={styles.screen}>
          <FormColumn>
            <Input label="标题" placeholder="请输入标题" />
            <Textarea label="说明" placeholder="写下要做的事" />
          </FormColumn>
        </View>
      </Sample>
      <Sample name="SelectField">
        <Labelled label="负责人">
          <SelectField accessibilityLabel="负责人" value="" placeholder="请选择" onPress={ignore} />
        </Labelled>
        <SelectField accessibilityLabel="部门" value="产品部" onPress={ignore} />
        <SelectField accessibilityLabel="停用" value="停用" disabled onPress={ignore} />
      </Sample>
      <Sample name="Answers">
        <Answers onConfirm={ignore} onCancel={ignore} />
        <Answers confirmText="提交" loading onConfirm={ignore} onCancel={ignore} />
      </Sample>
      <Sample name="SaveBar" fillsWidth>
        <SaveBar title="保存" error="" isSaving={false} onSave={ignore} />
        <SaveBar title="保存" error="" isSaving onSave={ignore} />
        <SaveBar title="保存" error="请输入标题" isSaving={false} onSave={ignore} />
        <SaveBar
          title="保存"
          error="任务已被修改，请查看最新内容后再试"
          overwritten={['任务标题：发布前检查']}
          isSaving={false}
          onSave={ignore}
        />
      </Sample>
    </>
  );
}

/** A form fills a screen; this one is low enough to make it scroll. */
const styles = StyleSheet.create({ screen: { height: 240 } });
