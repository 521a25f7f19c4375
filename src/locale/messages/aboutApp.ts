import type { MessageFamily } from '../family'

/** About page. The filing number is a setting and follows `icpLabel`. */
export const aboutApp = {
  title: ['关于Tarnwell', 'About Tarnwell'],
  brandName: ['Tarnwell', 'Tarnwell'],
  versionPrefix: ['版本号：', 'Version: '],
  checkUpdate: ['检查更新', 'Check for updates'],
  checking: ['正在检查…', 'Checking…'],
  alreadyLatest: ['当前已是最新版本', 'You are on the latest version'],
  updateAvailable: ['有可用更新 {version}', 'Update available {version}'],
  updateAvailableShort: ['有可用更新', 'Update available'],
  checkFailed: ['检查更新失败，请稍后重试', 'Update check failed. Please try again later.'],
  icpLabel: ['ICP备案号：', 'ICP: '],
  icpCopied: ['备案查询链接已复制', 'ICP link copied'],
  copyright: ['© 2026 Tarnwell 版权所有', '© 2026 Tarnwell. All rights reserved.'],

  version: ['版本', 'Version'],
  newVersionTitle: ['发现新版本', 'Update Available'],
  newVersionText: ['有新版本可用，建议更新。', 'A new version is available.'],
  update: ['立即更新', 'Update'],
  later: ['稍后', 'Later'],
  downloading: ['下载中…', 'Downloading…'],
  installing: ['正在安装…', 'Installing…'],
  linkCopied: ['链接已复制', 'Link copied'],
} satisfies MessageFamily
