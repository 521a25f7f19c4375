import type { MessageFamily } from '../family'

/** Button labels, progress states and failure toasts that all pages share. */
export const common = {
  confirm: ['确定', 'Confirm'],
  cancel: ['取消', 'Cancel'],
  loading: ['加载中…', 'Loading…'],
  languageSwitched: ['语言已切换', 'Language updated'],
  user: ['用户', 'User'],
  search: ['搜索', 'Search'],
  clear: ['清除', 'Clear'],
  delete: ['删除', 'Delete'],
  save: ['保存', 'Save'],
  saving: ['保存中…', 'Saving…'],
  saved: ['已保存', 'Saved'],
  saveFailed: ['保存失败', 'Save failed'],
  uploading: ['上传中…', 'Uploading…'],
  uploadFailed: ['上传失败', 'Upload failed'],
  operationFailed: ['操作失败', 'Operation failed'],
  submitFailed: ['提交失败', 'Submit failed'],
  submitting: ['提交中…', 'Submitting…'],
  loadFailed: ['加载失败', 'Load failed'],
  scanPhoto: ['拍照识别', 'Scan by camera'],
  scanAlbum: ['从相册选图识别', 'Scan from album'],
} satisfies MessageFamily
