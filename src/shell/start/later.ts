/** What the start leaves for later. One file, which comes after the first picture and so doesn't hold up the first page. */
export { loadCachedCefrProfiles } from '@/records/learners/cached-profiles'
export { flushPendingAffiliateBindWithRetry } from '../promotion/referral-binding'
export { ensurePushPermission } from '../push/push-permission'
export { checkForAppUpdate } from '../update/app-update'
