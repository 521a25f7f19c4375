import { expect, test } from 'vitest'
import { choiceLabel, choiceOf, withCell, type RoleCell } from './role-choice'

test.each<[string, RoleCell[], string]>([
  ['supervisor', ['admin', 'admin'], '机构主管'],
  ['supervisor', ['admin', 'agent', 'admin'], '机构主管·平台客服'],
  ['supervisor', ['admin', 'merchant', 'admin', 'admin'], '语言机构'],
  ['super_admin', ['admin'], '普通用户'],
  ['merchant', ['agent'], '平台客服'],
  ['merchant', ['user'], '普通用户'],
  ['user', ['agent', 'merchant', 'merchant'], '普通用户'],
  ['supervisor', ['agent', 'user'], '机构主管'],
  ['supervisor', ['admin', 'agent', 'user', 'admin'], '机构主管'],
])('a %s after %j is %s', (role, cells, label) => {
  expect(choiceLabel(cells.reduce(withCell, choiceOf({ role })))).toBe(label)
})
