/*
 * Opens pages of the remaining accounts in English, freshly started.
 */
import { walkPages } from './walk'

walkPages('staff', 'en-US')
