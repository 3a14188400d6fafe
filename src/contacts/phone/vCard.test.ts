import { readVCards } from './vCard';

test('reads the name and the first number from what phones export', () => {
  const cards = [
    ['FN:Ann\\, at wo', ' rk', 'item1.TEL;type=CELL:+86 138-0000-0005', 'TEL:2'],
    ['FN;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:=E9=99=88=', '=E9=9D=99', 'TEL;VALUE=uri:tel:1'],
    ['NOTE:none', 'PHOTO;ENCODING=b:AA==', 'N:吴;昊;;;'],
  ];
  const file = cards.flatMap(lines => ['BEGIN:VCARD', ...lines, 'END:VCARD']).join('\r\n');
  expect(readVCards(file)).toEqual([
    { name: 'Ann, at work', phone: '+86 138-0000-0005' },
    { name: '陈静', phone: '1' },
    { name: '吴昊', phone: '' },
  ]);
});
