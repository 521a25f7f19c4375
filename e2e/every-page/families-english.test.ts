/*
 * Opens guest and parent pages in English, each freshly started.
 */
import { walkPages } from './walk'

walkPages('families', 'en-US')
