/** What the profile tab offers beyond a family's own things, by the role of whoever is signed in. */
import { SPORTS_CLASS } from '@/model/hub/hub-tables'
import type { MessageKey } from '@/locale/lookup'
import { pushPage } from '@/phone/pages'
import { isSportCsAgentUser } from '@/session/current-role'
import { getCurrentRole } from '@/session/session-store'
import { openAdminEntry } from '@/shell/links/admin-entries'
import type { BackOfficeEntry } from '@/ui/staff/back-office-entry'

const staffHub: BackOfficeEntry = {
  sign: { icon: 'gear' },
  title: 'mine.adminSection',
  text: 'mine.staffHubSub',
  open: () => pushPage('/subPkgAdmin/mine-staff-hub/mine-staff-hub'),
}

const materials: BackOfficeEntry = {
  sign: { icon: 'cart' },
  title: 'mine.materialManage',
  text: 'mine.materialManageDesc',
  open: () => openAdminEntry('teaching-material'),
}

const sportSupport: BackOfficeEntry = {
  sign: { emoji: '🏃' },
  title: 'mine.sportCsSection',
  text: 'mine.sportCsSectionSub',
  open: () => pushPage('/subPkgAdmin/mine-sport-cs-hubs/mine-sport-cs-hubs'),
}

/**
 * Each call builds a new entry whose tap handler keeps the `initNav` it was given, so the section
 * is settled when the list is built and not when the entry is tapped.
 */
function dataPage(text: MessageKey, initNav = ''): BackOfficeEntry {
  return { sign: { icon: 'addlist' }, title: 'mine.dataManage', text, open: () => openAdminEntry('admin', { initNav }) }
}

/**
 * The role is read at the moment of the call, so a caller has to ask again after the role changes.
 * A role without a case gets an empty list.
 */
export function listBackOfficeEntries(): BackOfficeEntry[] {
  switch (getCurrentRole()) {
    case 'admin':
      return [staffHub, dataPage('mine.dataManageAdminDesc'), materials]
    case 'supervisor':
      return [dataPage('mine.dataManageSupervisorDesc'), materials]
    case 'sport_supervisor':
      // This role gets neither the staff hub nor the materials, and its data page is the one entry
      // opened with `SPORTS_CLASS`.
      return [dataPage('mine.dataManageSportSupervisorDesc', SPORTS_CLASS)]
    default:
      return []
  }
}

/**
 * Decided by its own check and not by the switch above, so a page that wants both kinds must call
 * both functions.
 */
export function listSportAgentEntries(): BackOfficeEntry[] {
  return isSportCsAgentUser() ? [sportSupport] : []
}
