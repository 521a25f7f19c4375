/*
 * Runs the functions for levels, materials and templates on small literal inputs and compares what
 * comes out. The cases go from the fields of one level, through whole materials and the merging of
 * templates, to the slides of a page. Several feed a result back into the same function and expect
 * it unchanged, since the same data is normalized again on loading, merging and saving. No case
 * depends on another, but merges also see the built-in presets.
 */
import { describe, expect, it } from 'vitest'
import {
  cefrLevelOrdinal,
  hasTeachingLevelContent,
  normalizeCambridgeExam,
  normalizeCefrRangeText,
  normalizeMaterialUnitTitles,
  normalizeSuggestedAge,
  teachingLevelPayload,
} from './material-levels'
import {
  buildTeachingMaterialsForDisplay,
  buildTeachingMaterialTemplateId,
  mergeMaterialWithTemplate,
  mergeTeachingMaterialTemplates,
} from './material-templates'
import {
  createBlankTeachingMaterial,
  hasTeachingMaterialEntries,
  moveTeachingMaterialLevel,
  normalizeTeachingMaterial,
  normalizeTeachingMaterialList,
  readTeachingMaterial,
  teachingMaterialImages,
  teachingMaterialsPayload,
} from './materials'

/**
 * Compares levels by name and order, leaving aside their keys, which are partly random.
 */
const names = (levels: readonly { name: string }[]) => levels.map(level => level.name)

describe('levels of a series', () => {
  // A range needs spaces around its dash because Pre-A1 has a hyphen of its own. A1-A2 is
  // therefore looked up as one level and not found. An unknown upper end is dropped and the lower
  // one stays.
  it.each([
    ['A1 - A2', 'A1 - A2'],
    ['A1-A2', ''],
    ['PreA1', 'Pre-A1'],
    ['至 PreA1', '至 Pre-A1'],
    ['B2 至 B2', 'B2'],
    ['Pre-A1 ~ Z9', 'Pre-A1'],
    ['无', ''],
  ])('have the English level %j as %j', (text, range) => {
    expect(normalizeCefrRangeText(text)).toBe(range)
    expect(normalizeCefrRangeText(range)).toBe(range)
  })

  // Ends in the wrong order are swapped, but a range that leaves 5 to 15 is refused as a whole and
  // not cut to fit. The label 10-12 岁 is a special case that ends at 11, and this holds just for
  // that exact spelling.
  it.each([
    ['6-8岁', '6 - 8'],
    ['8 - 6', '6 - 8'],
    ['10-12 岁', '10 - 11'],
    ['9 - 10 年龄', '9 - 10'],
    ['12-16', ''],
    ['3-5', ''],
    ['7', ''],
  ])('are for the age %j as %j', (text, age) => {
    expect(normalizeSuggestedAge(text)).toBe(age)
    expect(normalizeSuggestedAge(age)).toBe(age)
  })

  it('keep what the pickers offer', () => {
    expect([normalizeCambridgeExam('KET'), normalizeCambridgeExam('无'), normalizeCambridgeExam('CAE')]).toEqual([
      'KET',
      '',
      '',
    ])
    // C2 is at index 11 and so counts as 12. An unknown level gives -1 + 1 = 0, which makes way
    // for the fallback.
    expect([cefrLevelOrdinal('C2'), cefrLevelOrdinal('?'), cefrLevelOrdinal('', 3)]).toEqual([12, 0, 3])
    // The object named A repeats the first title and is dropped, as are the blank and the null.
    expect(normalizeMaterialUnitTitles(['A', { title: 'B' }, { name: 'A' }, ' ', null])).toEqual(['A', 'B'])
    expect(normalizeMaterialUnitTitles(Array.from({ length: 50 }, (_, index) => index))).toHaveLength(40)
    expect(teachingLevelPayload({}, 2)).toEqual({
      name: 'Level 3',
      suggestedAge: '',
      cefr: '',
      cambridgeExam: '',
      domesticStage: '',
      units: [],
    })
    // Units alone count as content, a name of spaces does not.
    expect([hasTeachingLevelContent({ units: ['A'] }), hasTeachingLevelContent({ name: ' ' })]).toEqual([true, false])
  })
})

describe('teaching materials', () => {
  it('have covers and levels side by side, and a second run changes nothing', () => {
    // The spread gets the extra field past the type check for unknown properties; it has to
    // survive normalizing. Three covers against one level make a count of three, so two levels are
    // filled in with default names.
    const material = normalizeTeachingMaterial({
      text: 'A',
      images: ['1', '', '3'],
      levels: [{ name: 'One' }],
      ...{ own: 1 },
    })
    expect(material).toMatchObject({ images: ['1', '', '3'], levelCount: 3, own: 1 })
    expect(names(material.levels)).toEqual(['One', 'Level 2', 'Level 3'])
    // This holds because a level that has a key keeps it; new random keys would make the two
    // differ.
    expect(normalizeTeachingMaterial(material)).toEqual(material)
    expect(createBlankTeachingMaterial()).toMatchObject({ text: '', images: [], levels: [], levelCount: 0 })
  })

  it('of older versions have one cover and a description', () => {
    const old = readTeachingMaterial({ text: 'A', image: 'cover', description: '入门' })
    expect(readTeachingMaterial(old)).toEqual(old)
    // The time is passed in as 5 so that the key is predictable.
    const [material] = normalizeTeachingMaterialList([old], 5)
    expect(material).toMatchObject({ _key: 'm_0_5', images: ['cover'], levels: [{ name: '入门' }] })
    expect(teachingMaterialImages(old)).toEqual(['cover'])
  })

  it('keep every cover at its level when they are saved and loaded again', () => {
    // The empty first cover must stay, or the second would slide to level 1.
    const saved = teachingMaterialsPayload([{ text: '' }, { text: 'A', images: ['', 'second'] }])
    expect(saved).toMatchObject([{ text: 'A', images: ['', 'second'], levelCount: 2 }])
    expect(saved[0]).not.toHaveProperty('note')
    // The default names are saved with the levels, so loading adds nothing new.
    expect(teachingMaterialsPayload(normalizeTeachingMaterialList(saved))).toEqual(saved)
    expect(hasTeachingMaterialEntries([{}, { images: [''] }])).toBe(false)
  })

  it('move a level together with its cover', () => {
    const material = { images: ['1', '2', '3'], levels: [{ name: 'One' }, { name: 'Two' }] }
    // The target 9 is clamped to the last index, 2. The missing third level is filled in before
    // the move, which is why it is still called Level 3 in second place.
    const moved = moveTeachingMaterialLevel(material, 0, 9)
    expect([moved.images, names(moved.levels)]).toEqual([
      ['2', '3', '1'],
      ['Two', 'Level 3', 'One'],
    ])
    expect(material.images).toEqual(['1', '2', '3'])
  })
})

