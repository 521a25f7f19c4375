import { cefrPage } from './cefrPage'
import { dataAdmin } from './dataAdmin'
import { instEdit } from './instEdit'
import { merchantCs } from './merchantCs'
import { merchantReviews } from './merchantReviews'
import { sportCs } from './sportCs'
import { userManageCs } from './userManageCs'

/** What only pages of staff and schools and the level test say. It travels with these pages. */
export const LATE_MESSAGE_TABLES = {
  instEdit,
  dataAdmin,
  merchantReviews,
  merchantCs,
  sportCs,
  userManageCs,
  cefrPage,
}
