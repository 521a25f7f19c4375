import type { MessageFamily } from '../family'

/** The workbench of schools and staff. */
export const workbench = {
  ofSchool: ['语言机构工作台', 'School workbench'],
  n1On1Coach: ['1对1私教', '1-on-1 Coach'],
  physicalFitness: ['体适能', 'Physical Fitness'],
  administration: ['管理与服务', 'Administration'],
} as const satisfies MessageFamily