describe('templates', () => {
  const templateOf = (images: string[], levels: object[]) => ({
    id: 'a',
    name: 'A',
    text: 'A',
    note: '',
    images,
    levels,
  })

  it('are one for each series, the first of them', () => {
    // The second entry has the same key as the first and is dropped although it has a cover. Empty
    // has neither levels nor covers. A name of mere punctuation leaves nothing for an id, so that
    // one is made from the time.
    const server = [
      { text: 'Power  Up', levels: [{}] },
      { text: 'power up', images: ['a'] },
      { name: 'Empty' },
      { id: '', name: '？！', images: ['b'] },
      null,
    ]
    const own = [{ text: 'POWER UP', images: ['c'] }, { text: 'Mine', images: ['', 'd'] }, { text: 'Bare' }]
    const templates = mergeTeachingMaterialTemplates(server, own)
    expect(templates.map(template => template.text)).toEqual(['Power  Up', '？！', 'Mine'])
    expect(templates[1]?.id).toMatch(/^tm_mat_[0-9a-z]{6}$/)
    expect(templates[2]?.images).toEqual(['', 'd'])
    expect(buildTeachingMaterialTemplateId('Big English 2nd L1')).toBe('tm_big_english_2nd_l1')
  })

  it('have ids of their own, also when long names begin alike', () => {
    // The id keeps 24 characters of the name, exactly cambridge_global_english, so the book number
    // is cut off and a counter from 2 tells them apart.
    const books = [1, 2, 3].map(book => ({ text: `Cambridge Global English ${book}`, images: ['a'] }))
    expect(mergeTeachingMaterialTemplates([], books).map(template => template.id)).toEqual([
      'tm_cambridge_global_english',
      'tm_cambridge_global_english_2',
      'tm_cambridge_global_english_3',
    ])
  })

  it('fill levels that say nothing yet, and put their covers first', () => {
    const preset = mergeMaterialWithTemplate({ text: ' power  up' })
    expect(preset.images).toEqual(['', '', '', '', '', ''])
    expect(preset.levels[5]).toMatchObject({ name: 'Level 6', cambridgeExam: 'YLE Flyers / KET' })
    // The second run takes the other branch, since the levels now have details.
    expect(mergeMaterialWithTemplate(preset)).toEqual(preset)

    const template = templateOf(['t1', ''], [{ name: 'T1', cefr: 'A1' }])
    // The own level has just a name, so the template's levels replace it. The template's second
    // cover is empty, so o2 stays.
    const own = { text: 'a', images: ['o1', 'o2'], levels: [{ name: 'O1' }] }
    const filled = mergeMaterialWithTemplate(own, [template])
    expect([filled.images, names(filled.levels)]).toEqual([
      ['t1', 'o2'],
      ['T1', 'Level 2'],
    ])
  })

  it('leave to a school which levels it has, and in which order', () => {
    const levels = ['T1', 'T2', 'T3'].map(name => ({ name, cefr: 'A1' }))
    const template = templateOf(['t1', 't2', 't3'], levels)
    // These levels have details, so covers are matched by name. By position, t1 would land on T3.
    // O matches no name and keeps its own cover.
    const own = { text: 'A', images: ['t3', 'o', 't1'], levels: [levels[2]!, { name: 'O' }, levels[0]!] }
    const shown = mergeMaterialWithTemplate(own, [template])
    expect([shown.images, names(shown.levels)]).toEqual([own.images, ['T3', 'O', 'T1']])
    expect(buildTeachingMaterialsForDisplay([own], [template])[0]?.images).toEqual(own.images)
  })
})

// The empty material is removed before positions are given, so A gets 0. The slide keeps the
// number of its level, 2, though it is the first one shown.
it('shows a slide for each level that has a cover', () => {
  const materials = [{ text: '' }, { text: 'A', note: ' n ', images: ['', 'second'], levels: [{}, { cefr: 'B1' }] }]
  expect(buildTeachingMaterialsForDisplay(materials)).toMatchObject([
    {
      idx: 0,
      text: 'A',
      note: 'n',
      displayImage: 'second',
      slides: [{ image: 'second', levelName: 'Level 2', cefr: 'B1' }],
    },
  ])
})
