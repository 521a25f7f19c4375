import type { MessageFamily } from '../family'

/** The browsing history page. */
export const historyPage = {
  title: ['历史浏览', 'History'],
  emptyTitle: ['暂无浏览记录', 'No browsing history'],
  emptyDesc: ['浏览过的机构与课程会显示在这里', 'Schools and courses you viewed will appear here'],
  emptyBtn: ['去首页逛逛', 'Browse home'],
  filterEmpty: ['当前分类下暂无浏览记录', 'No history in this category'],
  totalCount: ['共 {n} 条', '{n} items'],
  oneItem: ['共 {n} 条', '{n} item'],
  clearAll: ['清空', 'Clear'],
  selectAll: ['全选', 'Select all'],
  selectedCount: ['已选 {n} 条', '{n} selected'],
  delete: ['删除', 'Delete'],
  deleteTitle: ['删除记录', 'Remove history'],
  deleteConfirm: ['确定删除已选的 {n} 条浏览记录？', 'Remove {n} selected item(s)?'],
  deleted: ['已删除', 'Removed'],
  clearTitle: ['清空记录', 'Clear history'],
  clearConfirm: ['确定清空全部浏览记录？', 'Clear all browsing history?'],
  cleared: ['已清空', 'Cleared'],
  timeJustNow: ['刚刚', 'Just now'],
  timeMinutesAgo: ['{n} 分钟前', '{n} min ago'],
  timeToday: ['今天 {time}', 'Today {time}'],
  timeYesterday: ['昨天 {time}', 'Yesterday {time}'],
} satisfies MessageFamily
