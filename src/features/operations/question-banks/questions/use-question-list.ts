/** The page of questions that is shown, its filters and their counts. */
import { computed, ref, shallowRef } from 'vue'
import { latestOnly } from '@/base/latest'
import { BANK_PAGE_SIZE, filterLocalBankQuestions, type BankQuery } from '@/model/level-test/banks/bank-filter'
import type { CefrQuestion } from '@/model/level-test/questions'
import { sectionParamsForAgeKey } from '@/model/level-test/section-params'
import type { CefrSectionKey } from '@/model/level-test/sections'
import { usePageTimers } from '@/phone/pages'
import { getBuiltInCefrBank } from '@/records/level-test/paper'
import { useLoader } from '@/ui/use-loader'
import type { Bands } from '../bands/use-bands'
import { listLocalBankQuestions, type QuestionPage } from '../bank-calls'
import type { ServerBank } from '../use-server-bank'
import { toCardRecords, type QuestionCardRecord } from './question-cards'

export const AUDIT_QUERIES = {
  all: { excludePending: true },
  unaudited: { excludePending: true, auditFilter: 'unaudited' },
  approved: { excludePending: true, auditFilter: 'approved' },
  pending: { pendingOnly: true, excludePending: false },
} as const satisfies Record<string, BankQuery>

export type ListFilter = keyof typeof AUDIT_QUERIES
export type QuestionList = ReturnType<typeof useQuestionList>

const STUCK_AFTER_MS = 6000
const NO_COPY: QuestionPage = { list: [], total: 0, poolSize: 0 }

export function useQuestionList(bands: Bands, serverBank: ServerBank, onRefreshed: () => void) {
  const { apiBankKey, bankCategories } = bands
  const { later } = usePageTimers()
  const counting = latestOnly()

  const section = ref<CefrSectionKey>('listening')
  const listFilter = ref<ListFilter>('all')
  const searchKeyword = ref('')
  const questionFilterMainId = ref('')
  const questionFilterSubId = ref('')
  const pageIndex = ref(0)
  const questions = shallowRef<readonly QuestionCardRecord[]>([])
  const total = ref(0)
  const filterTotals = ref<Record<ListFilter, number>>({ all: 0, unaudited: 0, approved: 0, pending: 0 })
  const pageNavStuck = ref(false)
  /** What the cards on screen were loaded for. */
  const questionsCacheKey = ref('')
  const wantedKey = () =>
    [
      apiBankKey.value,
      section.value,
      listFilter.value,
      pageIndex.value,
      searchKeyword.value.trim(),
      questionFilterMainId.value,
      questionFilterSubId.value,
    ].join('|')

  function buildQueryForFilter(filter: ListFilter): BankQuery {
    return {
      section: section.value,
      keyword: searchKeyword.value || undefined,
      categoryId: questionFilterMainId.value || undefined,
      subCategoryId: questionFilterSubId.value || undefined,
      ...AUDIT_QUERIES[filter],
    }
  }

  /**
   * Without a copy on the server, or without network, it is a page of the built-in bank, with pool size 0. Rejects only
   * when that is empty too.
   */
  async function fetchQuestionPage(query: BankQuery): Promise<QuestionPage> {
    const builtIn = getBuiltInCefrBank(apiBankKey.value)?.questions ?? []
    const page = await listLocalBankQuestions(apiBankKey.value, query).catch(error => {
      if (builtIn.length) return NO_COPY
      throw error
    })
    if (page.poolSize) return page
    return { ...filterLocalBankQuestions(builtIn, query, bankCategories.value), poolSize: 0 }
  }

  /** Previews follow the settings form, saved or not. */
  function cardsOf(list: readonly CefrQuestion[]): QuestionCardRecord[] {
    const ageKey = bands.patchKey.value
    const params = sectionParamsForAgeKey(ageKey, bands.metaForm.value?.sectionParams)
    return toCardRecords(list, { ageKey, categories: bankCategories.value, params })
  }

  async function refreshFilterTotals(): Promise<void> {
    const isCurrent = counting.begin()
    const bankKey = apiBankKey.value
    const count = (filter: ListFilter) =>
      fetchQuestionPage({ ...buildQueryForFilter(filter), limit: 1, offset: 0 }).then(
        page => page.total,
        () => filterTotals.value[filter],
      )
    const [all, unaudited, approved, pending] = await Promise.all([
      count('all'),
      count('unaudited'),
      count('approved'),
      count('pending'),
    ])
    if (!isCurrent()) return
    filterTotals.value = { all, unaudited, approved, pending }
    if (approved > 0) await serverBank.cacheApprovedPoolIdsForExam(bankKey)
  }

  async function fetchWantedPage(isCurrent: () => boolean): Promise<QuestionPage> {
    const query = {
      ...buildQueryForFilter(listFilter.value),
      limit: BANK_PAGE_SIZE,
      offset: pageIndex.value * BANK_PAGE_SIZE,
    }
    let page = await fetchQuestionPage(query)
    if (!page.poolSize && isCurrent()) {
      await serverBank.ensureServerBank({ showsLoading: true })
      page = await fetchQuestionPage(query)
    }
    if (!isCurrent() || !page.total || query.offset < page.total) return page
    pageIndex.value = Math.ceil(page.total / BANK_PAGE_SIZE) - 1
    return fetchWantedPage(isCurrent)
  }

  const loader = useLoader(fetchWantedPage, {
    failureToast: () => (questions.value.length ? '' : '加载题目失败'),
    onLoaded(page) {
      questions.value = cardsOf(page.list)
      total.value = filterTotals.value[listFilter.value] = page.total
      questionsCacheKey.value = wantedKey()
      pageNavStuck.value = false
      onRefreshed()
      void refreshFilterTotals()
    },
  })

  const isOutdated = computed(() => questionsCacheKey.value !== wantedKey())

  /** Warns when the page takes long or does not come. */
  async function turnToPage(index: number): Promise<void> {
    pageIndex.value = index
    pageNavStuck.value = false
    const stopWatching = later(() => (pageNavStuck.value = loader.isLoading.value), STUCK_AFTER_MS)
    await loader.load()
    stopWatching()
    if (loader.hasFailed.value) pageNavStuck.value = true
  }

  function loadFirstPage(): Promise<boolean> {
    pageIndex.value = 0
    return loader.load()
  }

  function removeCards(poolIds: readonly string[]): void {
    const kept = questions.value.filter(question => !poolIds.includes(question.poolId))
    total.value = Math.max(0, total.value - (questions.value.length - kept.length))
    questions.value = kept
  }

  function changeCards(poolIds: readonly string[], fields: Partial<CefrQuestion>): void {
    questions.value = questions.value.map(question =>
      poolIds.includes(question.poolId) ? { ...question, ...fields } : question,
    )
  }

  return {
    section,
    listFilter,
    searchKeyword,
    questionFilterMainId,
    questionFilterSubId,
    pageIndex,
    questions,
    total,
    filterTotals,
    pageNavStuck,
    questionsCacheKey,
    loading: computed(() => loader.isLoading.value && !questions.value.length),
    /** The cards still belong to another band, filter or page, so their buttons must not act. */
    isOutdated,
    /** There is nothing to show for the present band, filter and page. */
    isMissing: computed(() => loader.hasFailed.value && (isOutdated.value || !questions.value.length)),
    cachedFields: { section, listFilter, pageIndex, questions, total, filterTotals, questionsCacheKey },
    loadQuestions: loader.load,
    loadFirstPage,
    turnToPage,
    refreshFilterTotals,
    buildQueryForFilter,
    fetchQuestionPage,
    cardsOf,
    removeCards,
    changeCards,
  }
}
