import { useState } from 'react';
import {
  Button,
  CaptchaImage,
  Checkbox,
  ChipRow,
  FilterChip,
  IconButton,
  Input,
  Radio,
  RadioCard,
  SearchInput,
  SegmentedControl,
  TabStrip,
  Tag,
  Textarea,
  TextButton,
  Toggle,
} from '..';
import { Icon } from '../icons/Icon';
import { portraits } from './pictures';
import { Sample } from './Sample';

const buttonTypes = ['primary', 'secondary', 'outline', 'ghost', 'danger'] as const;
const tones = ['accent', 'success', 'warning', 'danger', 'quiet'] as const;
const periods = [
  { value: 'day', label: '日' },
  { value: 'week', label: '周' },
  { value: 'month', label: '月' },
];

export function Controls() {
  const [text, setText] = useState('');
  const [query, setQuery] = useState('周报');
  const [isAgreed, setAgreed] = useState(true);
  const [plan, setPlan] = useState('team');
  const [tab, setTab] = useState('day');
  const ignore = () => {};
  return (
    <>
      <Sample name="Button" inRow>
        {buttonTypes.map(type => (
          <Button key={type} type={type} title={type} />
        ))}
        {buttonTypes.map(type => (
          <Button key={type} type={type} title="提交中" loading />
        ))}
        <Button title="停用" disabled />
        <Button type="outline" title="停用" disabled />
        <Button size="small" type="secondary" title="小" />
        <Button size="medium" type="secondary" title="中" />
        <Button size="large" title="大" />
      </Sample>
      <Sample name="TextButton" inRow>
        <TextButton title="完成" onPress={ignore} />
        <TextButton title="添加" icon="plus-circle-outline" onPress={ignore} />
        <TextButton title="删除" danger onPress={ignore} />
        <TextButton title="停用" disabled />
        <TextButton title="保存" loading />
      </Sample>
      <Sample name="IconButton" inRow>
        <IconButton icon="arrow-left" accessibilityLabel="返回" />
        <IconButton icon="plus-circle-outline" accessibilityLabel="新建" variant="subtle" />
        <IconButton icon="close" accessibilityLabel="关闭" size={18} />
        <IconButton icon="magnify" accessibilityLabel="搜索" disabled />
        <IconButton icon="magnify" accessibilityLabel="搜索" variant="subtle" disabled />
      </Sample>
      <Sample name="Input">
        <Input
          label="手机号"
          required
          placeholder="请输入手机号"
          value={text}
          onChangeText={setText}
        />
        <Input label="密码" password value="secret-8" helper="8 到 20 位，含字母和数字" />
        <Input label="验证码" value="12" error="验证码不正确" rightIcon={<Icon name="close" />} />
        <Input label="企业" value="澄语科技" editable={false} leftIcon={<Icon name="account" />} />
        <Textarea label="说明" placeholder="写下遇到的问题" />
      </Sample>
      <Sample name="SearchInput">
        <SearchInput value="" />
        <SearchInput value={query} onChangeText={setQuery} />
      </Sample>
      <Sample name="CaptchaImage" inRow>
        <CaptchaImage uri="" onRefresh={ignore} />
        <CaptchaImage uri={portraits[0] ?? ''} onRefresh={ignore} />
      </Sample>
      <Sample name="Checkbox">
        <Checkbox
          label="我已阅读并同意用户协议和隐私政策"
          checked={isAgreed}
          onChange={setAgreed}
        />
        <Checkbox label="未选" checked={false} onChange={ignore} />
        <Checkbox label="部分选中" checked={false} indeterminate onChange={ignore} />
        <Checkbox label="停用" checked disabled onChange={ignore} />
      </Sample>
      <Sample name="Radio">
        <Radio label="个人" checked={plan === 'person'} onPress={() => setPlan('person')} />
        <Radio
          label="团队"
          description="最多二十人"
          checked={plan === 'team'}
          onPress={() => setPlan('team')}
        />
        <Radio label="停用" checked={false} disabled onPress={ignore} />
      </Sample>
      <Sample name="RadioCard">
        <RadioCard
          label="个人"
          description="只有自己可以看到"
          checked={plan === 'person'}
          onPress={() => setPlan('person')}
        />
        <RadioCard label="团队" checked={plan === 'team'} onPress={() => setPlan('team')} />
      </Sample>
      <Sample name="SegmentedControl">
        <SegmentedControl value={tab} options={periods} onChange={setTab} />
      </Sample>
      <Sample name="FilterChip" inRow>
        <FilterChip label="全部" selected onPress={ignore} />
        <FilterChip label="未读" selected={false} onPress={ignore} />
        <FilterChip label="提到我的" selected={false} onPress={ignore} />
      </Sample>
      <Sample name="ChipRow">
        <ChipRow value={tab} options={periods} onChange={setTab} />
      </Sample>
      <Sample name="TabStrip">
        <TabStrip
          active={tab}
          tabs={periods.map(({ value, label }, count) => ({ key: value, label, count }))}
          onChange={setTab}
        />
      </Sample>
      <Sample name="Toggle" inRow>
        <Toggle label="启用" value={isAgreed} onValueChange={setAgreed} />
      </Sample>
      <Sample name="Tag" inRow>
        {tones.map(tone => (
          <Tag key={tone} text={tone} tone={tone} />
        ))}
      </Sample>
    </>
  );
}
