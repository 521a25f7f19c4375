/*
 * Checks how two versions of a school's content become a list of changes in words, how these are
 * counted by module, and how the notes of a submission are carried along. Most cases pass two
 * small contents to computeInstitutionFieldChanges and compare the words that come out. The locale
 * is shared by all tests and is put back after each one in the first group. The second group
 * passes contents from one attachAuditSubmitNote call to the next, as repeated submissions would.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { applyLocale } from '@/locale/lookup'
import {
  attachAuditSubmitNote,
  buildAuditSubmitTimeline,
  computeInstitutionFieldChanges,
  groupInstitutionChangesByModule,
  readAuditSubmitNote,
  summarizeInstitutionChangeText,
} from './institution-changes'

describe('the changes of a submission', () => {
  // One test below switches to English; without this the later ones would read English words.
  afterEach(() => applyLocale('zh-Hans'))

  // Only the first change, in the order of the table, or undefined when nothing differs.
  const change = (before: object, after: object) => computeInstitutionFieldChanges(before, after)[0]

  // The third entry holds the words before and after; undefined means that no change may be
  // listed. The first rows differ only in how nothing, zero or a trailing space is stored, which a
  // reviewer would read as the same.
  it.each([
    [{ reviewCount: 0, name: null }, { reviewCount: '0', name: '' }, undefined],
    [{}, { homeRecommended: false }, undefined],
    [{ address: '8 Lorong Pelita' }, { address: '8 Lorong Pelita ' }, undefined],
    [{ homeRecommended: false }, { homeRecommended: true }, ['关闭', '开启']],
    [{ classMinCount: 4 }, { classMinCount: 4, classMaxCount: 8 }, ['4 人', '4~8 人']],
    [{ classMaxCount: 4 }, { classMinCount: 4 }, undefined],
    // Another day off.
    [
      { businessHoursSchedule: { closedDates: ['2027-01-01'] } },
      { businessHoursSchedule: { closedDates: ['2027-01-04'] } },
      ['周一至周五 09:00-18:00 · 日历休息1天', '周一至周五 09:00-18:00 · 日历休息1天'],
    ],
    [{ tuitionTable: {} }, { tuitionTable: { '1周': '800', '4周': '' } }, ['空', '1周:800']],
    [{ homeSloganTags: [] }, { homeSloganTags: ['名师', { zh: '小班' }] }, ['无', '名师、小班']],
    [{ enrollmentCalendar: null }, { enrollmentCalendar: { marks: { a: 'x' } } }, ['无标记', '已标记 1 天']],
  ])('from %j to %j read %j', (before, after, texts) => {
    const found = change(before, after)
    expect(found && [found.before, found.after]).toEqual(texts)
  })

  it('show a discount on all prices, and fees in another currency', () => {
    const before = { tuitionDiscountGlobal: { enabled: false }, bookFee: 'RM 90', extraFeesCurrency: 'RM' }
    const after = { tuitionDiscountGlobal: { enabled: true, zhe: 5 }, bookFee: 'USD 90', extraFeesCurrency: 'USD' }
    // The order is that of the table, not of the fields above, and toMatchObject on an array also
    // fixes its length at three.
    expect(computeInstitutionFieldChanges(before, after)).toMatchObject([
      { before: '未启用', after: '5折 · 夏令营' },
      { before: 'RM', after: 'USD' },
      { before: 'RM 90', after: 'USD 90' },
    ])
  })

  it('need two contents', () => {
    expect(computeInstitutionFieldChanges(null, { name: 'Oak' })).toEqual([])
    expect(summarizeInstitutionChangeText(null, { name: 'Oak' })).toBe('')
  })

  it('name the items of a list, and count them by module', () => {
    const published = {
      teachers: [
        { id: 1, name: 'Ann' },
        { id: 2, name: 'Ben' },
      ],
      intro: 'a',
      phone: '1',
    }
    // Ann stays as she was, Ben gains a slogan, and Cara is new and has no id, so she is
    // identified by her name.
    const pending = {
      teachers: [{ id: 1, name: 'Ann' }, { id: 2, name: 'Ben', slogan: 'Hi' }, { name: 'Cara' }],
      intro: 'b',
      phone: '2',
    }
    expect(change(published, pending)).toMatchObject({
      before: '2 位老师',
      after: '2 → 3（+1 / 改1）',
      detailLines: ['~ Ben', '· 口号：— → Hi', '+ Cara'],
    })
    // `intro` and `phone` have no detail lines, so each counts as one changed item: "改2".
    expect(summarizeInstitutionChangeText(published, pending)).toBe('师资教材 +1 / 改1；详情文案 改2')
    applyLocale('en')
    // The summary stays Chinese in an English locale because it is stored, while the labels of the
    // groups below follow the locale.
    expect(summarizeInstitutionChangeText(published, pending)).toBe('师资教材 +1 / 改1；详情文案 改2')
    const groups = groupInstitutionChangesByModule(computeInstitutionFieldChanges(published, pending))
    expect(groups.map(({ label, deltaText }) => `${label} ${deltaText}`)).toEqual([
      'Teachers and materials +1 / ~1',
      'Texts of its page ~2',
    ])
  })

  it('list no more than twelve items', () => {
    const after = { teachingMaterials: Array.from({ length: 14 }, (_, index) => ({ text: `M${index}` })) }
    const changes = computeInstitutionFieldChanges({}, after)
    expect(changes).toMatchObject([{ before: '0 项', after: '0 → 14（+14）' }])
    // The module count is taken from the detail lines, which end at twelve, so it says 12 where
    // the text of the field says +14.
    expect(groupInstitutionChangesByModule(changes)).toMatchObject([{ key: 'faculty', added: 12, changed: 0 }])
  })

  it('tell which class has other settings, not which one got the prices of its school as its own', () => {
    const tuitionTable = { '4周': 'RM 2700' }
    const config = (small: object, large: object) => ({
      tuitionTable,
      enrollmentConfig: {
        classDefs: [
          { key: 'a', label: '小班', labelEn: 'Small' },
          { key: 'b', label: '大班', labelEn: 'Large' },
        ],
        classes: { a: small, b: large },
      },
    })
    const before = config({ maxCount: 6 }, { maxCount: 12 })
    // Class `b` now holds the same prices that its school already has, so nothing changes for
    // families and only the 6 → 8 of class `a` is listed.
    const after = config({ maxCount: 8 }, { maxCount: 12, tuitionTable })
    expect(change(before, after)?.detailLines).toEqual(['~ 小班 / Small', '· 班级人数：6 → 8'])
  })

  it('tell what has changed in a class, a teacher or a material', () => {
    const timetable = (time: string) => ({ key: 's', label: '早班', schedule: [{ time, activity: '口语' }] })
    // `teens` is spread over the default settings of the class and `more` over the whole config,
    // so each case below changes one thing only.
    const config = (teens: object, time = '09:00-10:00', more = {}) => ({
      enrollmentConfig: {
        scheduleLibrary: [timetable(time)],
        classDefs: [{ key: 'teens', label: '青少年班', labelEn: 'Teen class' }],
        classes: { teens: { tuitionTable: { '1周': 'RM 680' }, linkedScheduleKey: 's', ...teens } },
        ...more,
      },
    })
    // Drops the first line of each change, the one that names the item, and keeps what has changed
    // in it.
    const linesOf = (before: object, after: object) =>
      computeInstitutionFieldChanges(before, after).flatMap(({ detailLines = [] }) => detailLines.slice(1))
    const before = config({})
    expect(linesOf(before, config({ tuitionTable: { '1周': 'RM 6800' } }))).toEqual(['· 学费（1周）：RM 680 → RM 6800'])
    expect(linesOf(before, config({ showClass: false }))).toEqual(['· 对家长展示：展示 → 隐藏'])
    // Hiding the whole section reads the same for the class as hiding the class itself.
    expect(linesOf(before, config({}, '09:00-10:00', { showSection: false }))).toEqual(['· 对家长展示：展示 → 隐藏'])
    // The settings of the class are equal here; only the timetable it links to by `s` has changed,
    // and that has to show up in the class.
    expect(linesOf(before, config({}, '14:00-15:00'))).toEqual([
      '· 课程表：新增 14:00-15:00 周一至周五 口语；删除 09:00-10:00 周一至周五 口语',
    ])

    const ann = (fields: object) => ({ teachers: [{ id: 1, name: 'Ann', avatar: 'https://a.test/1.jpg', ...fields }] })
    // Addresses of pictures would tell a reviewer nothing, so the line says only that the picture
    // was replaced.
    expect(linesOf(ann({}), ann({ avatar: 'https://a.test/2.jpg' }))).toEqual(['· 头像：已更换'])
    // `note` has no words of its own, yet the change must not vanish, hence the general line.
    expect(linesOf(ann({}), ann({ note: 'x' }))).toEqual(['· 其他内容'])

    const levels = [{ name: 'A', units: ['Cats', 'Dogs'] }, { name: 'B' }, { name: 'C', cefr: 'A1' }]
    const series = (fields: object) => ({ teachingMaterials: [{ text: 'Power Up', levels, ...fields }] })
    // B is gone and C has moved up a place. C is still matched by its name, so its CEFR reads as
    // changed rather than as one level removed and another added.
    const fewer = [
      { name: 'A', units: ['Cats'] },
      { name: 'C', cefr: 'A2' },
    ]
    expect(linesOf(series({}), series({ levels: fewer }))).toEqual([
      '· A · 单元：删除 Dogs',
      '· C · CEFR：A1 → A2',
      '· 删除 B',
    ])
  })

  it('show the media of both versions', () => {
    const cover = { key: 'a.jpg', updatedAt: 1 }
    // `audioActiveSlot: 2` selects the backup recording, so `b.mp3` is expected below and not
    // `a.mp3`.
    const teacher = { name: 'Ann', avatar: cover, introAudio: 'a.mp3', introAudioBackup: 'b.mp3', audioActiveSlot: 2 }
    const video = { status: 'ready', videoRef720: { key: 'v.mp4', updatedAt: 1 }, posterRefAuto: cover }
    // The empty text among the pictures is no picture: the count before is 1, not 2.
    const changes = computeInstitutionFieldChanges(
      { homeImages: ['', cover], teachers: [] },
      { homeImages: [], teachers: [teacher], galleryIntroVideo: video },
    )
    expect(changes).toMatchObject([
      { before: '共 1 张', after: '无', beforeThumbs: [{ type: 'image', ref: cover }], afterThumbs: [] },
      {
        afterThumbs: [
          { type: 'image', ref: cover },
          { type: 'audio', ref: 'b.mp3' },
        ],
      },
      { before: '无视频', afterThumbs: [{ type: 'video', ref: cover, playRef: { key: 'v.mp4' } }] },
    ])
  })
})

describe('the notes of a submission', () => {
  const textsOf = (notes: { note: string }[]) => notes.map(({ note }) => note)

  it('continue the earlier ones, up to twenty', () => {
    const published = { name: 'Oak', _auditSubmit: { note: ' 首次提交 ', at: '2026-07-01T00:00:00Z' } }
    // The published content has a note but no `history`, so that note, trimmed, becomes the oldest
    // entry. The `by` given as text is read back as a number.
    let content: object = attachAuditSubmitNote({ name: 'Elm' }, { note: '补充师资', by: '7', prevContent: published })
    expect(readAuditSubmitNote(content)).toMatchObject({ note: '补充师资', by: 7 })
    expect(textsOf(buildAuditSubmitTimeline(content))).toEqual(['补充师资', '首次提交'])
    // Without `prevContent` each round continues the notes of the content itself. Two notes and 25
    // rounds make 27, of which the last twenty are kept, so the oldest left is "6".
    for (let round = 1; round <= 25; round++) content = attachAuditSubmitNote(content, { note: `${round}` })
    const { history } = readAuditSubmitNote(content)
    expect([history.length, history[0]?.note, history.at(-1)?.note]).toEqual([20, '6', '25'])
  })

  it('go when there is nothing to say', () => {
    const content = { name: 'Oak', _auditSubmit: { note: 'x' } }
    expect(attachAuditSubmitNote(content, { note: ' ' })).toEqual({ name: 'Oak' })
    // The note is left out of a copy; the content passed in keeps its own.
    expect(content._auditSubmit.note).toBe('x')
    // A note may be passed without a content around it, while a bare text holds no note and gives
    // an empty list.
    expect([buildAuditSubmitTimeline({ note: 'x' }), buildAuditSubmitTimeline('x')]).toMatchObject([
      [{ note: 'x' }],
      [],
    ])
  })
})
