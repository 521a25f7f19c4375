import { computed, ref, shallowRef, watch } from 'vue'
import { malaysiaDateKey } from '@/base/dates'
import { getAppLocale, t } from '@/locale/lookup'
import { hasMdacPersonalData } from '@/model/arrival-card/form'
import { profileNameLines, resolveProfileLabel, type MdacProfile } from '@/model/arrival-card/profiles'
import { stayItemForTrip, type MdacStayItem } from '@/model/arrival-card/stay'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { pickDate } from '@/phone/layers/select'
import { flushPushLocalMdacTravelersToCloud, refreshMdacTravelers } from '@/records/arrival-card/cloud-sync'
import { deleteMdacProfile, updateMdacProfileStayMark, type StayMark } from '@/records/arrival-card/profile-changes'
import { migrateDraftToProfiles } from '@/records/arrival-card/profile-store'
import { maybeSyncMdacStayReminder } from '@/records/notices/notice-calls'
import { getCurrentUser, getUserOwnerKey } from '@/session/session-store'
import { refreshNotificationSummary } from '@/shell/push/notices'
import type { LoadState } from '@/ui/use-loader'

export interface ListedTraveler extends MdacProfile {
  nameZh: string
  nameEn: string
  stay: MdacStayItem | null
}

function readTravelers(): ListedTraveler[] {
  if (!getCurrentUser()) return []
  return migrateDraftToProfiles()
    .profiles.filter(({ form }) => hasMdacPersonalData(form))
    .sort((a, b) => b.updatedAt - a.updatedAt)
    .map(profile => ({ ...profile, ...profileNameLines(profile.form), stay: stayItemForTrip(profile.form) }))
}

/** The signed-in person's travelers, newest change first, and what can be done to one without opening it. */
export function useTravelerList() {
  const travelers = shallowRef(readTravelers())
  const answer = shallowRef<LoadState>('loading')
  /** The list is empty because the time of what friends have shared is over. */
  const hasExpired = ref(false)
  function showStored(): void {
    const before = travelers.value
    travelers.value = readTravelers()
    const isOver = ({ expiresAt }: ListedTraveler) => expiresAt !== null && Date.parse(expiresAt) <= Date.now()
    if (travelers.value.length === 0) hasExpired.value ||= before.some(isOver)
  }
  watch(getUserOwnerKey, () => {
    answer.value = 'loading'
    showStored()
    hasExpired.value = false
  })

  let refreshes = 0

  async function refreshList(): Promise<void> {
    showStored()
    if (!getCurrentUser()) return
    const owner = getUserOwnerKey()
    refreshes++
    const hasAnswered = await refreshMdacTravelers(owner)
    refreshes--
    if (owner !== getUserOwnerKey()) return
    showStored()
    answer.value = hasAnswered ? 'ready' : 'failed'
    if (travelers.value.some(({ stay }) => stay)) void syncDailyStayNotify()
  }

  function retry(): void {
    answer.value = 'loading'
    void refreshList()
  }

  async function deleteProfile({ id, nameZh, nameEn, label }: ListedTraveler): Promise<void> {
    const owner = getUserOwnerKey()
    const isConfirmed = await showDialog({
      title: t('familyMdac.deleteTitle'),
      text: t('familyMdac.deleteConfirm', { name: nameZh || nameEn || label }),
      confirmText: t('familyMdac.delete'),
      isHarmful: true,
    })
    if (!isConfirmed) return
    deleteMdacProfile(id, owner)
    void refreshList()
    showToast(t('familyMdac.deleted'), { icon: 'success' })
  }

  async function markStay(
    id: string,
    mark: StayMark,
    words: { title: string; text: string; done: string },
  ): Promise<void> {
    const owner = getUserOwnerKey()
    const isConfirmed = await showDialog({
      title: words.title,
      text: words.text,
      confirmText: t('familyMdac.stayMarkConfirm'),
      cancelText: t('familyMdac.stayMarkCancel'),
    })
    if (!isConfirmed) return
    if (!updateMdacProfileStayMark(id, mark, owner).ok) return showToast(t('familyMdac.stayMarkFail'))
    showStored()
    void flushPushLocalMdacTravelersToCloud(owner)
    showToast(words.done)
  }

  function markDeparted({ id }: ListedTraveler): Promise<void> {
    return markStay(
      id,
      { stayStatus: 'departed' },
      {
        title: t('familyMdac.stayMarkDepartedTitle'),
        text: t('familyMdac.stayMarkDepartedConfirm'),
        done: t('familyMdac.stayMarkDepartedDone'),
      },
    )
  }

  /** The planned day of departure has been replaced by the marked one. */
  function takeBackDeparture({ id }: ListedTraveler): void {
    const owner = getUserOwnerKey()
    if (!updateMdacProfileStayMark(id, { stayStatus: '' }, owner).ok) return showToast(t('familyMdac.stayMarkFail'))
    showStored()
    void flushPushLocalMdacTravelersToCloud(owner)
    showToast(t('familyMdac.stayTakenBack'), { duration: 2800 })
  }

  async function markLongVisa({ id, form, stay }: ListedTraveler): Promise<void> {
    const title = t('familyMdac.stayMarkLongVisaTitle')
    const value = form.longVisaExpiry || stay?.singleDeadline
    const date = await pickDate({ title, value, min: malaysiaDateKey() }).catch(() => '')
    if (!date) return
    await markStay(
      id,
      { stayStatus: 'long_visa', longVisaExpiry: date },
      {
        title,
        text: t('familyMdac.stayMarkLongVisaConfirm', { date }),
        done: t('familyMdac.stayMarkLongVisaDone'),
      },
    )
  }

  const lang = () => (getAppLocale() === 'en' ? 'en' : 'zh')

  return {
    travelers: computed(() =>
      travelers.value.map((each, index) => ({ ...each, label: resolveProfileLabel(each.form, index, lang()) })),
    ),
    hasExpired,
    /** Travelers of this phone are shown whether the server answers or not. */
    state: computed(() => (travelers.value.length > 0 ? 'ready' : answer.value)),
    refreshList,
    retry,
    /** On a slow network, polls must not pile up. */
    poll: () => void (refreshes === 0 && refreshList()),
    deleteProfile,
    markDeparted,
    takeBackDeparture,
    markLongVisa,
  }
}

async function syncDailyStayNotify(): Promise<void> {
  if (await maybeSyncMdacStayReminder()) await refreshNotificationSummary({ notify: true }).catch(() => {})
}
