import type { MessageFamily } from '../family'

/** The wishlist in all its places: tab, full page, sheet and checkout. */
export const cart = {
  title: ['愿望清单', 'Wishlist'],
  emptyTitle: ['清单还是空的', 'Your wishlist is empty'],
  emptyDesc: [
    '在详情页加入清单后，可在此勾选并提交付款',
    'Save schools, stays, sports and trips from detail pages, then select and checkout here.',
  ],

  loginTitle: ['登录后管理你的清单', 'Sign in to manage your list'],
  loginDesc: ['加入清单、对比与提交付款需登录账号', 'Add to list, compare and checkout require an account'],
  goHome: ['去首页逛逛', 'Browse Home'],

  filterEmpty: ['当前分类下暂无清单项', 'No items in this category'],
  totalCount: ['共 {n} 条', '{n} items'],
  oneItem: ['共 {n} 条', '{n} item'],

  compareTip: ['请勾选「{category}」同类项目，至少 2 项、最多 {max} 项', 'Select 2–{max} items in 「{category}」'],
  listTip: ['请勾选「清单项目」支持单个或多个合并付款', 'Select 「wish list items」 to pay individually or together'],
  manageTip: [
    '请勾选「清单项目」支持单个或多个合并删除',
    'Select 「wish list items」 to delete individually or in batch',
  ],
  exitCompare: ['退出对比', 'Exit Compare'],
  exitManage: ['退出管理', 'Exit Manage'],

  selectedOfMax: ['已选 {n} / {max}', '{n} / {max} selected'],
  selectedRows: ['已选 {n} 条', '{n} selected'],
  startCompare: ['开始对比', 'Compare'],
  selectAll: ['全选', 'Select All'],

  submitPay: ['提交付款', 'Checkout'],
  submitPayWithPrice: ['提交付款 {price}', 'Checkout {price}'],
  submitPayCount: ['提交付款({n})', 'Checkout ({n})'],

  selectClassTuition: ['请选择班级与学费', 'Select class & tuition'],
  editSelection: ['修改 ›', 'Edit ›'],
  noDescription: ['暂无简介', 'No description'],

  toolbarList: ['清单', 'Wishlist'],
  toolbarCompare: ['对比', 'Compare'],
  toolbarManage: ['管理', 'Manage'],

  categoryAll: ['全部', 'All'],
  categoryEnglish: ['英语', 'English'],
  categoryStay: ['住宿', 'Stay'],
  categorySport: ['运动', 'Sport'],
  categoryTravel: ['旅游', 'Travel'],
  categoryLife: ['生活', 'Life'],
  sameSubCategory: ['同一二级分类', 'Same subcategory'],
  institutionSub: ['语言机构', 'Language Academies'],

  compareMaxItems: ['最多选择 {max} 项对比', 'Select up to {max} items to compare'],
  optionsUpdated: ['已更新选项', 'Options updated'],
  selectItemsToSubmit: ['请选择要提交的项目', 'Select items to submit'],
  placeOrder: ['提交订单', 'Place order'],
  pay: ['支付 {price}', 'Pay {price}'],
  confirmSubmitPay: ['确认提交付款', 'Confirm Checkout'],
  submitPayDeadline: ['已提交，请在24小时内完成支付', 'Submitted — complete payment within 24 hours'],
  orderSubmitDisabled: ['订单功能暂未开放，请稍后再试', 'Orders are not open yet. Please try again later.'],
  compareMinItems: ['请至少选择 2 项同类清单', 'Select at least 2 items in the same category'],
  compareSheetEmpty: ['暂无可选项，可点上方搜索添加', 'Nothing here yet — tap above to search'],
  compareOnlySame: ['只能对比同类项目', 'Compare items in the same category only'],

  deleteItemTitle: ['删除清单项', 'Remove from Wishlist'],
  deleteItemConfirm: ['确定删除「{title}」？', 'Remove 「{title}」 from wishlist?'],
  deleteBatchConfirm: ['确定删除已选的 {n} 条？', 'Remove {n} selected item(s) from wishlist?'],
  deleted: ['已删除', 'Removed'],
  defaultItemTitle: ['该清单项', 'This item'],

  loginToSubmitPay: ['提交付款请先登录', 'Sign in to checkout'],
  completeClassTuition: ['请先完善「{title}」的班级与学费选项', 'Complete class & tuition for 「{title}」'],
  payConfirmClass: ['   班级：{value}', '   Class: {value}'],
  payConfirmTuition: ['   学费：{value}', '   Tuition: {value}'],
  payConfirmTerm: ['   开课：{value}', '   Start: {value}'],
  payConfirmAmount: ['   应付：{price}', '   Due: {price}'],
  payConfirmChanged: ['   价格已更新，之前是 {before}', '   This is the price now. It was {before}'],
  notAvailable: ['有项目需要重新选择', 'Not available any more'],
  priceIsNow: ['「{title}」价格现为 {price}', '“{title}” is now {price}'],
  priceChanged: ['价格有变，请确认', 'The price has changed'],
  includesFees: ['含附加费用 {fees}', 'incl. fees {fees}'],
  excludesFees: ['不含附加费用 {fees}', 'fees not included: {fees}'],
  notSelected: ['未选择', 'Not selected'],
  selectionClass: ['班级：{value}', 'Class: {value}'],
  selectionTuition: ['学费：{value}', 'Tuition: {value}'],
  tuitionPrefix: ['学费：', 'Tuition: '],

  sheetTitle: ['清单', 'Wishlist'],
  sheetTitleCount: ['清单 ({n})', 'Wishlist ({n})'],
  sheetEmptySub: ['加入后可在此提交付款', 'Saved items appear here for checkout'],
  viewFullCart: ['查看完整愿望清单 ›', 'View Full Wishlist ›'],

  nothingToSubmit: ['没有可提交的项目', 'No items to submit'],
  invalidItem: ['无效项目', 'Invalid item'],
  alreadyInCart: ['已在报名清单中', 'Already in wishlist'],
  selectToDelete: ['请选择要删除的项目', 'Select items to delete'],
  itemNotFound: ['项目不存在', 'Item not found'],
  selectToPay: ['请选择要支付的项目', 'Select items to pay'],

  feesInBrackets: ['（{fees}）', ' ({fees})'],
  itIsBack: ['{message}。已放回报名清单', '{message}. It is back on your wishlist'],
} satisfies MessageFamily
