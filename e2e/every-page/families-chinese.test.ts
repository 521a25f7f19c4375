/*
 * Opens guest and parent pages in Chinese, each from home.
 */
import { walkPages } from './walk'

walkPages('families', 'zh-CN')
