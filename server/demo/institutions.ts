/*
 * Fills the database with the demo's institutions, their content versions and the gallery clips.
 * Online schools come first, each with the same content as published and draft. School 102 then
 * gets a pending update, so it has to exist by that point, and further schools show the states
 * outside the online ones. The local add function stores the record of an institution and then its
 * versions, while complete fills in what a short school description leaves out.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { toList } from '@/base/fields'
import { defaultCsConfig, normalizeQuickReplyBundle } from '@/model/chat/cs-config'
import { updateClassConfig } from '@/model/classes/classes'
import { normalizeBusinessHours } from '@/model/calendar/business-hours'
import { createEmptyInstitutionContent, type InstitutionRecord } from '@/model/institution/institution'
import { attachAuditSubmitNote } from '@/model/institution/audit/institution-changes'
import { formatFirstWeekTuition } from '@/model/tuition/tuition-fees'
import { DAY_MS, HOUR_MS } from '../core/limits'
import { projectDir } from '../core/project'
import type { DemoContent } from '../core/services'
import { GalleryVideoUploads } from '../institutions/gallery-videos'
import { writeContent } from '../institutions/institution-contents'
import { Institutions, newInstitution, type ContentVersion, type Institution } from '../institutions/records'
import { demoAccounts } from './accounts'
import { demoMerchants } from './families'
import { daysAgo } from './schools/days'
import { klangValley } from './schools/klang-valley'
import { kualaLumpur } from './schools/kuala-lumpur'
import { north } from './schools/north'
import { deletedSchool, draftSchool, offlineSchool, rejectedSchool, submittedSchool } from './schools/not-online'
import { galleryVideo, galleryVideoKey, scene, type Clip } from './schools/pictures'
import { southAndBorneo } from './schools/south-and-borneo'
import { teachers } from './schools/teachers'

/**
 * Keys are institution ids. An id used in two regions would silently keep only the school from the
 * later one.
 */
const onlineSchools = { ...kualaLumpur, ...klangValley, ...north, ...southAndBorneo }

/** Kept as it was saved many years ago. */
const OLD_RECORD = 109

/**
 * Schools missing here are stored with no merchant and no customer service settings.
 */
const merchants: Readonly<Record<number, number>> = {
  101: demoMerchants.twinPalms,
  102: demoAccounts.merchant.id,
  110: demoMerchants.subangLakeside,
  113: demoMerchants.nutmegLane,
}

/**
 * Every online school with a merchant gets these same settings.
 */
const csConfig = {
  ...defaultCsConfig(),
  quickReplies: normalizeQuickReplyBundle({
    categories: [
      {
        title: '报名',
        replies: [
          {
            content: '每周一都可以插班，入学前有 20 分钟的分级测试。',
            contentEn: 'Children can join on any Monday, after a placement test of 20 minutes.',
          },
          {
            content: '可以免费试听一节课，请告诉我方便的日期。',
            contentEn: 'One trial lesson is free. Which day suits you?',
          },
        ],
      },
    ],
    customReplies: [
      { content: '收到，我问一下老师再回复您。', contentEn: 'Thank you. I will ask the teacher and come back to you.' },
    ],
  }),
  welcomeMessage: '您好！请告诉我们孩子的年龄和到马来西亚的日期，我们来推荐班级。',
  welcomeMessageEn: 'Hello! Tell us your child’s age and when you arrive, and we will suggest a class.',
}

const clips: readonly Clip[] = ['school-tour', 'campus-day', 'family-trip']

const newTeacher = teachers({
  names: ['周雅文', 'Zhou Yawen'],
  from: 'CHN',
  portrait: 'parent-02-green',
  years: '6年',
  certificates: ['TESOL'],
  specialty: ['亲子课、家长沟通', 'Lessons for families'],
  achievements: [
    '陪一百多个中国家庭走过落地第一周。',
    'Has seen more than a hundred families through their first week.',
  ],
  slogan: ['先安顿好，再开口', 'Settle in first, then speak up'],
})

/** As the editor saves it. */
function complete(content: InstitutionRecord): InstitutionRecord {
  // Worked out from the tuition table, in RM when the content names no currency.
  const tuition = formatFirstWeekTuition(content.tuitionTable, '', content.tuitionCurrency ?? 'RM')
  // The content comes last, so a tuition text of its own wins over the computed one, and both win
  // over the blank.
  const whole = { ...createEmptyInstitutionContent(), tuition, tuitionPerWeek: tuition, ...content }
  // Done after the merge, so that a schedule left at its blank default is normalized as well.
  return { ...whole, businessHoursSchedule: normalizeBusinessHours(whole.businessHoursSchedule) }
}

const isoTime = (ms: number) => new Date(ms).toISOString()

