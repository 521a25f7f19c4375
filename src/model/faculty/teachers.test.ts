/*
 * Follows teachers from raw stored values through readTeacher to the list that is saved, and then
 * checks what a page makes of them: the clip to play, the picture, the achievements and whether
 * the section shows. The last test covers the text limits that saving relies on.
 */
import { describe, expect, it, vi } from 'vitest'
import { clipTeacherAchievementsEn, sliceCodePoints, teacherSpecialtyMaxLength } from '../text/text-limits'
import {
  hasTeacherEntries,
  normalizeTeacherAvatar,
  normalizeTeacherList,
  readTeacher,
  resolveTeacherIntroAudio,
  resolveTeacherIntroMedia,
  shouldShowTeachersSection,
  teacherAchievementsText,
} from './teachers'

// Only the sample host is replaced, and the other settings stay real. Vitest hoists this call
// above the imports, so teachers.ts already sees the test host.
vi.mock('@/base/settings', async original => ({
  ...(await original<object>()),
  SAMPLE_PHOTO_HOST_SETTING: 'photos.test',
}))

const audio = { key: 'a.mp3', updatedAt: 0 }
const video = { key: 'v.mp4', updatedAt: 0 }

describe('teachers', () => {
  it('are saved in full, eight at most, and a second run changes nothing', () => {
    // Twelve entries: the first two yield no name and drop out, which leaves ten, of which eight
    // are kept.
    const stored = [
      { avatar: 'x', introVideo: video },
      'Aisha',
      {
        nameEn: ' Aisha ',
        certificates: ['tefl', 'TEFL', 'IELTS', 'Celta'],
        specialty: '口语与发音训练十年以上经验分享',
        caseStudy: `${'优'.repeat(199)} 秀`,
        introVideoBackup: video,
        audioActiveSlot: '2',
        teachingYears: '25年',
      },
      ...Array.from({ length: 9 }, (_, index) => ({ name: `T${index}` })),
    ]
    const teachers = normalizeTeacherList(stored.map(readTeacher))
    expect(teachers).toHaveLength(8)
    // The English name fills the missing one. The case study has 201 characters; the cut takes the
    // last one and the trim the space before it, leaving 199. The slot '2' is a string and so
    // reads as 1, and a lone backup video is enough to prefer video.
    expect(teachers[0]).toMatchObject({
      name: 'Aisha',
      nameEn: 'Aisha',
      certificates: ['TEFL', 'CELTA'],
      specialty: '口语与发音训练十年以上经',
      achievements: '优'.repeat(199),
      caseTags: [{ icon: '🏆', text: '优'.repeat(199) }],
      audioActiveSlot: 1,
      mediaPreferred: 'video',
      teachingYears: '20+',
    })
    expect(normalizeTeacherList(teachers)).toEqual(teachers)
  })

  it('play the clip of the active slot, else what there is', () => {
    const both = { introAudio: audio, introAudioBackup: 'second.mp3', introVideo: video }
    expect(resolveTeacherIntroAudio({ ...both, audioActiveSlot: 2 })).toBe('second.mp3')
    // Slot 2 is active but empty, so the main clip plays.
    expect(resolveTeacherIntroAudio({ introAudio: audio, audioActiveSlot: 2 })).toEqual(audio)
    expect(resolveTeacherIntroMedia(readTeacher({ ...both, mediaPreferred: ' Video ' }))).toEqual({
      kind: 'video',
      src: video,
    })
    expect(resolveTeacherIntroMedia({ introAudio: audio, mediaPreferred: 'video' })).toEqual({
      kind: 'audio',
      src: audio,
    })
    // With both kinds there and no stored wish, audio wins.
    expect(resolveTeacherIntroMedia(readTeacher(both)).kind).toBe('audio')
    expect(resolveTeacherIntroMedia(readTeacher(null))).toEqual({ kind: null, src: null })
  })

  it('have no picture while it is one of the sample data', () => {
    expect(normalizeTeacherAvatar('https://photos.test/1.jpg')).toBe('')
    expect(normalizeTeacherAvatar(' https://elsewhere.test/1.jpg ')).toBe('https://elsewhere.test/1.jpg')
  })

  it('tell of their achievements in either language', () => {
    const teacher = { achievements: '优秀', achievementsEn: 'Excellent' }
    expect([teacherAchievementsText(teacher, 'zh-Hans'), teacherAchievementsText(teacher, 'en')]).toEqual([
      '优秀',
      'Excellent',
    ])
    // The text comes from the case tag, and English falls back to it for want of an English one.
    expect(teacherAchievementsText(readTeacher({ caseTags: [{ text: ' 金奖 ' }] }), 'en')).toBe('金奖')
  })

  it('show unless that is switched off, also when a light record only announces them', () => {
    expect(hasTeacherEntries([readTeacher({ name: ' ' })])).toBe(false)
    // The list is empty here, so the flag alone decides.
    expect(shouldShowTeachersSection(undefined, [], { hasTeachersContent: true })).toBe(true)
    expect(shouldShowTeachersSection(false, [{ name: 'A' }])).toBe(false)
    expect(shouldShowTeachersSection(true, [])).toBe(false)
  })

  it('write texts whose length counts characters, not their halves', () => {
    // An emoji takes two UTF-16 units, so a plain slice at 365 would end in half of one.
    expect(clipTeacherAchievementsEn('😀'.repeat(400))).toBe('😀'.repeat(365))
    expect([sliceCodePoints(null, 3), sliceCodePoints('abc', -1), sliceCodePoints('abc', 'x')]).toEqual(['', '', ''])
    // Four certificates leave room for 4 characters; the two in the first test left 12.
    expect(teacherSpecialtyMaxLength(['TESOL', 'CELTA', 'DELTA', 'TEFL'])).toBe(4)
  })
})
