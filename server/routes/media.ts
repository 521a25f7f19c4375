import type { Routes } from '../services'

const routes: Routes = (app, { media }) => {
  /**
   * Which of the two media stores is near to the phone. There is no table of addresses here: whoever reaches this
   * server is taken to be where it stands.
   */
  app.get('/media/region-hint', async () => {
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions()
    const isChina = /^Asia\/(Shanghai|Chongqing|Harbin|Urumqi)$/.test(timeZone)
    return { readRegion: isChina ? 'cn' : 'intl', countryCode: isChina ? 'CN' : '', source: 'server' }
  })

  app.get<{ Params: { '*': string } }>('/uploads/*', async (request, reply) => {
    const key = request.params['*']
    media.verify(key, request)
    return media.send(key, reply)
  })
}

export default routes
