/** How long it takes to make cards of 500 full schools and to put them into the order of the home list, in Node.js. */
import { buildHomeInstitutionCard } from '@/model/institution/home/home-card'
import { computeHomeRankingScore, stableSortBy } from '@/model/institution/home/home-ranking'
import { report, type Bench } from '../bench-kit'

const SCHOOLS = 500
const ROUNDS = 60

export default async function ({ serverUrl }: Bench) {
  const read = async (path: string) => (await fetch(`${serverUrl}/institutions/public${path}`)).json()
  const { list }: { list: { id: number }[] } = await read('')
  const answers = await Promise.all(list.map(({ id }) => read(`/${id}`)))
  const schools = Array.from({ length: SCHOOLS }, (_, index) => answers[index % answers.length].institution)
  const cards = fastestRound(() => {
    const rows = schools.map(school => ({
      card: buildHomeInstitutionCard(school, 0, { locale: 'zh-Hans' }),
      score: computeHomeRankingScore(school).total,
    }))
    stableSortBy(rows, (a, b) => b.score - a.score)
  })
  const loop = fastestRound(() => {
    for (let count = 0, value = 1; count < 20_000_000; count++) value = Math.imul(value, 1_664_525) + 1
  })
  report('Cards of 500 schools in their order', cards)
  report('A fixed loop, to compare machines', loop)
}

/** Other work on the machine can only add time, so the best round counts. */
function fastestRound(work: () => void): number {
  const times = Array.from({ length: ROUNDS }, () => {
    const start = performance.now()
    work()
    return performance.now() - start
  })
  return Math.min(...times)
}
