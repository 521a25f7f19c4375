/*
 * Opens pages of the remaining accounts in Chinese, from home.
 */
import { walkPages } from './walk'

walkPages('staff', 'zh-CN')
