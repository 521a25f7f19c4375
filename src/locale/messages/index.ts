import { aboutApp } from './aboutApp'
import { accountDeletion } from './accountDeletion'
import { accountManage } from './accountManage'
import { accountSecurity } from './accountSecurity'
import { affiliatePromo } from './affiliatePromo'
import { app } from './app'
import { cart } from './cart'
import { changePassword } from './changePassword'
import { chat } from './chat'
import { common } from './common'
import { enrollList } from './enrollList'
import { familyMdac } from './familyMdac'
import { favoritesPage } from './favoritesPage'
import { historyPage } from './historyPage'
import { home } from './home'
import { instDetail } from './instDetail'
import { learner } from './learner'
import { login } from './login'
import { material } from './material'
import { mine } from './mine'
import { msg } from './msg'
import { personalInfo } from './personalInfo'
import { phoneGate } from './phoneGate'
import { phoneVerify } from './phoneVerify'
import { push } from './push'
import { reviewsPage } from './reviewsPage'
import { reviewWrite } from './reviewWrite'
import { settings } from './settings'
import { spouse } from './spouse'
import { sysSettings } from './sysSettings'
import { tab } from './tab'
import { travel } from './travel'

/** The texts that are there from the start: families of keys, each with its Chinese and its English text. */
export const APP_MESSAGE_TABLES = {
  app,
  tab,
  affiliatePromo,
  common,
  push,
  settings,
  personalInfo,
  accountSecurity,
  accountDeletion,
  phoneVerify,
  msg,
  home,
  cart,
  enrollList,
  favoritesPage,
  historyPage,
  reviewsPage,
  mine,
  login,
  changePassword,
  learner,
  familyMdac,
  spouse,
  chat,
  sysSettings,
  accountManage,
  travel,
  material,
  aboutApp,
  phoneGate,
  instDetail,
  reviewWrite,
}