const fill: DemoContent = ({ db, media }) => {
  const now = Date.now()

  // Only the versions passed in are written; a school that has never been online simply has no
  // published one.
  function add(id: number, state: Partial<Institution>, versions: Partial<Record<ContentVersion, InstitutionRecord>>) {
    db.collection(Institutions).insert({ ...newInstitution(state), id })
    for (const [version, content] of Object.entries(versions)) writeContent(db, id, version as ContentVersion, content)
  }

  // The clips are stored under the same keys that galleryVideoKey gives elsewhere, such as for the
  // upload of school 112 below.
  for (const name of clips) {
    media.put(galleryVideoKey(name), readFileSync(join(projectDir, `server/demo/media/clips/${name}.mp4`)))
  }

  for (const [key, content] of Object.entries(onlineSchools)) {
    const id = Number(key)
    // The old record skips complete, so fields that it lacks stay missing.
    const published = id === OLD_RECORD ? content : complete(content)
    const merchantUid = merchants[id] ?? null
    // Spreads the updates over 0 to 44 days by id alone. School 101 gives 707 % 45 = 32 days ago,
    // and was created 300 - 101 = 199 days ago.
    const updatedAt = daysAgo((id * 7) % 45)
    const state = {
      merchantUid,
      csConfig: merchantUid === null ? null : csConfig,
      createdAt: daysAgo(300 - id),
      updatedAt,
    }
    add(id, { ...state, status: 'approved', reviewedAt: isoTime(updatedAt) }, { published, draft: published })
  }

  // The video of this school has just been uploaded; its editor hears that it is ready.
  const uploaded = onlineSchools[112]!.galleryTagVideos!.相册!
  // The fileBase is repeated at the end so that it wins over anything galleryVideo brings and
  // still matches the entry in the school's gallery.
  db.collection(GalleryVideoUploads).insert({
    institutionId: 112,
    uid: demoAccounts.admin.id,
    fileBase: uploaded.fileBase!,
    fileSize: 1,
    writeRegion: uploaded.writeRegion,
    key: galleryVideoKey('campus-day'),
    video: { ...uploaded, ...galleryVideo('campus-day', 'school-campus-air'), fileBase: uploaded.fileBase },
  })

  // An update of the demo merchant's school waits for a review.
  const qiming = complete(onlineSchools[102]!)
  // Fields not listed stay as published. Lists are extended by copying, so the new picture and
  // teacher do not appear in the published version.
  const update: InstitutionRecord = {
    ...qiming,
    homeSlogan: '中文老师全程陪伴，新增周六亲子班',
    address: '8-10 Lorong Pelita, 50400 Kuala Lumpur',
    registrationFee: 'RM 80',
    introImages: [...toList(qiming.introImages), scene('lesson-music')],
    teachers: [...toList(qiming.teachers), ...newTeacher],
    enrollmentConfig: updateClassConfig(qiming.enrollmentConfig!, 'family', { maxCount: 8 }),
  }
  const note = '注册费下调到 80 马币；隔壁铺位打通，地址有更新，亲子班多两个座位；来了一位新老师。'
  const uid = demoAccounts.merchant.id
  // The note belongs to the pending version only; the draft gets the same update without it.
  writeContent(db, 102, 'pending', attachAuditSubmitNote(update, { note, by: uid }, new Date(now - 5 * HOUR_MS)))
  writeContent(db, 102, 'draft', update)
  // The status is left alone, so the school stays approved while its update waits.
  db.collection(Institutions).update(102, institution => {
    Object.assign(institution, { hasPendingUpdate: true, submitterUid: uid, submittedAt: isoTime(now - 5 * HOUR_MS) })
  })

  // No status is given, so the one from newInstitution holds.
  add(125, { merchantUid: uid }, { draft: complete(draftSchool) })
  const submitted = complete(submittedSchool)
  const submitterUid = demoAccounts.supervisor.id
  const submittedAt = isoTime(now - 3 * HOUR_MS)
  // First submission: a draft and a pending version, but nothing published yet.
  add(
    126,
    { status: 'pending', submitterUid, submittedAt },
    {
      draft: submitted,
      pending: attachAuditSubmitNote(submitted, { note: '首次上线', by: submitterUid }, new Date(submittedAt)),
    },
  )
  const rejectReason = '简介含微信导流和扫码促销，请删除后重新提交；并请补充机构照片。'
  add(
    127,
    { status: 'rejected', merchantUid: demoMerchants.kopiCorner, rejectReason, reviewedAt: isoTime(now - 2 * DAY_MS) },
    { draft: complete(rejectedSchool) },
  )
  const offline = complete(offlineSchool)
  // Taken down after having been online, so it keeps its published version.
  add(128, { status: 'offline', reviewedAt: isoTime(now - 200 * DAY_MS) }, { published: offline, draft: offline })
  const deleted = complete(deletedSchool)
  add(129, { status: 'deleted', previousStatus: 'offline' }, { published: deleted, draft: deleted })
}

export default fill
