/** Who the seed knows, by their numbers. */
export const PEOPLE = {
  张伟: '13800000001',
  李娜: '13800000002',
  王芳: '13800000003',
  刘洋: '13800000004',
};
export type Person = keyof typeof PEOPLE;
