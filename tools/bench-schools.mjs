import { buildHomeInstitutionCard } from '@/model/institution/home-card'
import { computeHomeRankingScore, stableSortBy } from '@/model/institution/home-ranking'

const SCHOOLS = 500
const ROUNDS = 60

/** What the home list has to cope with. */
const LISTED = 300

/**
 * The server's list of schools over and over, each time with other ids.
 * @param {import('playwright-core').Route} route
 */
export async function answerWithManySchools(route) {
  const answer = await route.fetch()
  /** @type {{ list: { id: number }[] }} */
  const { list } = await answer.json()
  const many = Array.from({ length: LISTED }, (_, index) => ({ ...list[index % list.length], id: index + 1 }))
  await route.fulfill({ json: { list: many } })
}

/**
 * How long it takes to make cards of 500 full schools and to put them into the order of the home list. Other work on the
 * machine can only add to that, so the best round counts; `loop` is what always the same work takes, for comparison.
 * @param {string} serverUrl
 */
export async function measureSchools(serverUrl) {
  /** @param {string} path */
  const read = async path => (await fetch(`${serverUrl}/institutions/public${path}`)).json()
  /** @type {{ list: { id: number }[] }} */
  const { list } = await read('')
  const answers = await Promise.all(list.map(({ id }) => read(`/${id}`)))
  const schools = Array.from({ length: SCHOOLS }, (_, index) => answers[index % answers.length].institution)
  return {
    schools: bestOf(() => {
      const rows = schools.map(school => ({
        card: buildHomeInstitutionCard(school),
        score: computeHomeRankingScore(school).total,
      }))
      stableSortBy(rows, (a, b) => b.score - a.score)
    }),
    loop: bestOf(() => {
      for (let count = 0, value = 1; count < 20_000_000; count++) value = Math.imul(value, 1_664_525) + 1
    }),
  }
}

/** @param {() => void} work */
function bestOf(work) {
  const times = Array.from({ length: ROUNDS }, () => {
    const start = performance.now()
    work()
    return performance.now() - start
  })
  return Math.round(Math.min(...times))
}
