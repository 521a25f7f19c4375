import type { MessageFamily } from '../family'

/** The favorites page. */
export const favoritesPage = {
  title: ['我的收藏', 'Favorites'],
  emptyTitle: ['暂无收藏', 'No favorites yet'],
  emptyDesc: ['在机构或课程详情页点击收藏，会显示在这里', 'Tap Favorite on a school or course detail page'],
  emptyBtn: ['去首页逛逛', 'Browse home'],
  filterEmpty: ['当前分类下暂无收藏', 'No favorites in this category'],
  totalCount: ['共 {n} 条', '{n} saved'],
  oneItem: ['共 {n} 条', '{n} saved'],
  selectAll: ['全选', 'Select all'],
  selectedCount: ['已选 {n} 条', '{n} selected'],
  delete: ['删除', 'Delete'],
  deleteTitle: ['删除收藏', 'Remove favorites'],
  deleteConfirm: ['确定删除已选的 {n} 条收藏？', 'Remove {n} selected favorite(s)?'],
  deleted: ['已删除', 'Removed'],
} satisfies MessageFamily
